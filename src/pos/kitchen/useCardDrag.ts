import { type PointerEvent as ReactPointerEvent, useEffect, useRef, useState } from 'react'
import type { Order } from '@/store/orders/orderRecords'
import { COLUMNS, type KitchenColumn } from './columns'

/** A card moves only from this distance on, because a resting finger always moves a little. */
const LEAST_DRAG_PX = 8

function columnAt({ clientX, clientY }: PointerEvent): KitchenColumn | undefined {
  const below = document.elementsFromPoint(clientX, clientY)
  return COLUMNS.find(({ title }) => below.some((one) => one.matches(`[data-column="${title}"]`)))
}

/**
 * Carries a card to a column by pointer events: the browser's own dragging doesn't work with a
 * finger on many tablets. The card's `touch-action` decides where a finger scrolls instead.
 */
export function useCardDrag(onDrop: (order: Order, column: KitchenColumn) => void) {
  const [drag, setDrag] = useState<{ orderId: string; over?: KitchenColumn }>()
  const listening = useRef<AbortController>(null)
  useEffect(() => () => listening.current?.abort(), [])

  const begin = (start: ReactPointerEvent<HTMLElement>, order: Order) => {
    if (start.button !== 0 || listening.current) return
    if (start.target instanceof Element && start.target.closest('button')) return
    const { style } = start.currentTarget
    const { signal } = (listening.current = new AbortController())
    const on = (type: `pointer${'move' | 'up' | 'cancel'}`, hear: (event: PointerEvent) => void) =>
      window.addEventListener(type, (event) => event.pointerId === start.pointerId && hear(event), {
        signal,
      })
    let isCarried = false
    const end = () => {
      listening.current?.abort()
      listening.current = null
      style.translate = ''
      setDrag(undefined)
    }

    on('pointermove', (event) => {
      const [x, y] = [event.pageX - start.pageX, event.pageY - start.pageY]
      if (!isCarried && Math.hypot(x, y) < LEAST_DRAG_PX) return
      isCarried = true
      style.translate = `${x}px ${y}px`
      const over = columnAt(event)
      setDrag((now) => (now && now.over === over ? now : { orderId: order.id, over }))
    })
    on('pointercancel', end)
    on('pointerup', (event) => {
      const column = isCarried && columnAt(event)
      end()
      if (column) onDrop(order, column)
    })
  }

  return { draggedId: drag?.orderId, overColumn: drag?.over, begin }
}
