export interface PublicStats {
  users?: { onlineNow?: number }
}

export interface StoreBranding {
  id: string
  name?: string
  logo_url?: string | null
  updated_at?: string
}

export interface ActiveRoom {
  code?: string
  status?: string
}

/** How long a player who left a bingo room may still return to it. */
export interface BingoGrace {
  active: boolean
  expiresAt?: string | null
  serverNow?: string
  status?: string
}

interface TransportPlace {
  label?: string
  address?: string
}

/** A ride or delivery, as far as the frame, the chat and the lobby show it. */
export interface TransportRequest {
  id: string
  kind: 'ride' | 'delivery'
  status:
    | 'open'
    | 'accepted'
    | 'arrived_at_store'
    | 'picked_up'
    | 'delivered_pending'
    | 'completed'
    | 'cancelled'
  requester_user_id: string
  from_location?: TransportPlace | null
  to_location?: TransportPlace | null
  created_at?: string
  fare_fires?: number | string | null
}
