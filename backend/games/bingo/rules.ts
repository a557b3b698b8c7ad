import { randomUUID } from 'node:crypto'
import { checkPatternComplete, hasPosition, highestNumber } from '@/games/tables/bingoPattern'
import type { BingoGrid, BingoMode, BingoPattern, BingoPosition } from '@/games/tables/bingoRecords'
import { type Chance, pick } from '../../server/chance.ts'
import { cents } from '../../server/money.ts'
import { refuse } from '../../server/refusal.ts'
import { makeGrid, range } from './cards.ts'

interface Card {
  id: string
  grid: BingoGrid
  marked_positions: BingoPosition[]
}

/** One game, from the first card to the call of bingo. */
export interface Round {
  mode: BingoMode
  pattern: BingoPattern
  /** By player, for those with cards. */
  cards: Record<string, Card[]>
  /** In the order of drawing. Each number is chosen only when it is drawn. */
  drawn: number[]
}

export const newRound = (mode: BingoMode, pattern: BingoPattern): Round => ({
  mode,
  pattern: mode === '90' ? 'fullcard' : pattern,
  cards: {},
  drawn: [],
})

export const cardCount = (round: Round, userId: string) => round.cards[userId]?.length ?? 0

/** Gives a player this many cards in all. The first ones stay the same. */
export function holdCards(round: Round, userId: string, total: number, chance: Chance): void {
  const held = round.cards[userId] ?? []
  round.cards[userId] = Array.from(
    { length: total },
    (_, place) =>
      held[place] ?? { id: randomUUID(), grid: makeGrid(round.mode, chance), marked_positions: [] },
  )
}

export const isDrawnOut = ({ drawn, mode }: Round) => drawn.length === highestNumber(mode)

export function drawNumber(round: Round, chance: Chance): number {
  const left = range(1, highestNumber(round.mode)).filter((one) => !round.drawn.includes(one))
  const number = pick(left, chance)
  round.drawn.push(number)
  return number
}

const ownCard = (round: Round, userId: string, cardId: unknown) =>
  round.cards[userId]?.find(({ id }) => id === cardId) ?? refuse(404, 'Ese cartón no es tuyo')

/** Marks a number. Marking it again is allowed, as the first answer may be lost. */
export function mark(round: Round, userId: string, cardId: unknown, at?: BingoPosition): void {
  const card = ownCard(round, userId, cardId)
  const position = { row: Number(at?.row), col: Number(at?.col) }
  const value = card.grid[position.row]?.[position.col]?.value
  if (!round.drawn.some((number) => number === value)) refuse(409, 'Ese número no ha salido')
  if (!hasPosition(card.marked_positions, position)) card.marked_positions.push(position)
}

export const hasBingo = (round: Round, userId: string, cardId: unknown) =>
  checkPatternComplete(ownCard(round, userId, cardId), round.pattern, round.mode)

/** The winner gets 70%, the host 20% and the platform 10%. Leftover cents go to the winner. */
export function splitPot(pot: number) {
  const share = (percent: number) => Math.floor((Math.round(pot * 100) * percent) / 100) / 100
  const [hostPrize, platform] = [share(20), share(10)]
  return { winnerPrize: cents(pot - hostPrize - platform), hostPrize, platform }
}
