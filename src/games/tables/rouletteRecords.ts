/**
 * Holds the chips, fields and records of roulette, with the small sums done on bets. A bet is a
 * field with an amount, so the same comparison finds a field's chips among the bets, and their sum
 * is the stake on it. `EVEN_CHANCES` feeds both the bet types and the list of fields, so an entry
 * added there reaches both.
 */
export const CHIPS = [1, 5, 10, 25, 50, 100]
export const EVEN_CHANCES = ['low', 'even', 'red', 'black', 'odd', 'high'] as const
const REDS = [1, 3, 5, 7, 9, 12, 14, 16, 18, 19, 21, 23, 25, 27, 30, 32, 34, 36]

export type RouletteBetType = 'straight' | 'dozen' | (typeof EVEN_CHANCES)[number]

/** A place on the board. A dozen is named by its index, not by its twelve numbers. */
export interface RouletteField {
  bet_type: RouletteBetType
  bet_numbers: number[]
}

export interface RouletteBet extends RouletteField {
  bet_amount: number
}

export interface RouletteOutcome {
  number: number
  color: 'red' | 'green' | 'black'
}

export interface RouletteSpinResult {
  spin: RouletteOutcome
  bets: (RouletteBet & { won: boolean })[]
  /** Includes the stakes of the winning bets. */
  totalPayout?: number
}

export interface RouletteLimits {
  min_bet: number
  max_bet_straight: number
  max_bet_outside: number
}

export interface RouletteTableRequest extends RouletteLimits {
  game_mode: 'solo' | 'host'
  currency_type: 'coins' | 'fires'
  is_public: boolean
  name: string
}

export interface RouletteTable extends RouletteTableRequest {
  id: string
  code: string
  max_players: number
  player_count?: number
  host_username: string
  /** The signed-in player's own bets on the next spin. */
  currentBets?: RouletteBet[]
  lastNumbers?: RouletteOutcome[]
}

/**
 * 46 fields: the numbers 0 to 36, three dozens counted from 1, and six even chances, which need no
 * numbers.
 */
export const FIELDS: RouletteField[] = [
  ...Array.from({ length: 37 }, (_, n) => ({ bet_type: 'straight' as const, bet_numbers: [n] })),
  ...[1, 2, 3].map((index) => ({ bet_type: 'dozen' as const, bet_numbers: [index] })),
  ...EVEN_CHANCES.map((bet_type) => ({ bet_type, bet_numbers: [] })),
]

/**
 * Zero is tested first, as it's missing from `REDS` and would otherwise come out black.
 */
export const colorOf = (number: number): RouletteOutcome['color'] =>
  number === 0 ? 'green' : REDS.includes(number) ? 'red' : 'black'

/**
 * The type has to match too: the number 1 and the first dozen both hold [1]. The numbers are
 * compared as joined text, so their order counts.
 */
export const isSameField = (one: RouletteField, other: RouletteField) =>
  one.bet_type === other.bet_type && one.bet_numbers.join() === other.bet_numbers.join()

export const totalOf = (bets: RouletteBet[]) => bets.reduce((sum, bet) => sum + bet.bet_amount, 0)

/**
 * Several chips on one field are separate bets: 5 and 10 on red give 15. A field without chips
 * gives 0.
 */
export const amountOn = (field: RouletteField, bets: RouletteBet[]) =>
  totalOf(bets.filter((bet) => isSameField(bet, field)))
