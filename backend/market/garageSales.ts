/*
 * Lets users sell things from a personal store, and lists those posts for the community. A post
 * lives in two places under one id: the product in its seller's store, and its notes in
 * world.postNotes. Creating and deleting must touch both, because reading a product without notes
 * ends in a 404. New and reworded posts go through a word check, and moderate writes the outcome
 * to the notes and to the product together. The seller's store is found from the caller's id and
 * opened when first needed.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import type { ForbiddenWord } from '@/admin/offerRecords'
import { toNumber } from '@/core/numbers'
import { plainText } from '@/core/search'
import { sameId, type WireId } from '@/core/wire'
import type {
  CommunityLobbyListing,
  GarageSaleCommunity,
  GarageSaleDashboardData,
  GarageSalePostPayload,
  GarageSaleProduct,
  GarageSaleStats,
  GarageSaleStoreInfo,
} from '@/market/garageRecords'
import type { Product } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { keepPicture } from '../server/pictures.ts'
import { refuse } from '../server/refusal.ts'
import { storeDayOf } from '../server/storeDays.ts'
import { isListed } from '../server/stores.ts'
import type { StoredStore, StoredUser, World } from '../server/world.ts'
import {
  garageStore,
  garageStoreId,
  seededCommunities,
  seededForbiddenWords,
  seededPostNotes,
} from './garageSeed.ts'

/** The fields that only a garage sale's products have. */
export interface PostNotes {
  /**
   * The id of a community. postOf looks its name up at each read.
   */
  location_id: WireId | null
  /**
   * Change this through moderate, which sets the product's is_active along with it.
   */
  moderation_status: 'pending' | 'approved' | 'rejected'
  /** Whether staff have rejected it before, also under another name. */
  was_refused?: boolean
  /**
   * An ISO time in UTC. listingsOf sorts these as text, which works because they share one format.
   */
  created_at: string
  /**
   * User ids in a set, so someone who opens a post again still counts once.
   */
  viewers: Set<string>
}

export interface GarageSalesState {
  communities: GarageSaleCommunity[]
  forbiddenWords: ForbiddenWord[]
  /** By product id. */
  postNotes: Map<WireId, PostNotes>
}

declare module '../server/world.ts' {
  interface World extends GarageSalesState {}
}

export const garageSalesState = (): GarageSalesState => ({
  communities: seededCommunities(),
  forbiddenWords: seededForbiddenWords(),
  postNotes: seededPostNotes(),
})

/**
 * The id alone links a user to their store. The result is undefined until they have opened one.
 */
const storeOfSeller = (world: World, user: StoredUser) =>
  world.stores.find(({ id }) => id === garageStoreId(user.id))

/**
 * Call this only when storeOfSeller finds nothing: it does not check, and a second store with the
 * same id would stay hidden behind the first.
 */
function openStore(world: World, user: StoredUser): StoredStore {
  const store = garageStore(user.id, user.username, user.display_name || user.username)
  world.stores.push(store)
  return store
}

const notesOf = (world: World, id: WireId) =>
  world.postNotes.get(id) ?? refuse(404, 'Publicación no encontrada')

/**
 * Joins a product with its notes for the answer. Viewers go out as a number, not as ids, and
 * image_urls becomes an array even for a seeded product that has only image_url.
 */
function postOf(world: World, product: Product) {
  const { location_id, created_at, viewers, moderation_status } = notesOf(world, product.id)
  return {
    ...product,
    image_urls: Array.isArray(product.image_urls) ? product.image_urls : [],
    location_id,
    community_name: world.communities.find(({ id }) => sameId(id, location_id))?.name,
    views: viewers.size,
    created_at,
    moderation_status,
  } satisfies GarageSaleProduct
}

export const postsOf = (world: World, store?: StoredStore) =>
  store?.products.map((product) => postOf(world, product)) ?? []

/**
 * Views and clicks count different people over all time, while revenue covers the current month.
 * Someone who opened three of the posts is one view, and a customer with two orders is one click,
 * even if an order was cancelled.
 */
