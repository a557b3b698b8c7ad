import { sameId, type WireId } from '@/core/wire'
import { type Discounted, discountPercentOf } from '@/store/money/discount'
import { basePriceUsd, modifierPriceUsd } from '@/store/products/prices'
import type { Product } from '@/store/records'
import { cents } from '../server/money.ts'
import { storeInstantOf } from '../server/storeDays.ts'
import type { StoredStore, StoredUser, World } from '../server/world.ts'
import { discountFor, tierOf } from './register.ts'

interface Buyer {
  tier?: WireId
  /** The till also sells what the menu doesn't list. */
  isTill?: boolean
}

function isForTier({ assigned_tiers }: Product, tier: WireId | undefined): boolean {
  const rules = assigned_tiers ?? []
  const isNamed = rules.some(({ tier_id }) => sameId(tier_id, tier))
  return rules.some(({ mode }) => mode === 'include') ? isNamed : !isNamed
}

/** A trip's times are kept as its store typed them. */
export const isPast = (moment: string | null | undefined) =>
  Date.parse(storeInstantOf(moment) ?? '') <= Date.now()

/** Whether it can be bought at all: no trip that has left, or that takes no more bookings. */
export function isActive({ is_active, travel_plan_details: plan }: Product): boolean {
  const isClosed = isPast(plan?.departure_at) || isPast(plan?.booking_deadline)
  return is_active !== false && plan?.is_active !== false && !isClosed
}

/** Whether the shop shows it, to whom it is meant for. */
export const isListed = (product: Product): boolean =>
  isActive(product) &&
  product.is_menu_item !== false &&
  product.travel_plan_details?.is_public_visible !== false

function isOffered(product: Product, { tier, isTill }: Buyer): boolean {
  if (!isTill) return isListed(product) && isForTier(product, tier)
  return isActive(product) && (!product.tier_visibility_affects_pos || isForTier(product, tier))
}

/** What a store offers somebody. Options that are switched off stay in the store's own records. */
export const onSale = ({ products }: StoredStore, buyer: Buyer = {}): Product[] =>
  products
    .filter((product) => isOffered(product, buyer))
    .map((product) => (product.has_modifiers === false ? { ...product, modifiers: [] } : product))

/**
 * At the prices of one customer. The shop adds up what it reads, so their discount is in there; the
 * till takes it off the whole sale.
 */
export function pricedFor(product: Product, customer: Discounted | undefined): Product {
  const percent = discountPercentOf(customer)
  if (percent === 0) return product
  const discounted = (price: number) => cents(price * (1 - percent / 100))
  return {
    ...product,
    price: undefined,
    price_usdt: discounted(basePriceUsd(product)),
    list_price_usdt: basePriceUsd(product),
    modifiers: product.modifiers?.map((option) => ({
      ...option,
      price_adjustment_usdt: discounted(modifierPriceUsd(option)),
    })),
  }
}

/** What a store offers somebody in its shop and in the market, at the prices that it charges them. */
export function offeredTo(world: World, store: StoredStore, buyer?: StoredUser): Product[] {
  const discount = discountFor(world, store.id, buyer)
  return onSale(store, { tier: tierOf(world, store.id, buyer) }).map((product) =>
    pricedFor(product, discount),
  )
}
