/*
 * Seeds open transport requests and store offers, and serves them over two GET routes. The seed is
 * built by a function, so each call gives fresh arrays whose times count back from that moment.
 * Both routes read the shared world: offers are checked against the terms in world.offerTerms,
 * requests against the caller's id and roles.
 */
import type { TransportRequest } from '@/shell/records'
import type { LobbyOffer } from '@/shell/lobbyRecords'
import type { Family } from './backend.ts'
import { PEOPLE, STORES } from './people.ts'
import { refuse } from './refusal.ts'

export interface LobbyState {
  rides: TransportRequest[]
  offers: LobbyOffer[]
}

export const lobbyState = (): LobbyState => ({
  rides: [
    {
      id: 'ride-valeria',
      kind: 'ride',
      status: 'open',
      requester_user_id: PEOPLE.valeria.id,
      from_location: { label: 'Plaza Altamira', address: 'Av. Francisco de Miranda, Caracas' },
      to_location: { label: 'Centro Comercial El Recreo', address: 'Sabana Grande, Caracas' },
      created_at: new Date(Date.now() - 4 * 60_000).toISOString(),
      fare_fires: 350,
    },
    {
      id: 'delivery-espiga',
      kind: 'delivery',
      status: 'open',
      requester_user_id: PEOPLE.luis.id,
      from_location: { label: STORES.espiga.name, address: 'Av. Principal de Chacao, Caracas' },
      to_location: { label: 'Residencias El Ávila', address: 'Los Palos Grandes, Caracas' },
      created_at: new Date(Date.now() - 11 * 60_000).toISOString(),
      fare_fires: 180,
    },
  ],
  offers: [
    {
      id: 'offer-cachitos',
      title: '2x1 en cachitos hasta el domingo',
      store_name: STORES.espiga.name,
      store_slug: STORES.espiga.slug,
      store_id: STORES.espiga.id,
      scope: 'store',
      lobby_image_url: '/seed/offer-cachitos.svg',
    },
    {
      id: 'offer-los-roques',
      title: 'Fin de semana en Los Roques desde $180',
      store_name: STORES.brisa.name,
      store_slug: STORES.brisa.slug,
      store_id: STORES.brisa.id,
      scope: 'store',
      lobby_image_url: '/seed/offer-los-roques.svg',
    },
  ],
})

/** What is going on now: rides and offers. */
export const lobby: Family = {
  routes(router, backend) {
    const { world } = backend
    router.get('/gran-tarvo-offers/lobby', (_req, res) => {
      // Pausing is kept in the terms and matched to offers by id, so an offer without terms stays
      // visible.
      const paused = world.offerTerms.filter(({ is_active }) => !is_active).map(({ id }) => id)
      res.json({ offers: world.offers.filter(({ id }) => !paused.includes(id)) })
    })
    router.get('/transport/requests', (req, res) => {
      const user = backend.userOf(req)
      // Riders need no role here: they get their own rides in any status, open or not.
      if (req.query.kind === 'ride') {
        const requests = world.rides.filter(
          ({ kind, requester_user_id }) => kind === 'ride' && requester_user_id === user.id,
        )
        res.json({ requests })
        return
      }
      // One of these three roles is enough.
      const isDriver = user.roles.some((role) => ['transportista', 'admin', 'mavo'].includes(role))
      if (!isDriver) return refuse(403, 'Solo para conductores')
      // Drivers see open requests of every kind, so with the seed both the ride and the delivery.
      res.json({ requests: world.rides.filter(({ status }) => status === 'open') })
    })
  },
}
