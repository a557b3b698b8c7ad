/*
 * Sorts the orders into the entries of COLUMNS on every render and turns a drop or a card's button
 * into a call of `move`. The two ways differ in who picks the status: a drop takes the column's
 * target, the button takes the one its card hands over. The board keeps no copy of an order, so a
 * card changes column only when `orders` arrives with another status.
 */
import type { CSSProperties } from 'react'
import { backendNow } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import type { Order } from '@/store/orders/orderRecords'
import { cx } from '@/ui/cx'
import { eachAlone } from '@/ui/lists/eachAlone'
import { COLUMNS, ordersIn } from './columns'
import { KitchenOrderCard } from './KitchenOrderCard'
import { useCardDrag } from './useCardDrag'
import type { Kitchen } from './useKitchen'

/** How many cards stand below each other on a usual screen. */
const CARDS_IN_SIGHT = 3

/**
 * A column's share of the width grows with its cards. It grows by whole screens of cards, so
 * that the widths rarely change.
 */
const shareOf = (cards: number) =>
  cards > 0
    ? `minmax(min(16.5rem, 100% / 3), ${Math.ceil(cards / CARDS_IN_SIGHT)}fr)`
    : 'minmax(9rem, 0.5fr)'

/** Three columns side by side; on a phone one swipes from one to the next. */
export function KitchenBoard({
  orders,
  kitchen: { move, isMoving },
  embedded,
}: {
  orders: readonly Order[]
  kitchen: Kitchen
  /**
   * Changes only the least height: a fixed one inside another page, nearly the whole screen
   * otherwise.
   */
  embedded: boolean
}) {
  // One reading for all cards, so that their ages and late marks agree with each other.
  const now = useNow(15_000, backendNow)
  const drag = useCardDrag((order, { holds, target }) => {
    // A column may hold a status that isn't its target. Without this check a pending card let go
    // over its own column would become confirmed, because that is the target there.
    if (!holds.includes(order.status)) move(order, target)
  })
  // Empty columns stay in the list, since they must still accept a drop. An order whose status no
  // column holds isn't shown.
  const columns = COLUMNS.map((column) => ({ column, cards: ordersIn(column, orders) }))
  // The shares are matched to the columns by position. With 7, 2 and 0 cards they are 3fr, 1fr and
  // the narrow 0.5fr of an empty column; a third card in the second changes nothing, a fourth
  // makes it 2fr.
  const shares = columns.map(({ cards }) => shareOf(cards.length)).join(' ')
  return (
    <div
      style={{ '--shares': shares } as CSSProperties}
      className={cx(
        '-mx-3 grid snap-x auto-cols-[minmax(16.5rem,1fr)] grid-flow-col divide-x divide-line overflow-x-auto md:grid-cols-(--shares)',
        // The board doesn't scroll while a card is carried.
        drag.draggedId && 'overflow-hidden!',
        embedded
          ? 'min-h-96'
          : 'min-h-[calc(100dvh-var(--bar-top)-var(--bar-bottom)-7rem)] lg:min-h-[calc(100dvh-8rem)]',
      )}
    >
      {columns.map(({ column, cards }) => (
        <section
          key={column.title}
          aria-label={column.title}
          data-column={column.title}
          className={cx(
            'min-w-0 snap-start px-3 pb-3 transition-colors duration-150',
            drag.overColumn === column && 'bg-accent/10',
          )}
        >
          <h2 className="px-1 pb-3 text-section">
            {column.title} <span className="ml-1 text-faint">{cards.length}</span>
          </h2>
          <ul className="grid grid-cols-1 items-start gap-3 md:grid-cols-[repeat(auto-fill,minmax(min(14rem,100%),1fr))]">
            {cards.map(
              eachAlone((order) => (
                <li
                  key={order.id}
                  aria-busy={isMoving(order)}
                  onPointerDown={(event) => drag.begin(event, order)}
                  className={cx(
                    'animate-appear cursor-grab select-none aria-busy:opacity-60',
                    drag.draggedId === order.id && 'relative z-10 cursor-grabbing opacity-70',
                  )}
                >
                  <KitchenOrderCard
                    {...{ order, now }}
                    isMoving={isMoving(order)}
                    onMove={(status) => move(order, status)}
                  />
                </li>
              )),
            )}
          </ul>
        </section>
      ))}
    </div>
  )
}
