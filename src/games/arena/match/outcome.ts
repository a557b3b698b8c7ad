import { hasId, sameId } from '@/core/wire'
import type { ArenaFighter, ArenaMatchResult, Team } from '../matchRecords'
import { killsOf } from './hudFigures'
import type { ArenaRoomState } from './queries'

export interface Outcome {
  hasWon: boolean
  /** Null after a draw. */
  winnerName: string | null
  winningTeam?: Team
  /** All fighters, as they were at the end. */
  fighters: ArenaFighter[]
  /** The kills of the blue team and of the red one. */
  score: [number, number]
}

/** The end of a match for one player. The whole team of the winner has won. */
export function outcomeOf(
  { winner }: ArenaMatchResult,
  fighters: ArenaFighter[] = [],
  userId: string | undefined,
): Outcome {
  const score: Outcome['score'] = [killsOf(fighters, 1), killsOf(fighters, 2)]
  if (!winner) return { hasWon: false, winnerName: null, fighters, score }
  const best = fighters.find(({ id }) => sameId(id, winner))
  const own = fighters.find(({ id }) => sameId(id, userId))
  const isOfTeam = best !== undefined && best.team === own?.team
  return {
    hasWon: sameId(winner, userId) || isOfTeam,
    winnerName: best?.username || 'Jugador',
    winningTeam: best?.team,
    fighters,
    score,
  }
}

/** What a match brought the player; a loss is below 0. The winners share all stakes. */
export function gainOf(
  { winningTeam, fighters }: Pick<Outcome, 'winningTeam' | 'fighters'>,
  { room, players: seats }: ArenaRoomState,
  userId: string | undefined,
): number {
  const botIds = seats.filter(({ is_bot }) => is_bot).map(({ user_id }) => user_id)
  const stakes = room.bet_amount * fighters.filter(({ id }) => !hasId(botIds, id)).length
  const winningSeats = seats.filter(({ team }) => team === winningTeam)
  const winners = winningSeats.filter(({ is_bot }) => !is_bot)
  // After a draw, or a win of bots alone, all stakes are paid back. A team without any seat has won
  // too: its players have left since.
  if (!winningTeam || (winners.length === 0 && winningSeats.length > 0)) return 0
  const hasPart = winners.some(({ user_id }) => sameId(user_id, userId))
  return (hasPart ? stakes / winners.length : 0) - room.bet_amount
}

/** Why a match may have ended early: one of its fighters has no place in the room any more. */
export function departureOf(
  { fighters }: Pick<Outcome, 'fighters'>,
  { players: seats }: ArenaRoomState,
  userId: string | undefined,
): string | null {
  const own = seats.find(({ user_id }) => sameId(user_id, userId))
  if (!own) return 'Ya no estabas en la partida'
  if (seats.some(({ team }) => team !== own.team)) return null
  const rivals = fighters.filter(({ team }) => team !== own.team)
  return rivals.length > 1 ? 'Tus rivales salieron de la sala' : 'Tu rival salió de la sala'
}
