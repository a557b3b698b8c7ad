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

/**
 * What the platform earned with one operation, not shared out yet. Below 0, the players won more
 * than they lost.
 */
export interface WaitingCommission {
  source: CommissionSource
  operation_type: string
  fires: number
  /** The people who paid it, in equal parts: a buyer of three tickets is listed three times. */
  payer_ids: readonly string[]
  /** The division that held at that time. */
  split: CommissionSplit<number>
  /** The promoters of that time, in case there are others by now. */
  promoter_ids?: readonly string[]
  created_at: string
}

/** One person's part of a commission. */
export interface Share {
  role_bucket: RoleBucket
  source: CommissionSource
  operation_type: string
  /** Null stands for the platform itself. */
  user_id: string | null
  fires: number
  /** The invited person whose payment this part comes from, and how many invitations lie between the two. */
  referred_id: string | null
  level: number
  /** The whole commission that this is a part of. */
  base: number
  created_at: string
}

/** A line in the history of the platform's own wallet. */
export interface PlatformMovement {
  id: string
  created_at: string
  type: string
  amount_fires: number
  balance_after: number
  description: string
}

/** Movements that create or destroy Fires: no other wallet, game or store is on their other side. */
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

/** Counts all Fires created and destroyed: `firesHeld` always adds up to `emitted` less `burned`. */
export class Treasury {
  emitted = 0
  burned = 0
  /** Changes to these two settings count from the next commission on. */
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
  /** Commissions that aren't shared out yet. */
  commissions = seedWaiting(this.split)
  /** Parts that aren't paid yet. They may add up to more than their pool, which then can't pay them all. */
  shares = seedShares()
  /**
   * Fires set apart for a purpose. `tarvoqor_commissions` holds the parts of commissions until they
   * are paid.
   */
  readonly pools = {
    transport_pool: 1850.4,
    games_pool: 3260,
    transactions_pool: 940.75,
    tarvoqor_commissions: firesOf(this.shares),
  }
  /** The history of the platform's own wallet, newest first. */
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

  /** Records Fires that the platform earns with a payment. */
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

  /**
   * Takes back a commission when its payment is refunded. If it was already shared out, the next
   * one is smaller.
   */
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

  /** The division of a commission. While invitations don't count, their part stays with the platform. */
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

  /** Records a wallet's movement, if that creates or destroys Fires. */
  noteMovement(type: string, fires: number): void {
    const side = BEYOND_THE_PLATFORM[type]
    if (side === 'emitted') this.emit(fires)
    if (side === 'burned') this.burn(-fires)
  }
}

/** All existing Fires, by the place that holds them. */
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
