/*
 * Stores offers as pairs of records with one id: what the lobby shows in world.offers, and the
 * terms in world.offerTerms. Reading joins the two again. The routes create an offer or switch it
 * on and off, then point the store's short link to the right offer, answer, and last compare
 * prices for the product's joint owners. That order matters, as both the link and the comparison
 * read the offers as they stand after the change.
 */
import { randomUUID } from 'node:crypto'
import { sameId } from '@/core/wire'
import type { LobbyOffer } from '@/shell/records'
import type { NewOgtOffer, OgtOffer, StoreOffers } from '@/store/orders/orderRecords'
import { hasDashboardAccess } from '@/store/people/staffRights'
import { offeredPriceUsd } from '@/store/products/offeredPrice'
import { basePriceUsd } from '@/store/products/prices'
import { productIn } from '../catalogue/products.ts'
import type { Backend, Family } from '../server/backend.ts'
import { keepPicture } from '../server/pictures.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredStore, StoredUser, World } from '../server/world.ts'
import { tellOfLowerPrice } from '../store/tellJointOwners.ts'
import { shortCodeFor } from '../storefront/shortLinks.ts'

/** Newest first. */
export const offersWhere = (
  { offers, offerTerms }: World,
  fits: (shown: LobbyOffer) => boolean,
): OgtOffer[] =>
  offerTerms.flatMap((terms) => {
    // Terms without a matching shown record are skipped. Where both records have a field, the one
    // from the terms wins.
    const shown = offers.find(({ id }) => id === terms.id)
    return shown && fits(shown) ? [{ ...shown, ...terms }] : []
  })

/** A store's own offers, without those that the platform makes for its products. */
const offersOf = (world: World, store: StoredStore) =>
  offersWhere(world, ({ scope, store_id }) => scope !== 'mavo' && sameId(store_id, store.id))

/** Adds an offer for one of the store's products, and gives its id. */
export function addOffer(
  world: World,
  { id: storeId, slug, name }: StoredStore,
  /** Whether the store or the platform's owner makes it. */
  scope: 'store' | 'mavo',
  texts: Pick<NewOgtOffer, 'title' | 'body' | 'hero_image_url' | 'lobby_image_url'>,
  terms: Omit<OgtOffer, 'id'>,
): string {
  const [hero_image_url, lobby_image_url] = [texts.hero_image_url, texts.lobby_image_url].map(
    (picture) => (picture ? keepPicture(world, picture) : undefined),
  )
  // Both records need this same id, since offersWhere joins them by it.
  const id = randomUUID()
  // Adding at the front of both lists is what keeps offers newest first.
  world.offers.unshift({
    id,
    title: texts.title,
    lobby_image_url,
    scope,
    store_id: String(storeId),
    store_slug: slug,
    store_name: name,
  })
  // The terms are spread last, so a caller may pass is_active: false to override the default.
  world.offerTerms.unshift({
    id,
    is_active: true,
    body: texts.body ?? undefined,
    hero_image_url,
    ...terms,
  })
  return id
}

/**
 * Points the store's printed code to its newest active offer. Without one, it leads to an offer
 * that has ended.
 */
function pointShortLink(world: World, store: StoredStore): void {
  const offers = offersOf(world, store)
  // The store needs at least one offer of its own here. Both callers ensure it: one has just added
  // an offer, the other has just switched one. With C off, B on and A on, newest first, the link
  // leads to B; with all three off, to C.
  const { id } = offers.find(({ is_active }) => is_active) ?? offers[0]!
  const link = {
    target_url: `/store/${store.slug}?offer_id=${id}`,
    metadata: {
      type: 'gran_tarvo_offer',
      offer_id: String(id),
      scope: 'store',
      store_id: String(store.id),
    },
  }
  // The code is made once and then reused with a new target, so a code already printed keeps
  // working.
  world.shortLinks.set((world.offerCodes[store.id] ??= shortCodeFor(world, link)), link)
}

