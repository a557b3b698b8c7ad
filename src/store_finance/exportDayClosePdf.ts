/*
 * Builds the PDF of a store's day from records that the caller has already read. The summary
 * table, the completed sales and the cancellations are added in that order, as `ReportPdf` places
 * each below the last, and saving comes at the end. The totals are printed as given and are not
 * added up from the orders.
 */
import { toNumber } from '@/core/numbers'
import type { SalesTotals } from '@/store/money/reportRecords'
import { salesInBs } from '@/store/money/salesInBs'
import type { Order } from '@/store/orders/orderRecords'
import type { Store } from '@/store/records'
import { storeCsvPrefix } from '@/store/storeTraits'
import { dollarsCell, invoiceCell, timeCell, typeCell } from './files/cells'
import { AMOUNT, noSalesRow, ReportPdf } from './files/ReportPdf'

/**
 * The caller splits the orders into completed and cancelled; neither list is filtered here.
 */
interface DayCloseReport {
  store: Store
  /** "2026-12-26" */
  day: string
  vesPerUsdt: number | null
  totals: SalesTotals
  completed: Order[]
  cancelled: Order[]
}

const usd = (amount: unknown) => `${dollarsCell(amount)} USD`
/**
 * The three leading cells that both tables share. The sales add a seller before the amount, so the
 * amount is column 4 there and column 3 among the cancellations.
 */
const ticketOf = (order: Order) => [timeCell(order.created_at), invoiceCell(order), typeCell(order)]

function figuresOf({ totals, vesPerUsdt }: DayCloseReport) {
  // Made a number once, since the estimate below subtracts from it: sales of 500 with a commission
  // of 20 leave 480.
  const sales = toNumber(totals.total_sales_usdt)
  // Null means that there is no equivalent, and the row is then left out instead of showing a
  // zero.
  const inBs = salesInBs(totals, vesPerUsdt)
  return [
    ['Ventas Completadas', usd(sales)],
    ['Tickets Liquidados', toNumber(totals.order_count_completed)],
    ['Tickets Cancelados', toNumber(totals.order_count_cancelled)],
    ['Ticket Promedio', usd(totals.avg_ticket_usdt)],
    ['Comisión Plataforma', usd(totals.commission_usdt)],
    ['Utilidad Estimada', usd(sales - toNumber(totals.commission_usdt))],
    ...(inBs === null
      ? []
      : [
          [
            'Equivalente (BCV/Op)',
            `Bs. ${inBs.toLocaleString('es-VE', { minimumFractionDigits: 2 })}`,
          ],
        ]),
  ]
}

/** Saves a day's figures, sales and cancellations as a PDF. */
export async function exportDayClosePdf(report: DayCloseReport): Promise<void> {
  const { store, day, completed, cancelled } = report
  const pdf = await ReportPdf.begin(store, 'REPORTE DE CIERRE DIARIO')
  pdf.figures('RESUMEN OPERATIVO', { head: ['Métrica', 'Valor'], body: figuresOf(report) })
  const sales = completed.map((order) => [
    ...ticketOf(order),
    order.seller_display_name || order.seller_username || 'S/V',
    dollarsCell(order.total_usdt),
  ])
  // The 5 must match the number of titles in `head`; the placeholder row puts its message in the
  // third column and dashes in the others.
  pdf.table('DETALLE DE VENTAS COMPLETADAS', {
    head: ['Hora', 'Factura', 'Tipo', 'Vendedor', 'Total'],
    body: sales.length > 0 ? sales : [noSalesRow(5)],
    columnStyles: { 4: AMOUNT },
  })
  pdf.cancellations({
    head: ['Hora', 'Factura', 'Tipo', 'Monto'],
    body: cancelled.map((order) => [...ticketOf(order), dollarsCell(order.total_usdt)]),
    columnStyles: { 3: AMOUNT },
  })
  pdf.save(`cierre-del-dia-${storeCsvPrefix(store)}-${day}.pdf`)
}
