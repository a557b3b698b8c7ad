import { useEffect } from 'react'
import { noteHeard } from '@/core/screens/news'
import { useIsHidden } from '@/ui/overlays/closeRequests'
import type { Invoice } from './orderRecords'
import { hasEnded, isCancelled } from './orderStatus'

interface OrderNews {
  id: string
  text: string
  isGood: boolean
}

const ARRIVED = 'Pedido entregado'
const newsId = (orderId: string, text: string) => `order:${orderId}:${text}`

/**
 * What of an order can't wait until its buyer looks: they would go on waiting for what never comes, or
 * leave it at the counter or the door. One that was corrected still comes.
 */
export function orderNewsOf(invoice: Invoice): OrderNews | null {
  const { id, status, type, corrected_by, delivery_photo_url, transport_status } = invoice
  const news = (text: string, isGood = true) => ({ id: newsId(id, text), text, isGood })
  if (isCancelled(status)) return corrected_by ? null : news('Pedido cancelado', false)
  // Its store may have ended it before: what lies at the door still waits for its buyer.
  if (delivery_photo_url) return transport_status === 'completed' ? null : news(ARRIVED)
  if (hasEnded(status)) return null
  return status === 'ready' && type !== 'delivery' ? news('Pedido listo') : null
}

/** Says that an order is on screen, as it stands: nobody need be told of it any more. */
export function useOrderInSight(invoice: Invoice): void {
  const isHidden = useIsHidden()
  const id = isHidden ? undefined : orderNewsOf(invoice)?.id
  useEffect(() => {
    if (id) noteHeard(id)
  }, [id])
}

/** Its buyer has just confirmed that it came: nobody need tell them. */
export const noteReceived = (orderId: string): void => noteHeard(newsId(orderId, ARRIVED))
