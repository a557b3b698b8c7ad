import { begunWithCode } from '@/accounts/begunWithCode'
import { like } from '@/core/kept'
import { lastingDraft } from '@/core/session/lastingDraft'
import type { KycUpload } from '../kycRecords'

/** The code for new payout data, which their form keeps. */
export const begunPayout = begunWithCode('payout-data', like({}))
/** A new number, to which the code was sent. */
export const begunPhone = begunWithCode('phone', like({ form: '' }))

const AN_HOUR_MS = 3_600_000
/** Unsent photos of an identity card: a cheap phone drops the page behind the camera that takes the next. */
export const begunPapers = () =>
  lastingDraft('identity-papers', like<Partial<KycUpload>>({}), AN_HOUR_MS, 'session')

/** The tab on which the page went, while its owner fetched a code or stood at the camera. */
export function tabLeftOpen(): 'payout' | 'phone' | 'kyc' | undefined {
  if (begunPayout.wasOpen()) return 'payout'
  if (begunPhone.wasOpen()) return 'phone'
  return begunPapers().read() ? 'kyc' : undefined
}
