import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { positive } from '@/core/numbers'

interface Rate {
  rate?: number | string | null
}

export interface FiatConfig {
  fires_per_usdt?: number | string
  usdt_official_wallet?: string
  usdt_wallet_bsc?: string
  usdt_network?: string
  usdt_auto_approve_max?: number | string
  margin_percent?: number | string
  max_rate_age_minutes?: number | string
  is_enabled?: boolean
  shadow_mode_enabled?: boolean
}

/**
 * The exchange rates and settings that all figures in Bs, dollars and Fires are calculated with.
 */
export interface FiatContext {
  bcvRate?: Rate | null
  operationalRate?: Rate | null
  buyRate?: Rate | null
  sellRate?: Rate | null
  config?: FiatConfig | null
  rates?: { ves?: number | string; fires?: number | string }
  policy?: Partial<Record<'stores_internal_fx' | 'fiat_withdrawals_fx', { note?: string }>>
  isDegraded?: boolean
  usedFallback?: boolean
}

export const fiatQuery = queryOptions({
  queryKey: ['fiat-context'],
  queryFn: ({ signal }) =>
    http.get<FiatContext>('/api/economy/fiat-context', { signal, isPolled: true }),
  staleTime: 60_000,
})

/** One day's official rate, in Bs per dollar. */
export interface BcvDailyRate extends Rate {
  rate_date?: string | null
  captured_at?: string | null
}

/**
 * The rates that count while no other is known. Without a rate, the platform's wallets and its
 * market count 100 Fires for a dollar, a store's till and checkout 10.
 */
export const DEFAULT_BS_PER_USD = 38.5
export const PLATFORM_FIRES_PER_USD = 100
export const STORE_FIRES_PER_USD = 10

/** Rounds down. The small addition keeps 1.15 × 100 from becoming 114. */
export const wholeFires = (fires: number): number => Math.floor(fires + 1e-6)

export const operationalRateOf = (fiat: FiatContext | undefined): number | null =>
  positive(fiat?.operationalRate?.rate)

/** Bs per dollar: the official rate, else the platform's own, else null. */
export const bcvRateOf = (fiat: FiatContext | undefined): number | null =>
  positive(fiat?.bcvRate?.rate) ?? operationalRateOf(fiat)

export const firesPerUsdOf = (fiat: FiatContext | undefined): number =>
  positive(fiat?.config?.fires_per_usdt) ?? PLATFORM_FIRES_PER_USD
