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

/** Whether its buyer is elsewhere, and began it longer ago than a bank takes. */
export const isForgotten = ({ askedAt }: BegunPayment): boolean =>
  document.hidden && Date.now() - askedAt > LONGEST_TRIP_MS

/** Whoever pays by transfer leaves for their bank's application, and may be back the next morning. */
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
  /** Why the store would refuse the order by now. */
  obstacle: string | undefined
  readStoreAgain: () => void
}): void {
  const userId = useAuth().user?.id
  const isRefused = begun.isOpen && obstacle !== undefined
  // At the bank they would pay for nothing.
  const callBack = useEffectEvent(() => {
    if (!isTransferring(begun.data, store)) return
    callFromHidden(userId, `No le pagues todavía a ${store.name}. ${obstacle}`)
  })
  useEffect(() => {
    if (isRefused) callBack()
  }, [isRefused])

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
