import { privateDraft } from '@/core/session/privateDraft'
import type { PayoutForm } from './withdrawal/usePayoutForm'

/** A withdrawal whose code is on the way to its owner. */
interface BegunWithdrawal {
  form: PayoutForm
  codeSentAt: number
  isOpen: boolean
}

const LASTS_MS = 15 * 60_000

const draft = () => privateDraft<BegunWithdrawal>('withdrawal', 'session')

/**
 * People fetch the code from another app, while a cheap phone drops the page: so what it was asked
 * for stays in this tab for as long as the code may be of use.
 */
export function readBegunWithdrawal(): BegunWithdrawal | null {
  const begun = draft().read()
  if (!begun || Date.now() - begun.codeSentAt < LASTS_MS) return begun
  draft().write(null)
  return null
}

export const keepBegunWithdrawal = (begun: BegunWithdrawal | null): void => draft().write(begun)

/** Whether the page went while its withdrawal waited for the code. */
export const wasWithdrawing = (): boolean => readBegunWithdrawal()?.isOpen === true
