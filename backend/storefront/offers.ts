import { randomUUID } from 'node:crypto'
import { countOf } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { OfferPricing } from '@/store/orders/cartRecords'
import type { OgtOffer, OrderCreateItem, OrderItem } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { basePriceUsd } from '@/store/products/prices'
import { productIn, sellerOf } from '../catalogue/products.ts'
import type { Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredUser, World } from '../server/world.ts'
import { isListed, pricedFor } from '../store/onSale.ts'
import { discountFor } from '../store/register.ts'
import type { NewOrder } from '../store/storedOrder.ts'

interface Claim extends OfferPricing {
  user_id: string
  product_id: string
  quantity: number
}

export interface OffersState {
  /** The terms of each offer in the lobby. An offer without terms has ended. */
  offerTerms: OgtOffer[]
  /** The code of the short link for all offers of a store, by the store's id. */
  offerCodes: Record<string, string>
  /** The product and terms of each claimed offer, by the claim's id. */
  offerClaims: Map<string, Claim>
}

declare module '../server/world.ts' {
  interface World extends OffersState {}
}

export const offersState = (): OffersState => ({
  offerTerms: [
    {
      id: 'offer-cachitos',
      is_active: true,
      product_id: 'espiga-cachito',
      quantity: 2,
      discount_percent: 50,
      body: 'Lleva dos cachitos de jamón y paga uno.\nRecién salidos del horno.',
    },
    {
      id: 'offer-los-roques',
      is_active: true,
      product_id: 'brisa-losroques',
      price_override_usdt: 180,
      body: 'Dos días de playa con vuelo, posada y comidas, al precio de esta temporada.',
    },
  ],
  offerCodes: { [STORES.espiga.id]: '305070' },
  offerClaims: new Map(),
})

/** An offer's terms. It ends when its store ends it, or no longer lists the product. */
export function termsOf({ offers, offerTerms, stores }: World, id: unknown): OgtOffer | undefined {
  const terms = offerTerms.find((one) => sameId(one.id, id as WireId) && one.is_active)
  const shown = offers.find((one) => sameId(one.id, terms?.id))
  const store = stores.find((one) => sameId(one.id, shown?.store_id))
  const product = store?.products.find((one) => sameId(one.id, terms?.product_id))
  return product && isListed(product) ? terms : undefined
}

/** An offer's terms for one buyer. Its fixed price is never above the buyer's price without the offer. */
function termsFor(world: World, id: unknown, buyer: StoredUser | undefined): OgtOffer | undefined {
  const terms = termsOf(world, id)
  const fixed = toNumber(terms?.price_override_usdt, null)
  if (!terms || fixed === null) return terms
  const store = sellerOf(world, terms.product_id)
  const own = pricedFor(productIn(store, terms.product_id), discountFor(world, store.id, buyer))
  return { ...terms, price_override_usdt: Math.min(fixed, basePriceUsd(own)) }
}

const unitsOf = (claimId: WireId, items: readonly (OrderItem | OrderCreateItem)[]) =>
  items.reduce((sum, one) => sum + (one.ogt_claim_id === claimId ? one.quantity : 0), 0)

/**
 * The offer's price for a line that was claimed. Refuses when the offer has ended, or if there are
 * more units than claimed.
 */
export function offerFor(
  world: World,
  { customer, items }: Pick<NewOrder, 'customer' | 'items'>,
  { ogt_claim_id, product_id }: OrderCreateItem,
  name: string,
): OfferPricing | null {
  if (!ogt_claim_id) return null
  const claim = world.offerClaims.get(String(ogt_claim_id))
  const isTheirs = claim?.user_id === customer?.id && sameId(claim?.product_id, product_id)
  if (!claim || !isTheirs || !termsOf(world, claim.offer_id)) {
    return refuse(409, `La oferta de ${name} terminó. Quítala del carrito.`)
  }
  const ordered = world.orders.filter(({ status }) => !isCancelled(status))
  const units = unitsOf(ogt_claim_id, [...items, ...ordered.flatMap((order) => order.items)])
  if (units > claim.quantity) {
    return refuse(
      409,
      `La oferta de ${name} es para ${countOf(claim.quantity, 'unidad', 'unidades')}.`,
    )
  }
  return claim
}

/** Offers, which people open from the lobby or by a code, and claim. */
export const offers: Family = {
  state: offersState,
  routes(router, backend) {
    const { world } = backend
    router.get('/gran-tarvo-offers/resolve', (req, res) => {
      const terms = termsFor(world, req.query.offer_id, backend.visitorOf(req))
      const shown = world.offers.find(({ id }) => id === terms?.id)
      res.json(
        (terms ? { active: true, offer: { ...shown, ...terms } } : { active: false }) satisfies {
          active: boolean
          offer?: OgtOffer
        },
      )
    })

    router.post('/gran-tarvo-offers/:id/claim', (req, res) => {
      const buyer = backend.userOf(req)
      const { product_id, quantity, price_override_usdt, discount_percent } =
        termsFor(world, req.params.id, buyer) ?? refuse(404, 'Esta oferta ya terminó')
      const claim_id = randomUUID()
      world.offerClaims.set(claim_id, {
        offer_id: req.params.id,
        claim_id,
        user_id: buyer.id,
        product_id: String(product_id),
        quantity: toNumber(quantity) || 1,
        unit_price_override_usdt: price_override_usdt,
        discount_percent,
      })
      res.json({ claim_id })
    })
  },
}
