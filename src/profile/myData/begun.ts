import { begunWithCode } from '@/accounts/begunWithCode'
import type { PayoutFields } from './usePayoutData'

/** New payout data that wait for their code. */
export const begunPayout = begunWithCode<Partial<PayoutFields>>('payout-data')
/** A new number, to which the code was sent. */
export const begunPhone = begunWithCode<string>('phone')

/** The tab that waited for a code when the page went. */
export function tabAwaitingCode(): 'payout' | 'phone' | undefined {
  if (begunPayout.wasOpen()) return 'payout'
  return begunPhone.wasOpen() ? 'phone' : undefined
}
