/*
 * Computes the administrators' statistics of invitations in one pass over the world, without
 * changing it. The query becomes a single predicate, which is applied to commissions by the time
 * they were created and to payouts by the time they were paid. Sums, recent rows and the ranking
 * by commission are all built from those filtered lists. The counts of users and taps and the
 * ranking by invitations ignore the query.
 */
import type {
  AmountRow,
  CommissionRow,
  PayoutRow,
  ReferralStats,
  TopReferrer,
} from '@/admin/referralRecords'
import { groupsOf } from '@/core/groups'
import { toNumber } from '@/core/numbers'
import { sumOf } from '../server/money.ts'
import { pageOf } from '../server/pages.ts'
import { DAY_MS, endOf, startOf } from '../server/storeDays.ts'
import type { World } from '../server/world.ts'
import { type Commission, countOperations, earnedByReferring } from '../wallet/earned.ts'

type Query = Record<string, unknown>

const LONGEST_TOP = 10
const LATEST_PAYOUTS = 200

/** A date filter in ms. A date that is only half typed doesn't count yet. */
function timeOf(typed: unknown, boundOf: (typed: string) => string): number | undefined {
  const text = typeof typed === 'string' ? typed : ''
  // The pattern has no end anchor, so a full timestamp passes too. "2026-01-0" fails the pattern
  // and "2026-13-01" fails the parse; both give undefined, which means no bound.
  const isWhole = /^\d{4}-\d{2}-\d{2}/.test(text) && !Number.isNaN(Date.parse(text))
  return isWhole ? Date.parse(boundOf(text)) : undefined
}

/**
 * The time is a separate argument because commissions are judged by `created_at` and payouts by
 * `paid_at`. Missing bounds become infinite, so the comparisons need no special case, and both
 * bounds are inclusive.
 */
function filterOf({ from, to, source, currency }: Query) {
  const first = timeOf(from, startOf) ?? -Infinity
  const last = timeOf(to, endOf) ?? Infinity
  return (one: Commission, at: string) =>
    (!source || one.source === source) &&
    (!currency || one.currency === currency) &&
    Date.parse(at) >= first &&
    Date.parse(at) <= last
}

const amountOf = ({ ruvo_commission_amount }: Commission) => ruvo_commission_amount

/** Sums by currency and by the fields that `nameOf` gives. */
const amountsBy = <Name extends object>(
  commissions: readonly Commission[],
  nameOf: (one: Commission) => Name,
): (AmountRow & Name)[] =>
  groupsOf(commissions, (one) => JSON.stringify([nameOf(one), one.currency])).map(([, rows]) => ({
    ...nameOf(rows[0]!),
    currency: rows[0]!.currency,
    operations_count: countOperations(rows),
    rows_count: rows.length,
    total_amount: sumOf(rows, amountOf),
  }))

