import type { FiatContext } from '@/core/fiat'
import type { purchaseErrors, PurchaseForm } from '../purchase'
import type { useShownErrors } from '@/core/useShownErrors'

/** What both ways to pay work with. */
export interface PaymentProps {
  form: PurchaseForm
  fiat: FiatContext | undefined
  errors: ReturnType<typeof useShownErrors<keyof ReturnType<typeof purchaseErrors>>>
  change: (changes: Partial<PurchaseForm>) => void
}
