/*
 * Describes the referral programme's settings, its commissions waiting or paid out, and its
 * statistics. The two constant tables are the source for the types of keys and shares, so a row
 * added there widens those types as well. Amounts are mostly optional wire numbers, so a reader
 * has to convert them and handle their absence.
 */
import type { WireNumber } from '@/core/wire'

/** The switches of the referral programme. */
export interface ReferralConfig {
  enabled: boolean
  /**
   * This switch and those below are named by the setting fields of COMMISSION_SOURCES, so renaming
   * one without the other fails to compile.
   */
  enable_withdrawals: boolean
  enable_transfers: boolean
  enable_bingo_rooms: boolean
  enable_raffle_fire_rooms: boolean
  enable_stores: boolean
  enable_transport: boolean
}

/** The sources of the platform's commissions, each with the switch that shares them with referrers. */
export const COMMISSION_SOURCES = [
  { key: 'withdrawal', label: 'Retiros', setting: 'enable_withdrawals' },
  { key: 'transfer', label: 'Transferencias', setting: 'enable_transfers' },
  { key: 'bingo_room', label: 'Salas de bingo', setting: 'enable_bingo_rooms' },
  { key: 'raffle_fire_room', label: 'Rifas (fuegos)', setting: 'enable_raffle_fire_rooms' },
  { key: 'store', label: 'Tiendas', setting: 'enable_stores' },
  { key: 'transport', label: 'Transporte', setting: 'enable_transport' },
] as const satisfies { key: string; label: string; setting: keyof ReferralConfig }[]

/**
 * Derived from the table: 'withdrawal', 'transfer' and so on. The records below type their source
 * as a plain string instead, so an answer may name one that isn't in the table.
 */
export type CommissionSource = (typeof COMMISSION_SOURCES)[number]['key']

/** The lines among which a commission is split, with their usual shares. */
export const ROLE_BUCKETS = [
  { key: 'mavo', label: 'Mavo', share: 'mavo_pct', usual: 20 },
  { key: 'tarvoqor', label: 'TarvoQOR', share: 'tarvoqor_pct', usual: 20 },
  { key: 'ruvo', label: 'Ruvo', share: 'ruvo_pct', usual: 30 },
  { key: 'directo', label: 'Directo', share: 'directo_pct', usual: 15 },
  { key: 'referidos', label: 'Referidos', share: 'referidos_pct', usual: 15 },
] as const

/**
 * The usual shares of these lines add up to 20 + 20 + 30 + 15 + 15 = 100.
 */
export type RoleBucket = (typeof ROLE_BUCKETS)[number]['key']

/** Shares in percent. They may add up to more or less than 100. */
export type CommissionSplit<Share = WireNumber> = Record<
  (typeof ROLE_BUCKETS)[number]['share'],
  Share
>

/** Commissions that wait to be settled (by source and operation) or paid out (by line). */
export interface WaitingGroup {
  currency: string
  records_count?: WireNumber
  total_pending?: WireNumber
  /**
   * Comes with the answer, so a screen needn't work it out from the pending total, which may be
   * absent.
   */
  can_settle: boolean
}
/**
 * The source alone doesn't identify a group: the operation type and the currency can differ within
 * it, so a key for a list needs all three.
 */
export interface SourceGroup extends WaitingGroup {
  source: string
  operation_type: string
}
/**
 * Has no operation type, as here the commissions are gathered by the line that receives them.
 */
export interface BucketGroup extends WaitingGroup {
  role_bucket: string
}

/**
 * The totals stand beside the groups and may be present even when the list is not.
 */
export interface Waiting<Group> {
  groups?: Group[]
  pool_balance?: WireNumber
  total_pending_all?: WireNumber
}
export type WaitingSources = Waiting<SourceGroup>
/**
 * Only waiting payouts have a deficit; the groups by source do without it.
 */
export type WaitingBuckets = Waiting<BucketGroup> & {
  /** How much the pool lacks to pay all that is owed. */
  pool_deficit?: WireNumber
}

export interface SettledSource {
  total_amount_fires?: WireNumber
  pool_reserved_fires?: WireNumber
}
/**
 * A payout can succeed in part: the settled amount comes beside the number of payouts that failed,
 * so an answer without an error must still be checked for failures.
 */
export interface PaidBucket {
  role_bucket: string
  settled_amount_fires?: WireNumber
  payouts_failed?: number
}

/**
 * Serves the totals by currency, by source and by line. Both counts are optional, so a reader must
 * cope with a row that has just one of them, or neither.
 */
export interface AmountRow {
  currency: string
  operations_count?: WireNumber
  rows_count?: WireNumber
  total_amount?: WireNumber
}

/**
 * One commission, with the person who earns it and the person it comes from. Names and ids may be
 * null on both sides, so showing a person needs a fallback for each.
 */
export interface CommissionRow {
  id: string
  created_at: string
  referrer_id?: string | null
  referrer_username?: string | null
  referrer_display_name?: string | null
  referred_id?: string | null
  referred_username?: string | null
  referred_display_name?: string | null
  source: string
  level: number
  currency: string
  amount?: WireNumber
}

/**
 * Has a single person, the recipient, and the line for which they were paid.
 */
export interface PayoutRow {
  id: string
  created_at: string
  recipient_id?: string | null
  recipient_username?: string | null
  recipient_display_name?: string | null
  role_bucket: string
  source: string
  currency: string
  amount?: WireNumber
}

/**
 * Holds only the person; each ranking in ReferralStats adds the figure by which it ranks.
 */
export interface TopReferrer {
  id: string
  username: string
  display_name?: string | null
}

/**
 * Each section may be missing, and so may the figures inside it, so reading one takes optional
 * chaining at both levels.
 */
export interface ReferralStats {
  users?: {
    total?: WireNumber
    with_referrer?: WireNumber
    distinct_referrers?: WireNumber
    referrals_enabled?: WireNumber
    referrals_disabled?: WireNumber
  }
  taps?: {
    total?: WireNumber
    last_24h?: WireNumber
    last_7d?: WireNumber
    last_30d?: WireNumber
  }
  commissions?: { by_currency?: AmountRow[]; by_source?: (AmountRow & { source: string })[] }
  /**
   * Comes with offset, limit and total, so it can be paged: offset 50 with limit 25 is the third
   * page. The recent payouts have only their rows.
   */
  recent_commissions?: {
    rows?: CommissionRow[]
    offset?: WireNumber
    limit?: WireNumber
    total?: WireNumber
  }
  payouts?: { by_bucket?: (AmountRow & { role_bucket: string })[] }
  recent_payouts?: { rows?: PayoutRow[] }
  top_referrers_by_count?: (TopReferrer & { total_referrals?: WireNumber })[]
  top_referrers_by_commission?: (TopReferrer & { total_commission?: WireNumber })[]
}
