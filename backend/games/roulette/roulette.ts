/*
 * Connects roulette to the server: its seeded table, its HTTP routes, its socket events and what
 * happens to absent players. A route finds the caller and the table, then leaves the rules and the
 * money to the functions of play.ts, which refuse what isn't allowed. State lives in the room, and
 * the answers show it from the caller's side. Results also reach players by socket, with missed
 * ones kept until they are seen.
 */
import type { RouletteTable } from '@/games/tables/rouletteRecords'
import { PEOPLE } from '../../server/people.ts'
import { refuse } from '../../server/refusal.ts'
import { isCoin } from '../checks.ts'
import type { Game } from '../game.ts'
import { isOpen, newRoom } from '../room.ts'
import { Tables } from '../tables.ts'
import {
  clearBets,
  isSpinning,
  leave,
  newWheel,
  placeBet,
  spin,
  type StoredRoulette,
  type Wheel,
} from './play.ts'
import { checkedLimits } from './rules.ts'

const SEATS = { solo: 1, host: 8 }
const NAME_LENGTH = 60

/**
 * Holds the reader's own bets only; of the others, it gives no more than their number. The limits
 * are spread into the top level of the record.
 */
function tableFor(table: Wheel, userId: string): RouletteTable {
  const { id, code, name, mode, max_players, player_ids, is_public, host_id } = table.room
  const { game_mode, limits, bets, lastNumbers } = table.room.roulette
  return {
    id,
    code,
    name,
    game_mode,
    currency_type: mode,
    ...limits,
    max_players,
    player_count: player_ids.length,
    is_public,
    host_username: table.nameOf(host_id),
    currentBets: bets[userId] ?? [],
    lastNumbers,
  }
}

/**
 * A player who is given up on simply leaves: their bets are refunded, or stay in play if the wheel
 * is turning.
 */
export const roulette: Game<StoredRoulette> = {
  type: 'roulette',
  title: 'Ruleta',
  movements: { stake: 'game_bet', refund: 'game_refund', prize: 'game_win' },
  seed: () => [
    newRoom<StoredRoulette>({
      id: 'room-roulette',
      game_type: 'roulette',
      code: '640271',
      name: 'Ruleta La Guaira',
      host_id: PEOPLE.miguel.id,
      player_ids: [PEOPLE.miguel.id],
      max_players: SEATS.host,
      mode: 'coins',
      roulette: newWheel('host', { min_bet: 1, max_bet_straight: 100, max_bet_outside: 1000 }),
    }),
  ],
  path: ({ code }) => `/roulette/room/${code}`,
  onGone: leave,
  // Presence calls this only for a game that is playing. In a waiting room, each absent player
  // goes through onGone instead.
  onDeserted: (table) => table.close(),

  routes(router, backend) {
    const tables = new Tables(backend, roulette)
    // Treats a finished or cancelled room like an unknown code, so that no bet, spin or seat can
    // reach a closed table.
    const openTable = (code: string) => {
      const table = tables.find(code)
      return table && isOpen(table.room) ? table : refuse(404, 'Mesa no encontrada')
    }

    router.get('/roulette/sessions/public', (req, res) => {
      const { id } = backend.userOf(req)
      // Solo tables are left out even if they were created as public.
      const listed = tables
        .open()
        .filter(({ room }) => room.is_public && room.roulette.game_mode === 'host')
      res.json({ sessions: listed.map((table) => tableFor(table, id)) })
    })

    router.post('/roulette/create', (req, res) => {
      const { id } = backend.userOf(req)
      const { game_mode, currency_type, name } = (req.body ?? {}) as RouletteTable
      // The cast above checks nothing. The seat count below is looked up by game_mode, so an
      // unknown mode has to stop here.
      if (!['solo', 'host'].includes(game_mode) || !isCoin(currency_type)) {
        refuse(400, 'Modo o moneda no válidos')
      }
      // A name that isn't text becomes empty, and a long one is cut after trimming. The table is
      // public only if the body says exactly true, so a missing value makes it private.
      const draft = {
        name: typeof name === 'string' ? name.trim().slice(0, NAME_LENGTH) : '',
        host_id: id,
        max_players: SEATS[game_mode],
        mode: currency_type,
        is_public: req.body.is_public === true,
        roulette: newWheel(game_mode, checkedLimits(req.body)),
      }
      // The host puts in nothing at first, as money enters this game with the chips.
      res.json({ session: tableFor(tables.create(draft, 0), id) })
    })

    router.post('/roulette/join/:code', (req, res) => {
      const { id } = backend.userOf(req)
      openTable(req.params.code).seat(id)
      res.json({ success: true })
    })

    router.get('/roulette/session/:code', (req, res) => {
      const { id } = backend.userOf(req)
      const table = openTable(req.params.code)
      // A player who reads the table while connected has seen the result. A page that is still
      // loading gets it when it joins.
      if (table.presence.isHere(id)) delete table.room.roulette.untold[id]
      res.json({ session: tableFor(table, id) })
    })

    router.post('/roulette/session/:code/bet', (req, res) => {
      const { id } = backend.userOf(req)
      // Joining first isn't needed, since the first chip can take the seat too.
      placeBet(openTable(req.params.code), id, req.body ?? {})
      res.json({ success: true })
    })

    router.delete('/roulette/session/:code/bets', (req, res) => {
      const { id } = backend.userOf(req)
      clearBets(openTable(req.params.code), id)
      res.json({ success: true })
    })

    router.post('/roulette/session/:code/spin', (req, res) => {
      const { id } = backend.userOf(req)
      // The answer stays open while the wheel turns and is sent after SPIN_MS, 1.5 s later.
      // Refusals come at once, before the timer starts.
      spin(openTable(req.params.code), id, (result) => void res.json(result))
    })

    router.post('/roulette/session/:code/leave', (req, res) => {
      const { id } = backend.userOf(req)
      // Doesn't go through openTable, so a room that has already closed isn't turned away here for
      // being closed. For someone without a seat, leaving does nothing.
      leave(tables.get(req.params.code), id)
      res.json({ success: true })
    })
  },

  socket(socket, user, backend) {
    const events = { join: 'roulette:join', leave: 'roulette:leave' }
    // Someone who joins late catches up: first with a result they may have missed, then with the
    // spin under way. The result isn't removed here but when the player next reads the table while
    // connected, so it may be sent again on another join.
    new Tables(backend, roulette).attend(socket, events, (table) => {
      const { untold } = table.room.roulette
      if (untold[user.id]) socket.emit('roulette:spin_result', untold[user.id])
      if (isSpinning(table)) socket.emit('roulette:spinning', { code: table.room.code })
    })
  },
}
