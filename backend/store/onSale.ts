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
  /** The till also sells products that the menu doesn't list. */
  isTill?: boolean
}

/** Whether a trip's time has passed. It is stored as the store's local time. */
export const isPast = (moment: string | null | undefined) =>
  Date.parse(storeInstantOf(moment) ?? '') <= Date.now()

/** Whether a product can be bought at all: a trip can't once it has left or its bookings have closed. */
export function isActive({ is_active, travel_plan_details: plan }: Product): boolean {
  const isClosed = isPast(plan?.departure_at) || isPast(plan?.booking_deadline)
  return is_active !== false && plan?.is_active !== false && !isClosed
}

/** Whether the shop shows a product to the customers that it is meant for. */
export const isListed = (product: Product): boolean =>
  isActive(product) &&
  product.is_menu_item !== false &&
  product.travel_plan_details?.is_public_visible !== false

function isOffered(product: Product, { tier, isTill }: Buyer): boolean {
  // The till lists all: it knows its customer, and itself hides products of other tiers.
  return isTill ? isActive(product) : isListed(product) && isForTier(product, tier)
}

/** A store's products by id. A map, as thousands of products may look up what their options are made from. */
type Larder = ReadonlyMap<string, Product>
export const larderOf = (store: Pick<StoredStore, 'products' | 'archived'>): Larder =>
  new Map([...tidiedAway(store), ...store.products].map((product) => [String(product.id), product]))

/** How many units of a product can be made with an option, by the stock of the product linked to it. */
function unitsWith(larder: Larder, product: Product, option: ProductModifier): number {
  const linked = larder.get(String(option.linked_product_id))
  const one = { product_id: product.id, quantity: 1, modifiers: [option] }
  const [demand] = linked ? demandsOf([linked], [one], []) : []
  return demand ? Math.floor(tidyQuantity(Math.max(0, demand.left) / demand.units)) : Infinity
}

/** The lists of options from which each unit needs one: variants, and groups where one must be chosen. */
function neededOptions(product: Product): ProductModifier[][] {
  const groups = modifierGroups(product)
  const variants = groups.flatMap(({ isCounted, options }) => (isCounted ? options : []))
  const others = groups.filter(({ isCounted, kind }) => !isCounted && kind !== 'extras')
  return [variants, ...others.map(({ options }) => options)].filter(({ length }) => length > 0)
}

/**
 * The options that can still be made; any other would be refused after the buyer has paid. Where
 * one must be chosen the last one stays, or the product would be sold without it, or for nothing.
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
      // The last option is marked as required: alone, one that costs something would look like an extra.
      .map((option) => (only.includes(option) ? { ...option, is_required: true } : option))
  )
}

/** How many units can be made, where all options of a required choice use the same goods. */
function mostUnits(larder: Larder, product: Product): number {
  const most = neededOptions(product).map((options) => {
    const goods = new Set(options.map(({ linked_product_id }) => linked_product_id))
    const units = options.map((option) => unitsWith(larder, product, option))
    return goods.size === 1 ? Math.max(...units) : Infinity
  })
  return Math.min(...most)
}

/** The owners of a piece on consignment are shown to its store alone. */
const WITHOUT_OWNERS = {
  conjunto_users: undefined,
  conjunto_user_id: undefined,
  conjunto_user_name: undefined,
}

/** A product as the shop shows it: with the options and the number of units that can still be made. */
export function asInShop(larder: Larder, stored: Product): Product {
  const product = { ...stored, ...WITHOUT_OWNERS, modifiers: optionsLeft(larder, stored) }
  // Mangoes sold by weight run out with the stock of mangoes.
  const most = mostUnits(larder, product)
  if (most === Infinity) return product
  const stock = Math.min(toNumber(product.stock, Infinity), most)
  // A service runs out only when its goods do: no screen repair without a screen. It is then shown
  // as a product that is sold out.
  return { ...product, stock, ...(most === 0 && { product_type: 'product' as const }) }
}

/** What a store offers a buyer. Options that are switched off stay in the store's own records. */
export function onSale(store: StoredStore, buyer: Buyer = {}): Product[] {
  const larder = larderOf(store)
  return store.products
    .filter((product) => isOffered(product, buyer))
    .map((product) =>
      // The till shows uncounted stock: a table may still get a dish that counts as sold out.
      buyer.isTill
        ? { ...product, modifiers: optionsLeft(larder, product) }
        : asInShop(larder, product),
    )
}

/**
 * A product at one customer's prices. The shop adds up these prices, so they include the discount;
 * the till takes the discount off the whole sale instead.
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

/** What a store offers a buyer in its shop and in the market, at the buyer's own prices. */
export function offeredTo(world: World, store: StoredStore, buyer?: StoredUser): Product[] {
  if (isTakenDown(world, store)) return []
  const discount = discountFor(world, store.id, buyer)
  return onSale(store, { tier: tierOf(world, store.id, buyer) }).map((product) =>
    pricedFor(product, discount),
  )
}
