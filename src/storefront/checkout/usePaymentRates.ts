import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { fiatQuery } from '@/core/money/fiat'
import { RATES_HOLD_MS, snapshotOf } from '@/store/money/rates'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import type { BegunPayment } from './useBegunPayment'

export type PaymentRates = ReturnType<typeof usePaymentRates>

/** The rates of a payment. They stay as they were when it began, because its money may be on the way. */
export function usePaymentRates(
  ofThePage: CurrencySnapshot,
  { held, hold }: Pick<BegunPayment, 'held' | 'hold'>,
) {
  const queryClient = useQueryClient()
  const [isUnread, setIsUnread] = useState(false)
  const rates = held?.rates ?? ofThePage

  const read = async (isRefused: boolean) => {
    const query = isRefused ? { ...fiatQuery, staleTime: 0 } : fiatQuery
    const hadNone = !queryClient.getQueryData(fiatQuery.queryKey)
    if (hadNone) setIsUnread(true)
    const fiat = await queryClient.fetchQuery(query).catch(() => undefined)
    setIsUnread(!fiat)
    if (!fiat) return
    const fresh = snapshotOf(fiat)
    const differs = fresh.bs !== rates.bs || fresh.fires !== rates.fires
    hold({
      rates: fresh,
      // The back end counts the age of rates from when it sent them.
      since: queryClient.getQueryState(fiatQuery.queryKey)?.dataUpdatedAt ?? Date.now(),
      hasMoved: differs && (isRefused || hadNone || held !== null),
    })
  }
  return {
    rates,
    hasMoved: held?.hasMoved ?? false,
    /** Today's rates couldn't be read: those in use are old, or estimates. */
    isUnread,
    /** Fixes the rates. Returns true if new ones are being read: there were none, or only old ones. */
    hold: () => {
      const isDue = !held || Date.now() - held.since > RATES_HOLD_MS
      if (isDue) void read(false)
      return isDue
    },
    /** Reads new rates: after a failed read, or when the back end finds the amount too small. */
    renew: () => read(true),
  }
}
