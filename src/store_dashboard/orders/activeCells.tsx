/*
 * Renders three cells that describe one order: its total with the goods, its type with the
 * address, and its status with notes and debts. The cells share no state, and each works from the
 * order it is given. Most lines appear only if the order holds the value behind them, so a plain
 * order gives a short cell. TotalCell also reads the known rates through a hook, while StatusCell
 * gets the current time from its caller. The user's presses leave through openMapWithAutoClose for
 * an address and through onCollect for a debt.
 */
import { Link } from 'react-router'
import { clockNote } from '@/core/dates/venezuela'
import { displayText, formatBs, formatUsd } from '@/core/format'
import { linkIn } from '@/core/links/sitePaths'
import { toNumber } from '@/core/numbers'
import { MAP_LINKS_ORIGIN } from '@/core/settings'
import { SentPhotos } from '@/documents/SentPhotos'
import { optionText } from '@/options/optionText'
import { useKnownRates } from '@/store/money/useRates'
import { bsRateBeside } from '@/store/orders/debts'
import type { Order, OrderStatus } from '@/store/orders/orderRecords'
import {
  buyerOf,
  correctionNote,
  COUNTER,
  orderTypeLabel,
  STATUS_TONES,
  tableNameOf,
} from '@/store/orders/orderStatus'
import { paymentsDue } from '@/store/orders/paymentsDue'
import { formatSchedule, hourWith, scheduledTime, scheduleText } from '@/store/orders/schedule'
import { stateText } from '@/store/stateText'
import { openMapWithAutoClose } from '@/transport/openMap'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { DeliveryChip, DeliveryPhotos } from './orderMarks'

/** "2 × Domingo (Adulto) · 3 × Arepa": tells apart orders with the same total. */
const orderedText = ({ items }: Order) =>
  items
    ?.map(({ quantity, name, product_name, modifiers }) => {
      // An empty array adds nothing to the result of flatMap, so a missing option or one without a
      // name leaves no stray comma. If no option remains, or the item has no modifiers at all, the
      // brackets are left out too.
      const options = modifiers?.flatMap((option) => (option?.name ? optionText(option) : []))
      const chosen = options?.length ? ` (${options.join(', ')})` : ''
      // The spaces don't break, so that a quantity always stands before its product.
      return `${quantity}\u00a0×\u00a0${displayText(name ?? product_name)}${chosen}`
    })
    .join(' · ')

export function TotalCell({
  order,
  invoicePath,
  hasReference,
}: {
  order: Order
  /**
   * With null the reference is shown as plain text instead of a link.
   */
  invoicePath: string | null
  /**
   * If false, the reference line is left out, even when there is an invoicePath.
   */
  hasReference: boolean
}) {
  // An empty invoice number counts as missing here, because || skips it as well as null. The
  // order's code then takes its place, and 'N/A' the place of both.
  const reference = `Factura/Pedido: #${order.invoice_number || order.code || 'N/A'}`
  const customer = buyerOf(order)
  const ordered = orderedText(order)
  const { bs: today } = useKnownRates()
  // A total_bsv that reads as 0 leaves the rate null, which hides the amount in Bs. Otherwise that
  // amount is worked out from the total in dollars and this rate, not taken from total_bsv: a
  // total of 10 at a rate of 40 shows 400.
  const rate = toNumber(order.total_bsv) === 0 ? null : bsRateBeside(order, today)
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
      <div className="grid grid-cols-1 text-note text-soft @desk:max-w-48">
        <p className="flex flex-wrap items-baseline gap-x-2">
          <span className="text-section text-ink">{formatUsd(order.total_usdt)}</span>
          {rate !== null && formatBs(toNumber(order.total_usdt) * rate)}
        </p>
        {order.payment_method === 'mercantil_red' && <p>Mercantil RED</p>}
        {hasReference && (
          <p className="whitespace-nowrap">
            {invoicePath ? (
              <Link to={invoicePath} className="hover:underline">
                {reference}
              </Link>
            ) : (
              reference
            )}
          </p>
        )}
        {customer && (
          <p title={customer} className="truncate font-medium text-ink">
            👤 {customer}
          </p>
        )}
        {ordered && (
          <p title={ordered} className="line-clamp-3 wrap-anywhere text-ink">
            {ordered}
          </p>
        )}
      </div>
      <DeliveryPhotos order={order} />
    </div>
  )
}

