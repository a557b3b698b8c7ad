/*
 * Lets administrators set who gets which part of a commission, and pay the commissions in two
 * steps. The first step collects the waiting commissions of one source in the pool and divides
 * them into shares; the second pays the shares of one role and tells the receivers. Both steps
 * remember their answers in one map, by the id that the client sends. The two reading routes show
 * what waits for each step and whether it can go ahead.
 */
import {
  type BucketGroup,
  COMMISSION_SOURCES,
  type CommissionSplit,
  type PaidBucket,
  type ReferralConfig,
  ROLE_BUCKETS,
  type SettledSource,
  type SourceGroup,
  type WaitingBuckets,
  type WaitingSources,
} from '@/admin/referralRecords'
import { formatFires } from '@/core/format'
import { groupsOf } from '@/core/groups'
import { paths } from '@/core/links/paths'
import type { Backend, Family } from '../server/backend.ts'
import { cents, firesOf, sumOf } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import type { Share } from '../server/treasury.ts'
import { deliver } from '../shell/inbox.ts'
import { collectInPool, payBucket } from '../wallet/settlements.ts'
import { statsOf } from './referralStats.ts'

export interface SettlementState {
  /** The answer to each settlement, by its `client_operation_id`: a repeated one moves nothing. */
  settlements: Map<string, SettledSource | PaidBucket>
}

/**
 * Adds `settlements` to the type of the shared world; the `state` of the family below supplies the
 * map itself.
 */
declare module '../server/world.ts' {
  interface World extends SettlementState {}
}

/** A percentage from the form, where an empty field means 0. */
function percentOf(value: unknown): number {
  // `Number('')` is 0, while a missing field gives NaN, which fails the comparison and is refused.
  // Values above 100 pass, and the shortfall they can cause shows up as `pool_deficit`.
  const percent = Number(value)
  return percent >= 0 && percent < Infinity
    ? percent
    : refuse(400, 'Cada porcentaje debe ser 0 o más')
}

/**
 * Derived from the list of sources, so that a new source gets its switch without a change here.
 */
const SWITCHES = ['enabled', ...COMMISSION_SOURCES.map(({ setting }) => setting)] as const

/** Tells people that their commissions are paid, which may be weeks after the payment behind them. */
function tellPaid(backend: Backend, shares: readonly Share[]): void {
  // One message per person with the sum of their shares, however many payments are behind it.
  // Shares without a user are the platform's, and nobody is told about them.
  for (const [userId, theirs] of groupsOf(shares, ({ user_id }) => user_id)) {
    if (userId === null) continue
    deliver(backend, userId, {
      title: `Recibiste ${formatFires(firesOf(theirs))}`,
      content: 'Son tus comisiones de la plataforma. Ya están en tu billetera.',
      category: 'system',
      message_type: 'fuegos recibidos',
      metadata: { url: paths.wallet({ tab: 'fires' }) },
    })
  }
}

/** How commissions are divided, and the two steps in which they are paid. */
export const adminReferrals: Family = {
  state: (): SettlementState => ({ settlements: new Map() }),
  routes(router, backend) {
    const { world } = backend
    // Runs `settle` for a new id and repeats the stored answer for a known one. Both steps use the
    // same map, so an id must not be used for one of each.
    const once = <Answer extends SettledSource | PaidBucket>(
      { client_operation_id: id }: { client_operation_id?: string },
      settle: () => Answer,
    ): Answer => {
      if (!id) return refuse(400, 'Falta client_operation_id')
      // The answer is stored after `settle` has returned. If it throws, the id stays free and the
      // same request can be sent again.
      if (!world.settlements.has(id)) world.settlements.set(id, settle())
      return world.settlements.get(id) as Answer
    }

    router.get('/referrals/config', (_req, res) => {
      res.json({ config: world.treasury.referrals })
    })
    router.post('/referrals/config', (req, res) => {
      // A switch that is missing from the body counts as off, so the caller must send all that
      // should stay on.
      const switches = SWITCHES.map((name) => [name, Boolean(req.body[name])])
      world.treasury.referrals = Object.fromEntries(switches) as ReferralConfig
      res.json({ config: world.treasury.referrals })
    })
    router.get('/referrals/commission-split', (_req, res) => {
      res.json({ config: world.treasury.split })
    })
    router.post('/referrals/commission-split', (req, res) => {
      // All percentages are checked before the split is replaced, so one bad field leaves the old
      // division whole.
      const shares = ROLE_BUCKETS.map(({ share }) => [share, percentOf(req.body[share])])
      world.treasury.split = Object.fromEntries(shares) as CommissionSplit<number>
      res.json({ config: world.treasury.split })
    })

    router.get('/referrals/stats', (req, res) => {
      res.json(statsOf(world, req.query))
    })

    router.get('/referrals/settlements/pending', (_req, res) => {
      const groups = groupsOf(
        world.treasury.commissions,
        ({ source, operation_type }) => `${source} ${operation_type}`,
      ).map(([, rows]): SourceGroup & { total_pending: number } => {
        const { source, operation_type } = rows[0]!
        // Can be negative, because a table's losses count against what it has earned. Such a group
        // is shown but can't be settled.
        const total_pending = firesOf(rows)
        return {
          source,
          operation_type,
          currency: 'fires',
          records_count: rows.length,
          total_pending,
          can_settle: total_pending > 0,
        }
      })
      // Each group is cut off at 0 before adding, so a debt doesn't hide what others have ready:
      // -10 and 25 give 25, not 15.
      res.json({
        groups,
        pool_balance: world.treasury.pools.tarvoqor_commissions,
        total_pending_all: sumOf(groups, ({ total_pending }) => Math.max(0, total_pending)),
      } satisfies WaitingSources)
    })
    router.post('/referrals/settlements/release', (req, res) => {
      const { source, operation_type } = req.body
      res.json(
        once(req.body, (): SettledSource => {
          const total = collectInPool(world, source, operation_type)
          return { total_amount_fires: total, pool_reserved_fires: total }
        }),
      )
    })

    router.get('/referrals/settlements/buckets', (_req, res) => {
      const pool = world.treasury.pools.tarvoqor_commissions
      // Lists the buckets in the fixed order of `ROLE_BUCKETS`, and leaves out those with nothing
      // due.
      const groups = ROLE_BUCKETS.flatMap(({ key }): BucketGroup[] => {
        const rows = world.treasury.shares.filter(({ role_bucket }) => role_bucket === key)
        const total_pending = firesOf(rows)
        return rows.length === 0
          ? []
          : [
              {
                role_bucket: key,
                currency: 'fires',
                records_count: rows.length,
                total_pending,
                can_settle: total_pending <= pool,
              },
            ]
      })
      // Covers all shares, payable or not. With 19.99 due and 10 in the pool, the deficit is 9.99,
      // rounded to cents because of the float subtraction.
      const due = firesOf(world.treasury.shares)
      res.json({
        groups,
        pool_balance: pool,
        total_pending_all: due,
        pool_deficit: Math.max(0, cents(due - pool)),
      } satisfies WaitingBuckets)
    })
    router.post('/referrals/settlements/buckets/release', (req, res) => {
      const { role_bucket } = req.body
      res.json(
        once(req.body, (): PaidBucket => {
          // The messages follow the payment, so a refused release sends none. A repeated id
          // doesn't get this far, so nobody is told twice.
          const { payable, settled, failed } = payBucket(world, role_bucket)
          tellPaid(backend, payable)
          return { role_bucket, settled_amount_fires: settled, payouts_failed: failed }
        }),
      )
    })
  },
}
