import type { WireNumber } from '@/core/wire'

export type RoleName = 'user' | 'vip' | 'moderator' | 'admin' | 'mavo' | 'ruvo' | 'transportista'

export interface HomeStore {
  id?: string
  slug: string | null
  name: string | null
}

export interface WalletBalance {
  coins_balance?: WireNumber
  fires_balance?: WireNumber
}

/**
 * The signed-in user, as held and as stored. Sign-in answers may have further fields. For balances
 * take `useBalance`: the ones in this record are soon old.
 */
export interface User {
  id: string
  username: string
  display_name?: string
  nickname?: string
  bio?: string
  email?: string
  phone?: string | null
  is_phone_verified?: boolean
  tg_id?: string | number | null
  avatar_url?: string | null
  locale?: string
  is_verified?: boolean
  created_at?: string
  last_seen_at?: string
  roles: string[]
  wallet_id?: string
  wallet_address?: string | null
  security_question?: string | null
  /** Whether an answer is set; the answer itself is never stored. */
  security_answer?: boolean
  must_change_password?: boolean
  my_referrer_code?: string | null
  total_coins_earned?: number
  total_fires_earned?: number
  total_coins_spent?: number
  total_fires_spent?: number
  experience?: number
  total_games_played?: number
  total_games_won?: number
  kyc_level?: number
  home_store_id?: string | null
  home_store_slug?: string | null
  home_store_name?: string | null
  home_store?: HomeStore | null
}

export type WireRole = string | { name?: string } | null
/** A user as answers have it: roles as texts or records, and other fields perhaps missing. */
export type UserRecord = Partial<Omit<User, 'roles' | 'security_answer'>> &
  WalletBalance & {
    roles?: WireRole[] | WireRole
    security_answer?: unknown
    has_security_answer?: boolean
  }

export type ProfileAnswer = UserRecord & {
  stats?: (WalletBalance & Partial<Pick<User, 'total_coins_earned' | 'total_fires_earned'>>) | null
}

export interface SignInAnswer {
  token: string
  user: UserRecord
  message?: string
}

/** Whether this account signs in by SMS: its name has no password to ask for. */
export const opensBySms = ({ phone, email, tg_id }: UserRecord): boolean =>
  Boolean(phone) && !email && !tg_id
