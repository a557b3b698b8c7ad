/*
 * Gives the shapes of the public answers from the back end. They are types only and check nothing
 * at run time, so an optional field has to be handled where it is read. Fields marked both
 * optional and `null` may come either way.
 */
import type { WireId, WireNumber } from '@/core/wire'

/** The platform's figures, which are public. */
export interface PublicStats {
  /**
   * Groups and the figures in them are optional separately, so a missing figure must be told apart
   * from a real 0.
   */
  users?: { active7Days?: number; onlineNow?: number }
  games?: {
    playedLast30Days?: { total?: number; bingo?: number; raffles?: number }
    activeNow?: { bingo?: number; raffles?: number }
  }
  economy?: { totalFiresCirculation?: number; totalCoinsCirculation?: number }
  /** In Fires. */
  prizes?: { distributedLast30Days?: number }
}

export interface PublicProductSummary {
  id: WireId
  name: string
  description?: string | null
  image_url?: string | null
  /**
   * Either price may be missing, independently of the other.
   */
  price_fires?: WireNumber | null
  price_usdt?: WireNumber | null
  store_slug: string
  store_name: string
  store_logo_url?: string | null
}

export interface PublicBingoRoom {
  id: WireId
  code: string
  name?: string | null
  mode: string
  player_count?: number
  total_pot?: WireNumber
  currency_type?: string
}

export interface PublicRaffle {
  /**
   * Unlike `code`, the id may be missing, so it can't serve alone as a key.
   */
  id?: WireId
  code: string
  title?: string | null
  /** "open" while it sells cards. */
  status: string
  prize_description?: string | null
  ticket_price?: WireNumber | null
  currency_type?: string
}

export interface ChangelogEntry {
  id: WireId
  title: string
  category?: string | null
  version?: string | null
  /** Untrusted: it is shown through `CleanHtml` only. */
  content_html?: string | null
  is_published?: boolean
  created_at?: string | null
}

export interface GiftLinkClaimResult {
  fires_received?: number
  coins_received?: number
  gift?: { message?: string | null }
}
