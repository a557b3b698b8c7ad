/*
 * Keeps the console's records of stores: it lists and creates them, ties them to franchises and
 * places, and holds the prices of the subscription plans. Stores live in world.stores, and the
 * plans are a part of the world that this family adds itself. Ids of places and franchises pass
 * through placeIn and franchiseIn before they are stored, so a store can't be given one that the
 * world doesn't have. Answers that contain a store go through recordOf.
 */
import { randomUUID } from 'node:crypto'
import type {
  StoreCreatePayload,
  StoreFranchiseLink,
  StorePlaceLink,
  StorePlaceMembership,
  StorePlansConfig,
} from '@/admin/storeRecords'
import { sameId, type WireId } from '@/core/wire'
import type { Store } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredStore, World } from '../server/world.ts'
import { checkTerms } from './storeSettings.ts'

export interface StorePlansState {
  storePlans: StorePlansConfig
}

/**
 * This merges storePlans into the World type. The value itself comes from the state function of
 * the family, so the two must stay in step.
 */
declare module '../server/world.ts' {
  interface World extends StorePlansState {}
}

/**
 * A function, so that each call makes a new object and a price changed in one world doesn't appear
 * in another.
 */
export const storePlansState = (): StorePlansState => ({
  storePlans: {
    is_enabled: true,
    plans: {
      starter: { price_usd: 29, description: 'Tu tienda con hasta 50 productos' },
      professional: { price_usd: 79, description: 'Productos sin límite, punto de venta y cocina' },
      enterprise: { price_usd: 199, description: 'Varias sucursales y un asesor propio' },
    },
  },
})

/**
 * Returns the id as the world holds it, not as the caller sent it, so stored ids keep one form.
 */
const placeIn = ({ places }: World, id: WireId) =>
  places.find((place) => sameId(place.id, id))?.id ?? refuse(404, 'Ese lugar no existe')

/**
 * No id means no franchise and gives null, which is how a store leaves one. Only an id that
 * matches nothing is refused.
 */
const franchiseIn = ({ franchises }: World, id: WireId | null | undefined) =>
  id
    ? (franchises.find((one) => sameId(one.id, id))?.id ?? refuse(404, 'Esa franquicia no existe'))
    : null

function newStore(world: World, sent: StoreCreatePayload): StoredStore {
  // The two links are taken out of the spread, so they reach the store only after their checks.
  const { place_ids = [], franchise_id, ...store } = sent
  if (!store.name || !store.slug) return refuse(400, 'Nombre y slug son obligatorios')
  if (world.stores.some(({ slug }) => slug === store.slug)) {
    return refuse(409, `Ya hay una tienda en @${store.slug}. Elige otro slug.`)
  }
  checkTerms(store)
  // The order matters: what was sent comes first, so the fields below win over an id, status or
  // product list in the call. A refusal in here also comes before the store is added to the world.
  return {
    ...store,
    id: randomUUID(),
    franchise_id: franchiseIn(world, franchise_id),
    place_ids: place_ids.map((id) => placeIn(world, id)),
    subscription_status: 'active',
    can_do_delivery: true,
    updated_at: new Date().toISOString(),
    categories: [],
    products: [],
  }
}

/**
 * Catalogue fields are dropped by name, so a new field of StoredStore goes out in answers unless
 * it is named here too.
 */
const recordOf = ({ categories: _, products: __, archived: ___, ...store }: StoredStore): Store =>
  store

/** Stores in the console: their place in the market, and subscription plans. */
export const adminStores: Family = {
  state: storePlansState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/list', (_req, res) => {
      res.json(world.stores.map(recordOf))
    })
    router.post('/store/create', (req, res) => {
      const store = newStore(world, req.body as StoreCreatePayload)
      world.stores.push(store)
      res.json(recordOf(store))
    })

    router.patch('/store/:id/franchise', (req, res) => {
      backend.adminOf(req)
      const { franchise_id, is_global_listing } = req.body as StoreFranchiseLink
      // The franchise is looked up while this object is built, before anything is assigned, so an
      // unknown one leaves the store unchanged. Both fields are written each time: a call without
      // franchise_id clears it.
      Object.assign(backend.storeOf(req.params.id), {
        franchise_id: franchiseIn(world, franchise_id),
        is_global_listing,
      } satisfies Partial<Store>)
      res.json({ success: true })
    })
    router.get('/store/:id/places', (req, res) => {
      backend.adminOf(req)
      const { place_ids = [] } = backend.storeOf(req.params.id)
      res.json(place_ids.map((id) => ({ id })) satisfies StorePlaceLink[])
    })
    router.post('/store/:id/places', (req, res) => {
      backend.adminOf(req)
      const store = backend.storeOf(req.params.id)
      const id = placeIn(world, (req.body as StorePlaceMembership).place_id)
      // The set keeps a place from being listed twice, and also copes with a store that has no
      // list yet.
      store.place_ids = [...new Set(store.place_ids).add(id)]
      res.json({ success: true })
    })
    router.delete('/store/:id/places/:place', (req, res) => {
      backend.adminOf(req)
      const store = backend.storeOf(req.params.id)
      // Removing a place that isn't linked changes nothing and still succeeds.
      store.place_ids = store.place_ids?.filter((id) => !sameId(id, req.params.place))
      res.json({ success: true })
    })

    router.get('/market/store-plans', (_req, res) => {
      res.json(world.storePlans)
    })
    router.patch('/market/store-plans', (req, res) => {
      const { is_enabled, plans } = req.body as StorePlansConfig
      // A price of 0 is valid. Text that isn't a number becomes NaN, fails the comparison and is
      // refused.
      const isSound = Object.values(plans).every(({ price_usd }) => Number(price_usd) >= 0)
      if (!isSound) return refuse(400, 'Un precio no es válido')
      // The plans are replaced, not merged: one that is left out of the call is gone.
      world.storePlans = { is_enabled, plans }
      res.json(world.storePlans)
    })
  },
}
