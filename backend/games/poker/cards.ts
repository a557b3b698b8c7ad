import type { PokerCard, PokerSuit } from '@/games/tables/poker/records'

const RANKS = ['2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K', 'A']
const SUITS: PokerSuit[] = ['spades', 'hearts', 'diamonds', 'clubs']
const ACE = 14
const KINDS = [
  'Carta Alta',
  'Par',
  'Doble Par',
  'Trío',
  'Escalera',
  'Color',
  'Full House',
  'Poker',
  'Escalera de Color',
]

export const DECK: PokerCard[] = SUITS.flatMap((suit) => RANKS.map((rank) => ({ rank, suit })))

const valueOf = ({ rank }: PokerCard) => RANKS.indexOf(rank) + 2
const valuesOf = (cards: PokerCard[]) => cards.map(valueOf).toSorted((a, b) => b - a)

/** The top card of the highest straight. An ace can also be the lowest card. */
const straightIn = (values: number[]) =>
  values.find((top) =>
    [1, 2, 3, 4].every((below) => values.includes(top - below === 1 ? ACE : top - below)),
  )

/**
 * The value of a hand: its kind, from 8 (straight flush) to 0 (high card), then the cards that
 * break a tie.
 */
function bestFive(cards: PokerCard[]): number[] {
  const values = valuesOf(cards)
  const distinct = [...new Set(values)]
  const held = (times: number) =>
    distinct.filter((value) => values.filter((other) => other === value).length >= times)
  const withKickers = (count: number, ...used: number[]) => [
    ...used,
    ...distinct.filter((value) => !used.includes(value)).slice(0, count),
  ]
  const flush = SUITS.map((suit) => valuesOf(cards.filter((card) => card.suit === suit))).find(
    ({ length }) => length >= 5,
  )
  const [straight, straightFlush] = [straightIn(values), flush && straightIn(flush)]
  const [four] = held(4)
  const [three] = held(3)
  const [pair, secondPair] = held(2).filter((value) => value !== three)

  if (straightFlush) return [8, straightFlush]
  if (four) return [7, ...withKickers(1, four)]
  if (three && pair) return [6, three, pair]
  if (flush) return [5, ...flush.slice(0, 5)]
  if (straight) return [4, straight]
  if (three) return [3, ...withKickers(2, three)]
  if (pair && secondPair) return [2, ...withKickers(1, pair, secondPair)]
  if (pair) return [1, ...withKickers(3, pair)]
  return [0, ...withKickers(5)]
}

/** The name of the best five among these cards. */
export function nameOfHand(cards: PokerCard[]): string {
  const [kind, top] = bestFive(cards)
  return kind === KINDS.length - 1 && top === ACE ? 'Escalera Real' : KINDS[kind!]!
}

/** The strength of the best five among these cards. The higher number wins; equal ones share. */
export const strengthOf = (cards: PokerCard[]): number =>
  bestFive(cards).reduce((sum, digit, place) => sum + digit * (ACE + 1) ** (5 - place), 0)
