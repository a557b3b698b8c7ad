/*
 * Connects the caída functions of play.ts to the server's common game interface. HTTP requests and
 * socket events find their table by way of Tables and pass it on with the user's id, while the
 * hooks handle listing, leaving and deserted rooms. What goes out is built for one viewer, except
 * the record for the list, which holds no cards.
 */
import {
  type CaidaRoom,
  MAX_COINS,
  MAX_PLAYERS,
  type OpenCaidaRoom,
} from '@/games/tables/caidaRecords'
import { PEOPLE } from '../../server/people.ts'
import { refuse } from '../../server/refusal.ts'
import { isCoin, isWholeBetween } from '../checks.ts'
import type { Game } from '../game.ts'
import { newRoom } from '../room.ts'
import { Tables } from '../tables.ts'
import {
  type CaidaTable,
  join,
  leave,
  noteLook,
  play,
  start,
  stateFor,
  type StoredCaida,
  updateFor,
} from './play.ts'

/**
 * This also goes to the room list, so it takes only the turn from the match, or 0 before the first
 * deal.
 */
function recordOf(table: CaidaTable): OpenCaidaRoom {
  const { id, code, host_id, status, mode, is_public, player_ids, caida } = table.room
  return {
    id,
    code,
    host_id,
    host_username: table.nameOf(host_id),
    status,
    mode,
    bet_amount: caida.bet_amount,
    visibility: is_public ? 'public' : 'private',
    players: player_ids.map((playerId) => ({ id: playerId, username: table.nameOf(playerId) })),
    player_ids,
    current_turn_index: caida.match?.turn ?? 0,
  }
}

function roomFor(table: CaidaTable, userId: string): CaidaRoom {
  const { match } = table.room.caida
  return { ...recordOf(table), game_state: match ? stateFor(match, userId) : {} }
}

export const caida: Game<StoredCaida> = {
  type: 'caida',
  title: 'Caída',
  movements: { stake: 'game_bet', refund: 'game_refund', prize: 'game_win' },
  // The host's stake equals the bet, as it must for a refund or a prize to match what was paid.
  seed: () => [
    newRoom<StoredCaida>({
      id: 'room-caida',
      game_type: 'caida',
      code: '307518',
      name: 'Caída',
      host_id: PEOPLE.miguel.id,
      player_ids: [PEOPLE.miguel.id],
      max_players: MAX_PLAYERS,
      mode: 'coins',
      stakes: { [PEOPLE.miguel.id]: 50 },
      caida: { bet_amount: 50 },
    }),
  ],
  path: ({ code }) => `/caida/room/${code}`,
  listed: recordOf,
  onGone: leave,
  onDeserted: (table) => table.tellOfRefund(() => table.close()),

  routes(router, backend) {
    const tables = new Tables(backend, caida)

    // In any mode but coins the limit is 1, so 1 is the only bet accepted. A missing body becomes
    // an empty object and is refused with a 400 instead of throwing.
    router.post('/caida/create', (req, res) => {
      const { id } = backend.userOf(req)
      const { mode, bet_amount, visibility } = req.body ?? {}
      if (!isCoin(mode)) return refuse(400, 'Modo no válido')
      const most = mode === 'coins' ? MAX_COINS : 1
      if (!isWholeBetween(bet_amount, 1, most)) return refuse(400, 'Apuesta no válida')
      const draft = { name: 'Caída', host_id: id, max_players: MAX_PLAYERS, mode }
      const table = tables.create(
        { ...draft, is_public: visibility !== 'private', caida: { bet_amount } },
        bet_amount,
      )
      noteLook(table, id)
      res.json({ room: roomFor(table, id) })
    })

    // Reading the room also counts as a look, which takes an absent player back into the game.
    router.get('/caida/room/:code', (req, res) => {
      const { id } = backend.userOf(req)
      const table = tables.get(req.params.code)
      noteLook(table, id)
      res.json({ room: roomFor(table, id) })
    })

    // The property names become the paths, so renaming either function would change its URL.
    for (const [name, act] of Object.entries({ join, start })) {
      router.post(`/caida/${name}/:code`, (req, res) => {
        const { id } = backend.userOf(req)
        act(tables.get(req.params.code), id)
        res.json({ success: true })
      })
    }
  },

  // A page that connects in the middle of a match gets its state at once, without waiting for the
  // next move.
  socket(socket, user, backend) {
    const tables = new Tables(backend, caida)
    tables.attend(socket, { join: 'caida:join-room' }, ({ room }) => {
      const { match, result } = room.caida
      if (match) socket.emit('caida:game-update', updateFor(match, user.id, result))
    })
    tables.on(socket, 'caida:play-card', (table, { card }) => play(table, user.id, card))
  },
}
