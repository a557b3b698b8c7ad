import { type DragEvent, useState } from 'react'
import { useNow } from '@/core/countdown'
import { sameId } from '@/core/wire'
import type { Order } from '@/store/orderRecords'
import { cx } from '@/ui/cx'
import { COLUMNS, type KitchenColumn, ordersIn } from './columns'
import { KitchenOrderCard } from './KitchenOrderCard'
import type { Kitchen } from './useKitchen'

function useCardDrag(orders: readonly Order[], move: Kitchen['move']) {
  const [draggedId, setDraggedId] = useState<string | null>(null)
  const [overColumn, setOverColumn] = useState<KitchenColumn | null>(null)
  const end = () => {
    setDraggedId(null)
    setOverColumn(null)
  }
  const enter = (column: KitchenColumn) => (event: DragEvent) => {
    event.preventDefault()
    event.dataTransfer.dropEffect = 'move'
    setOverColumn(column)
  }
  return {
    draggedId,
    overColumn,
    card: ({ id }: Order) => ({
      draggable: true,
      onDragStart({ dataTransfer }: DragEvent) {
        dataTransfer.setData('text/plain', id)
        dataTransfer.effectAllowed = 'move'
        setDraggedId(id)
      },
      onDragEnd: end,
    }),
    column: (column: KitchenColumn) => ({
      onDragEnter: enter(column),
      onDragOver: enter(column),
      onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
        if (!currentTarget.contains(relatedTarget as Node | null)) setOverColumn(null)
      },
      onDrop(event: DragEvent) {
        event.preventDefault()
        const id = event.dataTransfer.getData('text/plain') || draggedId
        const order = orders.find((one) => sameId(one.id, id))
        if (order && !column.holds.includes(order.status)) move(order, column.target)
        end()
      },
    }),
  }
}

/** Three columns side by side; on a phone they are swiped through. */
export function KitchenBoard({
  orders,
  kitchen: { move, isMoving },
  embedded,
}: {
  orders: readonly Order[]
  kitchen: Kitchen
  embedded: boolean
}) {
  const now = useNow(15_000)
  const drag = useCardDrag(orders, move)
  return (
    <div
      className={cx(
        '-mx-3 grid snap-x auto-cols-[minmax(16.5rem,1fr)] grid-flow-col divide-x divide-line overflow-x-auto md:auto-cols-fr',
        embedded ? 'min-h-96' : 'min-h-[calc(100dvh-8rem)]',
      )}
    >
      {COLUMNS.map((column) => {
        const cards = ordersIn(column, orders)
        return (
          <section
            key={column.title}
            aria-label={column.title}
            {...drag.column(column)}
            className={cx(
              'min-w-0 snap-start px-3 pb-20 transition-colors duration-150',
              drag.overColumn === column && 'bg-accent/10',
            )}
          >
            <h2 className="px-1 pb-3 text-section">
              {column.title} <span className="ml-1 text-faint">{cards.length}</span>
            </h2>
            <ul className="grid grid-cols-1 gap-3">
              {cards.map((order) => (
                <li
                  key={order.id}
                  {...drag.card(order)}
                  className={cx(
                    'animate-appear cursor-grab select-none',
                    drag.draggedId === order.id && 'opacity-50',
                  )}
                >
                  <KitchenOrderCard
                    {...{ order, now }}
                    isMoving={isMoving(order)}
                    onMove={(status) => move(order, status)}
                  />
                </li>
              ))}
            </ul>
          </section>
        )
      })}
    </div>
  )
}
