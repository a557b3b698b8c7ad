import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { fiatQuery } from '@/core/fiat'
import type { CurrencySnapshot } from '@/store/orderRecords'
import { RATES_HOLD_MS, snapshotOf } from '@/store/rates'

interface HeldRates {
  rates: CurrencySnapshot
  since: number
  /** They replaced others, which the back end no longer took. */
  hasMoved: boolean
}

/** The rates of a payment stand still once it has begun: its money may be on the way already. */
export function usePaymentRates(ofThePage: CurrencySnapshot) {
  const queryClient = useQueryClient()
  const [held, setHeld] = useState<HeldRates | null>(null)
  const rates = held?.rates ?? ofThePage

  const read = async (isRefused: boolean) => {
    const query = isRefused ? { ...fiatQuery, staleTime: 0 } : fiatQuery
    const fiat = await queryClient.fetchQuery(query).catch(() => undefined)
    if (!fiat) return
    const fresh = snapshotOf(fiat)
    const differs = fresh.bs !== rates.bs || fresh.fires !== rates.fires
    setHeld({ rates: fresh, since: Date.now(), hasMoved: differs && (isRefused || held !== null) })
  }
  return {
    rates,
    hasMoved: held?.hasMoved ?? false,
    hold: () => {
      if (!held || Date.now() - held.since > RATES_HOLD_MS) void read(false)
    },
    /** For when the back end finds too little what the page found enough. */
    renew: () => void read(true),
    release: () => setHeld(null),
  }
}
