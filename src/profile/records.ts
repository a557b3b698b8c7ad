import type { WireId, WireNumber } from '@/core/wire'
import type { ScheduledOrder } from '@/store/orders/orderRecords'

export interface UserStats {
  games?: { bingo?: { played?: number; won?: number } }
  achievements?: { icon: string; name: string; description: string }[]
}

export interface UserActiveGames {
  bingo?: { id: WireId; name: string; code: string; cards_count: number }[]
}

/**
 * A purchase in a store. Old records may hold a state or a name as an object: show them with `displayText`.
 */
interface Purchase {
  id: WireId
  store_name?: unknown
  store_slug?: string | null
  status?: unknown
  invoice_number?: WireNumber | null
}

export interface MyOrder extends Purchase {
  payment_status?: unknown
  total_usdt?: WireNumber
  created_at?: string
  scheduled_order?: ScheduledOrder | null
}

export interface MyTravelBooking extends Purchase {
  product_name?: string | null
  destination?: unknown
  seats?: number
  departure_at?: string | null
}

export interface MyAppointment extends Omit<Purchase, 'invoice_number'> {
  service_name?: string | null
  start_at?: string
  customer_id?: WireId | null
  staff_user_id?: WireId | null
}

export interface ReferredPerson {
  id: string
  username: string
  display_name?: string | null
  created_at?: string | null
}

/** A user's place in the referral programme. */
export interface ReferralSummary {
  user?: { referrals_enabled?: boolean }
  /** The leader: the person who invited this user. */
  referrer?: ReferredPerson | null
  referrals?: ReferredPerson[]
  commissions?: { currency: string; total: WireNumber }[]
  taps_last_24h?: { sent?: number; received?: number }
  referral_link?: string
}

/** A link that pays the same Fires to each of a limited number of people. */
export interface GiftLink {
  id: WireId
  link_token?: string
  message?: string
  fires_amount: number
  max_claims?: number | null
  claimed_count?: number
  status: string
  expires_at?: string | null
}

export interface GiftLinkRequest {
  fires_per_user: number
  max_claims: number
  message: string
  expires_hours: number
  origin: 'supply'
}

export interface CreatedGiftLink {
  gift: GiftLink
  url?: string
}

export interface SharedResource {
  id: WireId
  title: string
  /** Such as "folder" or "file". */
  resource_type: string
  is_public: boolean
  resource_path: string
  share_token?: string | null
  created_at: string
}

/** A bingo room as administrators see it. */
export interface BingoAdminRoom {
  id: WireId
  code: WireId
  /** "waiting", "in_progress", "finished" or "cancelled". */
  status: string
  host_name: string
  mode: string
  winning_pattern: string
  card_price: WireNumber
  currency_type: 'coins' | 'fires'
  player_count: number
  players_with_cards: number
  prize_pool: WireNumber
  /** What was paid for cards. It is returned when the room is closed. */
  total_collected?: WireNumber | null
  created_at: string
  finished_at?: string | null
}
