/*
 * Shows the day close in a dialog, with its totals above the orders behind them, and saves it as a
 * PDF. The caller reads both parts and passes them in, so totals and lists can load or fail
 * separately. The PDF takes one of two ways: a closed shift has a report that is fetched by the
 * shift's id, while the day so far is put together here from the totals and lists on screen. Only
 * that second way may have to read orders again, when the lists on screen fall short of the day.
 */
import { Download } from 'lucide-react'
import { Link } from 'react-router'
import { dayOf } from '@/core/dates/dayRange'
import { useExport } from '@/core/files/useExport'
import {
  formatAmount,
  formatBs,
  formatCount,
  formatDate,
  formatInvoiceNumber,
  formatTime,
} from '@/core/format'
import { isInApp } from '@/core/inApp'
import { paths } from '@/core/links/paths'
import { showWayToFile } from '@/core/net/downloadFile'
import { toNumber } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { loadCode } from '@/core/screens/loadCode'
import type { Dashboard, DashboardTabProps } from '@/store/dashboard'
import { cashBox } from '@/store/money/cashQueries'
import { salesInBs } from '@/store/money/salesInBs'
import { bsRateOf } from '@/store/orders/bsRate'
import { readAllOrders } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { orderTypeLabel, REPORT_TYPES } from '@/store/orders/orderStatus'
import { storeCsvPrefix } from '@/store/storeTraits'
import { Notice } from '@/ui/Badge'
import { Button, buttonClass } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { FigureCard } from '@/ui/FigureCard'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { atHand, hasFailed, Loaded, NoRows, partOf, type Read } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { Skeleton } from '@/ui/Skeleton'
import { type DayClose, type DayCloseLists, listsOf } from './dayClose'

/** All orders of the day, for the file: the last ones, as in the dialog, don't add up to the totals. */
async function wholeListsOf({ store, reportType }: Dashboard, { start, end }: DayClose) {
  // The bounds are those the totals were read with, not the present moment, so that orders placed
  // since then don't get into the file.
  const rows = await readAllOrders(store.id, { from: start, to: end })
  // Here `total` equals the number of rows, so no shortfall is reported. The type filter is the
  // same as for the lists on screen.
  return listsOf({ rows, total: rows.length }, reportType)
}

/**
 * Expects both reads to have data. `shown` matters only without a shift, as the report of a shift
 * is asked for by its id.
 */
async function savePdf(dashboard: Dashboard, close: DayClose, shown: DayCloseLists) {
  const { store, vesPerUsdt } = dashboard
  const { shift, start, totals } = close
  if (shift) {
    // An application can't save the file here; the report's own page offers it.
    if (isInApp()) return showWayToFile(undefined, paths.batchCloseSession(store.slug, shift.id))
    // The shift's id keeps the files of two shifts apart. For a store with the slug "luna" and
    // shift 12 the name is "cierre-lote-luna-12.pdf".
    const fileName = `cierre-lote-${storeCsvPrefix(store)}-${shift.id}.pdf`
    return cashBox.savePdf(store.id, shift.id, fileName)
  }
  // The code that writes the PDF is imported on demand, so opening the dialog doesn't load it.
  const { exportDayClosePdf } = await loadCode(() => import('@/store_finance/exportDayClosePdf'))
  // With 350 orders in the day and 200 on screen, `shortfall` is set and all 350 are read again.
  // With 200 or fewer it is undefined, and the lists on screen go into the file as they are.
  const lists = shown.shortfall ? await wholeListsOf(dashboard, close) : shown
  return exportDayClosePdf({ store, day: dayOf(start), vesPerUsdt, totals, ...lists })
}

/** One trading day: its figures, and the orders behind them. */
export function DayCloseModal({
  dashboard,
  close,
  lists,
  ...control
}: DashboardTabProps & DialogControl & { close: Read<DayClose>; lists: Read<DayCloseLists> }) {
  const { store, reportType, vesPerUsdt } = dashboard
  // The button stays disabled until both reads have data, and the two `!` below rest on that. It
  // also waits while the lists are being fetched again.
  const pdf = useExport({
    write: () => savePdf(dashboard, close.data!, lists.data!),
    failure: 'No se pudo generar el PDF',
  })
  // Parts that are still unknown are filtered out before joining, so the note has no stray dots
  // while the close loads.
  const note = [
    'Cierre del día',
    close.data && `${formatDate(close.data.start)} · 00:00 → ${formatTime(close.data.end)}`,
    REPORT_TYPES.find(({ value }) => value === reportType)?.label,
  ]
  return (
    <Dialog
      {...control}
      width="full"
      title={store.name || 'Tienda'}
      note={note.filter(Boolean).join(' · ')}
    >
      <div className="grid grid-cols-1 gap-4">
        <Loaded
          read={close}
          failure="No se pudo cargar el cierre del día."
          skeleton={<Skeleton className="h-32" />}
        >
          {(read) => <Totals close={read} dashboard={dashboard} />}
        </Loaded>
        <div className="grid gap-2 sm:flex">
          <Button
            icon={<Download />}
            isBusy={pdf.isRunning}
            disabled={!close.data || !lists.data || lists.isFetching}
            onClick={pdf.run}
          >
            {pdf.isRunning ? 'Generando PDF...' : 'Descargar PDF'}
          </Button>
          <Link to={paths.batchClose(store.slug)} className={buttonClass({ look: 'quiet' })}>
            Informe de cierre de lote
          </Link>
        </div>
        {!hasFailed(close) && <Tickets {...{ lists, vesPerUsdt }} />}
      </div>
    </Dialog>
  )
}

