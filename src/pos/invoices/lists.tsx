/*
 * Shows the store's orders in two dialogs, those in progress and the recent invoices, and reports
 * the chosen one by its number. Both tables are built from shared column definitions. The history
 * holds two pieces of state, the filter for today and the number of orders asked for, and the
 * second starts again when the first changes. From one read it sets unpaid QR sales apart, above
 * the table, with a running countdown. A long history also offers a field for opening an older
 * invoice by number.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { timeHere } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import {
  displayText,
  formatAmount,
  formatCount,
  formatDateTime,
  formatInvoiceNumber,
} from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { digitsOf, wholeNumberOf } from '@/core/typedNumbers'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { orderQueries } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import {
  buyerOf,
  COUNTER,
  isCancelled,
  kindOf,
  orderTypeLabel,
  STATUS_TONES,
  tableNameOf,
} from '@/store/orders/orderStatus'
import { scheduleText } from '@/store/orders/schedule'
import { stateText } from '@/store/stateText'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { TextField } from '@/ui/fields/TextField'
import { Switch } from '@/ui/fields/Toggles'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { EarlierButton } from '@/ui/lists/EarlierButton'
import { List, ListRow } from '@/ui/lists/List'
import { atHand, Loaded, NoRows } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'

interface ListProps {
  storeId: WireId
  onSelectInvoice: (invoiceNumber: number) => void
}

/**
 * `ORDER` below spreads this column and replaces only its cell, so a change to the title here
 * reaches both tables.
 */
const NUMBER: Column<Order> = {
  title: 'Factura #',
  cell: ({ invoice_number, status }) => (
    <>
      {formatInvoiceNumber(invoice_number)}{' '}
      {isCancelled(status) && <Badge tone="bad">Anulada</Badge>}
    </>
  ),
}
const TOTAL: Column<Order> = {
  title: 'Total USDT',
  isNumber: true,
  isMain: true,
  cell: (order) => formatAmount(order.total_usdt),
}
const TIME: Column<Order> = {
  title: 'Fecha / hora',
  cell: (order) => formatDateTime(order.created_at) || '-',
}

/**
 * An order's number, with its buyer's name, because people who collect an order say their name.
 * In the kitchen's list the table counts.
 */
const ORDER: Column<Order> = {
  ...NUMBER,
  // `name` is false unless the order is eaten in, and the counter doesn't count as a table. The
  // filter drops whatever is missing before joining: table 4 gives «Mesa 4 · » and the buyer's
  // name, a counter sale just the name, without a stray dot.
  cell: (order) => {
    const { invoice_number, type } = order
    const name = kindOf(type) === 'dine_in' && tableNameOf(order)
    const table = name && name !== COUNTER && `Mesa ${name}`
    return (
      <>
        {formatInvoiceNumber(invoice_number)}{' '}
        <span className="text-soft">{[table, buyerOf(order)].filter(Boolean).join(' · ')}</span>
      </>
    )
  },
}

const ACTIVE_COLUMNS: Column<Order>[] = [
  ORDER,
  { title: 'Tipo', cell: (order) => orderTypeLabel(order) || 'local' },
  {
    title: 'Estado',
    cell: ({ status }) => <Badge tone={STATUS_TONES[status]}>{stateText(status)}</Badge>,
  },
  TOTAL,
  // A planned order shows the time that it is planned for, because deliveries are loaded by it.
  { ...TIME, cell: (order) => scheduleText(order) || formatDateTime(order.created_at) || '-' },
]
const HISTORY_COLUMNS: Column<Order>[] = [
  NUMBER,
  { title: 'Cliente', cell: (order) => buyerOf(order) || '-' },
  {
    title: 'Vendedor',
    // `||` rather than `??`, so that an empty display name falls back to the username, too.
    cell: (order) => displayText(order.seller_display_name || order.seller_username) || '-',
  },
  TOTAL,
  TIME,
]

const idOf = ({ id }: Order) => id
/** Orders without a number have no invoice to open. */
const openWith =
  (onSelectInvoice: ListProps['onSelectInvoice']) =>
  ({ invoice_number }: Order) => {
    // A number of 0 is ignored like a missing one: pressing such a row does nothing.
    if (invoice_number) onSelectInvoice(invoice_number)
  }

export const ActiveOrdersPanel = ({ isOpen, onClose, ...list }: DialogControl & ListProps) => (
  <Dialog
    {...{ isOpen, onClose }}
    width="full"
    title="Pedidos activos"
    note="Órdenes en proceso para esta caja."
  >
    <ActiveOrders {...list} />
  </Dialog>
)

/**
 * The detail dialog uses the same query, so both work from one cached list of open orders.
 */
function ActiveOrders({ storeId, onSelectInvoice }: ListProps) {
  return (
    <DataTable
      label="Pedidos activos"
      read={useQuery(orderQueries.active(storeId))}
      columns={ACTIVE_COLUMNS}
      keyOf={idOf}
      onOpen={openWith(onSelectInvoice)}
      skeleton={<NoRows>Cargando pedidos activos...</NoRows>}
      failure="Error al cargar los pedidos activos."
      empty="No hay pedidos activos en este momento."
    />
  )
}

export const InvoiceHistoryModal = ({ isOpen, onClose, ...list }: DialogControl & ListProps) => (
  <Dialog
    {...{ isOpen, onClose }}
    width="full"
    title="Facturas recientes"
    note="Toca una factura para ver el detalle."
  >
    <History {...list} />
  </Dialog>
)

/**
 * The first amount, the step by which it grows and the length from which the field for older
 * invoices appears: the limit runs 50, 100, 150.
 */
