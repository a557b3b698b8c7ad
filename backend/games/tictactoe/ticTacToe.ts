/*
 * Plugs the duel into the structure that games share: a first room, a listing, reactions to
 * presence, routes and socket events. An absence is told to the room with the seconds that remain;
 * a player who stays gone leaves the duel, and a deserted room ends in a loss to Bexo or a refund.
 * Routes and sockets each make their own Tables over the same backend.
 */
import type { OpenTicTacToeRoom } from '@/games/rooms/openRooms'
import { PEOPLE } from '../../server/people.ts'
import type { Game } from '../game.ts'
import { awayUntil, GAP_MS } from '../presence.ts'
import { newRoom } from '../room.ts'
import { Tables } from '../tables.ts'
import {
  abandon,
  callRivalFor,
  type Duel,
  duelFor,
  type DuelRoom,
  leave,
  leaveResult,
  nameAt,
  returnToResult,
  statusOf,
  tell,
} from './duel.ts'
import { serveDuels } from './routes.ts'
import { freeCells } from './rules.ts'

/** Two players arrive at slightly different times, so a shorter absence isn't reported. */
const ARRIVAL_MS = 2000

/**
 * Often runs from a timer, so it reads absence and status afresh and tells nothing if either no
 * longer fits. With 12,400 ms left it sends 13.
 */
function tellOfAbsence(duel: Duel, userId: string): void {
  const until = awayUntil(duel.room, userId)
  if (until === undefined || !['ready', 'playing'].includes(statusOf(duel.room))) return
  const timeoutSeconds = Math.ceil((until - duel.now()) / 1000)
  tell(duel, 'player-disconnected', { userId, timeoutSeconds })
}

export const ticTacToe: Game<DuelRoom> = {
  type: 'tictactoe',
  title: 'La Vieja',
  movements: { stake: 'tictactoe_bet', refund: 'tictactoe_refund', prize: 'tictactoe_win' },
  seed: () => [
    newRoom<DuelRoom>({
      ...duelFor(50),
      id: 'room-tictactoe',
      game_type: 'tictactoe',
      code: '115204',
      host_id: PEOPLE.miguel.id,
      player_ids: [PEOPLE.miguel.id],
      mode: 'coins',
      stakes: { [PEOPLE.miguel.id]: 50 },
    }),
  ],
  path: ({ code }) => `/tictactoe/room/${code}`,
  listed(duel): OpenTicTacToeRoom {
    const { id, code, host_id, mode, pot } = duel.room
    return {
      id,
      code,
      host_username: duel.nameOf(host_id),
      mode,
      player_o_username: nameAt(duel, 'O'),
      [`pot_${mode}`]: pot,
    }
  },

  onAway(duel, userId) {
    if (duel.room.status === 'playing') tellOfAbsence(duel, userId)
    else duel.after(`absence:${userId}`, ARRIVAL_MS, () => tellOfAbsence(duel, userId))
    // leaveResult checks status and presence when the timer fires, so it can be set during a game,
    // too, and does nothing for a player who is back.
    duel.after(`result:${userId}`, GAP_MS, () => leaveResult(duel, userId))
  },
  onBack: (duel, userId) => tell(duel, 'player-reconnected', { userId }),
  onGone: leave,
  // A game between two players is refunded even after moves, as neither has stayed to win it.
  onDeserted(duel) {
    const { host_id, tictactoe } = duel.room
    // Bexo wins if the game has had a move.
    if (tictactoe.bexo && freeCells(tictactoe.board).length < 9) leave(duel, host_id)
    else duel.tellOfRefund(() => abandon(duel, 'los jugadores se desconectaron'))
  },

  routes: (router, backend) => serveDuels(router, backend, new Tables(backend, ticTacToe)),
  socket(socket, user, backend) {
    const events = { join: 'tictactoe:join-room', leave: 'tictactoe:leave-room' }
    const duels = new Tables(backend, ticTacToe)
    duels.attend(socket, events, (duel) => {
      const { room } = duel
      returnToResult(duel, user.id)
      if (statusOf(room) === 'ready') tell(duel, 'player-reconnected', { userId: user.id })
      callRivalFor(duel, user.id)
      // From here on the quick match's status no longer leads the player back, and the timer set
      // in summon doesn't call them.
      room.summoned_ids = room.summoned_ids?.filter((id) => id !== user.id)
      const away = room.player_ids.find((id) => !duel.presence.isHere(id))
      if (away && duel.isSeated(user.id)) {
        duel.after('absence', ARRIVAL_MS, () => tellOfAbsence(duel, away))
      }
    })
    // Counts as leaving only once the game is finished; before that, the seat stays.
    duels.on(socket, events.leave, (duel) => leaveResult(duel, user.id))
  },
}
