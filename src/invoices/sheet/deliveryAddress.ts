import { canShare } from '@/core/links/canShare'
import { linkIn, safeHref } from '@/core/links/sitePaths'
import { WHATSAPP_SHARE_URL } from '@/core/settings'
import type { Invoice } from '@/store/orders/orderRecords'
import { mapSearchUrl } from '@/transport/openMap'

/** The address of a delivery as text and on a map; null for an order without one. */
export function deliveryAddress({ delivery_info }: Invoice) {
  const address: unknown = delivery_info?.address
  const text = typeof address === 'string' ? address.trim() : ''
  if (!text) return null
  // Only the link is opened: with the text around it, such as the floor, a map would find nothing.
  const link = safeHref(linkIn(text))
  const isLink = link === text
  return { text, isLink, mapUrl: link ?? mapSearchUrl(text) }
}

export type DeliveryAddress = NonNullable<ReturnType<typeof deliveryAddress>>

/** Shares the address through the phone's own sheet, else by WhatsApp. */
export async function shareAddress(
  { text, mapUrl }: DeliveryAddress,
  order: string,
  storeName = 'TarvoQOR',
): Promise<void> {
  const message = `Dirección de entrega del pedido ${order} en ${storeName}:\n${text}`
  const address = { text: message, url: mapUrl }
  if (canShare(address)) {
    // Closing the sheet without a choice counts as a failure, and is ignored.
    await navigator.share(address).catch(() => undefined)
    return
  }
  const shared = encodeURIComponent(`${message}\n${mapUrl}`)
  window.open(`${WHATSAPP_SHARE_URL}?text=${shared}`, '_blank', 'noopener,noreferrer')
}
