/*
 * This code describes the arena as a `Game`: its first state, its routes and its socket events.
 * The handlers check what a request says and hand it on to the functions of the room, to the queue
 * or to `takeInput`, which do the work. The routes and each socket make their own `Tables` and
 * `Matchmaking`, so what they share has to be in the backend's world, not in these objects. Rooms,
 * seats and readiness go through the routes, while starting, playing, rematches and answers to
 * offers go through the socket.
 */
import type { ArenaMatch, ListedArenaMatch, TeamSizeName } from '@/games/arena/matchRecords'
import { PEOPLE } from '../../../server/people.ts'
import { refuse } from '../../../server/refusal.ts'
import { checkStoreLevel } from '../../../server/storeLevel.ts'
import { isCoin, isWholeBetween } from '../../checks.ts'
import type { Game } from '../../game.ts'
import { newRoom } from '../../room.ts'
import { Tables } from '../../tables.ts'
import { CHARACTERS } from './characters.ts'
import { Matchmaking, type QueueState, TEAM_SIZES } from './queue.ts'
import { ranking, ratingOf, ratingsState, type RatingsState } from './ratings.ts'
import {
  type ArenaRoom,
  type ArenaTable,
  awaitAbsent,
  battleFor,
  callHostFor,
  callOff,
  enter,
  FIRST_SEAT,
  giveUpOn,
  leave,
  look,
  noteAbsence,
  prepare,
  seatsOf,
  start,
  startRematch,
  tellHowItStands,
} from './room.ts'
import { hasFoughtIn, takeInput } from './runMatch.ts'

/**
 * This adds the types only. The values come from `state` below, which has to supply the same
 * fields.
 */
declare module '../../../server/world.ts' {
  interface World extends RatingsState, QueueState {}
}

/**
 * Limits for the stake of a paid room. A free one isn't checked, and gets a stake of 0.
 */
const LEAST_BET = 10
const MAX_BET = 10_000

/**
 * Flattens the room and its arena settings into what the client receives. A free room is created
 * with `coins` as its mode, so `free` has to be put back here, or it would look like a paid one.
 */
function recordOf({ room }: ArenaTable): ArenaMatch {
  const { id, code, host_id, mode, arena } = room
  const { is_free, bet_amount, map_name, team_size, fill_with_bots } = arena
  const bet = { mode: is_free ? 'free' : mode, bet_amount } as const
  return { id, code, host_id, ...bet, map_name, team_size, fill_with_bots }
}

const rowOf = (table: ArenaTable): ListedArenaMatch => ({
  ...recordOf(table),
  human_count: table.room.player_ids.length,
  max_players: table.room.max_players,
  host_username: table.nameOf(table.room.host_id),
})

