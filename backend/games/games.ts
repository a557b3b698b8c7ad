/*
 * Joins the separate games into one list of families, and answers the requests that span several
 * games. `GAMES` drives nearly everything here: its entries seed the first rooms, are asked for
 * their open tables, and turn a room code into an address. The room data is one list shared by all
 * games, `world.rooms`, in which `game_type` tells whose room it is. The handlers read this state
 * on each request and change none of it.
 */
import type { ActiveRoomRef } from '@/games/rooms/openRooms'
import type { GameCatalogEntry } from '@/games/tables/gameCatalog'
import type { Family } from '../server/backend.ts'
import { PEOPLE } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { defence } from './arena/defence.ts'
import { items } from './arena/items.ts'
import { arena } from './arena/match/arena.ts'
import { planet } from './arena/planet/planet.ts'
import { story } from './arena/story.ts'
import { bingo } from './bingo/bingo.ts'
import { caida } from './caida/caida.ts'
import type { Game } from './game.ts'
import { poker } from './poker/poker.ts'
import type { PokerStats } from './poker/pokerRoom.ts'
import { isOpen, type StoredRoom } from './room.ts'
import { roulette } from './roulette/roulette.ts'
import { Tables } from './tables.ts'
import { ticTacToe } from './tictactoe/ticTacToe.ts'

/**
 * A game missing here seeds no rooms, and `/rooms/find` answers 404 for its codes even if the room
 * exists. `CATALOG` is separate: an entry here doesn't add one there.
 */
const GAMES: Game[] = [bingo, ticTacToe, caida, poker, roulette, arena]

/** The games that this back end lists. The client has a list of its own for the others. */
const CATALOG: GameCatalogEntry[] = [
  {
    id: 'bingo',
    icon: '🎱',
    name: 'Bingo',
    description: 'Marca tus cartones y canta antes que nadie',
    min_players: 2,
    max_players: 30,
  },
  {
    id: 'tictactoe',
    icon: '⭕',
    name: 'La Vieja',
    description: 'Tres en línea, cara a cara y por el pote',
    min_players: 2,
    max_players: 2,
  },
  {
    id: 'moba_arena',
    icon: '⚔️',
    name: 'Dizurede Zezad',
    description: 'Arena en equipos, en tiempo real',
    min_players: 2,
    max_players: 10,
  },
]

/**
 * Pots in `rooms` and `house.coins` are both terms of the sum in `moneyIn`. If 10 Coins leave a
 * pot, wallets and `house.coins` together must gain 10.
 */
export interface GamesState {
  rooms: StoredRoom[]
  /**
   * The Coins that the platform has taken from games, less those that it has paid. For Fires, the
   * treasury counts them.
   */
  house: { coins: number }
  /** By user. */
  pokerStats: Record<string, PokerStats>
  /** By user. The totals of all games are in `users`. */
  bingoStats: Record<string, { played: number; won: number }>
}

/**
 * Merges these fields into the `World` type, so that code such as `moneyIn` can read `rooms` and
 * `house` from it. This adds types only; the values come from `gamesState`.
 */
declare module '../server/world.ts' {
  interface World extends GamesState {}
}

/**
 * `pokerStats` can start empty because the poker dealer creates a player's entry when their first
 * hand is counted.
 */
export const gamesState = (): GamesState => ({
  rooms: GAMES.flatMap((game) => game.seed()),
  house: { coins: 0 },
  pokerStats: {},
  bingoStats: Object.fromEntries(
    Object.values(PEOPLE).map(({ id }) => [id, { played: 9, won: 2 }]),
  ),
})

/** Lists the open rooms of all games, and finds each player's own. */
const directory: Family = {
  state: gamesState,
  routes(router, backend) {
    const { world } = backend

    router.get('/rooms/active', (req, res) => {
      const user = backend.userOf(req)
      const rooms = GAMES.flatMap((game) => new Tables(backend, game).open())
        .filter((table) => table.isSeated(user.id))
        .map((table): ActiveRoomRef => {
          // Picks out four fields, as a stored room also holds what players must not see, such as
          // the other hands and the deck in Caída.
          const { game_type, code, host_id, status } = table.room
          return { game_type, code, host_username: table.nameOf(host_id), status }
        })
      res.json({ rooms })
    })

    router.get('/rooms/find/:code', (req, res) => {
      const room = world.rooms.find(({ code }) => code === req.params.code)
      const game = GAMES.find(({ type }) => type === room?.game_type)
      // `refuse` never returns, so below this line both `room` and `game` are set.
      if (!room || !game) return refuse(404, 'Sala no encontrada', { code: 'ROOM_NOT_FOUND' })
      if (isOpen(room)) return void res.json({ redirect_url: game.path(room) })
      if (room.status === 'finished') refuse(410, 'Sala finalizada', { code: 'ROOM_FINISHED' })
      // Reached by every room that is neither open nor finished.
      refuse(410, 'Sala cancelada', { code: 'ROOM_CANCELLED' })
    })

    router.get('/games/list', (_req, res) => {
      const open = world.rooms.filter(isOpen)
      // Private rooms count too, since only their number is shown. With two open bingo rooms and
      // one of Caída, bingo gets 2, and Caída appears nowhere because it has no catalog entry.
      const countOf = (id: string) => open.filter(({ game_type }) => game_type === id).length
      res.json(CATALOG.map((entry) => ({ ...entry, active_rooms: countOf(entry.id) })))
    })

    router.get('/games/active', (req, res) => {
      const visitorId = backend.visitorOf(req)?.id ?? ''
      const rowsOf = (game: Game) =>
        new Tables(backend, game)
          .open()
          .filter((table) => table.room.is_public || table.isSeated(visitorId))
          .map((table) => game.listed?.(table))
      // A game without `listed` gets no key in the answer, while one that has it but no visible
      // rooms gets an empty list.
      const listed = GAMES.filter((game) => 'listed' in game)
      res.json(Object.fromEntries(listed.map((game) => [game.type, rowsOf(game)])))
    })
  },
}

/** These games have no rooms. */
const arenaFamilies = [defence, planet, story, items]

export const gameFamilies: Family[] = [directory, ...GAMES, ...arenaFamilies]
