import type { CommissionSource, RoleBucket } from '@/admin/referralRecords'
import { groupsOf } from '@/core/groups'
import { cents, firesOf, move } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import type { Share, Treasury, WaitingCommission } from '../server/treasury.ts'
import { userIn } from '../server/users.ts'
import type { World } from '../server/world.ts'
import { partsOf } from './commissionParts.ts'
import { noteEarned, PAID_COMMISSIONS } from './earned.ts'

type Pool = keyof Treasury['pools']

/**
 * Rounds many small parts to whole cents, and carries the rest over to the next, so that no small
 * part is lost.
 */
function wholeCents() {
  const sums = new Map<string, number>()
  const floored = (fires: number) => Math.floor(fires * 100 + 1e-6) / 100
  return (of: string, fires: number) => {
    const before = sums.get(of) ?? 0
    sums.set(of, before + fires)
    return cents(floored(before + fires) - floored(before))
  }
}

/** Each payer of a commission, with the amount that they have caused. */
const payersOf = ({ payer_ids, fires }: WaitingCommission): [string | null, number][] =>
  payer_ids.length === 0
    ? [[null, fires]]
    : groupsOf(payer_ids, (id) => id).map(([id, times]) => [
        id,
        (fires * times.length) / payer_ids.length,
      ])

/** Gives the platform what a pool holds beyond the parts that are due. */
function keepRest(
  { treasury }: World,
  { source, operation_type, created_at }: Pick<Share, 'source' | 'operation_type' | 'created_at'>,
): void {
  const fires = cents(treasury.pools.tarvoqor_commissions - firesOf(treasury.shares))
  if (fires <= 0) return
  treasury.shares.push({
    source,
    operation_type,
    role_bucket: 'tarvoqor',
    user_id: null,
    fires,
    referred_id: null,
    level: 0,
    base: fires,
    created_at,
  })
}

/**
 * Shares out the waiting commissions of one kind of operation: into the pool, and in parts to
 * people and platform.
 */
export function collectInPool(
  world: World,
  source: CommissionSource,
  operation_type: string,
): number {
  const { treasury } = world
  const isMeant = (one: WaitingCommission) =>
    one.source === source && one.operation_type === operation_type
  const settled = treasury.commissions.filter(isMeant)
  const total = firesOf(settled)
  // Negative when the players have won more than they lost.
  if (total <= 0) return refuse(409, 'No hay monto pendiente de asentar')
  const gains = settled.filter(({ fires }) => fires > 0)
  const kept = total / firesOf(gains)

  const inCents = wholeCents()
  for (const gain of gains) {
    for (const [payerId, fires] of payersOf(gain)) {
      const base = fires * kept
      for (const { role_bucket, user, percent, level } of partsOf(world, payerId, gain)) {
        const part = inCents(`${role_bucket}:${user?.id}`, (base * percent) / 100)
        if (part <= 0) continue
        treasury.shares.push({
          role_bucket,
          source,
          operation_type,
          user_id: user?.id ?? null,
          fires: part,
          referred_id: level > 0 ? payerId : null,
          level,
          base: cents(base),
          created_at: gain.created_at,
        })
      }
    }
  }
  treasury.commissions = treasury.commissions.filter((one) => !isMeant(one))
  treasury.pools.tarvoqor_commissions = cents(treasury.pools.tarvoqor_commissions + total)
  keepRest(world, { source, operation_type, created_at: gains.at(-1)!.created_at })
  return total
}

/** Takes parts out of those that are due, and their Fires out of a pool. The caller has to pass them on. */
function takeOut({ treasury }: World, pool: Pool, shares: readonly Share[]): void {
  const taken = new Set(shares)
  treasury.shares = treasury.shares.filter((share) => !taken.has(share))
  treasury.pools[pool] = cents(treasury.pools[pool] - firesOf(shares))
}

/** Pays parts of commissions into the wallets of their owners. */
export function payShares(world: World, shares: readonly Share[], description: string): void {
  for (const [userId, theirs] of groupsOf(shares, ({ user_id }) => user_id)) {
    const user = userIn(world, userId)
    if (user) move(world, user, 'fires', firesOf(theirs), 'commission', description)
    else world.treasury.movePlatformFires(firesOf(theirs), 'commission', description)
  }
  noteEarned(world, shares)
}

/** A deleted account's record stays, but without a wallet. */
const hasLeft = (world: World, { user_id }: Share) =>
  user_id !== null && !userIn(world, user_id)?.wallet_address

/** Pays all parts of one kind out of the pool. The platform gets those of deleted accounts. */
export function payBucket(world: World, role_bucket: RoleBucket) {
  const { treasury } = world
  const due = treasury.shares.filter((share) => share.role_bucket === role_bucket)
  if (due.length === 0) return refuse(409, 'No hay comisiones por liberar en esta línea')
  if (firesOf(due) > treasury.pools.tarvoqor_commissions) {
    return refuse(409, 'El pool tarvoqor_commissions no tiene fondos suficientes')
  }
  const payable = due.filter((share) => !hasLeft(world, share))
  const lost = due.filter((share) => hasLeft(world, share))
  takeOut(world, 'tarvoqor_commissions', payable)
  payShares(world, payable, PAID_COMMISSIONS)
  if (lost.length > 0) {
    treasury.shares = treasury.shares.filter((share) => !lost.includes(share))
    keepRest(world, lost[0]!)
  }
  return {
    payable,
    settled: firesOf(payable),
    failed: groupsOf(lost, ({ user_id }) => user_id).length,
  }
}

/** The parts of one kind of operation that people are due, without the platform's own. */
export const dueToPeople = (
  world: World,
  source: string,
  operation_type: string,
): (Share & { user_id: string })[] =>
  world.treasury.shares.filter(
    (share): share is Share & { user_id: string } =>
      share.user_id !== null &&
      share.source === source &&
      share.operation_type === operation_type &&
      !hasLeft(world, share),
  )

/**
 * Takes the parts that people are due for one kind of operation out of a pool, grouped by person.
 * The caller must send them as `shares` of messages, where people claim them.
 */
export function setAside(world: World, pool: Pool, source: string, operation_type: string) {
  const due = dueToPeople(world, source, operation_type)
  if (due.length === 0) return refuse(409, 'No hay comisiones pendientes para esta fuente')
  if (firesOf(due) > world.treasury.pools[pool]) {
    return refuse(409, 'El pool no tiene saldo suficiente')
  }
  takeOut(world, pool, due)
  // Another pool has paid for these parts, so the platform keeps what the commissions had brought.
  keepRest(world, due[0]!)
  return groupsOf(due, ({ user_id }) => user_id)
}
