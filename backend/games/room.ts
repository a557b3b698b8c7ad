import { randomUUID } from 'node:crypto'
import type { Coin } from '../server/money.ts'

export type GameType = 'bingo' | 'tictactoe' | 'caida' | 'roulette' | 'poker' | 'moba_arena'

/** The fields that the rooms of all games have. Each game adds one field, named after itself. */
export interface StoredRoom {
  id: string
  game_type: GameType
  code: string
  name: string
  host_id: string
  /** The players with a seat. */
  player_ids: string[]
  max_players: number
  is_public: boolean
  mode: Coin
  /** All money in the room. */
  pot: number
  /** The amount that each player has put in, and gets back if the room closes. */
  stakes: Record<string, number>
  /** The sum of all prizes so far. */
  paid_out: number
  status: 'waiting' | 'playing' | 'finished' | 'cancelled'
  /** The user ids by connection, including spectators. */
  connections: Record<string, string>
  /** Connections that haven't answered a ping in time, and may be dead. */
  silent_ids: string[]
  /** When each player last read the room, in ms. */
  looked_at: Record<string, number>
  /** Since when each absent player has had no connection, in ms. */
  left_at: Record<string, number>
  /** How long each player was away from this game before, in ms. */
  away_ms: Record<string, number>
  /** Absent players whose time to come back is over. */
  gone_ids: string[]
  turn?: Turn
}

interface Turn {
  user_id: string
  ms: number
  /** The time left while the turn stands still. */
  left_ms: number
  /**
   * The time that the turn can still get back for dead connections. It is limited, so that nobody
   * can delay a game for ever.
   */
  spare_ms: number
  /** Whether the end of the turn has already waited for a silent connection. It does so only once. */
  was_held: boolean
  onOver: () => void
}

type Given = 'game_type' | 'code' | 'name' | 'host_id' | 'max_players' | 'mode'
/** The fields needed for a new room: the game's own, and the common ones without a default. */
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
