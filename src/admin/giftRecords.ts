import type { WireId, WireNumber } from '@/core/wire'

/** Who may receive a gift. Keys that its type doesn't need may stay from before. */
export interface TargetSegment {
  type?: string
  /** How long somebody stayed away, for "inactive". */
  days?: number
  /** For "existing_users". */
  registered_before?: string
}

/** What the console writes of a gift rule; every save sends all of it. */
export interface WelcomeEventFields {
  name: string
  message: string
  coins_amount: number
  fires_amount: number
  event_type: string
  target_segment: TargetSegment
  /** Over all users; null: without limit. */
  max_claims: number | null
  max_per_user: number | null
  cooldown_hours: number | null
  require_claim: boolean
  auto_send: boolean
  expires_hours: number
  priority: number
}

/** A gift that reaches by itself whoever fits. */
export type WelcomeEvent = Partial<WelcomeEventFields> & {
  id: WireId
  name: string
  is_active?: boolean
  /** The guided tour that goes with it. */
  tutorial_id?: string | null
  total_claims?: WireNumber | null
  total_coins_claimed?: WireNumber | null
}

/** One gift, to one user or to all of a kind. */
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

/** How the gifts of the last 30 days did. */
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
