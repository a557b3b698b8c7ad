import type { MouseEvent as ReactMouseEvent } from 'react'

const DOUBLE_TAP_MS = 400
const FINGER_PX = 32

let last: { press: MouseEvent; dialog: Element } | undefined

/** Browsers count a mouse's clicks, but not all of them count a finger's. */
export const repeats = (first: MouseEvent, press: MouseEvent) =>
  press.detail > 1 ||
  (press.detail === 1 &&
    matchMedia('(pointer: coarse)').matches &&
    press.timeStamp - first.timeStamp < DOUBLE_TAP_MS &&
    Math.hypot(press.clientX - first.clientX, press.clientY - first.clientY) < FINGER_PX)

function dropIfStray(press: MouseEvent): void {
  // What a program clicks, as it does to save a file, is no tap.
  if (!last || !press.isTrusted) return
  const hasLeft = !last.dialog.isConnected || last.dialog.hasAttribute('data-closed')
  if (hasLeft && repeats(last.press, press)) {
    press.preventDefault()
    press.stopImmediatePropagation()
    last.press = press
  } else last = undefined
}

/**
 * A dialog's `onClickCapture`. When a press closes it, the second half of a double tap would reach
 * what lay below: on a phone, the navigation.
 */
export function keepSecondTap({ nativeEvent, currentTarget }: ReactMouseEvent): void {
  if (!nativeEvent.isTrusted) return
  last = { press: nativeEvent, dialog: currentTarget }
  window.addEventListener('click', dropIfStray, true)
}
