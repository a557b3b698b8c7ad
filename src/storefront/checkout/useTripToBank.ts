import { useEffect, useEffectEvent } from 'react'
import { flushSync } from 'react-dom'
import { callFromHidden } from '@/core/device/callFromHidden'
import { useAuth } from '@/core/session/session'
import type { CartLine } from '@/store/orders/cartRecords'
import type { Store } from '@/store/records'
import { hasBegun } from '../globalCart/cartLines'
import { isTransferring } from './payment'
import type { BegunPayment } from './useBegunPayment'
import type { Payment } from './usePayment'
import type { PaymentRates } from './usePaymentRates'

const LONGEST_TRIP_MS = 30 * 60_000

/** Whether the payment is on a hidden page, and was opened longer ago than a visit to a bank takes. */
export const isForgotten = ({ askedAt }: BegunPayment): boolean =>
  document.hidden && Date.now() - askedAt > LONGEST_TRIP_MS

/** Handles a buyer who leaves for their bank during a transfer, and may return the next morning. */
export function useTripToBank({
  store,
  begun,
  payment,
  paymentRates,
  lines,
  obstacle,
  readStoreAgain,
}: {
  store: Store
  begun: BegunPayment
  payment: Payment
  paymentRates: PaymentRates
  lines: readonly CartLine[]
  /** Why the store no longer accepts the order. */
  obstacle: string | undefined
  readStoreAgain: () => void
}): void {
  const userId = useAuth().user?.id
  const isRefused = begun.isOpen && obstacle !== undefined
  // Calls the buyer at their bank before they pay for nothing.
  const callBack = useEffectEvent(() => {
    if (!isTransferring(begun.data, store)) return
    callFromHidden(userId, `No le pagues todavía a ${store.name}. ${obstacle}`)
  })
  useEffect(() => {
    if (isRefused) callBack()
  }, [isRefused])

  // A payment that was left open for long, or comes back after a reload, needs today's rates and prices.
  const comeBack = useEffectEvent(() => {
    if (document.hidden || !begun.isOpen) return
    if (paymentRates.hold()) readStoreAgain()
    // A hold that has only lapsed is often still free. An hour that has begun is refused, so
    // the buyer must know before paying.
    if (lines.some(({ appointment }) => hasBegun(appointment, Date.now()))) begun.refused()
  })
  // Notes which accounts were shown when the buyer leaves: the store may change them meanwhile.
  const leave = useEffectEvent(() => {
    const { leftWith = {} } = payment.data
    const shown = payment.methods.map(({ id, instructions }) => [
      id,
      [...new Set([...(leftWith[id] ?? []), instructions])],
    ])
    // Written at once: the phone may stop the page at any moment now.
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