function statsOf(world: World, store: StoredStore): GarageSaleStats {
  const orders = world.orders.filter(({ store_id }) => store_id === store.id)
  // The first seven characters of the day hold year and month, such as 2025-03 from 2025-03-14, so
  // the same month of another year does not match.
  const monthOf = (moment: string | number) => storeDayOf(moment).slice(0, 7)
  const sales = orders.filter(
    ({ status, created_at }) =>
      status !== 'cancelled' && status !== 'void' && monthOf(created_at) === monthOf(Date.now()),
  )
  return {
    views: new Set(store.products.flatMap(({ id }) => [...notesOf(world, id).viewers])).size,
    clicks: new Set(orders.map(({ customer_id }) => customer_id)).size,
    revenue: cents(sales.reduce((sum, { total_usdt }) => sum + toNumber(total_usdt), 0)),
  }
}

/** The posts on sale, newest first. Sold ones are left out. */
function listingsOf(world: World): CommunityLobbyListing[] {
  // Goes through users, not stores, because a listing needs its seller's phone and email. The
  // stock test further down spares services, which the seed gives a stock of 0.
  return world.users
    .flatMap((seller) => {
      const store = storeOfSeller(world, seller)
      return store && isListed(store)
        ? postsOf(world, store).map((post) => ({ seller, store, post }))
        : []
    })
    .filter(({ post }) => post.moderation_status === 'approved')
    .filter(({ post }) => post.product_type === 'service' || toNumber(post.stock) > 0)
    .toSorted((a, b) => b.post.created_at.localeCompare(a.post.created_at))
    .map(({ seller, store, post }) => ({
      product_id: post.id,
      product_name: post.name,
      description: post.description,
      price_usdt: post.price_usdt,
      image_url: post.image_url,
      product_type: post.product_type,
      store_id: store.id,
      store_name: store.name,
      contact_phone: seller.phone,
      contact_email: seller.email,
      location: post.community_name ?? store.location?.label,
      views_count: post.views,
    }))
}

function productFields(world: World, post: GarageSalePostPayload): Omit<Product, 'id'> {
  // The fallback of -1 makes a price that cannot be read fail the check below, while a price of 0
  // passes.
  const price_usdt = toNumber(post.price_usdt, -1)
  if (!post.name.trim() || price_usdt < 0) return refuse(400, 'Faltan el nombre o el precio')
  // Runs after the check, so a refused post stores no pictures. Photos past the third are dropped
  // without an error, and the first one becomes image_url.
  const image_urls = post.image_urls.slice(0, 3).map((photo) => keepPicture(world, photo))
  const { name, description, product_type, stock } = post
  const image_url = image_urls[0] ?? null
  return { name, description, product_type, stock, price_usdt, image_url, image_urls }
}

/** Records a decision about a post. Only approved ones can be found or bought. */
export function moderate(
  product: Product,
  notes: PostNotes,
  status: PostNotes['moderation_status'],
): void {
  notes.moderation_status = status
  // Only a real decision changes this: rejecting sets it and approving clears it. Going back to
  // pending leaves it, so a waiting post is still known as once rejected.
  if (status !== 'pending') notes.was_refused = status === 'rejected'
  product.is_active = status === 'approved'
}

/** Closes the garage sale of a deleted account, as nobody could answer its buyers. */
export function closeGarageSale(world: World, seller: StoredUser): void {
  // Rejects the posts instead of deleting them, so products and notes both remain. A user without
  // a garage sale has nothing to loop over.
  for (const product of storeOfSeller(world, seller)?.products ?? []) {
    moderate(product, notesOf(world, product.id), 'rejected')
  }
}

/** The state of a new post: with a forbidden word, it waits for the staff. */
function firstStatus({ forbiddenWords }: World, { name, description }: GarageSalePostPayload) {
  // Splitting at everything but letters and digits compares whole words: "pistola, nueva" contains
  // the forbidden word, "pistolas" does not. Both sides pass through plainText, so they are
  // compared in the same form.
  const words = plainText(`${name} ${description}`).split(/[^\p{L}\p{N}]+/u)
  return forbiddenWords.some(({ word }) => words.includes(plainText(word))) ? 'pending' : 'approved'
}