/** The Dizurede Zezad. Unlike the other games on a canvas, it runs in the back end. */
export const arena: Game<ArenaRoom> = {
  type: 'moba_arena',
  title: 'Dizurede Zezad',
  movements: { stake: 'game_bet', refund: 'game_refund', prize: 'game_win' },
  // The queue and the offers start empty, and live in the world beside the ratings.
  state: () => ({ ...ratingsState(), arenaQueue: [], arenaOffers: [] }),
  // One room to begin with, whose host has to appear in `player_ids` and in `seats` too. The seat
  // is a copy, so that a change to it doesn't reach the shared `FIRST_SEAT`.
  seed: () => [
    newRoom<ArenaRoom>({
      ...battleFor({
        is_free: false,
        bet_amount: 50,
        fill_with_bots: true,
        seats: { [PEOPLE.miguel.id]: { ...FIRST_SEAT } },
      }),
      id: 'room-arena',
      game_type: 'moba_arena',
      code: '731902',
      host_id: PEOPLE.miguel.id,
      player_ids: [PEOPLE.miguel.id],
    }),
  ],
  path: ({ code }) => `/moba/room/${code}`,
  onAway: noteAbsence,
  onGone: giveUpOn,
  onDeserted: callOff,

  routes(router, backend) {
    const { world } = backend
    const tables = new Tables(backend, arena)
    const matchmaking = new Matchmaking(backend, tables)
    /** Refuses users who are in another room, and takes them out of the queue. */
    const checkFree = (userId: string, code?: string) => {
      // The user's own room passes if its code is given, so joining the same room twice is no
      // conflict. Without a code, as when a room is opened, any active room is a reason to refuse.
      // The check precedes `leave`, so that a refused user keeps the place in the queue.
      const own = matchmaking.roomOf(userId)?.room.code
      if (own && own !== code) refuse(409, `Ya tienes una sala activa: ${own}`)
      matchmaking.leave(userId)
    }

    router.get('/moba/characters', (req, res) => {
      backend.userOf(req)
      res.json({ characters: CHARACTERS })
    })
    router.get('/moba/my-rating', (req, res) => {
      res.json(ratingOf(world, backend.userOf(req).id))
    })
    router.get('/moba/ranking', (req, res) => {
      backend.userOf(req)
      const { mode = 'all', period = 'all', limit } = req.query as Record<string, string>
      const rows = ranking(world, mode, period)
      // A limit that is missing, zero or not a number becomes 100; "20" gives the first 20 rows.
      res.json({ leaderboard: rows.slice(0, Number(limit) || 100) })
    })

    router.get('/moba/matchmaking/status', (req, res) => {
      res.json(matchmaking.statusOf(backend.userOf(req).id))
    })
    router.post('/moba/matchmaking/join', (req, res) => {
      const user = backend.userOf(req)
      const { id } = user
      checkStoreLevel(world, user, 'games')
      const mode: unknown = req.body?.mode
      // `hasOwn` rather than `in`, which would also accept inherited names such as "toString" as a
      // mode.
      if (typeof mode !== 'string' || !Object.hasOwn(TEAM_SIZES, mode)) {
        return refuse(400, 'Modo no válido', { message: 'Modo no válido' })
      }
      // A user in a room or with an open offer isn't queued as well. These two cases are answered
      // with `success: false` rather than with an error status, and the first one names the room.
      const roomCode = matchmaking.roomOf(id)?.room.code
      if (roomCode) {
        res.json({ success: false, message: `Ya tienes una sala activa: ${roomCode}`, roomCode })
      } else if (matchmaking.offerTo(id)) {
        res.json({ success: false, message: 'Responde primero a la partida encontrada' })
      } else {
        matchmaking.wait(id, mode as TeamSizeName)
        res.json({ success: true })
      }
    })
    router.post('/moba/matchmaking/leave', (req, res) => {
      matchmaking.leave(backend.userOf(req).id)
      res.json({ success: true })
    })

    router.get('/moba/rooms', (req, res) => {
      backend.userOf(req)
      // Private rooms and those whose match has begun are left out of the list.
      const open = tables.open().filter(({ room }) => room.is_public && room.status === 'waiting')
      res.json(open.map(rowOf))
    })
    router.post('/moba/rooms', (req, res) => {
      const { id } = backend.userOf(req)
      // `mode` is either "free" or the coin that is staked. A missing body counts as an empty one
      // and is refused for its mode, while a missing map means the default.
      const { mode, bet_amount, fill_with_bots, map_name = 'nebula_station' } = req.body ?? {}
      const is_free = mode === 'free'
      if (!is_free && !isCoin(mode)) return refuse(400, 'Modo no válido')
      if (!is_free && !isWholeBetween(bet_amount, LEAST_BET, MAX_BET)) {
        return refuse(400, `La apuesta debe ser entre ${LEAST_BET} y ${MAX_BET}`)
      }
      if (map_name !== 'nebula_station') return refuse(400, 'Mapa no válido')
      // Comes after the checks of the request, so that an invalid one doesn't cost the user the
      // place in the queue.
      checkFree(id)
      // A stake sent along with a free room is dropped here, as the check above has skipped it.
      const plan = { is_free, bet_amount: is_free ? 0 : bet_amount, map_name }
      const table = tables.create({
        ...battleFor(
          { ...plan, fill_with_bots: fill_with_bots === true },
          is_free ? 'coins' : mode,
        ),
        host_id: id,
      })
      // Creating a table names the host but seats nobody, so the host enters like any other
      // player.
      enter(table, id)
      res.json({ success: true, room: recordOf(table) })
    })
    router.post('/moba/rooms/:code/join', (req, res) => {
      const { id } = backend.userOf(req)
      const table = tables.get(req.params.code)
      // With the room's own code, so that somebody who is already in it can join again.
      checkFree(id, table.room.code)
      enter(table, id)
      res.json({ success: true })
    })
    router.get('/moba/rooms/:code', (req, res) => {
      const { id } = backend.userOf(req)
      const table = tables.get(req.params.code)
      // Reading the room is also a sign of presence: it keeps a player from counting as absent,
      // and can bring the host a message that somebody is back.
      look(table, id)
      res.json({ room: recordOf(table), players: seatsOf(table) })
    })
    router.post('/moba/rooms/:code/ready', (req, res) => {
      const { id } = backend.userOf(req)
      prepare(tables.get(req.params.code), id, req.body ?? {})
      res.json({ success: true })
    })
    router.post('/moba/rooms/:code/leave', (req, res) => {
      const { id } = backend.userOf(req)
      leave(tables.get(req.params.code), id)
      res.json({ success: true })
    })
  },

  socket(socket, { id }, backend) {
    const tables = new Tables(backend, arena)
    const matchmaking = new Matchmaking(backend, tables)
    /** Kept, as ten players send 600 inputs a second. */
    let own: ArenaTable | undefined
    const sayClosed = (reason: string) => socket.emit('moba:room-closed', { reason })
    /** Lets people in by a room's link as by its code. No stake is paid before the start. */
    const admit = (table: ArenaTable) => {
      // Those who have a seat, or fought in this room, may come back without entering anew, even
      // if they are in another room by now.
      if (table.isSeated(id) || hasFoughtIn(table, id)) return
      const other = matchmaking.roomOf(id)?.room.code
      if (other) refuse(409, `Ya tienes una sala activa: ${other}`)
      // Enters first: if that is refused, for instance for lack of money, the user is still in the
      // queue.
      enter(table, id)
      matchmaking.leave(id)
    }

    tables.attend(
      socket,
      { join: 'moba:join-room', leave: 'moba:leave-room', admit, onRefusal: sayClosed },
      (table) => {
        // Set once the join has succeeded. Until then, the input handler below drops whatever
        // arrives.
        own = table
        awaitAbsent(table)
        callHostFor(table, id)
        // Goes to this socket alone, as the others at the table have already been told.
        tellHowItStands(table, (event, payload) => void socket.emit(event, payload))
      },
    )
    socket.on('moba:player-input', (payload?: { roomCode?: unknown; input?: object }) => {
      // Controls for a room other than the joined one are ignored. The socket's id tells apart two
      // devices of the same player, so that an idle one doesn't stop the other.
      if (own && payload?.roomCode === own.room.code)
        takeInput(own, id, payload.input ?? {}, socket.id)
    })

    // These two only pass on the name of an event to the table, without its payload, and change
    // nothing in the room. People without a seat can't set them off.
    for (const [told, heard] of [
      ['moba:select-character', 'moba:character-selected'],
      ['moba:player-ready', 'moba:player-ready'],
    ] as const) {
      tables.on(socket, told, (table) => table.isSeated(id) && table.emit(heard))
    }
    // `start` itself refuses anyone but the host, so there is no check here. The reason for a
    // refusal goes back to the one who asked.
    tables.on(
      socket,
      'moba:host-start',
      (table) => start(table, id),
      (reason) => socket.emit('moba:start-failed', { reason }),
    )
    // `startRematch` isn't told who asks, so the seat has to be checked before the call.
    tables.on(
      socket,
      'moba:request-rematch',
      (table) =>
        table.isSeated(id) ? startRematch(table) : refuse(403, 'Perdiste tu lugar en esta sala'),
      (reason) => socket.emit('moba:rematch-failed', { reason }),
    )

    // The answer is sent before the room is opened, so the client hears of its success first. A
    // repeated acceptance gets `success: false` and opens nothing.
    socket.on('moba:match-accepted', (payload?: { matchGroupId?: unknown }) => {
      const success = matchmaking.accept(id, payload?.matchGroupId)
      socket.emit('moba:match-accept-ack', { success })
      if (success) matchmaking.openIfReady(payload?.matchGroupId)
    })
    socket.on('moba:match-declined', (payload?: { matchGroupId?: unknown }) =>
      matchmaking.decline(id, payload?.matchGroupId),
    )
  },
}
