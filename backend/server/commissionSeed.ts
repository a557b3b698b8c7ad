/*
 * Turns two small tables into seed commissions: amounts that still wait, and the shares of one fee
 * already divided. Ages are counted back from the moment of the call, so the records look equally
 * recent at every start.
 */
import type { CommissionSource, CommissionSplit, RoleBucket } from '@/admin/referralRecords'
import { PEOPLE, type PersonName } from './people.ts'
import { hoursAgo } from './storeDays.ts'
import type { Share, WaitingCommission } from './treasury.ts'

const WAITING: [CommissionSource, string, PersonName, ...fires: number[]][] = [
  ['transfer', 'transfer', 'maria', 4.2, 12.5, 1.05],
  ['transfer', 'transfer', 'valeria', 30, 2.5],
  ['withdrawal', 'withdrawal', 'maria', 10, 7.5],
  ['store', 'order', 'luis', 184.4],
  ['store', 'subscription', 'luis', 380],
  ['transport', 'transport', 'maria', 18.6, 9.3],
  ['transport', 'transport', 'patricia', 22],
  ['bingo_room', 'bingo_room', 'carlos', 6, 6],
  // Below zero: at this table, the players won more than the bank did.
  ['bingo_room', 'roulette_room', 'valeria', -35],
  ['raffle_fire_room', 'raffle_creation_fee', 'rosa', 50],
]

/**
 * Each amount becomes a commission of its own, 9 hours older than the one before it in its row,
 * and each row starts half an hour earlier. Valeria's 2.5 is thus 3 + 9 + 0.5 = 12.5 hours old.
 */
export const seedWaiting = (split: CommissionSplit<number>): WaitingCommission[] =>
  WAITING.flatMap(([source, operation_type, payer, ...amounts], row) =>
    amounts.map((fires, index) => ({
      source,
      operation_type,
      fires,
      payer_ids: [PEOPLE[payer].id],
      split,
      created_at: hoursAgo(3 + 9 * index + row / 2),
    })),
  )

/**
 * The fires must add up to the `base` of 60 below. A null person leaves the share without a user,
 * and a level above 0 names María as the referred one.
 */
const DUE: [RoleBucket, PersonName | null, fires: number, level: number][] = [
  ['mavo', 'mavo', 12, 0],
  ['tarvoqor', null, 12, 0],
  ['ruvo', 'rosa', 18, 1],
  ['directo', 'rosa', 9, 1],
  ['referidos', 'rosa', 2.25, 1],
  ['referidos', 'maria', 4.5, 0],
  ['referidos', 'valeria', 2.25, 0],
]

/** Shares in the fee of 60 that María paid for a transfer. */
export const seedShares = (): Share[] =>
  DUE.map(([role_bucket, person, fires, level]) => ({
    role_bucket,
    source: 'transfer',
    operation_type: 'transfer',
    user_id: person && PEOPLE[person].id,
    fires,
    referred_id: level > 0 ? PEOPLE.maria.id : null,
    level,
    base: 60,
    created_at: hoursAgo(50),
  }))
