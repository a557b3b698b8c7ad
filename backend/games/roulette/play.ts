import {
  type RouletteBet,
  type RouletteLimits,
  type RouletteOutcome,
  type RouletteSpinResult,
  totalOf,
} from '@/games/tables/rouletteRecords'
import { refuse } from '../../server/refusal.ts'
import type { StoredRoom } from '../room.ts'
import type { Table } from '../table.ts'
import { checkedBet, settle, turnWheel } from './rules.ts'

export const SPIN_MS = 1500
const KEPT_NUMBERS = 20

export interface StoredRoulette extends StoredRoom {
  roulette: {
    game_mode: 'solo' | 'host'
    limits: RouletteLimits
    bets: Record<string, RouletteBet[]>
    /** Newest first. */
    lastNumbers: RouletteOutcome[]
    /** Results that players may not have seen: a hidden page can be dropped with the event in it. */
    untold: Record<string, RouletteSpinResult>
    /** Whether the host was already called for the next spin. */
    isHostCalled?: boolean
  }
}
export type Wheel = Table<StoredRoulette>

export const newWheel = (
  game_mode: 'solo' | 'host',
  limits: RouletteLimits,
): StoredRoulette['roulette'] => ({ game_mode, limits, bets: {}, lastNumbers: [], untold: {} })

export const isSpinning = (table: Wheel) => table.timeLeft('spin') !== undefined

function needStandstill(table: Wheel): void {
  if (isSpinning(table)) refuse(409, 'La rueda está girando')
}

export function placeBet(table: Wheel, userId: string, asked: RouletteBet): void {
  needStandstill(table)
  const { bets, limits } = table.room.roulette
  const placed = bets[userId] ?? []
  const bet = checkedBet(asked, placed, limits)
  // The first chip on a public table also takes the seat.
  if (!table.seat(userId, bet.bet_amount)) table.stake(userId, bet.bet_amount)
  bets[userId] = [...placed, bet]
}

export function clearBets(table: Wheel, userId: string): void {
  needStandstill(table)
  table.refund(userId)
  delete table.room.roulette.bets[userId]
  // The next guest may need the host again.
  table.room.roulette.isHostCalled = false
}

/** Leaves the table. Bets on a turning wheel stay, and are paid out as usual. */
export function leave(table: Wheel, userId: string): void {
  if (!table.isSeated(userId)) return
  if (!isSpinning(table)) clearBets(table, userId)
  table.unseat(userId)
  closeIfEmpty(table)
}

function closeIfEmpty(table: Wheel): void {
  if (table.room.player_ids.length === 0 && !isSpinning(table)) table.close()
}

/** Turns the wheel. `tell` gets the result for the player who asked, once it has stopped. */
export function spin(table: Wheel, userId: string, tell: (result: RouletteSpinResult) => void) {
  const { room, presence } = table
  needStandstill(table)
  if (!table.isSeated(userId) || Object.keys(room.roulette.bets).length === 0) {
    refuse(400, 'Coloca al menos una apuesta')
  }
  // A host without chips doesn't turn the wheel, so guests may.
  const isHostPlaying = presence.isHere(room.host_id) && room.host_id in room.roulette.bets
  if (userId !== room.host_id && isHostPlaying) {
    // The host may not be looking at the table.
    if (!room.roulette.isHostCalled) table.callPlayer(room.host_id)
    room.roulette.isHostCalled = true
    refuse(409, 'Solo el anfitrión puede girar la rueda')
  }
  table.after('spin', SPIN_MS, () => tell(stop(table)(userId)))
  table.emit('roulette:spinning', { code: room.code })
}

function stop(table: Wheel): (userId: string) => RouletteSpinResult {
  const { room } = table
  const { bets, lastNumbers, untold } = room.roulette
  const outcome = turnWheel(table.world.chance)
  const resultOf = (userId: string) => settle(bets[userId] ?? [], outcome)

  for (const userId of Object.keys(bets)) {
    const result = resultOf(userId)
    const payout = result.totalPayout ?? 0
    table.toHouse(totalOf(result.bets) - payout, [userId])
    table.pay(userId, payout)
    table.recordResult(payout > 0 ? [userId] : [], [userId])
    untold[userId] = result
    if (table.presence.isHere(userId)) continue
    const [verb, amount] = payout > 0 ? ['ganaste', payout] : ['perdiste', totalOf(result.bets)]
    const news = `salió el ${outcome.number} y ${verb} ${table.money(amount)}`
    table.writeResult(userId, `Giró la ruleta ${room.code} con tus fichas`, news)
  }
  room.stakes = {}
  room.roulette.bets = {}
  room.roulette.isHostCalled = false
  table.endCalls()
  room.roulette.lastNumbers = [outcome, ...lastNumbers].slice(0, KEPT_NUMBERS)
  table.emitEach('roulette:spin_result', resultOf)
  closeIfEmpty(table)
  return resultOf
}