/**
 * `shift` is set only if the cash box is closed. The notice then explains why the figures aren't
 * today's, and, if a type is chosen, why they can exceed the sum of the lists: a shift's totals
 * aren't split by type.
 */
function Totals({ close, dashboard }: DashboardTabProps & { close: DayClose }) {
  const { shift, start, totals } = close
  const { vesPerUsdt, reportType } = dashboard
  // Null means that there is no amount in Bs to show, and the note is left out. The test is
  // against null, so an amount of 0 is still shown.
  const inBs = salesInBs(totals, vesPerUsdt)
  return (
    <>
      {shift && (
        <Notice>
          La caja está cerrada: este es su último turno, abierto a las {formatTime(start)}.
          {reportType &&
            ' Los totales abarcan todos los tipos de orden; las listas, solo el elegido.'}
        </Notice>
      )}
      <FigureCard
        figures={[
          {
            label: 'Ventas completadas (USD)',
            value: formatAmount(totals.total_sales_usdt),
            note: inBs !== null && `≈ ${formatBs(inBs)}`,
          },
          {
            label: 'Tickets completados',
            value: formatCount(totals.order_count_completed),
            note: `${formatCount(totals.order_count_cancelled)} cancelados`,
          },
          {
            label: 'Ticket promedio / comisión',
            value: `${formatAmount(totals.avg_ticket_usdt)} USD`,
            note: `Comisión: ${formatAmount(totals.commission_usdt)} USD`,
          },
        ]}
      />
    </>
  )
}

/**
 * `isOfSales` marks the columns that make sense for completed sales only. The table of cancelled
 * orders drops them and keeps the time, invoice, seller and total in USD.
 */
const columnsFor = (vesPerUsdt: number | null): (Column<Order> & { isOfSales?: boolean })[] => [
  { title: 'Hora', cell: (order) => formatTime(order.created_at) || '-' },
  { title: 'Factura', cell: (order) => formatInvoiceNumber(order.invoice_number) },
  { title: 'Tipo', isOfSales: true, cell: (order) => orderTypeLabel(order) || 'local' },
  { title: 'Vendedor', cell: (order) => order.seller_display_name || order.seller_username || '-' },
  {
    title: 'Total USD',
    isNumber: true,
    isMain: true,
    cell: (order) => formatAmount(order.total_usdt),
  },
  {
    title: 'Total Bs',
    isOffCards: true,
    isOfSales: true,
    isNumber: true,
    cell: (order) => {
      // Without a rate, or with a rate of 0, the cell shows a dash instead of an amount of 0. A
      // total of 10 at a rate of 40 gives 400 Bs.
      const rate = bsRateOf(order, vesPerUsdt)
      return rate ? formatBs(toNumber(order.total_usdt) * rate) : '-'
    },
  },
]

/**
 * Gives undefined until the orders are read, so the heading doesn't claim "0 factura(s)" while
 * loading. An empty list does show 0.
 */
const counted = (orders: Order[] | undefined, noun: string) =>
  orders && <span className="text-note text-soft">{`${formatCount(orders.length)} ${noun}`}</span>

function Tickets({ lists, vesPerUsdt }: { lists: Read<DayCloseLists>; vesPerUsdt: number | null }) {
  // `cancelled` defaults to an empty list, which hides its section while loading and on days
  // without cancellations. `completed` has no default, because its table is there from the start
  // and tells loading, failure and emptiness apart.
  const { completed, cancelled = [], shortfall } = lists.data ?? {}
  const columns = columnsFor(vesPerUsdt)
  return (
    <>
      {shortfall && <Notice tone="warning">{shortfall}</Notice>}
      <Section title="Ventas completadas" action={counted(completed, 'factura(s)')}>
        <DataTable
          label="Ventas completadas"
          read={partOf(lists, (read) => read.completed)}
          columns={columns}
          keyOf={({ id }) => id}
          skeleton={<NoRows>Cargando ventas del día...</NoRows>}
          failure="No se pudieron cargar las ventas del día."
          empty="No hay ventas completadas en este rango."
        />
      </Section>
      {cancelled.length > 0 && (
        <Section title="Cancelados" action={counted(cancelled, 'ticket(s)')}>
          <DataTable
            label="Cancelados"
            read={atHand(cancelled)}
            columns={columns.filter(({ isOfSales }) => !isOfSales)}
            keyOf={({ id }) => id}
            empty=""
          />
        </Section>
      )}
    </>
  )
}
