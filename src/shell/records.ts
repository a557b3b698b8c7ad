/** An inbox message's further data. Its kind decides which fields exist. */
export interface InboxMetadata {
  type?: string
  raffleCode?: string
  winningNumber?: number | string
  prizeAmount?: number | string
  currency?: string
  event_id?: string
  gift_id?: string
  coins_amount?: number | string
  fires_amount?: number | string
  amount?: number | string
  claimed?: boolean
  request_id?: string
  kind?: string
  /** Until this moment, an unread message also shows over any page. Null: only in the inbox. */
  say_until?: string | null
  pdf_url?: string
  /** The order that the message is about. */
  store_slug?: string
  invoice_number?: number | string
  /** The page where the user can deal with it; push notifications lead there too. */
  url?: string
}

export interface InboxMessage {
  id: string
  title: string
  content: string
  category?: string | null
  message_type?: string | null
  is_read: boolean
  created_at: string
  metadata?: InboxMetadata | null
}

/** What a gift has credited. */
export interface ReceivedGift {
  coins_received?: number | string
  fires_received?: number | string
}

export interface CommissionAnswer {
  alreadyClaimed?: boolean
  message?: string
  amount?: number | string
}

/** A song of the music player's list. */
export interface MusicTrack {
  id?: string
  title?: string
  artist?: string
  url?: string
}

export interface ActiveRoom {
  code?: string
  status?: string
}

/** How long a player who has left a bingo room can return to it. */
export interface BingoGrace {
  active: boolean
  expiresAt?: string | null
  serverNow?: string
  status?: string
}

export interface LobbyOffer {
  id: string
  title?: string
  store_name?: string
  store_slug?: string
  store_id?: string
  scope?: string
  lobby_image_url?: string
}
