/*
 * Answers the public questions about the market: stores, product search, trips, places and
 * franchises, and takes requests from people who want a store. Stores and products in the answers
 * start from shownStores, so the isListed check governs them all. Products then pass through
 * offeredTo with the visitor, if there is one. Stores point to their places and franchise, so the
 * members and counts of these are worked out anew for each request.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import type { StoreLead } from '@/admin/storeRecords'
import { plainText, searchIn } from '@/core/search'
import { sameId } from '@/core/wire'
import type {
  Franchise,
  FranchiseDetail,
  Place,
  PlaceDetail,
  ProductSearchHit,
  PublicTrip,
  StoreGroup,
  StoreInterestRequest,
} from '@/market/records'
import { basePriceUsd } from '@/store/products/prices'
import { tripOf } from '@/store/products/trips'
import type { PublicStoreSummary } from '@/store/publicStores'
import type { Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'
import { refuse } from '../server/refusal.ts'
import { storeInstantOf } from '../server/storeDays.ts'
import { isListed } from '../server/stores.ts'
import type { StoredStore, StoredUser, World } from '../server/world.ts'
import { offersDelivery } from '../store/delivery.ts'
import { offeredTo } from '../store/onSale.ts'
import { seededFranchises, seededLeads, seededPlaces } from './marketSeed.ts'

/** A store's own record names its places and its franchise, in `place_ids` and `franchise_id`. */
export interface MarketState {
  places: Place[]
  franchises: Franchise[]
  /** The people who have asked for a store, newest first. */
  storeLeads: StoreLead[]
}

declare module '../server/world.ts' {
  interface World extends MarketState {}
}

export const marketState = (): MarketState => ({
  places: seededPlaces(),
  franchises: seededFranchises(),
  storeLeads: seededLeads(),
})

/**
 * Applied after ranking, so the weakest matches are the ones cut off.
 */
const BEST_HITS = 20

/**
 * Takes the world first and returns a function that map can use. The fields are named one by one,
 * so products and other stored data stay out of a summary; a new public field has to be added
 * here.
 */
const summaryOf =
  (world: World) =>
  (store: StoredStore): PublicStoreSummary => ({
    id: store.id,
    slug: store.slug,
    name: store.name,
    description: store.description,
    city: store.location?.city,
    logo_url: store.logo_url,
    cover_url: store.cover_url,
    cover_thumb_url: store.cover_thumb_url,
    updated_at: store.updated_at,
    can_do_delivery: offersDelivery(world, store),
  })

/**
 * Adds the store's names and id to each product, as a hit is shown apart from its store. The
 * fields after the spread win over fields of the same name in the product.
 */
const productsFor =
  (world: World, reader: StoredUser | undefined) =>
  (store: StoredStore): ProductSearchHit[] =>
    offeredTo(world, store, reader).map((product) => ({
      ...product,
      price: basePriceUsd(product),
      store_id: store.id,
      store_slug: store.slug,
      store_name: store.name,
      can_do_delivery: offersDelivery(world, store),
    }))

/**
 * A group without a status counts as active.
 */
const isActive = ({ status = 'active' }: StoreGroup) => status === 'active'
/**
 * Whether a fair or event has ended. Its page stays, for its stores. A mall never ends, even if it
 * has an old end date.
 */
const isOver = ({ place_type, event_end_date: end }: Place) =>
  place_type !== 'mall' && (storeInstantOf(end) ?? '~') < new Date().toISOString()

/**
 * Products whose name begins with the text come first, then those whose name contains it, then
 * those found by their store's name.
 */
function bestHits(products: ProductSearchHit[], text: string): ProductSearchHit[] {
  const wanted = plainText(text.trim())
  // For "cafe", the name "cafe molido" ranks 0 and "taza de cafe" ranks 1. Rank 2 needs no test of
  // its own, because the filter below has already dropped what does not match.
  const rankOf = ({ name }: ProductSearchHit) =>
    plainText(name).startsWith(wanted) ? 0 : plainText(name).includes(wanted) ? 1 : 2
  // Sorting is stable, so hits of equal rank keep the order of their stores.
  return products
    .filter(searchIn<ProductSearchHit>(({ name, store_name }) => [name, store_name])(text))
    .toSorted((a, b) => rankOf(a) - rankOf(b))
    .slice(0, BEST_HITS)
}

