import type { WireId, WireNumber } from '@/core/wire'

/** The markets that are asked for their rate; the platform's own follows from Binance's. */
export type RateSource = 'bcv' | 'binance'

/** A rate as it was at one moment, in Bs per dollar. */
export interface FiatRate {
  id: WireId
  source: RateSource | 'tarvoqor'
  pair: string
  rate: WireNumber
  spread_vs_bcv?: WireNumber
  is_degraded: boolean
  captured_at: string
}

/** Fires that somebody buys or cashes out. */
export interface FiatOperation {
  id: WireId
  username?: string | null
  direction: string
  /** "approved", "pending" or another one. */
  status: string
  tokens_amount?: WireNumber
  usdt_equivalent?: WireNumber
  fiat_amount_ves?: WireNumber | null
  created_at: string
}
