import type { WireId, WireNumber } from '@/core/wire'

/** The users who may receive a gift. Fields that its type doesn't use may be left from another type. */
export interface TargetSegment {
  type?: string
  /** Only for "inactive": for how many days a user has been away. */
  days?: number
  /** Only for "existing_users". */
  registered_before?: string
}

/** The fields of a gift rule that the console edits. Every save sends all of them. */
export interface WelcomeEventFields {
  name: string
  message: string
  coins_amount: number
  fires_amount: number
  event_type: string
  target_segment: TargetSegment
  /** For all users together; null for no limit. */
  max_claims: number | null
  max_per_user: number | null
  cooldown_hours: number | null
  require_claim: boolean
  auto_send: boolean
  expires_hours: number
  priority: number
}

/** A rule by which users get a gift without a decision by staff. */
export type WelcomeEvent = Partial<WelcomeEventFields> & {
  id: WireId
  name: string
  is_active?: boolean
  /** The guided tour that belongs to the gift. */
  tutorial_id?: string | null
  total_claims?: WireNumber | null
  total_coins_claimed?: WireNumber | null
}

/** One gift for a single user, or for all users of a kind. */
export interface DirectGift {
  target_type: string
  target_segment: TargetSegment
  target_user_id: WireId | null
  message: string
  coins_amount: number
  fires_amount: number
  expires_hours: number
  auto_send: boolean
}

export interface GiftRecipient {
  id: WireId
  username: string
  email?: string | null
  coins_balance?: WireNumber | null
  fires_balance?: WireNumber | null
}

/** The results of the gifts of the last 30 days. */
export interface GiftAnalytics {
  total_events?: WireNumber
  total_claims?: WireNumber
  users_returned?: WireNumber
  /** In percent. */
  return_rate?: WireNumber
  total_coins_distributed?: WireNumber
  total_fires_distributed?: WireNumber
  total_coins_gifted?: WireNumber
  total_fires_gifted?: WireNumber
  avg_games_after?: WireNumber
  total_gift_claims?: WireNumber
}
