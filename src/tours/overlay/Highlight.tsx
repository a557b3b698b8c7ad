/*
 * Marks the target of a step on the page. It passes the target's name to `useTargetTracking` and
 * draws from the `targetRect` of the tutorial context, which starts as null for each step.
 */
import { useTutorial } from '../TutorialProvider'
import type { Size, TooltipPlace } from './placement'
import { TutorialArrow } from './TutorialArrow'
import { useTargetTracking } from './useTargetTracking'

/** Darkens the page around the step's target, and points at it where there is room. */
export function Highlight({
  target,
  place,
  screen,
}: {
  target: string
  place: TooltipPlace
  screen: Size
}) {
  const { targetRect } = useTutorial()
  useTargetTracking(target)
  // Without a measured rectangle there is no place to draw at.
  if (!targetRect) return null
  const { top, left, width, height } = targetRect
  return (
    <>
      <div
        className="tour-spotlight pointer-events-none fixed top-0 left-0 z-9992"
        style={{ translate: `${left}px ${top}px`, width, height }}
      />
      {screen.width > 480 && <TutorialArrow targetRect={targetRect} tooltipPos={place} />}
    </>
  )
}
