import { type AnyDataTag, type Query, QueryClient, type QueryKey } from '@tanstack/react-query'
import { HttpFailure } from './failures'
import { isOldRead, isPollOverdue } from './polling'

/** Refusals that another try doesn't change, or that `http` has repeated already. */
const FINAL_STATUSES = [401, 403, 429]

/** The `retry` of a read in the background: without a connection it goes on trying. */
export const untilAnswered = (failures: number, error: Error): boolean =>
  error instanceof HttpFailure && (!error.status || (failures < 2 && error.status >= 500))

/** The one cache of server data. It never repeats a write. */
export const appQueryClient = new QueryClient({
  defaultOptions: {
    queries: {
      // Coming back to the page reads again only old answers, and polls that missed their turn.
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

/** A query's key, or the shared beginning of several. The type refuses one that no query has. */
export type ReadKey = QueryKey & AnyDataTag

/** The shared beginning of the keys of queries that are read again together. */
export const sharedKey = <const Key extends QueryKey>(...key: Key) => key as Key & AnyDataTag

const toRepeat = new WeakSet<Query>()

/** Reads again after a first read that is under way: that one may miss the latest change. */
function repeatOnceRead(query: Query): void {
  if (query.state.data !== undefined || toRepeat.has(query)) return
  toRepeat.add(query)
  const settle = () => toRepeat.delete(query)
  query.promise?.then(() => {
    settle()
    void appQueryClient.invalidateQueries({ queryKey: query.queryKey, exact: true })
  }, settle)
}

/** Reads again every query whose key begins with one of these: now, or when it is next shown. */
export function readAgain(keys: readonly ReadKey[]): void {
  for (const queryKey of keys) {
    const underWay = { queryKey, fetchStatus: 'fetching' } as const
    appQueryClient.getQueryCache().findAll(underWay).forEach(repeatOnceRead)
    void appQueryClient.invalidateQueries({ queryKey })
  }
}

/** `readAgain` for queries that can wait until their screen is opened again. */
export function readWhenShown(keys: readonly ReadKey[]): void {
  for (const queryKey of keys) {
    void appQueryClient.invalidateQueries({ queryKey, refetchType: 'none' })
  }
}

/** Holds back all polls, because the back end asks for fewer calls. */
export function holdBackFor(seconds: number): void {
  const until = Date.now() + seconds * 1000
  const current = window.__RATE_LIMIT_UNTIL__
  window.__RATE_LIMIT_UNTIL__ = Number.isFinite(current) ? Math.max(current!, until) : until
  // By itself, a poll plans its next turn only when its data or screen changes.
  for (const query of appQueryClient.getQueryCache().getAll()) {
    for (const observer of query.observers) observer.setOptions(observer.options)
  }
}
