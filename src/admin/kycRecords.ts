import type { WireId, WireNumber } from '@/core/wire'
import type { KycVerification } from '@/profile/kycRecords'

/** A submission of identity papers, as who decides about it reads it. */
export interface QueuedVerification extends KycVerification {
  id: WireId
  /** Why the same person's papers were turned down before. */
  rejection_reason?: string | null
  display_name?: string | null
  username?: string | null
  email?: string | null
  phone?: string | null
  /** The number of the identity card that the user has given. */
  ci_full?: string | null
  created_at?: string | null
  document_back_url?: string | null
}

export interface KycQueue {
  verifications?: QueuedVerification[]
  /** Of all pages. */
  total?: WireNumber
}
