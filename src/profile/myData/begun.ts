import { begunWithCode } from '@/accounts/begunWithCode'
import { lastingDraft } from '@/core/session/lastingDraft'
import type { KycUpload } from '../kycRecords'

/** The code for new payout data, which their form keeps. */
export const begunPayout = begunWithCode('payout-data')
/** A new number, to which the code was sent. */
export const begunPhone = begunWithCode<{ form: string }>('phone')

const AN_HOUR_MS = 3_600_000
/** Unsent photos of an identity card: a cheap phone drops the page behind the camera that takes the next. */
export const begunPapers = () =>
  lastingDraft<Partial<KycUpload>>('identity-papers', AN_HOUR_MS, 'session')

/** The tab on which the page went, while its owner fetched a code or stood at the camera. */
export function tabLeftOpen(): 'payout' | 'phone' | 'kyc' | undefined {
  if (begunPayout.wasOpen()) return 'payout'
  if (begunPhone.wasOpen()) return 'phone'
  return begunPapers().read() ? 'kyc' : undefined
}
