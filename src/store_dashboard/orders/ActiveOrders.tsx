/*
 * Lists a store's open orders with the most urgent ones on top, and lets staff take the next step
 * in the row. The read from the parent is sorted, its rows are passed through `useRowsInPlace`,
 * and the result is drawn through a list of columns that the user can hide. The order steps are
 * created once for the whole list, so the row, its buttons and the row order share the same
 * knowledge of which order is busy. A press on a row opens the invoice, except on the controls in
 * it.
 */
import { Columns3 } from 'lucide-react'
import { type ReactNode, Suspense, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { backendNow } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import { formatDateTime } from '@/core/format'
import type { DialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { Dashboard } from '@/store/dashboard'
import type { Order } from '@/store/orders/orderRecords'
import { awaitsAcceptance, namesOf } from '@/store/orders/orderStatus'
import { useOrderSteps } from '@/store/orders/useOrderSteps'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { eachAlone, ODD_ROW } from '@/ui/lists/eachAlone'
import { Loaded, NoRows, partOf, type Read } from '@/ui/lists/Loaded'
import { isPressOnRow } from '@/ui/lists/TableRow'
import { useRowsInPlace } from '@/ui/lists/useRowsInPlace'
import type { InvoiceDialogs } from '../invoices/InvoiceModals'
import { StatusCell, TotalCell, TypeCell } from './activeCells'
import type { ColumnName } from './ColumnChoice'
import { OrderActions } from './OrderActions'
import { invoicePathOf } from './orderMarks'
import { urgentFirst } from './urgentFirst'

/**
 * Drawn as the trigger of the column list and, disabled, wherever that can't open yet: before the
 * rows have come and while its code loads. The header looks the same in each case.
 */
const columnsButton = (disabled?: boolean) => (
  <Button look="quiet" size="small" icon={<Columns3 />} disabled={disabled}>
    Columnas
  </Button>
)
const ColumnChoice = lazyPart(() => import('./ColumnChoice').then((m) => m.ColumnChoice))

/**
 * One entry serves both layouts: a table cell in a wide container and a place in the card's grid
 * in a narrow one.
 */
interface Column {
  name: ColumnName
  title: string
  cell: (order: Order) => ReactNode
  /** The column's width in the table, and its place on a card. */
  className: string
}

/** The orders that still need work, each with its next step. */
export function ActiveOrders({
  dashboard,
  active,
  invoiceDialogs,
}: {
  dashboard: Dashboard
  active: Read<Order[]>
  invoiceDialogs: DialogPile<InvoiceDialogs>
}) {
  const { id: storeId, slug } = dashboard.store
  const steps = useOrderSteps(storeId)
  // The current moment, as the store's day may differ from that of this device.
  const now = new Date(useNow(60_000, backendNow))
  // Names of columns that are switched off. `reference` is among the names but has no column of
  // its own: it only hides a part of the total. The choice lives in this state, so it is gone when
  // the component unmounts.
  const [hidden, setHidden] = useState<ColumnName[]>([])
  const asked = useSearchParams()[0].get('order')
  // The order named by `?order=` in the address goes into the sorting along with the moment, so a
  // link can point at one order.
  const listed = partOf(active, urgentFirst(now, asked))
  const data = useRowsInPlace(listed.data, { keyOf: ({ id }) => id, isChanging: steps.isBusy })
  // Only the rows are replaced. Loading and failure still come from the parent's read, which
  // `Loaded` needs to choose what to show.
  const read = { ...listed, data }
  const columns: Column[] = [
    {
      name: 'total',
      title: 'Total USD/VES - Ref',
      className: '@desk:min-w-40',
      // Hiding the reference takes it out of this cell and leaves the amounts.
      cell: (order) => (
        <TotalCell
          order={order}
          invoicePath={invoicePathOf(slug, order)}
          hasReference={!hidden.includes('reference')}
        />
      ),
    },
    {
      name: 'type',
      title: 'Tipo',
      className: 'col-span-2',
      cell: (order) => <TypeCell order={order} />,
    },
    {
      name: 'status',
      title: 'Estado',
      className: 'col-span-2 @desk:w-px',
      // Without the right to manage invoices there is no `onCollect` at all, so the cell can tell
      // that collecting isn't on offer. With it, collecting opens the edit dialog, where the
      // payment is entered.
      cell: (order) => (
        <StatusCell
          {...{ order, now }}
          onCollect={
            dashboard.access.canManageInvoices
              ? () => invoiceDialogs.open('edit', order)
              : undefined
          }
        />
      ),
    },
    {
      name: 'created',
      title: 'Creado',
      className: 'col-start-2 row-start-1 text-note whitespace-nowrap text-soft',
      // On a card this cell stands at the top right, beside the total, although it comes later in
      // the list. `Nuevo` follows the same test that colours the row in `OrdersTable`, so the two
      // agree.
      cell: (order) => (
        <div className="grid @max-desk:justify-items-end">
          {formatDateTime(order.created_at, now) || '-'}
          {awaitsAcceptance(order) && <span className="font-bold text-coin">Nuevo</span>}
        </div>
      ),
    },
    {
      name: 'actions',
      title: 'Acciones',
      className: 'col-span-2 @max-desk:pt-1 @desk:w-68',
      // `contents` takes the inner element out of the layout, so that the outer flex box arranges
      // the buttons. `cursor-auto` undoes the pointer that the row sets for its link.
      cell: (order) => (
        <div
          role="presentation"
          className="flex cursor-auto items-center gap-2 @max-desk:flex-wrap"
          // A press beside the buttons must not open the invoice.
          onClick={(event) => event.stopPropagation()}
        >
          {/* Names the order for screen readers, as every row has the same buttons. */}
          <div
            role="group"
            aria-label={['Pedido', ...namesOf(order)].filter(Boolean).join(' ')}
            className="contents"
          >
            <OrderActions {...{ order, dashboard, steps, invoiceDialogs }} />
          </div>
        </div>
      ),
    },
  ]

  // The count and the column list wait for `read.data`, while an empty list counts as loaded and
  // shows 0.
  return (
    <Section
      title={
        <>
          Pedidos activos{' '}
          {read.data && (
            <span className="ml-1 text-note font-medium text-soft">
              {read.data.length} en proceso
            </span>
          )}
        </>
      }
      action={
        // The list of columns also opens on hover, so its code loads as soon as the rows are there.
        read.data ? (
          <Suspense fallback={columnsButton(true)}>
            <ColumnChoice hidden={hidden} onChange={setHidden} trigger={columnsButton()} />
          </Suspense>
        ) : (
          columnsButton(true)
        )
      }
    >
      <Loaded
        read={read}
        failure="No se pudieron cargar los pedidos activos."
        skeleton={<NoRows>Cargando pedidos...</NoRows>}
      >
        {(orders) =>
          orders.length === 0 ? (
            <NoRows>No hay pedidos activos en este momento.</NoRows>
          ) : (
            <OrdersTable
              {...{ orders, slug }}
              isChanging={steps.isBusy}
              columns={columns.filter(({ name }) => !hidden.includes(name))}
            />
          )
        }
      </Loaded>
    </Section>
  )
}

/** A table of its own, as a `DataTable` has no cards with buttons over their whole width. */
function OrdersTable({
  orders,
  columns,
  slug,
  isChanging,
}: {
  orders: readonly Order[]
  columns: Column[]
  slug: string
  isChanging: (order: Order) => boolean
}) {
  const navigate = useNavigate()
  // An order without an invoice path gets neither the pointer nor the hover colour, and a press on
  // it does nothing. `isPressOnRow` holds back presses that aren't meant for the row. A busy order
  // is dimmed through `aria-busy`, so screen readers and the styles use the same mark.
  const drawRow = (order: Order) => {
    const invoicePath = invoicePathOf(slug, order)
    return (
      <tr
        key={order.id}
        aria-busy={isChanging(order)}
        onClick={(event) => invoicePath && isPressOnRow(event) && void navigate(invoicePath)}
        className={cx(
          'grid-cols-[minmax(0,1fr)_auto] gap-x-3 gap-y-1.5 content-between border-t border-line aria-busy:opacity-60 @max-desk:grid @max-desk:border-r @max-desk:p-4',
          invoicePath && 'cursor-pointer',
          awaitsAcceptance(order)
            ? 'bg-coin/6 shadow-[inset_3px_0_var(--color-coin)]'
            : invoicePath && 'hover:bg-raised',
        )}
      >
        {columns.map(({ name, className, cell }) => (
          <td
            key={name}
            className={cx('@desk:px-2.5 @desk:py-3 @desk:first:pl-4 @desk:last:pr-4', className)}
          >
            {cell(order)}
          </td>
        ))}
      </tr>
    )
  }
  // Handed to `eachAlone` as the replacement for a row. Its one cell spans the columns that are
  // shown now, so it still fits after some were hidden.
  const oddRow = (
    <tr className="border-t border-line @max-desk:p-4">
      <td colSpan={columns.length} className="text-soft @desk:px-4 @desk:py-3">
        {ODD_ROW}
      </td>
    </tr>
  )
  return (
    <div className="@container overflow-hidden rounded-card border border-line bg-panel">
      <table aria-label="Pedidos activos" className="w-full @max-desk:block">
        <thead className="@max-desk:hidden">
          <tr>
            {columns.map(({ title }) => (
              <th
                key={title}
                scope="col"
                className="h-11 px-2.5 text-left text-note font-medium text-soft first:pl-4"
              >
                {title}
              </th>
            ))}
          </tr>
        </thead>
        <tbody className="-mt-px -mr-px grid-cols-1 @max-desk:grid @xl:grid-cols-2">
          {orders.map(eachAlone(drawRow, oddRow))}
        </tbody>
      </table>
    </div>
  )
}