/**
 * Tells the joint owners of a product when an offer lowers its price, as they earn less. The lowest
 * of all its active offers counts.
 */
function tellOfOffer(backend: Backend, store: StoredStore, offer: OgtOffer, by: StoredUser): void {
  const product = store.products.find(({ id }) => sameId(id, offer.product_id))
  if (!product) return
  const others = offersOf(backend.world, store).filter(
    ({ id, is_active, product_id }) =>
      is_active && id !== offer.id && sameId(product_id, product.id),
  )
  // Gives a copy of the product at its lowest price, leaving the stored one unchanged. Without
  // offers that is the base price.
  const soldAt = (offers: OgtOffer[]) => {
    const prices = offers.map((one) => offeredPriceUsd(product, one))
    return { ...product, price_usdt: Math.min(basePriceUsd(product), ...prices) }
  }
  const [usual, offered] = [soldAt(others), soldAt([...others, offer])]
  // The offer must already carry its new state. With a base price of 10, another offer at 8 and
  // this one at 7, switching it on goes from 8 to 7, and switching it off from 7 to 8. If this one
  // came to 9, both sides would be 8.
  const [before, now] = offer.is_active ? [usual, offered] : [offered, usual]
  tellOfLowerPrice(backend, store, before, now, by)
}

/** How a store makes its offers, and switches them on and off. */
export const storeOffers: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/gran-tarvo-offers/store/:id', (req, res) => {
      backend.staffOf(req, req.params.id)
      // There is no code until the store's first own offer has been pointed to, so the link is
      // null before that.
      const code = world.offerCodes[req.params.id]
      res.json({
        offers: offersOf(world, backend.storeOf(req.params.id)),
        short_link: code ? { short_url: `${req.protocol}://${req.host}/${code}` } : null,
      } satisfies StoreOffers)
    })

    router.post('/gran-tarvo-offers/store/:id', (req, res) => {
      const editor = backend.staffOf(req, req.params.id, hasDashboardAccess)
      const store = backend.storeOf(req.params.id)
      const offer = req.body as NewOgtOffer
      const { title, quantity, discount_percent, price_override_usdt } = offer
      if (!title) return refuse(400, 'La oferta necesita un título')
      // A missing discount counts as 0, and both 0 and 100 are allowed.
      const discount = discount_percent ?? 0
      if (discount < 0 || discount > 100) return refuse(400, 'El descuento va de 0 a 100')
      if ((price_override_usdt ?? 0) < 0) return refuse(400, 'Precio inválido')
      const product = productIn(store, offer.product_id)
      // The terms leave out is_active, so addOffer makes the offer active at once.
      const terms = { product_id: product.id, quantity, discount_percent, price_override_usdt }
      const id = addOffer(world, store, 'store', offer, terms)
      pointShortLink(world, store)
      res.json({ id })
      tellOfOffer(backend, store, { id, ...terms, is_active: true }, editor)
    })

    router.patch('/gran-tarvo-offers/:id', (req, res) => {
      const terms = world.offerTerms.find(({ id }) => id === req.params.id)
      const shown = world.offers.find(({ id }) => id === req.params.id)
      // The offer is looked up before the rights are checked, because its scope and store decide
      // whose rights count.
      if (!terms || !shown?.store_id) return refuse(404, 'Oferta no encontrada')
      const isGlobal = shown.scope === 'mavo'
      const editor = isGlobal
        ? backend.adminOf(req)
        : backend.staffOf(req, shown.store_id, hasDashboardAccess)
      const store = backend.storeOf(shown.store_id)
      const wasActive = terms.is_active
      // Anything but a literal true switches the offer off, a missing value included.
      terms.is_active = (req.body as Partial<OgtOffer>).is_active === true
      // The store's code never leads to the platform's offers, so switching one leaves the link
      // alone.
      if (!isGlobal) pointShortLink(world, store)
      res.json({ success: true })
      // Repeating the present state changes no price, so nobody needs to be told.
      if (terms.is_active !== wasActive) tellOfOffer(backend, store, terms, editor)
    })
  },
}
