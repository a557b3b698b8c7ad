import type { MouseEvent } from 'react'

/**
 * For buttons that turn into another one when pressed, or let the next row's slide into their
 * place: the second half of a double click would do something that nobody meant.
 */
export const onFirstPress = (act: () => unknown) => (event: MouseEvent) => {
  if (event.detail <= 1) act()
}
