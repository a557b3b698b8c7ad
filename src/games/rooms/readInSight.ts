import { type ReadKey, readAgain, readWhenShown } from '@/core/net/queryClient'

/**
 * Reads a room again, or waits until the page is visible: the back end counts each read as a person
 * who is looking, and doesn't send a message to a host who is.
 */
export const readInSight = (room: ReadKey, read = () => readAgain([room])): void =>
  document.hidden ? readWhenShown([room]) : read()
