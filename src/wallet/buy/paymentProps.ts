/*
 * Gives both payment forms one contract: the caller owns the form, and they send back only the
 * fields that change.
 */
import type { FiatContext } from '@/core/money/fiat'
import type { useShownErrors } from '@/core/writes/useShownErrors'
import type { purchaseErrors, PurchaseForm } from './purchase'

/** What both ways to pay need. */
export interface PaymentProps {
  form: PurchaseForm
  fiat: FiatContext | undefined
  errors: ReturnType<typeof useShownErrors<keyof ReturnType<typeof purchaseErrors>>>
  change: (changes: Partial<PurchaseForm>) => void
}
