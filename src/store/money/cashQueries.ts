/*
 * Wraps the cash box's endpoints in plain calls and builds one shared query on top of them. Reads
 * go through `afresh`, and answers without a body become null or an empty list instead of
 * undefined.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { listOf, type WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { salesOf } from '@/store/orders/salesKey'
import type { CashClosing, CashSession, CashSessionDetail, OpeningBalance } from './cashRecords'

/**
 * The changing `_ts` makes each URL new, so no HTTP cache can answer with an old state of the box.
 * It is spread last and would override a parameter of the same name.
 */
const afresh = (signal?: AbortSignal, params = {}) => ({
  params: { ...params, _ts: Date.now() },
  signal,
})

/** The calls of a store's cash box, for screens that cache the answers under keys of their own. */
export const cashBox = {
  /** Null while the box is closed. */
  async openSession(storeId: WireId, signal?: AbortSignal) {
    const answer = await http.get<{ session?: CashSession | null } | undefined>(
      apiPath`/api/store/${storeId}/cash/status`,
      { ...afresh(signal), __suppress403Toast: true },
    )
    // Null rather than undefined, which TanStack Query rejects as a query's result.
    return answer?.session ?? null
  },
  /** Newest first. */
  async sessions(storeId: WireId, page: { limit: number; offset: number }, signal?: AbortSignal) {
    const answer = await http.get<{ sessions?: CashSession[] } | undefined>(
      apiPath`/api/store/${storeId}/cash/sessions`,
      afresh(signal, page),
    )
    return listOf(answer?.sessions)
  },
  detail: (storeId: WireId, sessionId: string, signal?: AbortSignal) =>
    http.get<CashSessionDetail>(
      apiPath`/api/store/${storeId}/cash/sessions/${sessionId}`,
      afresh(signal),
    ),
  savePdf: (storeId: WireId, sessionId: string, fileName: string) =>
    http.download(apiPath`/api/store/${storeId}/cash/sessions/${sessionId}/pdf`, fileName),
  // The second argument looks up the session now open and wraps it in the shape that the POST
  // returns, so both give callers the same type. With the box closed it yields null, not an object
  // around null.
  open: (storeId: WireId, opening_balance: OpeningBalance): Promise<{ session: CashSession }> =>
    orFoundInPlace(
      http.post<{ session: CashSession }>(apiPath`/api/store/${storeId}/cash/open`, {
        opening_balance,
      }),
      () => cashBox.openSession(storeId).then((session) => session && { session }),
    ),
  close: (storeId: WireId) => http.post<CashClosing>(apiPath`/api/store/${storeId}/cash/close`, {}),
}

/**
 * The key begins with the store's sales key, so invalidating that prefix refreshes the cash status
 * as well.
 */
export const cashQueries = {
  /** The till and the order desk share it. */
  status: (storeId: WireId) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'cash-status'],
      queryFn: ({ signal }) => cashBox.openSession(storeId, signal),
    }),
}
