import type { WireId, WireNumber } from '@/core/wire'
import type { KycVerification } from '@/profile/kycRecords'

/** A submission of identity papers, as administrators read it. */
export interface QueuedVerification extends KycVerification {
  id: WireId
  /** Why earlier papers of the same user were rejected. */
  rejection_reason?: string | null
  display_name?: string | null
  username?: string | null
  email?: string | null
  phone?: string | null
  /** The number of the identity card that the user has typed. */
  ci_full?: string | null
  created_at?: string | null
  document_back_url?: string | null
}

export interface KycQueue {
  verifications?: QueuedVerification[]
  /** The number of submissions on all pages. */
  total?: WireNumber
}
