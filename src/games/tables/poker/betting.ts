import { toCents } from '@/core/numbers'
import type { PokerHand, PokerSeat, PokerTable } from './records'

export type BetFigures = ReturnType<typeof betFigures>

/** What the panel offers. Each amount is the total that would leave the player's chips. */
export function betFigures(hand: PokerHand, seat: PokerSeat, bigBlind: unknown) {
  const stack = toCents(seat.stack)
  const toCall = Math.max(0, toCents(hand.current_bet) - toCents(seat.current_bet))
  const least = toCall + toCents(hand.min_raise ?? bigBlind)
  const inBounds = (cents: number) => Math.min(stack, Math.max(least, Math.round(cents))) / 100
  return {
    toCall: Math.min(toCall, stack) / 100,
    /** When false, "All-in" is the only way to bet more. */
    canBet: stack >= least,
    min: least / 100,
    max: stack / 100,
    halfPot: inBounds(toCents(hand.total_pot) / 2),
    pot: inBounds(toCents(hand.total_pot)),
  }
}

/**
 * A name for the decision that is due. Every action changes it, so a read tells whether an action
 * has arrived.
 */
export const turnOf = ({ table, currentHand: hand }: PokerTable) =>
  [table.total_hands_played, hand?.current_round, hand?.action_on_seat, hand?.total_pot].join(':')
