import { statusOf } from './failures'

/** For the `catch` of a read whose 404 only says that nothing was saved so far. */
export function noneYet(error: unknown): undefined {
  if (statusOf(error) !== 404) throw error
}
