/*
 * Checks the bet amounts for a pot of 15 and a big blind of 2, changing only the round and the
 * stack from case to case.
 */
import { expect, test } from 'vitest'
import { betFigures } from './betting'

// Each case names just the figures it is about, as `toMatchObject` ignores the rest.
test.each([
  ['a bet starts at the big blind', {}, 100, { toCall: 0, min: 2, halfPot: 7.5, pot: 15 }],
  ['the pot buttons end at the stack', {}, 10, { max: 10, pot: 10 }],
  ['a raise includes the call', { current_bet: '20' }, 100, { min: 22, halfPot: 22, pot: 22 }],
  ['after a raise, at least as much', { current_bet: 20, min_raise: 18 }, 100, { min: 38 }],
  ['a short stack calls with all it has', { current_bet: 20 }, 1.5, { toCall: 1.5, canBet: false }],
  ['below the big blind there is no bet', {}, 1.5, { canBet: false }],
])('%s', (_case, round, stack, figures) => {
  // Some amounts are text on purpose, because `betFigures` has to take both text and numbers.
  const hand = { total_pot: '15', current_bet: 0, current_round: 'flop', action_on_seat: 0 }
  const seat = { id: '', seat_number: 0, status: 'occupied', stack } as const
  expect(betFigures({ ...hand, ...round }, seat, 2)).toMatchObject(figures)
})
