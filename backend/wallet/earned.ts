import { randomUUID } from 'node:crypto'
import type { CommissionSource, RoleBucket } from '@/admin/referralRecords'
import type { RuvoOperation, RuvoReferral } from '@/wallet/promoterRecords'
import type { Share } from '../server/treasury.ts'
import type { World } from '../server/world.ts'

/** A paid part of a commission. */
export interface Commission extends RuvoOperation {
  role_bucket: RoleBucket
  /** Null stands for the platform itself. */
  receiver_id: string | null
  /** The invited person whose payment brought it; null if it was the receiver's own. */
  referred: Omit<RuvoReferral, 'created_at'> | null
  source: CommissionSource
  level: number
  currency: string
  amount_base: number
  ruvo_commission_amount: number
  paid_at: string
}

/** As receivers read it in their wallet's history. */
export const PAID_COMMISSIONS = 'Comisiones de la plataforma'

/** The names of the operations in messages about commissions. */
export const OPERATION_NAMES: Record<CommissionSource, string> = {
  withdrawal: 'retiro',
  transfer: 'transferencia',
  bingo_room: 'juego',
  raffle_fire_room: 'rifa',
  store: 'tienda',
  transport: 'viaje',
}

/** Records paid commissions, for the receivers' panels and the console's statistics. */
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

/** Commissions from invitations, without the parts of the owner and the platform. */
export const earnedByReferring = ({ commissions }: World): Commission[] =>
  commissions.filter(({ role_bucket }) => role_bucket !== 'mavo' && role_bucket !== 'tarvoqor')

/** The number of operations, as one may bring somebody several commissions. */
export const countOperations = (commissions: readonly Commission[]) =>
  new Set(commissions.map(({ created_at }) => created_at)).size
