/*
 * Plugs bingo into the shared table system through one object, which says how a room is listed,
 * what happens when a player goes away, and what answers HTTP routes and socket events. The seeds
 * build two rooms from fixed chance: one already being played, one with only its host seated.
 * Routes and sockets each wrap the same backend in their own Tables, with this object as the rules
 * for both.
 */
import type { OpenBingoRoom } from '@/games/rooms/openRooms'
import { seededChance } from '../../server/chance.ts'
import { PEOPLE } from '../../server/people.ts'
import type { Game } from '../game.ts'
import { GAP_MS } from '../presence.ts'
import { newRoom } from '../room.ts'
import { Tables } from '../tables.ts'
import { answer } from './calls.ts'
import { listen } from './events.ts'
import { replaceAbsentHost } from './play.ts'
import { closeRoom, newBingo, type StoredBingoRoom } from './room.ts'
import { drawNumber, holdCards, newRound } from './rules.ts'
import { bingoTournamentState } from './tournament.ts'
import { freeIdleSeats, leave } from './waiting.ts'

/**
 * The seeded chance is used up in order, first by the cards and then by the draws up to twelve, so
 * the same game comes back each time. Adding a player or drawing earlier would change what
 * follows.
 */
function afternoonGame(): StoredBingoRoom {
  const { valeria, maria, miguel } = PEOPLE
  const cardCost = 10
  const counts = Object.entries({ [valeria.id]: 6, [maria.id]: 2, [miguel.id]: 4 })
  const [round, chance] = [newRound('75', 'line'), seededChance(482_913)]
  for (const [userId, count] of counts) holdCards(round, userId, count, chance)
  while (round.drawn.length < 12) drawNumber(round, chance)
  // The stakes must match the cards dealt above: at 10 a card, 6, 2 and 4 cards make 60, 20 and
  // 40.
  return newRoom<StoredBingoRoom>({
    id: 'room-bingo',
    game_type: 'bingo',
    code: '482913',
    name: 'Bingo de la tarde',
    host_id: valeria.id,
    player_ids: counts.map(([userId]) => userId),
    max_players: 20,
    mode: 'fires',
    stakes: Object.fromEntries(counts.map(([userId, count]) => [userId, count * cardCost])),
    status: 'playing',
    bingo: newBingo(round, cardCost, 10),
  })
}

function eveningRoom(): StoredBingoRoom {
  const { miguel } = PEOPLE
  const [round, cardCost, count] = [newRound('90', 'fullcard'), 5, 2]
  holdCards(round, miguel.id, count, seededChance(926_054))
  return newRoom<StoredBingoRoom>({
    id: 'room-bingo-evening',
    game_type: 'bingo',
    code: '926054',
    name: 'Bingo de la noche',
    host_id: miguel.id,
    player_ids: [miguel.id],
    max_players: 12,
    mode: 'coins',
    stakes: { [miguel.id]: count * cardCost },
    bingo: newBingo(round, cardCost, 6),
  })
}

export const bingo: Game<StoredBingoRoom> = {
  state: bingoTournamentState,
  type: 'bingo',
  title: 'Bingo',
  movements: { stake: 'bingo_card_purchase', refund: 'bingo_card_refund', prize: 'game_win' },
  seed: () => [afternoonGame(), eveningRoom()],
  path: ({ code, status }) => `/bingo/v2/${status === 'waiting' ? 'room' : 'play'}/${code}`,
  listed(table): OpenBingoRoom {
    const { id, name, code, host_id, player_ids, max_players, pot, mode } = table.room
    return {
      id,
      name,
      code,
      host_username: table.nameOf(host_id),
      current_players: player_ids.length,
      max_players,
      total_pot: pot,
      currency_type: mode,
    }
  },
  // Whoever went away, replaceAbsentHost looks at the host's presence again when its timer fires.
  onAway(table, userId) {
    table.after('host', GAP_MS, () => replaceAbsentHost(table))
    table.after(`idle:${userId}`, GAP_MS, () => freeIdleSeats(table))
  },
  // In a running game the seat and cards stay, and only the host's part can move.
  onGone: (table, userId) =>
    table.room.status === 'playing' ? replaceAbsentHost(table) : leave(table, userId),
  onDeserted: closeRoom,
  routes: (router, backend) => answer(new Tables(backend, bingo), router, backend),
  socket: (socket, user, backend) => listen(new Tables(backend, bingo), socket, user.id),
}
