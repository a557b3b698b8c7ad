import type { MouseEvent as ReactMouseEvent } from 'react'
import { repeats } from './overlays/secondTap'

let last: MouseEvent | undefined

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
