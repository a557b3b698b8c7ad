/*
 * Holds the Spanish and short names for what the poker views show, along with small functions that
 * turn records and wire names into text.
 */
import type { PokerCard, PokerSuit, PokerWinner } from './records'

/**
 * `value` is what a table record carries and the form sends; the other three are only for display.
 */
export const STRUCTURES = [
  { value: 'no_limit', label: 'Sin Límite', short: 'NL', inForm: 'Sin Límite (No Limit)' },
  { value: 'pot_limit', label: 'Pot Limit', short: 'PL', inForm: 'Pot Limit' },
  { value: 'fixed_limit', label: 'Límite Fijo', short: 'FL', inForm: 'Límite Fijo' },
] as const

export const SUITS: Record<PokerSuit, { symbol: string; name: string; isRed?: boolean }> = {
  hearts: { symbol: '♥', name: 'corazones', isRed: true },
  diamonds: { symbol: '♦', name: 'diamantes', isRed: true },
  clubs: { symbol: '♣', name: 'tréboles' },
  spades: { symbol: '♠', name: 'picas' },
}

/** For example "A♠". */
export const cardText = ({ rank, suit }: PokerCard) => rank + SUITS[suit].symbol

/**
 * An empty name gets the general word too, which `??` would let through.
 */
export const winnerName = ({ username }: PokerWinner) => username || 'Jugador'

/** For example "No Limit" for "no_limit". */
export const titleOfWireName = (wireName: string | null | undefined) =>
  (wireName ?? '').replace('_', ' ').replace(/\b\w/g, (letter) => letter.toUpperCase())
