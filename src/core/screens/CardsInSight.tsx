/*
 * Groups cards into grid rows and hands these to `RowsInSight`, which decides which are drawn. The
 * list counts in rows, while each card gets its index in `items` and tells screen readers its
 * place among all items, drawn or not.
 */
import type { ReactNode } from 'react'
import { eachAlone, ODD_ROW } from '@/ui/lists/eachAlone'
import { RowsInSight } from './RowsInSight'

/** Any number of cards in columns. Only those near the screen are drawn. */
export function CardsInSight<Item>({
  label,
  items,
  columns,
  rowPx,
  wholeUpTo,
  keyOf,
  children: cardOf,
}: {
  label: string
  items: readonly Item[]
  columns: number
  /** A card's height, roughly. */
  rowPx: number
  /** As for `RowsInSight`, counted in rows of cards. */
  wholeUpTo?: number
  keyOf: (item: Item) => string | number
  children: (item: Item, index: number) => ReactNode
}) {
  const drawCard = eachAlone(
    cardOf,
    <div className="rounded-card border border-line p-4 text-soft">{ODD_ROW}</div>,
  )
  // Ten items in three columns make four rows, the last with one card.
  return (
    <RowsInSight
      {...{ label, rowPx, wholeUpTo }}
      count={Math.ceil(items.length / columns)}
      rowKey={(row) => {
        // A row goes by its first card: with three columns, row 2 has the key of item 6. A row
        // past the end gets an empty key.
        const first = items[row * columns]
        return first ? String(keyOf(first)) : ''
      }}
      renderRow={(row) => (
        <div
          role="presentation"
          className="grid gap-3"
          style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
        >
          {items.slice(row * columns, (row + 1) * columns).map((item, column) => (
            <div
              key={keyOf(item)}
              role="listitem"
              aria-posinset={row * columns + column + 1}
              aria-setsize={items.length}
            >
              {drawCard(item, row * columns + column)}
            </div>
          ))}
        </div>
      )}
    />
  )
}
