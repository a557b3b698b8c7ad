/*
 * Keeps each store's delivery prices and the drivers it has chosen, and serves the calls that read
 * and change them. Only user ids are stored for drivers; names and the driver role are looked up
 * in `world.users` for each answer. When a driver is added or removed, the list changes first,
 * then the driver gets a message and `offerWaiting` runs for the store.
 */
import type { Request } from 'express'
import { paths } from '@/core/links/paths'
import { positive, toNumber } from '@/core/numbers'
import { hasDeliveryManage } from '@/store/people/staffRights'
import type { GlobalTransporter, StoreDeliverySettings } from '@/store_dashboard/deliveryRecords'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { searchPeople } from '../server/searchPeople.ts'
import type { StoredUser } from '../server/world.ts'
import { deliver } from '../shell/inbox.ts'
import { offerWaiting } from '../transport/callDrivers.ts'

/** All by the store's id. */
export interface StoreDeliveryState {
  deliverySettings: Record<string, StoreDeliverySettings>
  /** The user ids of the drivers whom a store has chosen. */
  deliveryStaff: Record<string, string[]>
}

declare module '../server/world.ts' {
  interface World extends StoreDeliveryState {}
}

/**
 * Stores get an entry only on their first change, so readers must supply a default for a missing
 * key.
 */
export const storeDeliveryState = (): StoreDeliveryState => ({
  deliverySettings: {},
  deliveryStaff: {},
})

/**
 * Cuts a user down to these three fields, so that the rest of the account, such as the email, is
 * not sent.
 */
const toTransporter = ({ id, username, display_name }: StoredUser): GlobalTransporter => ({
  id,
  username,
  display_name,
})

/** A store's delivery prices and its own drivers. */
export const storeDelivery: Family = {
  state: storeDeliveryState,
  routes(router, backend) {
    const { world } = backend
    // A function rather than a fixed list, so a role gained or lost counts from the next call.
    const drivers = () => world.users.filter(({ roles }) => roles.includes('transportista'))
    // Checks the right and returns the list in one step, so routes must call it before they change
    // anything. The empty list for a new store is not stored; the routes write a new array back.
    const staffIds = (req: Request<{ id: string }>) => {
      backend.staffOf(req, req.params.id, hasDeliveryManage)
      return world.deliveryStaff[req.params.id] ?? []
    }

    router.get('/store/:id/delivery-settings', (req, res) => {
      // Called only for its check: any staff member can read the prices, but saving them needs
      // `hasDeliveryManage`.
      backend.staffOf(req, req.params.id)
      res.json(world.deliverySettings[req.params.id] ?? {})
    })
    router.post('/store/:id/delivery-settings', (req, res) => {
      backend.staffOf(req, req.params.id, hasDeliveryManage)
      const settings = req.body as StoreDeliverySettings
      const prices = [settings.customKmRate, settings.customTotalFare]
      // A price may be left out, but one that reads as a number must be positive: 2.5 passes, 0 is
      // refused.
      if (!prices.every((price) => toNumber(price, null) === null || positive(price))) {
        return refuse(400, 'Escribe una tarifa mayor que 0, o deja el campo vacío')
      }
      // Replaces the whole entry, so a price missing from the body does not survive from before.
      world.deliverySettings[req.params.id] = settings
      res.json({ success: true })
    })

    router.get('/transport/global-transporters', (req, res) => {
      // The address names no store here, so the right in some store is enough.
      backend.staffSomewhere(req, hasDeliveryManage)
      const search = searchPeople((one: StoredUser) => [one.username, one.display_name, one.email])
      const { q = '' } = req.query as { q?: string }
      res.json({ users: drivers().filter(search(q)).map(toTransporter) })
    })

    router.get('/transport/store/:id/delivery-staff', (req, res) => {
      const ids = staffIds(req)
      // Only present drivers of the platform are listed: nobody who has lost that role gets the goods.
      res.json({
        staff: drivers()
          .filter(({ id }) => ids.includes(id))
          .map(toTransporter),
      })
    })
    router.post('/transport/store/:id/delivery-staff', (req, res) => {
      const ids = staffIds(req)
      const driver =
        drivers().find(({ id }) => id === req.body.userId) ??
        refuse(404, 'Transportista no encontrado')
      // Choosing a driver twice still succeeds, but adds no second entry and sends no second
      // message.
      if (!ids.includes(driver.id)) {
        world.deliveryStaff[req.params.id] = [...ids, driver.id]
        deliver(backend, driver.id, {
          title: `${backend.storeOf(req.params.id).name} te eligió como transportista`,
          content: 'Te avisaremos de sus pedidos. Acéptalos en «Transporte».',
          category: 'transport',
          message_type: 'transporte',
          replaces: `courier:${req.params.id}`,
          metadata: { url: paths.deliveries },
        })
        offerWaiting(backend, req.params.id)
      }
      res.json({ success: true })
    })
    router.delete('/transport/store/:id/delivery-staff/:userId', (req, res) => {
      const { id: storeId, userId } = req.params
      const ids = staffIds(req)
      // `filter` makes a new array, so `ids` still tells below whether the driver was on the list.
      // The role is not checked, so someone who is no longer a driver can be removed too.
      world.deliveryStaff[storeId] = ids.filter((id) => id !== userId)
      res.json({ success: true })
      // The driver was told that the store's orders would be offered to them.
      if (!ids.includes(userId)) return
      deliver(backend, userId, {
        title: `Ya no eres transportista de ${backend.storeOf(storeId).name}`,
        content: 'Lo que ya aceptaste sigue siendo tuyo. Busca más pedidos en «Transporte».',
        category: 'transport',
        message_type: 'transporte',
        replaces: `courier:${storeId}`,
        metadata: { url: paths.deliveries },
      })
      offerWaiting(backend, storeId)
    })
  },
}
