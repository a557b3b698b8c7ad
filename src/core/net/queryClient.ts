import { type AnyDataTag, type Query, QueryClient, type QueryKey } from '@tanstack/react-query'
import { HttpFailure } from './failures'
import { isOldRead, isPollOverdue } from './polling'

/** Refusals that a second try can't change, or that the HTTP client has repeated already. */
const FINAL_STATUSES = [401, 403, 429]

/** The `retry` of a read that nobody repeats, and that its reader never hears of: the line may be back later. */
export const untilAnswered = (failures: number, error: Error): boolean =>
  error instanceof HttpFailure && (!error.status || (failures < 2 && error.status >= 500))

/** The one cache of server data. Writes are never repeated by it. */
export const appQueryClient = new QueryClient({
  defaultOptions: {
    queries: {
      // Coming back to the page reads nothing again but what is old, and the polls that missed their turn.
      refetchOnWindowFocus: (query) => (isPollOverdue(query) ? 'always' : isOldRead(query)),
      staleTime: 30_000,
      retry: (failures, error) =>
        failures < 2 &&
        !(
          error instanceof HttpFailure &&
          (error.isTimedOut || FINAL_STATUSES.includes(error.status!))
        ),
      retryDelay: (attempt) => Math.min(1000 * 2 ** attempt, 10_000),
    },
  },
})

/** A query's key, or the beginning that several share: one made up on the spot would refresh nothing. */
export type ReadKey = QueryKey & AnyDataTag

/** The beginning of the keys of queries that are read again together. */
export const sharedKey = <const Key extends QueryKey>(...key: Key) => key as Key & AnyDataTag

const toRepeat = new WeakSet<Query>()

/** A first read that is under way is not begun anew, though it may miss what has just happened. */
function repeatOnceRead(query: Query): void {
  if (query.state.data !== undefined || toRepeat.has(query)) return
  toRepeat.add(query)
  const settle = () => toRepeat.delete(query)
  query.promise?.then(() => {
    settle()
    void appQueryClient.invalidateQueries({ queryKey: query.queryKey, exact: true })
  }, settle)
}

/** Every query whose key begins like one of these is read again: now, or when it is next shown. */
export function readAgain(keys: readonly ReadKey[]): void {
  for (const queryKey of keys) {
    const underWay = { queryKey, fetchStatus: 'fetching' } as const
    appQueryClient.getQueryCache().findAll(underWay).forEach(repeatOnceRead)
    void appQueryClient.invalidateQueries({ queryKey })
  }
}

/** The same for reads that may wait until their screen is opened again. */
export function readWhenShown(keys: readonly ReadKey[]): void {
  for (const queryKey of keys) {
    void appQueryClient.invalidateQueries({ queryKey, refetchType: 'none' })
  }
}

/** For a back end that asks for quiet. */
export function holdBackFor(seconds: number): void {
  const until = Date.now() + seconds * 1000
  const current = window.__RATE_LIMIT_UNTIL__
  window.__RATE_LIMIT_UNTIL__ = Number.isFinite(current) ? Math.max(current!, until) : until
  // A poll learns its next turn only when its data or screen changes, and can't wait for that.
  for (const query of appQueryClient.getQueryCache().getAll()) {
    for (const observer of query.observers) observer.setOptions(observer.options)
  }
}
