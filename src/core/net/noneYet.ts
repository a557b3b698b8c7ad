import { statusOf } from './failures'

/** For the `catch` of a read whose 404 means that nothing has been saved yet. */
export function noneYet(error: unknown): undefined {
  if (statusOf(error) !== 404) throw error
}
