/*
 * Sums up the day in three pressable figures: sales of today, open orders and money still unpaid.
 * The open orders come from the parent, while today's paid orders and the owed ones are read here.
 * Each figure is built from its read by figureOf, and the unpaid one nests two of them because it
 * needs both lists at once. Amounts are added in cents and formatted at the end.
 */
import { useQuery } from '@tanstack/react-query'
import { useToday } from '@/core/dates/countdown'
import { dayNote } from '@/core/dates/venezuela'
import { countOf, formatCount, formatUsd } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { leftToPay } from '@/store/orders/orderMoney'
import type { Order } from '@/store/orders/orderRecords'
import { awaitsAcceptance, isSale } from '@/store/orders/orderStatus'
import { FigureCard, figureOf } from '@/ui/FigureCard'
import type { Read } from '@/ui/lists/Loaded'
import { isOwed, owedOrdersQuery, salesOfDayQuery } from './queries'

/**
 * Adding whole cents avoids the drift of decimal fractions: 1.10 and 2.20 become 110 + 220 = 330,
 * shown as 3.30. Without a second argument it adds the order totals.
 */
const sumOf = (orders: Order[], amountOf = ({ total_usdt }: Order) => toNumber(total_usdt)) =>
  formatUsd(orders.reduce((cents, order) => cents + toCents(amountOf(order)), 0) / 100)

/**
 * Explains the day's sum: it leaves out paid orders that were cancelled, which the history still lists. An
 * order of an earlier day that is paid today counts on its own day, as in the reports.
 */
function salesNote(paid: Order[]): string {
  // With five paid orders of which one is no sale, sold is 4 and the note mentions the 1 left out.
  // If all five are sales, that part stays empty.
  const sold = paid.filter(isSale).length
  const leftOut = sold < paid.length ? `, sin ${countOf(paid.length - sold, 'anulado')}` : ''
  const text = countOf(sold, 'pedido de hoy cobrado', 'pedidos de hoy cobrados') + leftOut
  return [text, dayNote()].filter(Boolean).join('. ')
}

const debtNote = (open: Order[], handedOver: Order[]) =>
  handedOver.length > 0
    ? `${countOf(open.length, 'abierto')}, ${countOf(handedOver.length, 'entregado')}`
    : countOf(open.length, 'pedido abierto', 'pedidos abiertos')

/** The day's figures. Each one leads to the rows that it counts. */
export function DayFigures({
  storeId,
  active,
  onSales,
  onActive,
  onUnpaid,
}: {
  storeId: WireId
  active: Read<Order[]>
  onSales: () => void
  onActive: () => void
  onUnpaid: () => void
}) {
  // The day is part of the query, so a new day asks for its own sales.
  const sales = useQuery(salesOfDayQuery(storeId, useToday()))
  const owed = useQuery(owedOrdersQuery(storeId))
  return (
    <FigureCard
      figures={[
        {
          label: 'Ventas de hoy',
          // After a failed read the press also tries again, and it leads to the history without
          // waiting for the answer.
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
            note: `${formatCount(orders.filter(awaitsAcceptance).length)} por aceptar`,
          })),
        },
        {
          label: 'Sin pagar',
          onPress: onUnpaid,
          ...figureOf(active, (orders) =>
            figureOf(owed, (handedOver) => {
              // Orders that isOwed accepts are left to the second list, otherwise one found in
              // both would be added twice.
              const open = orders.filter(
                (order) => order.payment_status === 'unpaid' && !isOwed(order),
              )
              const unpaid = [...open, ...handedOver]
              // Adds what is left to pay instead of the totals, so a part already paid doesn't
              // count as debt.
              return {
                value: sumOf(unpaid, leftToPay),
                note: debtNote(open, handedOver),
                colour: unpaid.length > 0 ? 'text-coin' : undefined,
              }
            }),
          ),
        },
      ]}
    />
  )
}
