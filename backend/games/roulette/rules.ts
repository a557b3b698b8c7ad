/*
 * Decides what a roulette spin pays and which chips and limits are accepted. A requested chip is
 * first matched to a known field; after the spin, the kind of that field picks the multiplier and
 * the winning numbers. Nothing here keeps state or moves money: results are returned, and bad
 * input ends in a refusal.
 */
import {
  amountOn,
  CHIPS,
  colorOf,
  FIELDS,
  isSameField,
  type RouletteBet,
  type RouletteBetType,
  type RouletteLimits,
  type RouletteOutcome,
  type RouletteSpinResult,
} from '@/games/tables/rouletteRecords'
import type { Chance } from '../../server/chance.ts'
import { refuse } from '../../server/refusal.ts'
import { isWholeBetween } from '../checks.ts'

/**
 * By kind of bet: how many times the chip a win pays, the chip included, and on which numbers above
 * 0 it wins.
 */
const KINDS: Record<
  RouletteBetType,
  [times: number, wins: (number: number, on?: number) => boolean]
> = {
  straight: [36, (number, on) => number === on],
  dozen: [3, (number, on) => Math.ceil(number / 12) === on],
  low: [2, (number) => number <= 18],
  high: [2, (number) => number > 18],
  red: [2, (number) => colorOf(number) === 'red'],
  black: [2, (number) => colorOf(number) === 'black'],
  odd: [2, (number) => number % 2 === 1],
  even: [2, (number) => number % 2 === 0],
}

export function turnWheel(chance: Chance): RouletteOutcome {
  const number = chance(37)
  return { number, color: colorOf(number) }
}

function payoutOf({ bet_type, bet_numbers, bet_amount }: RouletteBet, number: number): number {
  // Zero is ruled out before the table is asked: 0 is at most 18 and divides by 2, so low and even
  // would win on it. A straight bet on 0 still pays.
  if (number === 0 && bet_type !== 'straight') return 0
  const [times, wins] = KINDS[bet_type]
  // A dozen bet of 10 on 2 wins on 24, as 24 / 12 is 2, and pays 30. On 25 the quotient rounds up
  // to 3, so it pays 0.
  return wins(number, bet_numbers[0]) ? bet_amount * times : 0
}

export const settle = (bets: RouletteBet[], spin: RouletteOutcome): RouletteSpinResult => ({
  spin,
  bets: bets.map((bet) => ({ ...bet, won: payoutOf(bet, spin.number) > 0 })),
  totalPayout: bets.reduce((sum, bet) => sum + payoutOf(bet, spin.number), 0),
})

/** A new chip, checked together with the player's other chips on that field. */
export function checkedBet(asked: RouletteBet, placed: RouletteBet[], limits: RouletteLimits) {
  const { bet_numbers, bet_amount } = asked
  const hasNumbers = Array.isArray(bet_numbers) && bet_numbers.every(Number.isInteger)
  // The accepted bet is built from the matched field, so other properties of the request are
  // dropped.
  const field = hasNumbers && FIELDS.find((one) => isSameField(one, asked))
  if (!field || !CHIPS.includes(bet_amount)) return refuse(400, 'Apuesta no válida')
  const total = amountOn(field, placed) + bet_amount
  const most = field.bet_type === 'straight' ? limits.max_bet_straight : limits.max_bet_outside
  // The minimum applies to the field's total: if it is 10, a chip of 5 passes once 5 already lie
  // there.
  if (total < limits.min_bet) refuse(400, `La apuesta mínima es ${limits.min_bet}`)
  if (total > most) refuse(400, `La apuesta máxima en esta casilla es ${most}`)
  return { ...field, bet_amount }
}

export function checkedLimits({ min_bet, max_bet_straight, max_bet_outside }: RouletteLimits) {
  const limits = { min_bet, max_bet_straight, max_bet_outside }
  if (!Object.values(limits).every((limit) => isWholeBetween(limit, 1, Infinity))) {
    refuse(400, 'Los límites deben ser números enteros, desde 1')
  }
  if (min_bet > Math.min(max_bet_straight, max_bet_outside)) {
    refuse(400, 'La apuesta mínima no puede superar la máxima')
  }
  // Above this, no single chip could reach the minimum.
  const highestChip = Math.max(...CHIPS)
  if (min_bet > highestChip) refuse(400, `La apuesta mínima no puede superar ${highestChip}`)
  return limits
}
