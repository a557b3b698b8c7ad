import { type RefObject, useEffect, useEffectEvent } from 'react'
import { type Point, pointOn } from './points'

interface Gestures {
  /** For one finger or the mouse: the distance since the last move, in page pixels. */
  onPan?: (dx: number, dy: number) => void
  /** For two fingers: their distance before and now, and the point between them. */
  onPinch?: (before: number, now: number, at: Point) => void
  /** `turn` is above 0 when the wheel turns down. */
  onWheel?: (turn: number, at: Point) => void
}

/** A single move of more than this makes a press a drag. A finger is never quite still. */
const DRAG_PX = { mouse: 3, touch: 5 }

const distance = (a: PointerEvent, b: PointerEvent) =>
  Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY)
const between = (a: PointerEvent, b: PointerEvent) => ({
  clientX: (a.clientX + b.clientX) / 2,
  clientY: (a.clientY + b.clientY) / 2,
})

function watchGestures(element: HTMLElement, gestures: () => Gestures): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const fingers = new Map<number, PointerEvent>()
  let isPanning = false
  let wasDragged = false
  element.style.touchAction = 'none'

  const setPanning = (isOn: boolean) => {
    isPanning = isOn
    element.toggleAttribute('data-grabbed', isOn)
  }
  const onDown = (event: PointerEvent) => {
    if (event.button !== 0) return
    // The end of the last touch may be missing, for example after a dialog.
    if (event.isPrimary) fingers.clear()
    fingers.set(event.pointerId, event)
    wasDragged = false
    setPanning(fingers.size === 1)
  }
  const onMove = (event: PointerEvent) => {
    const last = fingers.get(event.pointerId)
    if (!last) return
    const [first, second] = fingers.values()
    const apart = second && distance(first!, second)
    fingers.set(event.pointerId, event)
    if (isPanning) {
      const [dx, dy] = [event.clientX - last.clientX, event.clientY - last.clientY]
      const least = event.pointerType === 'mouse' ? DRAG_PX.mouse : DRAG_PX.touch
      wasDragged ||= Math.max(Math.abs(dx), Math.abs(dy)) > least
      gestures().onPan?.(dx, dy)
    } else if (apart && fingers.size === 2) {
      const [a, b] = [...fingers.values()] as [PointerEvent, PointerEvent]
      wasDragged = true
      gestures().onPinch?.(apart, distance(a, b), pointOn(element, between(a, b)))
    }
  }
  // After a pinch, the finger that is left doesn't move the board: it would jump.
  const onUp = ({ pointerId }: PointerEvent) => {
    if (fingers.delete(pointerId)) setPanning(false)
  }
  const turn = (event: WheelEvent) => {
    event.preventDefault()
    gestures().onWheel?.(event.deltaY, pointOn(element, event))
  }
  const onClick = (event: MouseEvent) => {
    // A click by the keyboard has a `detail` of 0.
    if (!wasDragged || event.detail === 0) return
    event.preventDefault()
    event.stopPropagation()
  }
  element.addEventListener('pointerdown', onDown, { signal })
  element.addEventListener('pointermove', onMove, { signal })
  element.addEventListener('pointerleave', onUp, { signal })
  // On the window, as a pressed tile may be gone when the finger leaves it.
  window.addEventListener('pointerup', onUp, { signal })
  window.addEventListener('pointercancel', onUp, { signal })
  element.addEventListener('wheel', turn, { signal, passive: false })
  element.addEventListener('click', onClick, { signal, capture: true })
  element.addEventListener('dragstart', (event) => event.preventDefault(), { signal })
  return () => listening.abort()
}

/**
 * Pan, pinch and wheel on an element whose page doesn't scroll. The click at the end of a drag is
 * dropped. While it is dragged, the element has `data-grabbed`, for its cursor and transition.
 */
export function useGestures(target: RefObject<HTMLElement | null>, gestures: Gestures): void {
  const current = useEffectEvent(() => gestures)
  useEffect(
    () => (target.current ? watchGestures(target.current, () => current()) : undefined),
    [target],
  )
}
