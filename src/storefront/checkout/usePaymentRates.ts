import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { fiatQuery } from '@/core/money/fiat'
import { RATES_HOLD_MS, snapshotOf } from '@/store/money/rates'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'

interface HeldRates {
  rates: CurrencySnapshot
  since: number
  /** They replaced others, which the back end no longer took. */
  hasMoved: boolean
}

export type PaymentRates = ReturnType<typeof usePaymentRates>

/** The rates of a payment stand still once it has begun: its money may be on the way already. */
export function usePaymentRates(ofThePage: CurrencySnapshot) {
  const queryClient = useQueryClient()
  const [held, setHeld] = useState<HeldRates | null>(null)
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
    setHeld({
      rates: fresh,
      since: Date.now(),
      hasMoved: differs && (isRefused || hadNone || held !== null),
    })
  }
  return {
    rates,
    hasMoved: held?.hasMoved ?? false,
    /** Today's rates are not in: those in use are old ones, or mere stand-ins. */
    isUnread,
    hold: () => {
      if (!held || Date.now() - held.since > RATES_HOLD_MS) void read(false)
    },
    /** After a failed read, or when the back end finds too little what the page found enough. */
    renew: () => read(true),
    release: () => setHeld(null),
  }
}
