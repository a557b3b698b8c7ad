import { randomUUID } from 'node:crypto'
import type { CommissionSource, RoleBucket } from '@/admin/referralRecords'
import type { RuvoOperation, RuvoReferral } from '@/wallet/promoterRecords'
import type { Share } from '../server/treasury.ts'
import type { World } from '../server/world.ts'

/** One share of a platform commission that somebody received. */
export interface Commission extends RuvoOperation {
  role_bucket: RoleBucket
  /** Null: the platform itself. */
  receiver_id: string | null
  /** Who caused it; null for the receiver's own activity. */
  referred: Omit<RuvoReferral, 'created_at'> | null
  source: CommissionSource
  level: number
  currency: string
  amount_base: number
  ruvo_commission_amount: number
  paid_at: string
}

/** What people read in their history. */
export const PAID_COMMISSIONS = 'Comisiones de la plataforma'

/** What people read of the operations behind their commissions. */
export const OPERATION_NAMES: Record<CommissionSource, string> = {
  withdrawal: 'retiro',
  transfer: 'transferencia',
  bingo_room: 'juego',
  raffle_fire_room: 'rifa',
  store: 'tienda',
  transport: 'viaje',
}

/** Notes what was just paid, for its receivers' panels and the console's statistics. */
export function noteEarned(world: World, shares: readonly Share[]): void {
  const names = new Map(world.users.map(({ id, username }) => [id, username]))
  const paid_at = new Date().toISOString()
  const paid = shares.map(
    ({ role_bucket, user_id, referred_id, source, level, base, fires, created_at }): Commission => {
      const username = referred_id && names.get(referred_id)
      return {
        id: randomUUID(),
        role_bucket,
        receiver_id: user_id,
        referred: username ? { id: referred_id, username } : null,
        source,
        level,
        currency: 'fires',
        operation_type: OPERATION_NAMES[source],
        amount_base: base,
        ruvo_commission_amount: fires,
        created_at,
        paid_at,
      }
    },
  )
  world.commissions = [...paid, ...world.commissions].toSorted((one, other) =>
    other.created_at.localeCompare(one.created_at),
  )
}

/** What people earned with referrals: neither the owner's line nor the platform's own. */
export const earnedByReferring = ({ commissions }: World): Commission[] =>
  commissions.filter(({ role_bucket }) => role_bucket !== 'mavo' && role_bucket !== 'tarvoqor')

/** One operation may bring somebody several shares. */
export const countOperations = (commissions: readonly Commission[]) =>
  new Set(commissions.map(({ created_at }) => created_at)).size