export function TypeCell({ order }: { order: Order }) {
  // || also passes over an empty delivery address, so the customer's own address is used then.
  const address = displayText(order.delivery_address || order.customer_address)
  const table = tableNameOf(order)
  // An address that is no link goes into a map search. It must be encoded, or a character such as
  // # or & would cut the query short: "Calle 5 #12" is sent as "Calle%205%20%2312".
  const showAddress = () =>
    openMapWithAutoClose(
      // A map finds no text that holds a link, so only the link is opened.
      linkIn(address) ?? `${MAP_LINKS_ORIGIN}/maps?q=${encodeURIComponent(address)}`,
    )
  return (
    <div className="flex flex-wrap items-baseline gap-x-2 whitespace-nowrap @desk:flex-col">
      {orderTypeLabel(order) || 'local'}
      {address && (
        <button
          type="button"
          title={address}
          onClick={showAddress}
          className="relative text-note font-semibold text-accent after:absolute after:inset-x-0 after:-inset-y-3 hover:underline"
        >
          Ver dirección
        </button>
      )}
      {table && table !== COUNTER && <span className="text-note text-soft">Mesa: {table}</span>}
    </div>
  )
}

/** The states for which the desk has its own words. */
const STATUS_TEXTS: Partial<Record<OrderStatus, string>> = {
  confirmed: 'Pendiente',
  preparing: 'Cocinando',
}

/**
 * Stacks what the staff must know about an order, from its state down to its delivery. The texts
 * from paymentsDue also serve as React keys, so they must differ within one order. A debt gets its
 * button only if the entry has no comesWith and the caller passed onCollect; its text is shown in
 * either case.
 */
export function StatusCell({
  order,
  now,
  onCollect,
}: {
  order: Order
  /**
   * The schedule, the appointments and the overdue colour are all judged against this one moment,
   * so they can't contradict each other within a render.
   */
  now: Date
  /** Enters a payment for a debt; only for staff who may do that. */
  onCollect?: () => void
}) {
  const { status, transport_status, transport_driver_username, transport_driver_user_id } = order
  // The username comes first, and the first eight characters of the id stand in for it. With
  // neither, the driver's line is left out, even if the transport has a state.
  const driver = transport_driver_username || transport_driver_user_id?.slice(0, 8)
  // The badge for this text takes scheduledTime as present, by its "!". So scheduleText may give a
  // text only for orders that have such a time: a null would compare as 0, come before now and
  // colour the badge as overdue.
  const schedule = scheduleText(order, now)
  // There is one entry for each appointment, its time joined with the staff name. The empty array
  // for an order without appointments lets the badge test the length alone, and the clock note
  // follows once after the last entry.
  const hours =
    order.appointments?.map(({ start_at, staff_name }) =>
      hourWith(formatSchedule(start_at, now), staff_name),
    ) ?? []
  // Gathers the answers of all items into one line. It is undefined for an order without items and
  // an empty string if no item has answers; both hide the line.
  const written = order.items?.flatMap(({ answers }) => answers ?? []).join(' · ')
  return (
    <div className="flex flex-wrap items-center gap-1.5 @desk:min-w-42">
      <Badge tone={STATUS_TONES[status]}>
        {STATUS_TEXTS[status] ?? stateText(status, 'desconocido')}
      </Badge>
      {order.payment_status === 'unpaid' && <Badge tone="bad">Sin pagar</Badge>}
      {schedule && (
        <Badge isTyped tone={scheduledTime(order)! < now ? 'bad' : 'warning'}>
          {schedule}
        </Badge>
      )}
      {hours.length > 0 && (
        <Badge isTyped tone="warning">
          Cita: {hours.join(' · ')}
          {clockNote()}
        </Badge>
      )}
      {order.notes && (
        <span className="basis-full text-note font-medium wrap-anywhere whitespace-pre-line text-ink">
          📝 {displayText(order.notes)}
        </span>
      )}
      {written && (
        <span className="line-clamp-3 basis-full text-note font-medium wrap-anywhere text-ink">
          ✍️ {written}
        </span>
      )}
      <span className="basis-full text-note empty:hidden">
        <SentPhotos of={order.items?.flatMap(({ photos }) => photos ?? [])} />
      </span>
      {order.payment_status === 'paid' && (
        <span className="basis-full text-note font-medium wrap-anywhere text-ink empty:hidden">
          {correctionNote(order)}
        </span>
      )}
      {paymentsDue(order).map(({ text, comesWith }) => (
        <span key={text} className="basis-full text-note font-medium wrap-anywhere text-ink">
          {text}
          {!comesWith && onCollect && (
            <Button look="plain" size="small" className="-my-2 ml-1" onClick={onCollect}>
              Cobrar
            </Button>
          )}
        </span>
      ))}
      <DeliveryChip order={order} />
      {transport_status && driver && (
        <span className="text-note text-soft">Transportista: {driver}</span>
      )}
    </div>
  )
}