const AT_ONCE = 50

/**
 * All three conditions must hold. An unpaid order without a QR session stays in the ordinary
 * table, and an expired session still counts as waiting, because the expiry isn't looked at here.
 */
const awaitsQrPayment = ({ payment_status, qr_session_id, status }: Order) =>
  payment_status === 'unpaid' && Boolean(qr_session_id) && !isCancelled(status)

function History(list: ListProps) {
  const [todayOnly, setTodayOnly] = useState(true)
  // The filter is the key of `Invoices`, so switching it mounts the list anew. The limit falls
  // back to 50, and no rows from the other filter linger as placeholders.
  return (
    <div className="grid min-h-[60dvh] grid-cols-1 content-start gap-4">
      <Switch
        label="Ver solo hoy"
        className="justify-self-start"
        checked={todayOnly}
        onChange={setTodayOnly}
      />
      <Invoices key={String(todayOnly)} {...list} todayOnly={todayOnly} />
    </div>
  )
}

function Invoices({ storeId, onSelectInvoice, todayOnly }: ListProps & { todayOnly: boolean }) {
  const [limit, setLimit] = useState(AT_ONCE)
  // A higher limit makes another query. The rows already shown stay as placeholders until the
  // longer list arrives, instead of giving way to the skeleton.
  const history = useQuery({
    ...orderQueries.latest(storeId, todayOnly, limit),
    placeholderData: keepPreviousData,
  })
  const open = openWith(onSelectInvoice)
  return (
    <Loaded
      read={history}
      skeleton={<NoRows>Cargando historial...</NoRows>}
      failure="Error al cargar el historial."
    >
      {(orders) => {
        // Both filters use the same test, once negated, so an order lands in exactly one of the
        // two lists and keeps its place in the order received.
        const unpaid = orders.filter(awaitsQrPayment)
        const others = orders.filter((order) => !awaitsQrPayment(order))
        // The text for an empty table is withheld while unpaid QR sales are listed, since there
        // are invoices then. The field for an older number goes by the count before the split: 48
        // ordinary and 2 unpaid make 50 and show it, 49 in all do not.
        return (
          <>
            {unpaid.length > 0 && <UnpaidQrSales orders={unpaid} onOpen={open} />}
            <DataTable
              label="Facturas recientes"
              read={atHand(others)}
              columns={HISTORY_COLUMNS}
              keyOf={idOf}
              onOpen={open}
              empty={
                unpaid.length === 0 &&
                `Aún no hay facturas registradas.${todayOnly ? ' Solo se muestran las de hoy.' : ''}`
              }
            />
            {/* Earlier invoices can be listed, too: a customer who has lost the ticket knows no number. */}
            <EarlierButton read={history} limit={limit} onPress={() => setLimit(limit + AT_ONCE)} />
            {orders.length >= AT_ONCE && <OlderInvoice onSelect={onSelectInvoice} />}
          </>
        )
      }}
    </Loaded>
  )
}

/** Opens an invoice by its number: goods that are brought back may have been sold long ago. */
function OlderInvoice({ onSelect }: { onSelect: ListProps['onSelectInvoice'] }) {
  const form = useForm({
    initial: { number: '' },
    // False means no complaint. Any falsy number gets the message, so 0 is refused just as an
    // empty field is.
    check: ({ number }) => ({ number: !wholeNumberOf(digitsOf(number)) && 'Escribe su número' }),
    // Parses the text as the check did, so the number passed on is the one that was checked.
    // Whether such an invoice exists only shows in the detail dialog.
    send: ({ number }) => onSelect(wholeNumberOf(digitsOf(number))),
    dropsWork: true,
  })
  return (
    <Form form={form} className="flex items-end gap-2">
      <TextField
        label="Una anterior, por su número"
        inputMode="numeric"
        className="min-w-0 flex-1"
        {...form.field('number')}
      />
      <Button look="quiet" {...form.submitButton}>
        Ver factura
      </Button>
    </Form>
  )
}

/**
 * Gives the note for a QR sale's remaining time, or undefined if it has no expiry, so that the row
 * shows none.
 */
function timeLeft({ qr_expires_at }: Order, now: number): string | undefined {
  if (!qr_expires_at) return undefined
  const end = timeHere(qr_expires_at)
  // The very moment of expiry counts as expired. With half a second left, the rounding below still
  // gives «0s».
  if (end <= now) return 'Expirada'
  const seconds = Math.floor((end - now) / 1000)
  // 59 seconds give «59s», 60 give «1m 0s» and 125 give «2m 5s». Minutes aren't turned into hours:
  // 3700 seconds read «61m 40s».
  return seconds < 60 ? `${seconds}s` : `${Math.floor(seconds / 60)}m ${seconds % 60}s`
}

function UnpaidQrSales({ orders, onOpen }: { orders: Order[]; onOpen: (order: Order) => void }) {
  // One clock for all rows, so that they count down together. It ticks here and not in `Invoices`,
  // which keeps the table below from rendering again with every tick.
  const now = useNow(1000)
  return (
    <Section title="Pendientes de pago QR">
      <List label="Pendientes de pago QR">
        {orders.map((order) => (
          <ListRow
            key={order.id}
            title={`#${formatInvoiceNumber(order.invoice_number)}`}
            note={formatDateTime(order.created_at)}
            end={`${formatCount(order.total_fires)} Fires`}
            endNote={timeLeft(order, now)}
            action={
              <Button
                look="quiet"
                size="small"
                disabled={!order.invoice_number}
                onClick={() => onOpen(order)}
              >
                Ver
              </Button>
            }
          />
        ))}
      </List>
    </Section>
  )
}
