import { type ReadKey, readAgain, readWhenShown } from '@/core/net/queryClient'

/**
 * Reads a room again as people come to it. A hidden page waits for its reader: the back end takes each read
 * for a look, and wouldn't call a host who is elsewhere to their guest.
 */
export const readInSight = (room: ReadKey, read = () => readAgain([room])): void =>
  document.hidden ? readWhenShown([room]) : read()
