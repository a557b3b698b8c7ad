/*
 * Holds the rules for reading a wallet movement: its name, its icon, whether it took money out,
 * and which withdrawal request belongs to it. Names and icons come from one table with fallbacks
 * for unlisted types. The sign comes from `isDebit`, which `signedAmount` relies on, so a stored
 * amount's own sign matters only when the type says nothing.
 */
import { formatCoins, formatFires } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { RedeemRequest } from '../payoutQueries'
import type { WalletTab, WalletTransaction } from '../records'

export type MovementIcon =
  | 'incoming'
  | 'outgoing'
  | 'purchase'
  | 'refund'
  | 'reward'
  | 'stake'
  | 'general'

/**
 * The key must equal the stored type exactly, case included. An entry sets label and icon only;
 * whether the type is a debit is settled separately in `isDebit`.
 */
const KNOWN_TYPES = new Map<string, [label: string, icon: MovementIcon]>([
  ['transfer_in', ['Recibido', 'incoming']],
  ['transfer_out', ['Enviado', 'outgoing']],
  ['fire_purchase', ['Compra de Fuegos', 'purchase']],
  ['store_purchase', ['Compra en Tienda', 'purchase']],
  ['store_refund', ['Reembolso de Tienda', 'refund']],
  ['store_change', ['Cambio de Compra', 'incoming']],
  ['bingo_card_purchase', ['Compra Cartón Bingo', 'purchase']],
  ['bingo_card_refund', ['Reembolso Bingo', 'refund']],
  ['welcome_bonus', ['Bono de Bienvenida', 'reward']],
  ['game_reward', ['Premio de Juego', 'reward']],
  ['game_win', ['Victoria en Juego', 'reward']],
  ['poker_cashout', ['Cash-out de Poker', 'reward']],
  ['game_spend', ['Gasto en Juego', 'stake']],
  ['commission', ['Comisión', 'incoming']],
  ['opening_balance', ['Balance inicial', 'general']],
  ['admin_grant', ['Regalo Admin', 'general']],
  ['game_bet', ['Apuesta de Juego', 'stake']],
  ['game_refund', ['Devolución de Juego', 'refund']],
  ['tictactoe_bet', ['Apuesta TicTacToe', 'stake']],
  ['tictactoe_win', ['Victoria TicTacToe', 'reward']],
  ['tictactoe_draw', ['Empate TicTacToe', 'reward']],
  ['tictactoe_refund', ['Devolución TicTacToe', 'refund']],
  ['experience_purchase', ['Compra de Experiencia', 'general']],
])

export const movementIcon = (type: string | undefined): MovementIcon =>
  KNOWN_TYPES.get(type ?? '')?.[1] ?? 'general'

/** The name of a movement's type. One without a name shows its own words: "raffle_cost" as "Raffle Cost". */
export function movementLabel(type: string | undefined): string {
  if (!type) return 'Desconocido'
  // Underscores go first because a regular expression counts them as word characters: in
  // `raffle_cost`, `\b` would find no start before "cost".
  const words = type.replaceAll('_', ' ').replace(/\b[a-z]/g, (letter) => letter.toUpperCase())
  return KNOWN_TYPES.get(type)?.[0] ?? words
}

/**
 * Types that take money out but contain none of the words that `isDebit` searches for. A new debit
 * needs an entry here unless its name has such a word.
 */
const DEBITS = [
  'debit',
  'transfer_out',
  'market_redeem',
  'raffle_creation_fee',
  'raffle_prize_fire_payment_out',
]

/** Whether money left the wallet. The type tells it, or else the amount's sign. */
export function isDebit({ type, amount }: Pick<WalletTransaction, 'type' | 'amount'>): boolean {
  const kind = (type ?? '').toLowerCase()
  // Has to come before the word search, where "purchase" would turn this credit into a debit.
  if (kind === 'fire_purchase') return false
  // Matches parts of names, so `game_bet` and `raffle_cost` need no entry. Any new type containing
  // one of these words becomes a debit as well.
  if (DEBITS.includes(kind) || /cost|bet|burn|spend|purchase/.test(kind)) return true
  return toNumber(amount) < 0
}

export const formatCurrency = { fires: formatFires, coins: formatCoins }

/**
 * Strips the stored sign before adding its own, which avoids a doubled minus: a `transfer_out` of
 * -3 fires gives "-3,00 🔥".
 */
export const signedAmount = (movement: WalletTransaction, currency: WalletTab): string =>
  (isDebit(movement) ? '-' : '+') + formatCurrency[currency](Math.abs(toNumber(movement.amount)))

/** The withdrawal request behind a movement: the nearest in time, within a minute, with the same amount. */
export function redeemOf(
  { amount, created_at }: WalletTransaction,
  redeems: readonly RedeemRequest[],
): RedeemRequest | undefined {
  // Distance in milliseconds, in either direction. An unreadable date makes it NaN, which fails
  // the comparison below and rules the request out.
  const distanceOf = (redeem: RedeemRequest) =>
    Math.abs(Date.parse(redeem.created_at) - Date.parse(created_at))
  // Amounts are compared as numbers, so "200.00" matches -200. Sorting then puts the nearest
  // first, and with no candidates left index 0 gives undefined.
  return redeems
    .filter(
      (redeem) =>
        toNumber(redeem.fires_amount) === Math.abs(toNumber(amount)) && distanceOf(redeem) < 60_000,
    )
    .toSorted((one, other) => distanceOf(one) - distanceOf(other))[0]
}
