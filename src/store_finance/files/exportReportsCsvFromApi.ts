/*
 * Reads a period's reports and orders, then writes them as CSV files. The reads run together and
 * must all succeed before the first save; the saves then run one by one through the local `save`,
 * which turns records into titled cells. Each file is described by a map from column title to cell
 * function, so titles, order and content are changed in one place.
 */
import { instantsInVenezuela, storeClock } from '@/core/dates/venezuela'
import { downloadCsvInTurn } from '@/core/files/csv'
import { toAmountText, toNumber } from '@/core/numbers'
import type { ReportFilter } from '@/store/money/reportRecords'
import { salesReports } from '@/store/money/salesReports'
import { readAllOrders } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import type { Store } from '@/store/records'
import { storeCsvPrefix } from '@/store/storeTraits'
import { dateCell, momentCell, percentCell, typeCell } from './cells'
import { paymentCell } from './payments'

/** Only rows that count as sales read "PAGADO", so that they add up to the totals in the other files. */
function stateCell({ status, payment_status }: Order): string {
  // Cancellation is checked first, so an order that was paid and later cancelled reads "ANULADO"
  // and not "PAGADO".
  if (isCancelled(status)) return 'ANULADO'
  return payment_status === 'paid' ? 'PAGADO' : 'PENDIENTE'
}

/** Saves a period's reports as five files. If a read fails, none is saved. */
export async function exportReportsCsvFromApi({
  store,
  reportInterval,
  filter,
}: {
  store: Store
  reportInterval: string
  filter: ReportFilter
}): Promise<void> {
  // Stops before any request is sent, since each read below needs the id.
  if (!store.id) throw new Error('Datos insuficientes para exportar reportes')
  // `Promise.all` rejects as soon as one read does, so the saves below are not reached with
  // partial data. The results are matched by position, so the names and the calls must keep the
  // same order.
  const [{ totals }, series, sellers, products, orders] = await Promise.all([
    salesReports.kpi(store.id, filter),
    salesReports.overview(store.id, { interval: reportInterval, ...filter }),
    salesReports.bySeller(store.id, filter),
    salesReports.byProduct(store.id, filter),
    // The reports take plain days of the store; the orders need instants.
    readAllOrders(store.id, instantsInVenezuela(filter)),
  ])

  // Calls each column's function with the row: `SKU` with a product whose `product_sku` is "A1"
  // gives `{ SKU: 'A1' }`. The titles are also passed on their own, because an empty list has no
  // row to take them from.
  const save = <Row>(name: string, rows: Row[], columns: Record<string, (row: Row) => unknown>) =>
    downloadCsvInTurn(
      rows.map((row) =>
        Object.fromEntries(Object.entries(columns).map(([title, cell]) => [title, cell(row)])),
      ),
      { fileName: `reporte-${name}-${storeCsvPrefix(store)}.csv`, columns: Object.keys(columns) },
    )

  // A file of one row. Missing totals become an empty record, so the row is still written, with
  // the store and the period filled in.
  await save('kpis', [totals ?? {}], {
    Tienda: () => store.name,
    Periodo: () => reportInterval,
    'Tipo de Orden': () => filter.type ?? 'todos',
    'Ventas Totales (USD)': (row) => toAmountText(row.total_sales_usdt),
    'Pedidos Completados': (row) => toNumber(row.order_count_completed),
    'Pedidos Cancelados': (row) => toNumber(row.order_count_cancelled),
    'Ticket Promedio (USD)': (row) => toAmountText(row.avg_ticket_usdt),
    'Comisión Plataforma (USD)': (row) => toAmountText(row.commission_usdt),
    '% Completitud': (row) => percentCell(row.completion_rate),
  })
  // The bucket goes through `storeClock` first because `dateCell` itself names no time zone.
  await save('resumen-temporal', series, {
    'Fecha/Periodo': (row) => dateCell(storeClock(row.bucket)),
    'Cantidad de Ordenes': (row) => row.order_count,
    'Ventas (USD)': (row) => toAmountText(row.total_usdt),
    'Comisión (USD)': (row) => toAmountText(row.commission_usdt),
  })
  await save('ventas-vendedor', sellers, {
    Vendedor: (row) => row.seller_display_name,
    Usuario: (row) => row.seller_username,
    'Pedidos Realizados': (row) => row.order_count,
    'Total Ventas (USD)': (row) => toAmountText(row.total_usdt),
    'Comisión Plataforma (USD)': (row) => toAmountText(row.commission_usdt),
  })
  // The margin is read as a fraction, so 0.25 is written "25.0%".
  await save('ventas-producto', products, {
    Producto: (row) => row.product_name,
    SKU: (row) => row.product_sku,
    'Unidades Vendidas': (row) => row.units_sold,
    'Venta Bruta (USD)': (row) => toAmountText(row.gross_usdt),
    'Costo Total (USD)': (row) => toAmountText(row.cost_usdt),
    'Utilidad (USD)': (row) => toAmountText(row.profit_usdt),
    'Margen (%)': (row) => percentCell(row.profit_margin),
  })
  // `typeCell`, `stateCell` and `paymentCell` take the whole order, so they stand here without a
  // wrapper. An invoice number of 42 is padded to "0000042", and a missing one gives a dash.
  await save('historial-ventas', orders, {
    'Fecha y Hora': (row) => momentCell(row.created_at),
    'N° Factura': (row) => (row.invoice_number ? String(row.invoice_number).padStart(7, '0') : '-'),
    Cliente: (row) => row.customer_name || 'Consumidor Final',
    'ID/CI': (row) => row.customer_ci || '-',
    'Tipo de Orden': typeCell,
    'Estado Pago': stateCell,
    'Total (USD)': (row) => toAmountText(row.total_usdt),
    'Atendido por': (row) => row.seller_display_name || row.seller_username || '-',
    'Estado Delivery': (row) => row.transport_status || 'N/A',
    Pago: paymentCell,
  })
}
