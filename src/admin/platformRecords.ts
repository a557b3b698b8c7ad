import type { WireId, WireNumber } from '@/core/wire'

/** All Fires by their state: those emitted are in circulation, reserved or burned. */
export interface FiresSupply {
  total_max?: WireNumber
  total_emitted?: WireNumber
  total_circulating?: WireNumber
  total_burned?: WireNumber
  total_reserved?: WireNumber
  /** The holders of the Fires in circulation. */
  breakdown?: Partial<Record<'users' | 'stores' | 'platform', WireNumber>>
}

/** The figures of the whole platform. */
export interface AdminStats {
  users?: { total_users?: WireNumber; active_users_24h?: WireNumber }
  supply?: FiresSupply
  economy?: {
    total_coins_circulation?: WireNumber
    total_fires_circulation?: WireNumber
    avg_coins_balance?: WireNumber
    avg_fires_balance?: WireNumber
  }
  games?: { active_raffles?: WireNumber; active_bingo_rooms?: WireNumber }
  tower_defense?: {
    total_planets?: WireNumber
    total_buildings?: WireNumber
    total_revenue_coins?: WireNumber
    platform_market_revenue_fires?: WireNumber
  }
}

export type PoolName =
  | 'transport_pool'
  | 'games_pool'
  | 'transactions_pool'
  | 'tarvoqor_commissions'

/** What users are owed for one kind of operation, and what the pool holds. */
export interface SettlementPreview {
  can_settle?: boolean
  pool_balance?: WireNumber
  pending_amount?: WireNumber
  /** How many users are owed something. */
  pending_count?: WireNumber
}

/** Pays out of a pool what users are owed for one kind of operation. */
export interface PoolSettlement {
  source: string
  operation_type: string
  /** The message to each user; "{{amount}}" stands for their amount. */
  message_text: string
  client_operation_id: string
}

export interface PlatformMovement {
  id: WireId
  created_at?: string | null
  type: string
  amount_fires?: WireNumber
  balance_after?: WireNumber
  description?: string | null
}

/** The Fires that the platform has earned and not yet withdrawn. */
export interface PlatformWallet {
  wallet?: { fires_balance?: WireNumber } | null
  transactions?: PlatformMovement[]
}

export interface PlatformWithdrawal {
  amount_fires: number
  destination: string | null
  notes: string | null
}
