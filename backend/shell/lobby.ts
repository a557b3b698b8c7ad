/*
 * Keeps the lobby's offers in the shared world and serves them, highest priority first. An offer
 * is shown only if it has an image, has terms and belongs to a listed store. These conditions are
 * checked on each request, so a change to a store or to the terms shows at the next load.
 */
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { LobbyOffer } from '@/shell/records'
import type { Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { isListed } from '../server/stores.ts'
import { termsOf } from '../storefront/offers.ts'

export interface LobbyState {
  offers: LobbyOffer[]
}

/**
 * Adds `offers` to the type only; the value comes from `lobbyState`.
 */
declare module '../server/world.ts' {
  interface World extends LobbyState {}
}

export const lobbyState = (): LobbyState => ({
  offers: [
    {
      id: 'offer-cachitos',
      title: '2x1 en cachitos hasta el domingo',
      store_name: STORES.espiga.name,
      store_slug: STORES.espiga.slug,
      store_id: STORES.espiga.id,
      scope: 'store',
      lobby_image_url: '/uploads/offer-cachitos.svg',
    },
    {
      id: 'offer-los-roques',
      title: 'Fin de semana en Los Roques desde $180',
      store_name: STORES.brisa.name,
      store_slug: STORES.brisa.slug,
      store_id: STORES.brisa.id,
      scope: 'store',
      lobby_image_url: '/uploads/offer-los-roques.svg',
    },
  ],
})

/** The offers that the lobby shows. */
export const lobby: Family = {
  state: lobbyState,
  routes(router, backend) {
    const { world } = backend
    router.get('/gran-tarvo-offers/lobby', (_req, res) => {
      const priorityOf = ({ id }: LobbyOffer) => toNumber(termsOf(world, id)?.priority)
      const listed = world.stores.filter(isListed)
      const shown = world.offers.filter(
        ({ id, store_id, lobby_image_url }) =>
          lobby_image_url &&
          termsOf(world, id) &&
          listed.some((store) => sameId(store.id, store_id)),
      )
      // `toSorted` leaves `world.offers` in its order, and offers of equal priority keep theirs:
      // 1, 3, 3 becomes 3, 3, 1.
      res.json({ offers: shown.toSorted((a, b) => priorityOf(b) - priorityOf(a)) })
    })
  },
}
