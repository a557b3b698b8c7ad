/*
 * Draws one order as the cook sees it: where it goes, how old it is, what to heed and what to
 * make, with one button for the next step. The order's status picks an entry of STAGES, which
 * gives the header its colour and the button its text, icon and next status. Age and lateness are
 * worked out from the `now` that is passed in, so the card has no timer and ages only when it is
 * rendered again. Pressing the button just reports the next status through `onMove`; the card
 * looks the same until the order itself changes.
 */
import { AlarmClock, Check, CookingPot, GripVertical, HandPlatter } from 'lucide-react'
import { displayText, toDate } from '@/core/format'
import { SentPhotos } from '@/documents/SentPhotos'
import { amountText } from '@/options/optionText'
import type { Order, OrderStatus } from '@/store/orders/orderRecords'
import { correctedNumber, tableNameOf } from '@/store/orders/orderStatus'
import { paymentsDue } from '@/store/orders/paymentsDue'
import { scheduledTime, scheduleText } from '@/store/orders/schedule'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'

/**
 * Counts only for an order without a scheduled time. The comparison is strict and on whole
 * minutes: at 20 minutes and 59 seconds an order is still on time, at 21 it is late.
 */
const LATE_AFTER_MINUTES = 20

/**
 * Shared by pending and confirmed, so the button takes a pending order straight to preparing
 * without a stop at confirmed.
 */
const COOK = { action: 'Cocinar', Icon: CookingPot, next: 'preparing' } as const
/** The two states that share a column also show a word beside their colour. */
const STAGES = {
  pending: { ...COOK, colour: 'text-bad', word: 'Pendiente' },
  confirmed: { ...COOK, colour: 'text-coin', word: 'Confirmado' },
  preparing: { action: 'Listo', Icon: Check, next: 'ready', colour: 'text-accent', word: null },
  ready: {
    action: 'Entregado',
    Icon: HandPlatter,
    next: 'completed',
    colour: 'text-good',
    word: null,
  },
} as const

/**
 * Whatever is neither delivery nor pickup counts as eaten in, and without a table name it reads
 * just "Local".
 */
function destinationOf(order: Order): string {
  const { type } = order
  if (type === 'delivery') return '🛵 Delivery'
  if (type === 'pickup') return '🥡 Pickup'
  const table = tableNameOf(order)
  return table ? `Mesa ${table}` : 'Local'
}

/**
 * Parts without content leave no gap: notes, corrections and due times are rendered only when
 * present, and an item's empty spans are hidden by `empty:hidden`. Options without a name are left
 * out of the item's list.
 */
export function KitchenOrderCard({
  order,
  now,
  isMoving,
  onMove,
}: {
  order: Order
  /**
   * Milliseconds since the epoch, to be comparable with `getTime()` below.
   */
  now: number
  isMoving: boolean
  onMove: (status: OrderStatus) => void
}) {
  // The cast narrows the status to the four keys of STAGES. Another status would find no entry and
  // the destructuring would throw, so the caller must pass only orders in these states; the board
  // does, as its columns hold just those four.
  const { action, Icon, next, colour, word } = STAGES[order.status as keyof typeof STAGES]
  // An order without a usable date counts as placed now and shows 0m.
  const placedAt = toDate(order.created_at)?.getTime() ?? now
  // Whole minutes, rounded down: 760,000 ms are 12.67 minutes and show as 12m. A date ahead of
  // `now` gives 0 instead of a negative age.
  const minutes = Math.max(0, Math.floor((now - placedAt) / 60_000))
  const dueAt = scheduledTime(order)
  // A scheduled time replaces the age limit altogether. An order placed 50 minutes ago and due in
  // 10 isn't late; it becomes so as soon as the due time has passed.
  const isLate = dueAt ? now > dueAt.getTime() : minutes > LATE_AFTER_MINUTES
  const corrected = correctedNumber(order)
  return (
    <article className="overflow-hidden rounded-card border border-line bg-panel text-section font-normal md:touch-pan-y">
      {/* On a phone a card is carried by its header: a swipe over the rest turns to the next column. */}
      <header className={cx('touch-pan-y px-4 py-2.5 tint', colour)}>
        <div className="flex items-baseline gap-2.5 text-ink">
          <h3 className="flex min-w-0 flex-1 flex-wrap items-baseline gap-x-2.5 font-semibold">
            <span className="text-[1.25rem] font-extrabold">
              #{order.invoice_number ?? order.code}
            </span>{' '}
            {destinationOf(order)}
          </h3>
          <span
            className={cx('flex items-baseline gap-1 font-bold', isLate ? 'text-bad' : 'text-soft')}
          >
            {isLate && (
              <AlarmClock
                role="img"
                aria-label="Con retraso"
                className="size-4 self-center motion-safe:animate-pulse"
              />
            )}
            {minutes}m
          </span>
          <GripVertical
            aria-hidden
            className="-mr-2 -ml-1 size-4 shrink-0 self-center text-faint"
          />
        </div>
        {word && <p className="text-note font-semibold">{word}</p>}
        {dueAt && (
          <p className="text-body font-semibold text-ink">{scheduleText(order, new Date(now))}</p>
        )}
      </header>
      <div className="grid gap-2 p-4 pt-3">
        {corrected && (
          <p className="text-body font-semibold text-coin">
            ✏️ Corrige la #{corrected}: no repitas lo ya hecho
          </p>
        )}
        {order.notes && (
          <p className="text-body font-semibold wrap-anywhere whitespace-pre-line text-coin">
            📝 {displayText(order.notes)}
          </p>
        )}
        {paymentsDue(order)
          // Cash is named only once the food is ready, because it is paid at the counter.
          .filter(({ comesWith }) => comesWith === 'acceptance' || order.status === 'ready')
          .map(({ text }) => (
            <p key={text} className="text-body font-semibold wrap-anywhere text-coin">
              {text}
            </p>
          ))}
        {order.items?.map(({ quantity, name, product_name, modifiers, answers, photos }, index) => (
          <p
            key={index}
            className="grid grid-cols-[minmax(1.5rem,auto)_1fr] gap-x-2.5 wrap-anywhere"
          >
            <b>{quantity}x</b>
            <span className="font-semibold">{displayText(name ?? product_name)}</span>
            <span className="col-start-2 empty:hidden">
              {modifiers
                ?.flatMap((option) => (option?.name ? option.name + amountText(option) : []))
                .join(', ')}
            </span>
            <span className="col-start-2 font-semibold whitespace-pre-line text-coin empty:hidden">
              {answers?.join('\n')}
            </span>
            <span className="col-start-2 empty:hidden">
              <SentPhotos of={photos} />
            </span>
          </p>
        ))}
        <Button
          look="quiet"
          className="mt-1 text-body"
          icon={<Icon />}
          isBusy={isMoving}
          onClick={() => onMove(next)}
        >
          {action}
        </Button>
      </div>
    </article>
  )
}
