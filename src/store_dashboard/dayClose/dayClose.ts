import { formatCount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { CashSession, CashSessionDetail } from '@/store/money/cashRecords'
import type { SalesTotals } from '@/store/money/reportRecords'
import type { Order, OrderHistoryPage, OrderType } from '@/store/orders/orderRecords'
import { isCancelled, isSale, kindOf } from '@/store/orders/orderStatus'

/** The figures of today so far; while the cash box is closed, those of its last shift. */
export interface DayClose {
  shift?: CashSession
  start: string
  end: string
  totals: SalesTotals
}

export interface DayCloseLists {
  completed: Order[]
  cancelled: Order[]
  /** A text for the case that the lists hold fewer orders than the totals count. */
  shortfall?: string
}

export function closeOfShift(listed: CashSession, detail: Partial<CashSessionDetail>): DayClose {
  const { session: shift = listed, summary, orders } = detail
  const sales = toNumber(summary?.total_sales_usdt ?? shift.closing_totals?.usdt)
  const completed = toNumber(summary?.order_count)
  return {
    shift,
    start: shift.opened_at,
    end: shift.closed_at ?? '',
    totals: {
      total_sales_usdt: sales,
      total_sales_bsv: summary?.total_sales_bsv,
      order_count_completed: completed,
      order_count_cancelled: orders?.filter(({ status }) => isCancelled(status)).length ?? 0,
      avg_ticket_usdt: completed && sales / completed,
      commission_usdt: toNumber(summary?.commission_usdt),
    },
  }
}

/** The day's sales and cancellations, oldest first. Unpaid orders are in neither list. */
export function listsOf({ rows, total }: OrderHistoryPage, type?: OrderType): DayCloseLists {
  const orders = rows
    .filter((order) => !type || kindOf(order.type) === type)
    .toSorted((a, b) => Date.parse(a.created_at) - Date.parse(b.created_at))
  return {
    completed: orders.filter(isSale),
    cancelled: orders.filter(({ status }) => isCancelled(status)),
    shortfall:
      total > rows.length
        ? `Las listas abarcan los últimos ${formatCount(rows.length)} de ${formatCount(total)} pedidos del día; los totales y el PDF, el día entero.`
        : undefined,
  }
}