export const garageSales: Family = {
  state: garageSalesState,
  routes(router, backend) {
    const { world } = backend
    const ownPost = (req: Request<{ id: string }>) => {
      const store = storeOfSeller(world, backend.userOf(req))
      // Looked up before the owner is checked, so an unknown id gives 404 and another seller's
      // post gives 403.
      const notes = notesOf(world, req.params.id)
      const product = store?.products.find(({ id }) => id === req.params.id)
      if (!store || !product) return refuse(403, 'Solo quien publicó puede cambiar la publicación')
      return { store, product, notes }
    }

    router.get('/communities/lobby', (req, res) => {
      backend.userOf(req)
      const { type } = req.query
      res.json({ results: listingsOf(world).filter((one) => !type || one.product_type === type) })
    })
    router.post('/communities/product/:id/view', (req, res) => {
      const { id } = backend.userOf(req)
      notesOf(world, req.params.id).viewers.add(id)
      res.json({ success: true })
    })

    router.get('/user-garage-sales/communities', (req, res) => {
      backend.userOf(req)
      res.json(world.communities)
    })
    router.get('/user-garage-sales/dashboard', (req, res) => {
      const user = backend.userOf(req)
      const store = storeOfSeller(world, user)
      // Without a store, the undefined store and stats drop out of the JSON and products is an
      // empty list.
      res.json({
        store: store && {
          name: store.name,
          contact_phone: user.phone,
          contact_email: user.email,
          location: store.location?.label,
        },
        products: postsOf(world, store),
        stats: store && statsOf(world, store),
      } satisfies GarageSaleDashboardData)
    })
    router.put('/user-garage-sales/store-info', (req, res) => {
      const user = backend.userOf(req)
      const { contact_name, location } = req.body as GarageSaleStoreInfo
      if (!contact_name.trim()) return refuse(400, 'Escribe un nombre de contacto')
      // Contact details can be saved before the first post, so this may have to open the store.
      // The name it gets then is replaced at once.
      const store = storeOfSeller(world, user) ?? openStore(world, user)
      store.name = contact_name.trim()
      store.location = { label: typeof location === 'string' ? location : location?.name }
      res.json({ success: true })
    })
    router.post('/user-garage-sales/products', (req, res) => {
      const user = backend.userOf(req)
      const post = req.body as GarageSalePostPayload
      const product = { id: randomUUID(), ...productFields(world, post) }
      const notes: PostNotes = {
        location_id: post.location_id,
        moderation_status: 'pending',
        created_at: new Date().toISOString(),
        viewers: new Set(),
      }
      // Replaces the starting status and gives the product its is_active, which productFields does
      // not set.
      moderate(product, notes, firstStatus(world, post))
      // Comes after the checks in productFields, so a refused post does not leave an empty store
      // behind.
      const store = storeOfSeller(world, user) ?? openStore(world, user)
      store.products.unshift(product)
      // Must come before the answer, since postOf reads the notes from this map.
      world.postNotes.set(product.id, notes)
      res.status(201).json(postOf(world, product))
    })
    router.put('/user-garage-sales/products/:id', (req, res) => {
      const { product, notes } = ownPost(req)
      const post = req.body as GarageSalePostPayload
      const fields = productFields(world, post)
      // A decision holds for the texts and pictures that staff have seen, so a change of these
      // needs a new one.
      const judged = ({ name, description, image_url, image_urls }: Omit<Product, 'id'>) =>
        JSON.stringify([name, description, image_urls?.length ? image_urls : [image_url]])
      // Must run before the new fields are copied over, or both sides would be equal. A change of
      // price or stock alone, say from 85 to 80, keeps the earlier decision.
      if (judged(fields) !== judged(product)) {
        // A post that was rejected before always goes to the staff, even under a new name.
        moderate(product, notes, notes.was_refused ? 'pending' : firstStatus(world, post))
      }
      // Changes the object that the store already holds, so its list needs no update. The id and
      // is_active are not among the fields and stay as they are.
      Object.assign(product, fields)
      notes.location_id = post.location_id
      res.json(postOf(world, product))
    })
    router.delete('/user-garage-sales/products/:id', (req, res) => {
      const { store, product } = ownPost(req)
      // Comparing objects works because ownPost returns the very one from this list.
      store.products = store.products.filter((one) => one !== product)
      world.postNotes.delete(product.id)
      res.json({ success: true })
    })
  },
}
