import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { fiatQuery } from '@/core/money/fiat'
import { RATES_HOLD_MS, snapshotOf } from '@/store/money/rates'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import type { BegunPayment } from './useBegunPayment'

export type PaymentRates = ReturnType<typeof usePaymentRates>

/** The rates of a payment stand still once it has begun: its money may be on the way already. */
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
      // The back end counts from when it told them.
      since: queryClient.getQueryState(fiatQuery.queryKey)?.dataUpdatedAt ?? Date.now(),
      hasMoved: differs && (isRefused || hadNone || held !== null),
    })
  }
  return {
    rates,
    hasMoved: held?.hasMoved ?? false,
    /** Today's rates are not in: those in use are old ones, or mere stand-ins. */
    isUnread,
    /** Tells whether new ones are read: there were none yet, or they were too old. */
    hold: () => {
      const isDue = !held || Date.now() - held.since > RATES_HOLD_MS
      if (isDue) void read(false)
      return isDue
    },
    /** After a failed read, or when the back end finds too little what the page found enough. */
    renew: () => read(true),
  }
}
