import type { Family } from '../server/backend.ts'
import type { GameType, StoredRoom } from './room.ts'
import type { Table } from './table.ts'

/** A table game: its calls and events, and what the shared parts need to know of it. */
export interface Game<Room extends StoredRoom = StoredRoom> extends Family {
  type: GameType
  /** As in the wallet's history: "La Vieja, sala 115204". */
  title: string
  /** The types of its movements. The history shows every type with "bet" in it as a debit. */
  movements: { stake: string; refund: string; prize: string }
  /** The first rooms. Their time stands still until the first visitor comes. */
  seed(): Room[]
  /** The address of a room, for players who type its code. */
  path(room: Room): string
  /** An open room's entry in `/api/games/active`. Private rooms are shown only to their players. */
  listed?(table: Table<Room>): unknown
  /** Called when a player's last connection to the room is lost. */
  onAway?(table: Table<Room>, userId: string, msToComeBack: number): void
  onBack?(table: Table<Room>, userId: string): void
  /** Called when a player was away too long: a minute in a running game, otherwise ten. */
  onGone(table: Table<Room>, userId: string): void
  /** Called when all players of a running game were away too long. `table.close()` refunds them. */
  onDeserted(table: Table<Room>): void
}
