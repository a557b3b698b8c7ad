/*
 * Queries the verification of a hash while the dialog is open and no outcome is there yet. A
 * credited outcome is announced and reported as moved money; a refused one is noted on the awaited
 * purchase. The caller gets the outcome and a manual check.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { formatAmount } from '@/core/format'
import { moneyMoved } from '@/core/money/balance'
import { toast } from '@/ui/overlays/toast'
import { walletQueries } from '../queries'
import { noteRefused } from './awaited'

/** Follows a USDT payment until there is a final result, while the dialog is open. */
export function useTxVerification(hash: string | undefined, isOpen: boolean) {
  const queryClient = useQueryClient()
  // A count, not a flag: if two checks overlap, the first to end must not hide the other.
  const [checksUnderWay, setChecksUnderWay] = useState(0)
  const query = walletQueries.verification(hash ?? '')
  const { data: outcome, refetch } = useQuery({
    ...query,
    // Any outcome stops the automatic queries, even a failed one. refetch ignores this condition,
    // so checkNow still works afterwards.
    enabled: ({ state }) => isOpen && hash !== undefined && !state.data,
  })

  const isCredited = outcome?.verification_status === 'auto_approved'
  const announce = useEffectEvent(() => {
    toast.success(`¡${formatAmount(outcome?.amount)} fuegos acreditados automáticamente!`)
    void moneyMoved()
  })
  useEffect(() => {
    if (isCredited) announce()
  }, [isCredited])
  const isRefused = outcome?.verification_status === 'verification_failed'
  useEffect(() => {
    // Once noted, a new purchase of the same amount replaces this one.
    if (isRefused && hash) noteRefused(hash)
  }, [isRefused, hash])

  const checkNow = async () => {
    setChecksUnderWay((count) => count + 1)
    // Cancelled first: otherwise this waits for an old check that may hang.
    await queryClient.cancelQueries({ queryKey: query.queryKey })
    await refetch()
    setChecksUnderWay((count) => count - 1)
  }
  return { outcome, isChecking: checksUnderWay > 0, checkNow }
}
