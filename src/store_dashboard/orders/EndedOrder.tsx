import { useQuery } from '@tanstack/react-query'
import { formatInvoiceNumber } from '@/core/format'
import { sameId, type WireId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import { orderQueries } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { hasEnded } from '@/store/orders/orderStatus'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'

/** Says that an order opened from a message has ended, so that another one isn't taken for it. */
export function EndedOrder({
  storeId,
  number,
  active,
  onFind,
}: {
  storeId: WireId
  number: string
  active: readonly Order[]
  onFind: (search: string) => void
}) {
  const { data: order } = useQuery({
    // Read only once, on arrival: staff who end the order here know it.
    queryKey: ['order-of-message', storeId, number],
    queryFn: () => readNow(orderQueries.invoice(storeId, number)),
    staleTime: Infinity,
    gcTime: 0,
  })
  const isListed = active.some(({ invoice_number }) => sameId(invoice_number, number))
  if (!order || !hasEnded(order.status) || isListed) return null
  return (
    <Notice>
      <div className="flex flex-wrap items-center gap-x-3">
        El pedido #{number} ya no está activo.
        <Button
          look="plain"
          size="small"
          className="-my-2 -ml-4"
          onClick={() => onFind(formatInvoiceNumber(number))}
        >
          Ver en el historial
        </Button>
      </div>
    </Notice>
  )
}
