import { randomUUID } from 'node:crypto'
import type { Coin } from '../server/money.ts'

export type GameType = 'bingo' | 'tictactoe' | 'caida' | 'roulette' | 'poker' | 'moba_arena'

/** What the rooms of all games have. Each game extends it with a field of its own name. */
export interface StoredRoom {
  id: string
  game_type: GameType
  code: string
  name: string
  host_id: string
  /** Who has a seat. */
  player_ids: string[]
  max_players: number
  is_public: boolean
  mode: Coin
  /** All the money that lies in the room. */
  pot: number
  /** What each player has put into the pot, and gets back if the room closes. */
  stakes: Record<string, number>
  /** All prizes so far. */
  paid_out: number
  status: 'waiting' | 'playing' | 'finished' | 'cancelled'
  /** Whose each open connection is, spectators' too. */
  connections: Record<string, string>
  /** The connections whose answer to a ping is late: they may be dead already. */
  silent_ids: string[]
  /** When each player last read the room, in ms. */
  looked_at: Record<string, number>
  /** Since when a player has no connection, in ms. */
  left_at: Record<string, number>
  /** How long a player's earlier absences from this game were, in ms. */
  away_ms: Record<string, number>
  /** Who is away and has used up the time to come back. */
  gone_ids: string[]
  turn?: Turn
}

interface Turn {
  user_id: string
  ms: number
  /** While its clock stands. */
  left_ms: number
  /** What it can still get back for a dead line; without a limit, a cheat would stall for ever. */
  spare_ms: number
  /** Its end waits for a silent line only once, for the same reason. */
  was_held: boolean
  onOver: () => void
}

type Given = 'game_type' | 'code' | 'name' | 'host_id' | 'max_players' | 'mode'
/** What must be said of a new room: the game's own fields, and the common ones without a default. */
export type RoomDraft<Room extends StoredRoom> = Omit<Room, Exclude<keyof StoredRoom, Given>> &
  Partial<Room>

export const newRoom = <Room extends StoredRoom = StoredRoom>(draft: RoomDraft<Room>): Room =>
  ({
    id: randomUUID(),
    player_ids: [],
    is_public: true,
    pot: Object.values(draft.stakes ?? {}).reduce((sum, stake) => sum + stake, 0),
    stakes: {},
    paid_out: 0,
    status: 'waiting',
    connections: {},
    silent_ids: [],
    looked_at: {},
    left_at: {},
    away_ms: {},
    gone_ids: [],
    ...draft,
  }) as unknown as Room

export const isOpen = ({ status }: StoredRoom) => status === 'waiting' || status === 'playing'
