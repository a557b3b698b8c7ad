import type { TooltipPosition } from '../records'
import type { TargetRect } from './target'

export interface Size {
  width: number
  height: number
}

export interface TooltipPlace extends Size {
  top: number
  left: number
}

const EDGE = 8
const GAP = 12
/** From Tailwind's `lg` on, a practice fits beside the tooltip; on smaller screens it stands below. */
const WIDE = 1024
/** How far the tooltip moves to the left, so that it and the practice are centred together. */
const ASIDE = 232

const within = (value: number, max: number) => Math.max(EDGE, Math.min(value, max))

/**
 * Places the tooltip next to the highlighted target, on the side that its step asks for, and always
 * whole on the screen.
 */
export function placeTooltip({
  screen,
  height,
  target,
  position = 'bottom',
  isWithPractice = false,
}: {
  screen: Size
  height: number
  target: TargetRect | null
  position?: TooltipPosition
  isWithPractice?: boolean
}): TooltipPlace {
  const width = screen.width <= 360 ? screen.width - 32 : 320
  const lowest = screen.height - height - EDGE
  const rightmost = screen.width - width - EDGE
  const middle = { top: (screen.height - height) / 2, left: (screen.width - width) / 2 }
  const place = (top: number, left: number): TooltipPlace => ({
    top: within(top, lowest),
    left: within(left, rightmost),
    width,
    height,
  })

  if (isWithPractice) {
    return screen.width < WIDE ? place(GAP, middle.left) : place(middle.top, middle.left - ASIDE)
  }
  if (!target || position === 'center') return place(middle.top, middle.left)

  const above = target.top - height - GAP
  const below = target.bottom + GAP
  const before = target.left - width - GAP
  const after = target.right + GAP
  // Below the target if there is room, else above, else in the middle.
  const beside = below <= lowest ? below : above >= EDGE ? above : middle.top
  const centred = target.centerX - width / 2
  switch (position) {
    case 'top':
      return place(above >= EDGE ? above : below, centred)
    case 'left':
      return place(beside, before >= EDGE ? before : after)
    case 'right':
      return place(beside, after <= rightmost ? after : before)
    default:
      return place(beside, centred)
  }
}
