import type { MouseEvent as ReactMouseEvent } from 'react'
import { repeats } from './overlays/secondTap'

let last: MouseEvent | undefined
let pressed: EventTarget | undefined

/**
 * For buttons that turn into another one when pressed, let the next row's slide into their place,
 * or pay each time: the second half of a double click would do something that nobody meant.
 */
export const onFirstPress = (act: () => unknown) => (event: ReactMouseEvent) => {
  const press = event.nativeEvent
  const isSecond = press.detail > 1 || (last !== undefined && repeats(last, press))
  last = press
  // Or it would still send the form of a submit button.
  if (isSecond) event.preventDefault()
  else act()
}

/**
 * For a button that is pressed fast and takes its row along at last, as the minus in a cart does:
 * one press too many would reach the next row's. After the last one that may be the same button,
 * which React has kept for rows that look alike.
 */
export const onOwnPress = (act: () => unknown, isLast: boolean) => (event: ReactMouseEvent) => {
  const press = event.nativeEvent
  const isStray = last !== undefined && pressed !== event.currentTarget && repeats(last, press)
  last = press
  if (isStray) return
  pressed = isLast ? undefined : event.currentTarget
  act()
}
