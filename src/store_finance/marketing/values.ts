import { countOf, formatUsd } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import type { NewOgtOffer } from '@/store/orders/orderRecords'
import { offeredPriceUsd } from '@/store/products/offeredPrice'
import { basePriceUsd } from '@/store/products/prices'
import type { Product, StoreLoyaltyConfig, StoreSettings } from '@/store/records'

const DEFAULT_REWARD = 1
const DEFAULT_SHARE_LIMIT = 10

/** The typed number without decimals, if it is at least 1; else `otherwise`. */
const wholeOr = (typed: string, otherwise: number) =>
  positive(Math.trunc(toNumber(typed))) ?? otherwise

export const loyaltyValuesOf = (config: StoreLoyaltyConfig) => ({
  isEnabled: Boolean(config.loyalty_enabled),
  type: config.loyalty_type ?? 'per_order',
  reward: String(positive(config.loyalty_fires_reward) ?? DEFAULT_REWARD),
  shareLimit: String(positive(config.loyalty_share_limit) ?? DEFAULT_SHARE_LIMIT),
})

export const loyaltyUpdateOf = (
  values: ReturnType<typeof loyaltyValuesOf>,
  saved: StoreLoyaltyConfig,
): StoreLoyaltyConfig => ({
  loyalty_enabled: values.isEnabled,
  loyalty_type: values.type,
  loyalty_fires_reward: wholeOr(values.reward, DEFAULT_REWARD),
  loyalty_share_limit: wholeOr(values.shareLimit, DEFAULT_SHARE_LIMIT),
  loyalty_commission_mode: saved.loyalty_commission_mode || 'add',
})

/** A store's marketing plan. An emptied plan is null, and must not be replaced by that under the older name. */
export function planOf(settings: StoreSettings | null | undefined) {
  const { marketingPlan, marketing_plan: plan = marketingPlan } = settings ?? {}
  return typeof plan === 'string'
    ? { text: plan, isJson: false }
    : { text: plan ? JSON.stringify(plan, null, 2) : '', isJson: true }
}

export const EMPTY_OFFER = {
  title: '',
  body: '',
  product_id: '',
  quantity: '1',
  discount_percent: '',
  price_override_usdt: '',
  hero_image_url: '',
  lobby_image_url: '',
}

export const newOfferOf = (draft: typeof EMPTY_OFFER): NewOgtOffer => ({
  title: draft.title.trim(),
  body: draft.body || null,
  hero_image_url: draft.hero_image_url || null,
  lobby_image_url: draft.lobby_image_url || null,
  product_id: draft.product_id,
  quantity: wholeOr(draft.quantity, 1),
  discount_percent: toNumber(draft.discount_percent, null),
  price_override_usdt: toNumber(draft.price_override_usdt, null),
})

/** Says what customers will pay, as a "2x1" without a discount costs the full price. */
export function offeredFor(product: Product | undefined, offer: NewOgtOffer): string | false {
  // Without a price of its own, the product costs what the chosen option does.
  if (!product || !basePriceUsd(product)) return false
  const { quantity } = offer
  return `Pagarán ${formatUsd(offeredPriceUsd(product, offer) * quantity)} por ${countOf(quantity, 'unidad', 'unidades')}.`
}

/** Asks about a price of 0 beside a discount: it gives the goods away, and was probably left by mistake. */
export const questionBefore = ({
  price_override_usdt,
  discount_percent,
}: NewOgtOffer): string | null =>
  price_override_usdt === 0 && discount_percent !== null
    ? 'Con precio 0, tus clientes se lo llevan gratis, sea cual sea el % off. Para dar solo el descuento, deja el precio vacío. ¿Crear la oferta así?'
    : null
