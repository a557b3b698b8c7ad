import type { WireId, WireNumber } from '@/core/wire'

/** The markets whose rates are read. The platform's own rate is made from Binance's. */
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

/** A purchase or withdrawal of Fires. */
export interface FiatOperation {
  id: WireId
  username?: string | null
  direction: string
  /** "approved", "pending" or another state. */
  status: string
  tokens_amount?: WireNumber
  usdt_equivalent?: WireNumber
  fiat_amount_ves?: WireNumber | null
  created_at: string
}
