import type { KeyboardEvent } from 'react'

const ARROWS: Record<string, [right: number, down: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}
/** From the edge of a field, this far is inside its neighbour. */
const STEP_PX = 4

/** Moves the focus to the field that is seen on that side, in either layout of the board. */
export function followArrow(event: KeyboardEvent<HTMLElement>): void {
  const arrow = ARROWS[event.key]
  if (!arrow || event.altKey) return
  event.preventDefault()
  const from = (event.target as Element).getBoundingClientRect()
  const x = from.x + from.width / 2 + arrow[0] * (from.width / 2 + STEP_PX)
  const y = from.y + from.height / 2 + arrow[1] * (from.height / 2 + STEP_PX)
  const holdsPoint = (field: Element) => {
    const { left, right, top, bottom } = field.getBoundingClientRect()
    return left - 1 <= x && x <= right + 1 && top - 1 <= y && y <= bottom + 1
  }
  Array.from(event.currentTarget.querySelectorAll('button')).find(holdsPoint)?.focus()
}
