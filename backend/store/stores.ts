/*
 * Seeds the stores and their staff, and answers requests for a store's page, its public branding
 * and a person's jobs. The state joins the shared `World`, from which the routes read it on each
 * request. Both slug routes find their store through one lookup, while the two staff routes start
 * from the user who asks. Loading a store's page also records a visit in the world, unless the
 * reader works there.
 */
import type { StoreStaffEntry } from '@/store/people/staffMemberships'
import type { StaffPermissions } from '@/store/people/staffRights'
import type { StoreBranding } from '@/store/storeBranding'
import type { StoreCatalogue } from '@/store/storeBySlug'
import { neighbourOf, seededGarageStores } from '../market/garageSeed.ts'
import type { Family } from '../server/backend.ts'
import { isAdmin, PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { storeDayOf } from '../server/storeDays.ts'
import { employmentOf } from '../server/stores.ts'
import type { StoredStore } from '../server/world.ts'
import { seededStores } from './catalogue.ts'
import { offersDelivery } from './delivery.ts'
import { offeredTo, onSale } from './onSale.ts'
import { SYSTEM_ROLES, type SystemRole } from './systemRoles.ts'

export interface StoredStaff extends StaffPermissions {
  id: string
  store_id: string
  user_id: string
  role: string
  is_active: boolean
  accepts_appointments?: boolean
}

export interface StoresState {
  stores: StoredStore[]
  staff: StoredStaff[]
}

declare module '../server/world.ts' {
  interface World extends StoresState {}
}

/**
 * The role's permissions are copied into a new array, so that a change to one person's list leaves
 * `SYSTEM_ROLES` and colleagues with the same role as they were. Appointments are accepted only by
 * the staff of `brisa` and `aurora`.
 */
const hired = (
  id: string,
  store: keyof typeof STORES,
  person: PersonName,
  role: SystemRole,
): StoredStaff => ({
  id,
  store_id: STORES[store].id,
  user_id: PEOPLE[person].id,
  role,
  is_active: true,
  accepts_appointments: store === 'brisa' || store === 'aurora',
  permissions: [...SYSTEM_ROLES[role].permissions],
})

export const storesState = (): StoresState => ({
  stores: [...seededStores(), ...seededGarageStores()],
  staff: [
    hired('staff-luis', 'espiga', 'luis', 'owner'),
    hired('staff-sofia', 'espiga', 'sofia', 'seller'),
    hired('daniela', 'brisa', 'daniela', 'owner'),
    hired('patricia', 'brisa', 'patricia', 'seller'),
    hired('aurora-daniela', 'aurora', 'daniela', 'owner'),
    hired('aurora-patricia', 'aurora', 'patricia', 'seller'),
    hired('pluma-teresa', 'pluma', 'teresa', 'owner'),
  ],
})

export const stores: Family = {
  state: storesState,
  routes(router, backend) {
    const { world } = backend
    // A store also answers to its id: `store-12` finds the one with id 12, whatever its slug.
    const bySlug = (slug: string) =>
      world.stores.find((store) => store.slug === slug || `store-${store.id}` === slug) ??
      refuse(404, 'Tienda no encontrada')

    router.get('/store/by-slug/:slug', (req, res) => {
      const stored = bySlug(req.params.slug)
      // The rest is a new object, so the fields set on it below go into the answer and leave the
      // stored record unchanged. `agent_prompt` and the archived products are kept out of it.
      const { categories, products: _, archived: __, agent_prompt: ___, ...store } = stored
      store.can_do_delivery = offersDelivery(world, stored)
      const reader = backend.visitorOf(req)
      const neighbour = neighbourOf(world, stored)
      // The neighbour's phone and email go only to a reader whom the backend recognises.
      if (neighbour && reader) {
        store.contact_phone = neighbour.phone
        store.contact_email = neighbour.email
      }
      // A set keeps one entry for each reader and store day: ten visits on one day count once.
      // Without a known reader, the IP address takes that place.
      if (!backend.worksAt(reader, store.id)) {
        const visits = (world.storeVisits[store.id] ??= new Set())
        visits.add(`${reader?.id ?? req.ip} ${storeDayOf(Date.now())}`)
      }
      // `pos` in the query has an effect only for the store's own staff. Anybody else who adds it
      // gets the products offered to a buyer.
      const isTill = Boolean(req.query.pos) && backend.worksAt(reader, store.id)
      const products = isTill ? onSale(stored, { isTill }) : offeredTo(world, stored, reader)
      // Some readers expect the store's own fields, others `store` and `products`.
      res.json({ ...store, store, categories, products } satisfies StoreCatalogue)
    })
    router.get('/store/public/:slug', (req, res) => {
      const { id, slug, name, logo_url, updated_at } = bySlug(req.params.slug)
      res.json({ store: { id: String(id), slug, name, logo_url, updated_at } } satisfies {
        store: StoreBranding
      })
    })
    router.get('/admin/store-staff/user/:id', (req, res) => {
      const reader = backend.userOf(req)
      if (reader.id !== req.params.id && !isAdmin(reader)) {
        return refuse(403, 'Solo puedes ver tus propios empleos')
      }
      // Ended jobs are left out, and a person without any gets an empty list.
      const entries = world.staff.filter(
        ({ is_active, user_id }) => is_active && user_id === req.params.id,
      )
      res.json(
        entries.map(({ id, store_id, role, is_active }) => {
          // An entry holds only the store's id, so the name, slug and logo are those of the
          // moment.
          const store = backend.storeOf(store_id)
          return {
            id,
            store_id,
            role,
            is_active,
            store_slug: store.slug,
            store_name: store.name,
            logo_url: store.logo_url,
            updated_at: store.updated_at,
          }
        }) satisfies StoreStaffEntry[],
      )
    })
    router.get('/store/:id/staff/me', (req, res) => {
      const entry = employmentOf(world, backend.userOf(req), req.params.id)
      if (!entry) return refuse(404, 'No perteneces al personal de esta tienda')
      const { role, permissions, permission_flags } = entry
      res.json({ role, permissions, permission_flags } satisfies StaffPermissions)
    })
  },
}
