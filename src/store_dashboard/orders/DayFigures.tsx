import { useQuery } from '@tanstack/react-query'
import { countOf, formatCount, formatUsd } from '@/core/format'
import { toCents } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'
import { isSale } from '@/store/orders/orderStatus'
import { FigureCard, figureOf } from '@/ui/FigureCard'
import type { Read } from '@/ui/lists/Loaded'
import { salesOfTodayQuery } from './queries'

const sumOf = (orders: Order[]) =>
  formatUsd(orders.reduce((cents, { total_usdt }) => cents + toCents(total_usdt), 0) / 100)

/** The history lists the paid orders that were cancelled too; the sum leaves them out. */
function salesNote(paid: Order[]): string {
  const sold = paid.filter(isSale).length
  const leftOut = sold < paid.length ? `, sin ${countOf(paid.length - sold, 'anulado')}` : ''
  return countOf(sold, 'pedido cobrado', 'pedidos cobrados') + leftOut
}

/** How the day stands. Each figure leads to the rows that it counts. */
export function DayFigures({
  storeId,
  active,
  onSales,
  onActive,
}: {
  storeId: WireId
  active: Read<Order[]>
  onSales: () => void
  onActive: () => void
}) {
  const sales = useQuery(salesOfTodayQuery(storeId))
  return (
    <FigureCard
      figures={[
        {
          label: 'Ventas de hoy',
          onPress: () => {
            if (sales.isError) void sales.refetch()
            onSales()
          },
          ...figureOf(sales, (orders) => ({
            value: sumOf(orders.filter(isSale)),
            note: sales.isError ? 'No se pudo actualizar' : salesNote(orders),
          })),
        },
        {
          label: 'Pedidos abiertos',
          onPress: onActive,
          ...figureOf(active, (orders) => ({
            value: formatCount(orders.length),
            note: `${formatCount(orders.filter(({ status }) => status === 'pending').length)} por aceptar`,
          })),
        },
        {
          label: 'Sin pagar',
          onPress: onActive,
          ...figureOf(active, (orders) => {
            const unpaid = orders.filter(({ payment_status }) => payment_status === 'unpaid')
            return {
              value: sumOf(unpaid),
              note: countOf(unpaid.length, 'pedido abierto', 'pedidos abiertos'),
              colour: unpaid.length > 0 ? 'text-coin' : undefined,
            }
          }),
        },
      ]}
    />
  )
}
