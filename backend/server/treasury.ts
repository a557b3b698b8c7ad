import { randomUUID } from 'node:crypto'
import {
  COMMISSION_SOURCES,
  type CommissionSource,
  type CommissionSplit,
  type ReferralConfig,
  type RoleBucket,
} from '@/admin/referralRecords'
import { seedShares, seedWaiting } from './commissionSeed.ts'
import { addUp, cents, firesOf, sumOf } from './money.ts'
import type { World } from './world.ts'

/** What the platform earned with one operation. Below 0 its bank lost to the players. */
export interface WaitingCommission {
  source: CommissionSource
  operation_type: string
  fires: number
  /** Who caused it, in equal parts: somebody with three tickets stands here three times. */
  payer_ids: readonly string[]
  /** As it was agreed at that time. */
  split: CommissionSplit<number>
  /** All promoters of that time, once they are others. */
  promoter_ids?: readonly string[]
  created_at: string
}

/** What somebody is due of one commission. */
export interface Share {
  role_bucket: RoleBucket
  source: CommissionSource
  operation_type: string
  /** Null: the platform itself. */
  user_id: string | null
  fires: number
  /** Who caused it, where the receiver's own people did, and how far below the receiver they are. */
  referred_id: string | null
  level: number
  /** The commission that it is a part of. */
  base: number
  created_at: string
}

/** A line of the platform's own wallet. */
export interface PlatformMovement {
  id: string
  created_at: string
  type: string
  amount_fires: number
  balance_after: number
  description: string
}

/** Movements of a wallet whose other side is no wallet, pot or store. */
const BEYOND_THE_PLATFORM: Record<string, 'emitted' | 'burned'> = {
  fire_purchase: 'emitted',
  admin_grant: 'emitted',
  welcome_bonus: 'emitted',
  td_prize: 'emitted',
  market_redeem: 'burned',
  experience_purchase: 'burned',
  td_planet: 'burned',
  td_forge: 'burned',
  td_upgrade: 'burned',
}

const earlierCommission = (daysAgo: number, fires: number, balance: number): PlatformMovement => ({
  id: randomUUID(),
  created_at: new Date(Date.now() - daysAgo * 86_400_000).toISOString(),
  type: 'commission',
  amount_fires: fires,
  balance_after: balance,
  description: 'Comisiones de la plataforma',
})

/** Where every Fire came from and went: `firesHeld` always adds up to `emitted` less `burned`. */
export class Treasury {
  emitted = 0
  burned = 0
  /** Both hold from the next commission on. */
  split: CommissionSplit<number> = {
    mavo_pct: 20,
    tarvoqor_pct: 20,
    ruvo_pct: 30,
    directo_pct: 15,
    referidos_pct: 15,
  }
  referrals: ReferralConfig = {
    enabled: true,
    enable_withdrawals: true,
    enable_transfers: true,
    enable_bingo_rooms: true,
    enable_raffle_fire_rooms: true,
    enable_stores: true,
    enable_transport: true,
  }
  /** Not shared out yet. */
  commissions = seedWaiting(this.split)
  /** Due and not paid yet. They may exceed their pool: then it can't pay them all. */
  shares = seedShares()
  /** What was set apart. The last one holds the commissions that were shared out, until they are paid. */
  readonly pools = {
    transport_pool: 1850.4,
    games_pool: 3260,
    transactions_pool: 940.75,
    tarvoqor_commissions: firesOf(this.shares),
  }
  /** The platform's own wallet, the latest first. */
  readonly platformMovements: PlatformMovement[] = [
    earlierCommission(4, 228.15, 640.5),
    earlierCommission(11, 412.35, 412.35),
  ]

  emit(fires: number): void {
    this.emitted = cents(this.emitted + fires)
  }

  burn(fires: number): void {
    this.burned = cents(this.burned + fires)
  }

  /** The platform keeps these Fires, which somebody has just paid. */
  collect(
    source: CommissionSource,
    operation_type: string,
    fires: number,
    payer_ids: readonly string[],
  ): void {
    if (cents(fires) === 0) return
    this.commissions.push({
      source,
      operation_type,
      fires: cents(fires),
      payer_ids,
      split: this.splitOf(source),
      created_at: new Date().toISOString(),
    })
  }

  /** Gives back what somebody had paid. Once that was shared out, it lessens what comes next. */
  giveBack(source: CommissionSource, operation_type: string, fires: number, payerId: string): void {
    const waiting = this.commissions.find(
      (one) =>
        one.source === source &&
        one.operation_type === operation_type &&
        one.fires === fires &&
        one.payer_ids[0] === payerId,
    )
    if (waiting) this.commissions = this.commissions.filter((one) => one !== waiting)
    else this.collect(source, operation_type, -fires, [payerId])
  }

  /** Without referrers, theirs stays with the platform. */
  private splitOf(source: CommissionSource): CommissionSplit<number> {
    const { setting } = COMMISSION_SOURCES.find(({ key }) => key === source)!
    return this.referrals.enabled && this.referrals[setting]
      ? this.split
      : { ...this.split, ruvo_pct: 0, directo_pct: 0, referidos_pct: 0 }
  }

  get platformBalance(): number {
    return this.platformMovements[0]?.balance_after ?? 0
  }

  movePlatformFires(amount_fires: number, type: string, description: string): void {
    this.platformMovements.unshift({
      id: randomUUID(),
      created_at: new Date().toISOString(),
      type,
      amount_fires,
      balance_after: cents(this.platformBalance + amount_fires),
      description,
    })
  }

  /** What came into a wallet or, below 0, went out of it. */
  noteMovement(type: string, fires: number): void {
    const side = BEYOND_THE_PLATFORM[type]
    if (side === 'emitted') this.emit(fires)
    if (side === 'burned') this.burn(-fires)
  }
}

/** All Fires there are, by who holds them. */
export function firesHeld(world: World) {
  const { users, storeAccounts, rooms, raffles, rides, treasury, inboxMessages } = world
  const openRaffles = raffles.filter(({ mode, status }) => mode !== 'coins' && status === 'active')
  return {
    users: sumOf(users, ({ fires_balance }) => fires_balance),
    stores: sumOf(Object.values(storeAccounts), ({ balance }) => balance),
    games: addUp([
      ...rooms.filter(({ mode }) => mode === 'fires').map(({ pot }) => pot),
      ...openRaffles.flatMap(({ tickets }) => [...tickets.values()].map(({ paid }) => paid)),
    ]),
    rides: sumOf(rides, ({ held_fires }) => held_fires),
    commissions: firesOf(treasury.commissions),
    pools: addUp(Object.values(treasury.pools)),
    claims: firesOf(inboxMessages.flatMap(({ shares = [] }) => shares)),
    platform: treasury.platformBalance,
  }
}
