import { begunWithCode } from '@/accounts/begunWithCode'
import { like } from '@/core/kept'
import { timedDraft } from '@/core/session/timedDraft'
import type { KycUpload } from '../kycRecords'

/** The one-time code for new payout data. Their form keeps the data. */
export const begunPayout = begunWithCode('payout-data', like({}))
/** A new phone number, with the code that was sent to it. */
export const begunPhone = begunWithCode('phone', like({ form: '' }))

const AN_HOUR_MS = 3_600_000
/**
 * Photos of an identity card that weren't sent yet. They are kept, because a cheap phone drops
 * the page behind the camera.
 */
export const begunPapers = () =>
  timedDraft('identity-papers', like<Partial<KycUpload>>({}), AN_HOUR_MS, 'session')

/** The tab that was open before a reload, while the user fetched a code or took a photo. */
export function tabLeftOpen(): 'payout' | 'phone' | 'kyc' | undefined {
  if (begunPayout.wasOpen()) return 'payout'
  if (begunPhone.wasOpen()) return 'phone'
  return begunPapers().read() ? 'kyc' : undefined
}
