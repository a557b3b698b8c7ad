import { useEffect, useEffectEvent } from 'react'
import { flushSync } from 'react-dom'
import type { CartLine } from '@/store/orders/cartRecords'
import { hasBegun } from '../globalCart/cartLines'
import type { BegunPayment } from './useBegunPayment'
import type { Payment } from './usePayment'
import type { PaymentRates } from './usePaymentRates'

/** Whoever pays by transfer leaves for their bank's application, and may be back the next morning. */
export function useTripToBank({
  begun,
  payment,
  paymentRates,
  lines,
  readStoreAgain,
}: {
  begun: BegunPayment
  payment: Payment
  paymentRates: PaymentRates
  lines: readonly CartLine[]
  readStoreAgain: () => void
}): void {
  // Left open over night, or found again after a page that the phone dropped, it would ask for
  // yesterday's price.
  const comeBack = useEffectEvent(() => {
    if (document.hidden || !begun.isOpen) return
    if (paymentRates.hold()) readStoreAgain()
    // An hour that has only lapsed is often still free; one that has begun is refused, once it is paid.
    if (lines.some(({ appointment }) => hasBegun(appointment, Date.now()))) begun.refused()
  })
  // Whoever goes to ask the store about its new account comes back to both. It may be mended once more.
  const leave = useEffectEvent(() => {
    const { leftWith = {} } = payment.data
    const shown = payment.methods.map(({ id, instructions }) => [
      id,
      [...new Set([...(leftWith[id] ?? []), instructions])],
    ])
    // A phone may stop the page at any moment now.
    if (begun.isOpen) {
      flushSync(() => payment.change({ leftWith: { ...leftWith, ...Object.fromEntries(shown) } }))
    }
  })
  useEffect(() => {
    const hear = () => (document.hidden ? leave() : comeBack())
    comeBack()
    document.addEventListener('visibilitychange', hear)
    return () => document.removeEventListener('visibilitychange', hear)
  }, [])
}
