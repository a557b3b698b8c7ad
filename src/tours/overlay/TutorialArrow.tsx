/*
 * Draws an arrow across the gap between the step's card and its target, as an SVG over the whole
 * screen that lets clicks through. Both ends are found by clamping a point to a box.
 */
import type { TooltipPlace } from './placement'
import type { TargetRect } from './target'

interface Box {
  top: number
  left: number
  bottom: number
  right: number
}

/** The point of a box that lies closest to another point. */
const closest = ({ top, left, bottom, right }: Box, x: number, y: number) =>
  [Math.min(Math.max(x, left), right), Math.min(Math.max(y, top), bottom)] as const

/**
 * Pixels left free at each end. From a gap of `SHORTEST`, 48 − 2 × 12 = 24 remain for the line.
 */
const DISTANCE = 12
const SHORTEST = 48

/** An arrow from the tooltip to its target, unless they are close to each other. */
export function TutorialArrow({
  targetRect,
  tooltipPos,
}: {
  targetRect: TargetRect
  tooltipPos: TooltipPlace
}) {
  const { top, left, width, height } = tooltipPos
  const tooltip = { top, left, bottom: top + height, right: left + width }
  // Example: a card spanning x 100–300 and y 100–200, and a target spanning x 500–600 with its
  // centre at (550, 150), give (300, 150) and (500, 150). The line then runs from x 312 to 488.
  const [x1, y1] = closest(tooltip, targetRect.centerX, targetRect.centerY)
  const [x2, y2] = closest(targetRect, x1, y1)
  const length = Math.hypot(x2 - x1, y2 - y1)
  // Also keeps a length of 0, when the boxes overlap, out of the divisions below.
  if (length < SHORTEST) return null
  const dx = ((x2 - x1) / length) * DISTANCE
  const dy = ((y2 - y1) / length) * DISTANCE
  return (
    <svg
      aria-hidden
      className="pointer-events-none fixed inset-0 z-9998 size-full text-(--tour-light)"
    >
      <marker
        id="tour-arrowhead"
        markerWidth="10"
        markerHeight="10"
        refX="8"
        refY="3"
        orient="auto"
      >
        <path d="M0,0 L0,6 L9,3 z" fill="currentColor" />
      </marker>
      <path
        className="tour-arrow"
        pathLength={1}
        d={`M${x1 + dx},${y1 + dy} L${x2 - dx},${y2 - dy}`}
        stroke="currentColor"
        strokeWidth="3"
        markerEnd="url(#tour-arrowhead)"
      />
    </svg>
  )
}
