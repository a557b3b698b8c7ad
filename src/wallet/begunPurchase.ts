import type { FiatContext } from '@/core/money/fiat'
import { privateDraft } from '@/core/session/privateDraft'
import { PAYMENT_KEPT_MS } from '@/store/money/rates'
import type { PurchaseForm } from './buy/purchase'
import type { FirePurchase } from './records'

/** A purchase whose money is being sent, and the rates that its buyer read for it. */
interface BegunPurchase {
  form: PurchaseForm
  fiat: FiatContext
  ratesReadAt: number
  /** What got no answer, and may stand. */
  unanswered: FirePurchase | null
}

const draft = () => privateDraft<BegunPurchase>('purchase', 'session')

/** People pay in their bank's app, while a cheap phone drops the page. */
export function readBegunPurchase(): BegunPurchase | null {
  const begun = draft().read()
  return begun && Date.now() - begun.ratesReadAt < PAYMENT_KEPT_MS ? begun : null
}

export const keepBegunPurchase = (begun: BegunPurchase | null): void => draft().write(begun)
