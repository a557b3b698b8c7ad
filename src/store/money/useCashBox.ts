import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { formatSince } from '@/core/format'
import { statusOf } from '@/core/net/failures'
import { pollEvery } from '@/core/net/polling'
import { readAgain } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { CATALOGUES } from '@/store/storeBySlug'
import { cashBox, cashQueries } from './cashQueries'
import type { CashClosing, CashSession, OpeningBalance } from './cashRecords'

export type CashBox = ReturnType<typeof useCashBox>

type NoSums = { session?: undefined }
/** Staff who may close the box may lack the right to read its closings. */
const noSums = (error: unknown): NoSums => {
  if (statusOf(error) !== 403) throw error
  return {}
}

/** The store's cash box, for the till and the order desk. A box whose state can't be read counts as closed. */
export function useCashBox(storeId: WireId, onClosed?: (closing: CashClosing) => void) {
  const queryClient = useQueryClient()
  const status = cashQueries.status(storeId)
  // A colleague may close the box at another till, or open it there for the next shift.
  const polled = { ...status, refetchInterval: pollEvery(60_000) }
  const { data: session, isLoading } = useQuery(polled)
  const show = (next: CashSession | null) => queryClient.setQueryData(status.queryKey, next)
  const readStatus = () => readAgain([status.queryKey])
  // The shift that this screen showed first, or opened. `close` asks before it ends any other one.
  const [known, setKnown] = useState<WireId>()
  if (session && known === undefined) setKnown(session.id)
  const [isChecking, setIsChecking] = useState(false)
  /** Reads the state again, as another till may have opened the box. */
  const isOpenByNow = async () => {
    setIsChecking(true)
    const now = { ...status, staleTime: 0, retry: false }
    const current = await queryClient.fetchQuery(now).catch(() => null)
    setIsChecking(false)
    return Boolean(current)
  }

  const opening = useWrite({
    send: (balance: OpeningBalance) => cashBox.open(storeId, balance),
    // A till left open since yesterday gets today's tables and prices.
    refreshes: [status.queryKey, CATALOGUES],
    success: 'Caja abierta',
    failure: 'No se pudo abrir la caja',
    onSuccess: (answer) => show(answer.session ?? null),
  })
  // The answer has the sums by which the drawer is counted. If it gets lost, they are read from the shift.
  const closing = useCheckedWrite({
    name: `cash-close:${storeId}`,
    before: async (shift: CashSession) => {
      const open = await cashBox.openSession(storeId)
      if (open && open.id !== shift.id) {
        throw new Error('Ese turno ya se cerró. La caja que está abierta ahora es del siguiente.')
      }
    },
    send: (): Promise<CashClosing | NoSums> => cashBox.close(storeId),
    find: async ({ id }) => {
      const open = await cashBox.openSession(storeId)
      return open?.id === id ? null : cashBox.detail(storeId, id).catch(noSums)
    },
    refreshes: [status.queryKey],
    success: 'Caja cerrada',
    failure: 'No se pudo cerrar la caja',
    onSuccess: (answer, shift) => {
      // An answer that is found later may come when the next shift is already open.
      if (session?.id === shift.id) show(null)
      if (answer.session) onClosed?.(answer)
    },
    onFailure: readStatus,
  })

  return {
    /** The id of the open shift; null while the box is closed, undefined until that was read. */
    shift: session && session.id,
    openedAt: session?.opened_at,
    isOpen: Boolean(session),
    isLoading: isLoading || isChecking,
    isOpenByNow,
    isChanging: opening.isRunning || closing.isRunning || closing.open !== undefined,
    /** Resolves to whether the box is open, even if another device has opened it first. */
    open: async (balance: OpeningBalance) => {
      setKnown(undefined)
      return (await opening.run(balance)) || isOpenByNow()
    },
    /** Asks first if a colleague has begun another shift; the till asks about a sale without an answer. */
    close: () => {
      if (!session) return
      const question = `Este es otro turno, abierto desde ${formatSince(session.opened_at)}. ¿Cerrar la caja?`
      if (session.id === known || window.confirm(question)) void closing.run(session)
    },
    /** For a back end that says the box is closed, whatever was read before. */
    markClosed: () => void show(null),
  }
}