/** The market: what visitors can see of all stores. */
export const market: Family = {
  state: marketState,
  routes(router, backend) {
    const { world } = backend
    // A function and not a list, so that each request sees the stores as they are now.
    const shownStores = () => world.stores.filter(isListed)
    const productsOnOffer = (req: Request) =>
      shownStores().flatMap(productsFor(world, backend.visitorOf(req)))
    const branchesOf = ({ id }: Franchise) =>
      shownStores().filter(({ franchise_id }) => sameId(franchise_id, id))
    // Counts listed branches only, so the number agrees with the stores on the franchise's page.
    const counted = (franchise: Franchise) => ({
      ...franchise,
      store_count: branchesOf(franchise).length,
    })

    router.get('/store/public-list', (req, res) => {
      const { global_only, offset } = req.query
      // Only an explicit false takes a store off the global list; one without the field stays on
      // it.
      const listed = shownStores().filter(
        ({ is_global_listing }) => global_only !== 'true' || is_global_listing !== false,
      )
      const stores = pageOf(listed, req.query).map(summaryOf(world))
      // The answer has two shapes: an object when no offset is given, a bare array when there is
      // one.
      res.json(offset === undefined ? { stores } : stores)
    })
    router.get('/store/public/search-products', (req, res) => {
      // A repeated q arrives as an array and counts as no text.
      const text = typeof req.query.q === 'string' ? req.query.q : ''
      res.json(text.trim().length < 2 ? [] : bestHits(productsOnOffer(req), text))
    })
    router.get('/store/trips/public', (req, res) => {
      // Here tripOf serves only as a test, and the products themselves are sent.
      res.json(productsOnOffer(req).filter(tripOf) satisfies PublicTrip[])
    })

    router.get('/market/places', (req, res) => {
      const { type } = req.query
      // A place without an end date stays listed: isOver then compares "~" with the current time,
      // and "~" sorts after every digit.
      const places = world.places.filter(
        (place) => isActive(place) && !isOver(place) && (!type || place.place_type === type),
      )
      res.json({ places: pageOf(places, req.query) })
    })
    router.get('/market/places/:slug', (req, res) => {
      // Does not ask isOver, so an ended fair can still be opened. An inactive place gives the
      // same 404 as an unknown slug.
      const place = world.places.filter(isActive).find(({ slug }) => slug === req.params.slug)
      if (!place) return refuse(404, 'Lugar no encontrado')
      const stores = shownStores().filter(({ place_ids }) => place_ids?.includes(place.id))
      res.json({ place, stores: stores.map(summaryOf(world)) } satisfies PlaceDetail)
    })
    router.get('/market/franchises', (req, res) => {
      // Counting comes after paging, so branches are counted just for the franchises that are
      // sent.
      res.json({ franchises: pageOf(world.franchises.filter(isActive), req.query).map(counted) })
    })
    router.get('/market/franchises/:slug', (req, res) => {
      const brand = world.franchises.filter(isActive).find(({ slug }) => slug === req.params.slug)
      if (!brand) return refuse(404, 'Franquicia no encontrada')
      const stores = branchesOf(brand).map(summaryOf(world))
      res.json({ ...counted(brand), stores } satisfies FranchiseDetail)
    })

    router.post('/public/store-interest', (req, res) => {
      const request = req.body as StoreInterestRequest
      if (!request.email?.includes('@')) return refuse(400, 'Ingresa un correo válido')
      if (!request.store_concept) return refuse(400, 'Falta la descripción de la tienda')
      // The request is spread first, so the id, user name and time set here win over fields of the
      // same name in the body. A visitor without an account is stored as null.
      world.storeLeads.unshift({
        ...request,
        id: randomUUID(),
        user_username: backend.visitorOf(req)?.username ?? null,
        created_at: new Date().toISOString(),
      })
      res.json({ success: true })
    })
  },
}
