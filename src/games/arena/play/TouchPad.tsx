import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { cx } from '@/ui/cx'
import type { Held } from './Held'
import { onFocusLost } from './onFocusLost'

/** A thumb's pull: its distance from where it began, in page pixels. */
export class Stick {
  isHeld = false
  x = 0
  y = 0

  setHeld(isHeld: boolean): void {
    this.isHeld = isHeld
  }

  pull(x: number, y: number): void {
    this.x = x
    this.y = y
  }
}

interface TouchPadProps {
  label: string
  /** The name that is held while the thumb is on the pad. */
  held?: Held
  name?: string
  /** Follows the thumb. */
  stick?: Stick
  /** Where a pull begins: in the middle of the pad, or where the thumb first touches it. */
  origin?: 'middle' | 'thumb'
  /** The longest pull, in px. A thumb that is farther away counts as this far. */
  reach?: number
  onPress?: () => void
  /** Ignores the mouse, which then plays on the field behind. */
  isForThumbs?: boolean
  className?: string
  children?: ReactNode
}

/**
 * A control for a thumb or the mouse: a stick, a button to hold or to press, or all of these. Each
 * pad follows its own finger. Nothing is rendered while the finger moves: the children read
 * `--pull-x` and `--pull-y` (in px), and `data-held` is set meanwhile.
 */
export function TouchPad(props: TouchPadProps) {
  const { label, className, children } = props
  const pad = useRef<HTMLButtonElement>(null)

  const pull = useEffectEvent((x: number, y: number) => {
    const { stick, reach = Infinity } = props
    const share = Math.min(1, reach / (Math.hypot(x, y) || 1))
    stick?.pull(x * share, y * share)
    pad.current?.style.setProperty('--pull-x', `${x * share}px`)
    pad.current?.style.setProperty('--pull-y', `${y * share}px`)
  })
  const hold = useEffectEvent((isHeld: boolean) => {
    const { held, name, stick, onPress } = props
    pad.current?.toggleAttribute('data-held', isHeld)
    stick?.setHeld(isHeld)
    if (held && name) {
      if (isHeld) held.press(name)
      else held.release(name)
    }
    if (isHeld) onPress?.()
    else pull(0, 0)
  })
  const isMeant = useEffectEvent(
    ({ button, pointerType }: PointerEvent) =>
      button === 0 && !(props.isForThumbs && pointerType === 'mouse'),
  )
  const originOf = useEffectEvent((event: PointerEvent) => {
    if (props.origin === 'thumb') return { x: event.clientX, y: event.clientY }
    const { x, y, width, height } = pad.current!.getBoundingClientRect()
    return { x: x + width / 2, y: y + height / 2 }
  })

  useEffect(() => {
    const element = pad.current!
    const listening = new AbortController()
    const { signal } = listening
    let finger: number | undefined
    let origin = { x: 0, y: 0 }
    const follow = (event: PointerEvent) => {
      if (event.pointerId === finger) pull(event.clientX - origin.x, event.clientY - origin.y)
    }
    const letGo = () => {
      if (finger === undefined) return
      finger = undefined
      hold(false)
    }
    const onDown = (event: PointerEvent) => {
      if (finger !== undefined || !isMeant(event)) return
      event.stopPropagation()
      finger = event.pointerId
      origin = originOf(event)
      element.setPointerCapture(finger)
      hold(true)
      follow(event)
    }
    element.addEventListener('pointerdown', onDown, { signal })
    element.addEventListener('pointermove', follow, { signal })
    element.addEventListener(
      'lostpointercapture',
      ({ pointerId }) => pointerId === finger && letGo(),
      { signal },
    )
    // A long press opens the browser's menu, which ends the touch. A press of the mouse takes the
    // focus, and the next space bar presses the pad.
    for (const type of ['contextmenu', 'mousedown']) {
      element.addEventListener(type, (event) => event.preventDefault(), { signal })
    }
    const stopWatching = onFocusLost(letGo)
    return () => {
      listening.abort()
      stopWatching()
      letGo()
    }
  }, [])

  return (
    <button
      ref={pad}
      type="button"
      // Not reached by the Tab key: the keyboard has its own keys for these.
      tabIndex={-1}
      aria-label={label}
      className={cx('touch-none select-none [-webkit-touch-callout:none]', className)}
    >
      {children}
    </button>
  )
}