/** Statistics of invitations, from the same records as each promoter's own panel. */
export function statsOf(world: World, query: Query): ReferralStats {
  const { users, referrals, taps } = world
  const fits = filterOf(query)
  const earned = earnedByReferring(world).filter((one) => fits(one, one.created_at))
  const payouts = world.commissions
    .filter((one) => fits(one, one.paid_at))
    .toSorted((one, other) => other.paid_at.localeCompare(one.paid_at))

  // Holds existing accounts only. A record may outlive its account, so each lookup must cope with
  // undefined.
  const people = new Map(users.map((user) => [user.id, user]))
  // Builds keys from the role: "referrer" gives `referrer_id`, `referrer_username` and
  // `referrer_display_name`. If the account is gone, the id stays, the username falls back to the
  // one passed in, and the display name is undefined.
  const personOf = <Role extends string>(role: Role, id: string | null, username?: string) => {
    const user = people.get(id ?? '')
    return {
      [`${role}_id`]: id,
      [`${role}_username`]: user?.username ?? username,
      [`${role}_display_name`]: user?.display_name,
    } as Record<`${Role}_id` | `${Role}_username` | `${Role}_display_name`, string | null>
  }
  // Groups the rows by person, turns each group into a figure and ranks by what `weigh` reads from
  // it, highest first. Rows with a null id or a deleted account drop out before the cut, so they
  // don't take up one of the ten places.
  const topOf = <Row, Figure>(
    rows: readonly Row[],
    idOf: (row: Row) => string | null,
    count: (theirs: Row[]) => Figure,
    weigh: (figure: Figure) => number,
  ): (TopReferrer & Figure)[] =>
    groupsOf(rows, idOf)
      .flatMap(([id, theirs]) => {
        const user = people.get(id ?? '')
        if (!user) return []
        const { username, display_name } = user
        return [{ id: user.id, username, display_name, ...count(theirs) }]
      })
      .toSorted((one, other) => weigh(other) - weigh(one))
      .slice(0, LONGEST_TOP)
  // A window that slides with the clock, not calendar days: 1 means the last 24 hours up to this
  // moment.
  const tapsWithin = (days: number) =>
    taps.filter(({ at }) => at > Date.now() - days * DAY_MS).length
  // The `id` of a referral is that of the invited user, so this leaves out invitations of accounts
  // that no longer exist. The invited are counted from this list, and so are the people who
  // invited them.
  const brought = referrals.filter(({ id }) => people.has(id))
  // The type admits null because `has` is asked below about a `receiver_id`, which can be null.
  const referrers = new Set<string | null>(brought.map(({ promoter_id }) => promoter_id))

  return {
    users: {
      total: users.length,
      with_referrer: brought.length,
      distinct_referrers: referrers.size,
      referrals_enabled: users.length,
      referrals_disabled: 0,
    },
    taps: {
      total: taps.length,
      last_24h: tapsWithin(1),
      last_7d: tapsWithin(7),
      last_30d: tapsWithin(30),
    },
    commissions: {
      by_currency: amountsBy(earned, () => ({})),
      by_source: amountsBy(earned, ({ source }) => ({ source })),
    },
    recent_commissions: {
      rows: pageOf(earned, query).map(
        ({ id, created_at, receiver_id, referred, source, level, currency, ...one }) =>
          ({
            id,
            created_at,
            ...personOf('referrer', receiver_id),
            ...(referred && personOf('referred', referred.id, referred.username)),
            source,
            level,
            currency,
            amount: one.ruvo_commission_amount,
          }) satisfies CommissionRow,
      ),
      offset: toNumber(query.offset),
      limit: toNumber(query.limit) || 50,
      total: earned.length,
    },
    payouts: { by_bucket: amountsBy(payouts, ({ role_bucket }) => ({ role_bucket })) },
    recent_payouts: {
      rows: payouts.slice(0, LATEST_PAYOUTS).map(
        ({ id, paid_at, receiver_id, role_bucket, source, currency, ruvo_commission_amount }) =>
          ({
            id,
            created_at: paid_at,
            ...(receiver_id
              ? personOf('recipient', receiver_id)
              : { recipient_display_name: 'TarvoQOR' }),
            role_bucket,
            source,
            currency,
            amount: ruvo_commission_amount,
          }) satisfies PayoutRow,
      ),
    },
    top_referrers_by_count: topOf(
      brought,
      ({ promoter_id }) => promoter_id,
      (theirs) => ({ total_referrals: theirs.length }),
      ({ total_referrals }) => total_referrals,
    ),
    top_referrers_by_commission: topOf(
      // Everybody gets a part of their own payments, so users who have invited nobody are left out.
      earned.filter(({ receiver_id }) => referrers.has(receiver_id)),
      ({ receiver_id }) => receiver_id,
      (theirs) => ({ total_commission: sumOf(theirs, amountOf) }),
      ({ total_commission }) => total_commission,
    ),
  }
}
