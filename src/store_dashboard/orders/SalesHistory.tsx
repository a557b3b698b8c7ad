/*
 * Lists the store's orders in a table with filters above and a pager below. The list object from
 * the parent supplies rows, filters, page and total, so this code only turns them into cells and
 * reports page turns. Columns are rebuilt from the exchange rate and the current day, then thinned
 * out on narrow screens. Opening a row leads to its invoice, while the invoice menu appears just
 * for orders that can still be edited and staff who may do so.
 */
import { useNavigate } from 'react-router'
import { useToday } from '@/core/dates/countdown'
import {
  countOf,
  displayText,
  formatBs,
  formatCount,
  formatDateTime,
  formatInvoiceNumber,
  formatUsd,
} from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import type { DialogPile } from '@/core/screens/dialogPile'
import type { Dashboard } from '@/store/dashboard'
import { bsRateBeside, isOnCredit } from '@/store/orders/debts'
import { leftToPay } from '@/store/orders/orderMoney'
import type { Order } from '@/store/orders/orderRecords'
import {
  alsoPaying,
  buyerOf,
  correctionNote,
  isCancelled,
  orderTypeLabel,
  STATUS_TONES,
} from '@/store/orders/orderStatus'
import { referencesOf } from '@/store/orders/references'
import { refundDue } from '@/store/orders/refunds'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { NoRows } from '@/ui/lists/Loaded'
import { Pager } from '@/ui/lists/Pager'
import { useMediaQuery } from '@/ui/useMediaQuery'
import type { InvoiceDialogs } from '../invoices/InvoiceModals'
import { HistoryFilters } from './HistoryFilters'
import { InvoiceMenu } from './InvoiceMenu'
import { DeliveryChip, DeliveryPhotos, invoicePathOf } from './orderMarks'
import { isOwed } from './queries'
import type { SalesHistoryList } from './useSalesHistory'

/**
 * Shows a dash for any falsy value, so null, an empty text and also 0 look the same. Cells count
 * on this and pass missing values straight in.
 */
const quiet = (text: string | number | null | undefined) => (
  <span className="text-note whitespace-nowrap text-soft">{text || '-'}</span>
)

/** Stays visible after the order was accepted, to compare it with the bank's statement. */
const TransferReference = ({ order }: { order: Order }) => {
  // Without references the joined text is empty and nothing is drawn, not even the addition from
  // alsoPaying.
  const references = referencesOf(order).join(', ')
  return (
    references && (
      <span className="text-note wrap-anywhere text-soft">
        ref. {references}
        {alsoPaying(order)}
      </span>
    )
  )
}

/**
 * Takes the rate and the day as arguments because the cells depend on both. Columns marked
 * needsRoom, the CI and the sum in Bs, are dropped on narrow screens by the caller.
 */
const columnsFor = (
  vesPerUsdt: number | null,
  today: Date,
): (Column<Order> & { needsRoom?: boolean })[] => [
  { title: 'Factura #', cell: (order) => formatInvoiceNumber(order.invoice_number) },
  {
    title: 'Cliente',
    // A single long word, such as a phone number, must break, or the table would be wider than the page.
    cell: (order) => {
      const buyer = buyerOf(order) || '-'
      return buyer.includes(' ') ? buyer : <span className="wrap-anywhere">{buyer}</span>
    },
  },
  { title: 'CI', needsRoom: true, cell: (order) => quiet(order.customer_ci) },
  {
    title: 'Vendedor',
    // An empty display name also falls back to the username, and if both are missing the cell
    // shows a dash.
    cell: (order) => quiet(displayText(order.seller_display_name || order.seller_username)),
  },
  { title: 'Tipo', cell: (order) => quiet(orderTypeLabel(order)) },
  {
    title: 'Estado',
    // An owed order gets the warning tone whatever its status, and so does a status without a tone
    // of its own. The note takes a full row, which is why it must vanish when empty. A cancelled
    // order uses that row for its refund, any other for its correction.
    cell: (order) => (
      <span className="inline-flex flex-wrap items-center gap-1.5 @lg:max-w-34">
        <Badge tone={isOwed(order) ? 'warning' : (STATUS_TONES[order.status] ?? 'warning')}>
          {displayText(order.status)} · {displayText(order.payment_status)}
        </Badge>
        <DeliveryChip isSmall order={order} />
        <DeliveryPhotos isSmall order={order} />
        <span className="basis-full text-note wrap-anywhere text-ink empty:hidden">
          {isCancelled(order.status) ? refundDue(order, buyerOf(order)) : correctionNote(order)}
        </span>
        <TransferReference order={order} />
      </span>
    ),
  },
  {
    title: 'Total USD',
    isNumber: true,
    isMain: true,
    // The whole total always stays on top, and the rest appears below it only after a part has
    // been paid.
    cell: (order) => {
      // Shows what is left to pay if a part has come, even if the rest is due with the goods.
      const isUnpaid = order.payment_status === 'unpaid' && !isCancelled(order.status)
      // Paid and cancelled orders get 0, which rules out the second line for them.
      const debt = isUnpaid ? leftToPay(order) : 0
      // Of a total of 20 with 12 left, 1200 is less than 2000 cents, so the missing 12 is shown.
      // With all 20 left nothing has come yet, and the total says enough.
      const isPaidInPart = debt > 0 && toCents(debt) < toCents(order.total_usdt)
      return (
        <span className={cx(isOwed(order) && 'text-coin')}>
          {formatUsd(order.total_usdt)}
          {isPaidInPart && (
            <span className="block text-note whitespace-nowrap">Falta {formatUsd(debt)}</span>
          )}
        </span>
      )
    },
  },
  {
    title: 'Total Bs',
    isNumber: true,
    needsRoom: true,
    cell: (order) => {
      // May be missing, in which case the cell shows a dash instead of a sum of zero. With a rate
      // of 40, a total of 5 gives 200.
      const rate = bsRateBeside(order, vesPerUsdt)
      return quiet(rate && formatBs(toNumber(order.total_usdt) * rate))
    },
  },
  { title: 'Fecha / hora', cell: (order) => quiet(formatDateTime(order.created_at, today)) },
]

