/*
 * Builds what is needed to share a product: its link, a message, both together, and ready
 * addresses for WhatsApp and Telegram. One price feeds the message and the separate price text, so
 * the two agree.
 */
import { formatAmount, formatUsd } from '@/core/format'
import { productShareUrl } from '@/core/links/links'
import { TELEGRAM_SHARE_URL, WHATSAPP_SHARE_URL } from '@/core/settings'
import { onePressOf } from '@/options/whatIsMissing'
import type { Product, Store } from '@/store/records'

const LONGEST_DESCRIPTION = 100

/** Cut by characters, not by code units: half an emoji can't stand in a link. */
function shorten(text: string): string {
  // Array.from splits by code point, so a surrogate pair counts as one entry.
  const characters = Array.from(text)
  return characters.length > LONGEST_DESCRIPTION
    ? `${characters.slice(0, LONGEST_DESCRIPTION).join('')}...`
    : text
}

/** The texts that go with a product's shared link. */
export function shareTexts(
  product: Product,
  store: Pick<Store, 'slug' | 'name'>,
  referrerCode: string | null | undefined,
) {
  // An absent, empty or numeric zero list price falls through to the price from onePressOf.
  const price = product.list_price_usdt || onePressOf(product).priceUsd
  const link = productShareUrl(store.slug, product.id, referrerCode)
  const message = [
    `¡Mira este producto en ${store.name}!`,
    `🛍️ ${product.name}\n💰 ${formatAmount(price)} USD`,
    shorten(product.description ?? ''),
  ].join('\n\n')
  const text = `${link}\n\n${message}`
  // WhatsApp takes a single text, so the link is inside it. Telegram takes the link as its own
  // parameter and gets the message without it, or the link would appear twice.
  return {
    link,
    message,
    text,
    price: `${formatUsd(price)} USD`,
    whatsapp: `${WHATSAPP_SHARE_URL}?text=${encodeURIComponent(text)}`,
    telegram: `${TELEGRAM_SHARE_URL}?url=${encodeURIComponent(link)}&text=${encodeURIComponent(message)}`,
  }
}
