import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { listOf, type WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readFirst } from '@/core/writes/readFirst'
import { salesOf } from '@/store/orders/salesKey'
import type { CashClosing, CashSession, CashSessionDetail, OpeningBalance } from './cashRecords'

const afresh = (signal?: AbortSignal, params = {}) => ({
  params: { ...params, _ts: Date.now() },
  signal,
})

/** The calls of a store's cash box, for screens that keep their answers under keys of their own. */
export const cashBox = {
  /** Null while the box is closed. */
  async openSession(storeId: WireId, signal?: AbortSignal) {
    const answer = await http.get<{ session?: CashSession | null } | undefined>(
      apiPath`/api/store/${storeId}/cash/status`,
      { ...afresh(signal), __suppress403Toast: true },
    )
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
  open: (storeId: WireId, opening_balance: OpeningBalance): Promise<{ session: CashSession }> =>
    orFoundInPlace(
      http.post<{ session: CashSession }>(apiPath`/api/store/${storeId}/cash/open`, {
        opening_balance,
      }),
      () => cashBox.openSession(storeId).then((session) => session && { session }),
    ),
  /**
   * Closes the `shift` that its screen shows, and none that a colleague has begun since. When the
   * answer gets lost, it tells its own sums.
   */
  async close(storeId: WireId, shift: CashSession | null | undefined): Promise<CashClosing> {
    const open = await readFirst(() => cashBox.openSession(storeId))
    if (open && open.id !== shift?.id) {
      throw new Error('Ese turno ya se cerró. La caja que está abierta ahora es del siguiente.')
    }
    return orFoundInPlace(
      http.post<CashClosing>(apiPath`/api/store/${storeId}/cash/close`, {}),
      async () => {
        const detail = shift && (await cashBox.detail(storeId, shift.id))
        return detail?.session?.status === 'closed' && detail
      },
    )
  },
}

export const cashQueries = {
  /** The till and the order desk share it. */
  status: (storeId: WireId) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'cash-status'],
      queryFn: ({ signal }) => cashBox.openSession(storeId, signal),
    }),
}
