import { like } from '@/core/kept'
import type { FiatContext } from '@/core/money/fiat'
import { privateDraft } from '@/core/session/privateDraft'
import { PAYMENT_KEPT_MS } from '@/store/money/rates'
import type { PurchaseForm } from './buy/purchase'
import type { FirePurchase } from './records'

export const EMPTY_PURCHASE: PurchaseForm = {
  payment: 'bs',
  network: 'usdt_tron',
  input: 'fires',
  amount: '',
  bs_amount: '',
  bank_reference: '',
  usdt_amount: '',
  tx_hash: '',
}

/** A purchase whose money is being sent, with the rates that its buyer has seen. */
interface BegunPurchase {
  form: PurchaseForm
  fiat?: FiatContext
  ratesReadAt: number
  /** The request that got no answer, and may exist. */
  unanswered: FirePurchase | null
}

export const begunPurchase = like<BegunPurchase>({
  form: EMPTY_PURCHASE,
  ratesReadAt: 0,
  unanswered: null,
})
const draft = () => privateDraft('kept:purchase', begunPurchase, 'session')

/**
 * Kept over a reload: people pay in their bank's application, and a cheap phone drops the page then.
 * Without an answer it has no time limit, as it is probably paid.
 */
export function readBegunPurchase(): BegunPurchase | null {
  const begun = draft().read()
  if (!begun || begun.unanswered) return begun
  // A purchase without `ratesReadAt` is kept, as its money may be on the way; its rates are read again.
  const isOver = begun.ratesReadAt > 0 && Date.now() - begun.ratesReadAt >= PAYMENT_KEPT_MS
  return isOver ? null : begun
}

export const keepBegunPurchase = (begun: BegunPurchase | null): void => draft().write(begun)
