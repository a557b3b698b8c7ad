import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { type Discounted, discountPercentOf } from '@/store/money/discount'
import { modifierGroups } from '@/store/products/modifierSelection'
import { basePriceUsd, modifierPriceUsd } from '@/store/products/prices'
import { isForTier } from '@/store/products/tiers'
import type { Product, ProductModifier } from '@/store/records'
import { demandsOf } from '@/store/stock/stock'
import { tidyQuantity } from '@/store/stock/stockUnits'
import { isTakenDown } from '../market/garageSeed.ts'
import { cents } from '../server/money.ts'
import { storeInstantOf } from '../server/storeDays.ts'
import type { StoredStore, StoredUser, World } from '../server/world.ts'
import { discountFor, tierOf } from './register.ts'
import { tidiedAway } from './stock.ts'

interface Buyer {
  tier?: WireId
  /** The till also sells what the menu doesn't list. */
  isTill?: boolean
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
  // The till knows whom it sells to, and hides from them what isn't theirs.
  return isTill ? isActive(product) : isListed(product) && isForTier(product, tier)
}

/** What a store has, by id: thousands of products may each look up what their options are made from. */
type Larder = ReadonlyMap<string, Product>
export const larderOf = (store: Pick<StoredStore, 'products' | 'archived'>): Larder =>
  new Map([...tidiedAway(store), ...store.products].map((product) => [String(product.id), product]))

/** How many units of a product can be made with an option, by what that is linked to. */
function unitsWith(larder: Larder, product: Product, option: ProductModifier): number {
  const linked = larder.get(String(option.linked_product_id))
  const one = { product_id: product.id, quantity: 1, modifiers: [option] }
  const [demand] = linked ? demandsOf([linked], [one], []) : []
  return demand ? Math.floor(tidyQuantity(Math.max(0, demand.left) / demand.units)) : Infinity
}

/** Lists of options of which each unit takes one: a variant of any group, and what can't be left out. */
function neededOptions(product: Product): ProductModifier[][] {
  const groups = modifierGroups(product)
  const variants = groups.flatMap(({ isCounted, options }) => (isCounted ? options : []))
  const others = groups.filter(({ isCounted, kind }) => !isCounted && kind !== 'extras')
  return [variants, ...others.map(({ options }) => options)].filter(({ length }) => length > 0)
}

/**
 * The options that can still be made: who chose another would be refused once they have paid. Where one
 * must be chosen the last one stays, or the product would be sold without any, or for nothing.
 */
function optionsLeft(larder: Larder, product: Product): Product['modifiers'] {
  if (product.has_modifiers === false) return []
  const isLeft = (option: ProductModifier) => unitsWith(larder, product, option) > 0
  if (!product.modifiers || product.modifiers.every(isLeft)) return product.modifiers
  const only = neededOptions(product).flatMap((options) => {
    const left = options.filter(isLeft)
    return left.length > 1 ? [] : (left[0] ?? options.at(-1)!)
  })
  return (
    product.modifiers
      .filter((option) => only.includes(option) || isLeft(option))
      // Alone, one that costs something would look like an extra.
      .map((option) => (only.includes(option) ? { ...option, is_required: true } : option))
  )
}

/** How many can be made, where what must be chosen all comes from the same goods. */
function mostUnits(larder: Larder, product: Product): number {
  const most = neededOptions(product).map((options) => {
    const goods = new Set(options.map(({ linked_product_id }) => linked_product_id))
    const units = options.map((option) => unitsWith(larder, product, option))
    return goods.size === 1 ? Math.max(...units) : Infinity
  })
  return Math.min(...most)
}

/** Whose a piece on consignment is concerns its store alone. */
const WITHOUT_OWNERS = {
  conjunto_users: undefined,
  conjunto_user_id: undefined,
  conjunto_user_name: undefined,
}

/** As the shop has it: with the options that can still be made, and as many as there can be of it. */
export function asInShop(larder: Larder, stored: Product): Product {
  const product = { ...stored, ...WITHOUT_OWNERS, modifiers: optionsLeft(larder, stored) }
  // Mangoes by weight run out with the mangoes.
  const most = mostUnits(larder, product)
  if (most === Infinity) return product
  const stock = Math.min(toNumber(product.stock, Infinity), most)
  // Services run out by nothing else: a screen can't be changed without a new one.
  return { ...product, stock, ...(most === 0 && { product_type: 'product' as const }) }
}

/** What a store offers somebody. Options that are switched off stay in the store's own records. */
export function onSale(store: StoredStore, buyer: Buyer = {}): Product[] {
  const larder = larderOf(store)
  return store.products
    .filter((product) => isOffered(product, buyer))
    .map((product) =>
      // A table may still get what the till counts as gone.
      buyer.isTill
        ? { ...product, modifiers: optionsLeft(larder, product) }
        : asInShop(larder, product),
    )
}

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
  if (isTakenDown(world, store)) return []
  const discount = discountFor(world, store.id, buyer)
  return onSale(store, { tier: tierOf(world, store.id, buyer) }).map((product) =>
    pricedFor(product, discount),
  )
}
