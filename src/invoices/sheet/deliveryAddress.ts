import { canShare } from '@/core/links/canShare'
import { linkIn, safeHref } from '@/core/links/sitePaths'
import { WHATSAPP_SHARE_URL } from '@/core/settings'
import type { Invoice } from '@/store/orders/orderRecords'
import { mapSearchUrl } from '@/transport/openMap'

/** Where the order went, as text and as a map; null for an order without a delivery. */
export function deliveryAddress({ delivery_info }: Invoice) {
  const address: unknown = delivery_info?.address
  const text = typeof address === 'string' ? address.trim() : ''
  if (!text) return null
  // Often beside the floor and who opens: a map would search for all of it, and find nothing.
  const link = safeHref(linkIn(text))
  const isLink = link === text
  return { text, isLink, mapUrl: link ?? mapSearchUrl(text) }
}

export type DeliveryAddress = NonNullable<ReturnType<typeof deliveryAddress>>

/** Hands the address to another person: through the phone's own sheet, else WhatsApp. */
export async function shareAddress(
  { text, mapUrl }: DeliveryAddress,
  order: string,
  storeName = 'TarvoQOR',
): Promise<void> {
  const message = `Dirección de entrega del pedido ${order} en ${storeName}:\n${text}`
  const address = { text: message, url: mapUrl }
  if (canShare(address)) {
    // Leaving the sheet without a choice counts as a failure there.
    await navigator.share(address).catch(() => undefined)
    return
  }
  const shared = encodeURIComponent(`${message}\n${mapUrl}`)
  window.open(`${WHATSAPP_SHARE_URL}?text=${shared}`, '_blank', 'noopener,noreferrer')
}
