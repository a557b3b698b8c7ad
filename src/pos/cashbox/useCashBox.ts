/*
 * Tells whether a store's cash box is open and lets it be opened and closed. The cached session is
 * the one source for that: a session means open, null means closed. Successful writes put their
 * result there at once, and failed ones have the status read again.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { readAgain } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { cashBox, cashQueries } from '@/store/money/cashQueries'
import type { CashClosing, CashSession, OpeningBalance } from '@/store/money/cashRecords'

export type CashBox = ReturnType<typeof useCashBox>

/** The store's cash box. One whose state can't be read counts as closed. */
export function useCashBox(storeId: WireId, onClosed: (closing: CashClosing) => void) {
  const queryClient = useQueryClient()
  const status = cashQueries.status(storeId)
  const { data: session, isLoading } = useQuery(status)
  // Writes to the entry that the query above reads, so whatever else shows this store's status
  // changes with it.
  const show = (next: CashSession | null) => queryClient.setQueryData(status.queryKey, next)
  const readStatus = () => readAgain([status.queryKey])

  const opening = useWrite({
    send: (balance: OpeningBalance) => cashBox.open(storeId, balance),
    refreshes: [status.queryKey],
    success: 'Caja abierta',
    failure: 'No se pudo abrir la caja',
    // Null stands in for a missing session, as setQueryData ignores undefined and would leave the
    // old state in place.
    onSuccess: (answer) => show(answer.session ?? null),
    // Another device may have been faster.
    onFailure: readStatus,
  })
  const closing = useWrite({
    send: () => cashBox.close(storeId, session),
    refreshes: [status.queryKey],
    success: 'Caja cerrada',
    failure: 'No se pudo cerrar la caja',
    // The cache is set to closed before the caller receives the closing, so its summary doesn't
    // open over a box that still counts as open.
    onSuccess: (answer) => {
      show(null)
      onClosed(answer)
    },
    onFailure: readStatus,
  })

  return {
    isOpen: Boolean(session),
    isLoading,
    isChanging: opening.isRunning || closing.isRunning,
    open: opening.run,
    // Drops the promise, as the closing reaches the caller through onClosed. Opening returns its
    // own, because the dialog waits for the answer.
    close: () => void closing.run(),
    /** The back end has said so, whatever was read before. */
    markClosed: () => void show(null),
  }
}
