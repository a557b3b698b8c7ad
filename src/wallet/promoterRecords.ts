/** What a promoter ("ruvo") has earned. The back end computes every figure. */
export interface RuvoCommissionSummary {
  summary?: {
    total_ruvo_commission?: number | string
    /** From the promoter's own withdrawals, transfers and games. */
    total_ruvo_base?: number | string
    /** From the people who joined through the promoter's link. */
    total_ruvo_referral?: number | string
    operations?: number
  }
  byType?: { operation_type: string; total_ruvo_commission: number | string }[]
}

/** Somebody who registered with the promoter's link. */
export interface RuvoReferral {
  id: string
  username: string
  created_at?: string | null
}

export interface RuvoOperation {
  id: string
  created_at: string
  operation_type: string
  amount_base?: number | string | null
  ruvo_commission_amount?: number | string | null
}

/** Earnings from one referred person, by source and level of the chain. */
export interface ChainCommissionRow {
  referred_id: string | null
  referred_username?: string | null
  referred_display_name?: string | null
  source: string
  level: number
  currency: string
  operations_count: number
  total_amount: number | string
  last_at?: string | null
}