/**
 * Whether a completed order can still be edited here: to enter or correct its payment, or to void it after
 * another invoice has replaced it. No other screen offers that.
 */
const isStillEdited = (order: Order) =>
  isOwed(order) ||
  (order.status === 'completed' && (isOnCredit(order) || Boolean(order.corrected_by)))

/** Every order of the store, page by page. Filters and page are kept in the address. */
export function SalesHistory({
  dashboard: { store, vesPerUsdt, access },
  list,
  invoiceDialogs,
  onTurnPage,
}: {
  dashboard: Dashboard
  /**
   * Also decides the text for an empty table: filters without a match read differently from a
   * store without sales.
   */
  list: SalesHistoryList
  /**
   * Needed by the row menus, which are offered only if the staff member may manage invoices and at
   * least one row of the loaded page is still editable. Otherwise the table gets no actions at
   * all.
   */
  invoiceDialogs: DialogPile<InvoiceDialogs>
  /**
   * Called on a page turn so that the parent can scroll back to the start of the history; the
   * section's place on the page is known only there.
   */
  onTurnPage: () => void
}) {
  const navigate = useNavigate()
  const today = useToday()
  // Decides in code and not by style, as the columns without room are taken out of the list before
  // the table sees them.
  const hasRoom = useMediaQuery('(width >= 80rem)', { noSsr: true })
  return (
    <Section
      className="@container/history [&_:is(td,th)]:@xl/history:not-first:px-2.5"
      title={
        <span className="flex flex-wrap items-center gap-x-2">
          Historial de ventas {list.total > 0 && <Badge>{countOf(list.total, 'registro')}</Badge>}
        </span>
      }
      action={
        list.isFiltered && (
          <Button look="plain" size="small" className="-my-1 shrink-0" onClick={list.clearFilters}>
            ✕ Limpiar filtros
          </Button>
        )
      }
    >
      <HistoryFilters {...{ store, list }} />
      <DataTable
        label="Historial de ventas"
        read={list.rows}
        columns={columnsFor(vesPerUsdt, today).filter(({ needsRoom }) => hasRoom || !needsRoom)}
        keyOf={({ id }) => id}
        onOpen={(order) => {
          // Not each order has an invoice page to go to; without a path the press does nothing.
          const path = invoicePathOf(store.slug, order)
          if (path) void navigate(path)
        }}
        actions={
          access.canManageInvoices && list.rows.data?.some(isStillEdited)
            ? (order) => isStillEdited(order) && <InvoiceMenu {...{ order, invoiceDialogs }} />
            : undefined
        }
        skeleton={<NoRows>Cargando historial...</NoRows>}
        failure="No se pudo cargar el historial de ventas."
        empty={
          list.isFiltered
            ? 'Sin resultados para los filtros aplicados.'
            : 'Aún no hay ventas registradas.'
        }
      />
      {list.pages > 1 && (
        <Pager
          of={list}
          label="Páginas del historial"
          range={(first, last, total) =>
            `Mostrando ${formatCount(first)}–${formatCount(last)} de ${formatCount(total)}`
          }
          previous="← Ant."
          next="Sig. →"
          hasNumbers
          onTurn={onTurnPage}
        />
      )}
    </Section>
  )
}
