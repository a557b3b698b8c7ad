import type { Family } from '../server/backend.ts'
import type { GameType, StoredRoom } from './room.ts'
import type { Table } from './table.ts'

/** A table game: its calls and events, and what the shared parts must know of it. */
export interface Game<Room extends StoredRoom = StoredRoom> extends Family {
  type: GameType
  /** In the wallet's history: "La Vieja, sala 115204". */
  title: string
  /** The history shows every type that contains "bet" as a debit. */
  movements: { stake: string; refund: string; prize: string }
  /** These rooms wait for their first visitor: no clock runs in them before. */
  seed(): Room[]
  /** Where a typed code leads. */
  path(room: Room): string
  /** An open room's row in `/api/games/active`; private rooms are shown only to their players. */
  listed?(table: Table<Room>): unknown
  /** A player's last connection to the room is lost. */
  onAway?(table: Table<Room>, userId: string, msToComeBack: number): void
  onBack?(table: Table<Room>, userId: string): void
  /** A player stayed away too long: a minute of a running game, otherwise ten. */
  onGone(table: Table<Room>, userId: string): void
  /** All players of a running game stayed away too long. `table.close()` pays them back. */
  onDeserted(table: Table<Room>): void
}
