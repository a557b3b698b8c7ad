/*
 * Lists the room's dialogs with what each is opened with; only purchase carries data.
 */
import type { DialogPile } from '@/core/screens/dialogPile'

export interface RoomOpenings {
  /** The numbers that were reserved. */
  purchase: number[]
  help: void
  prize: void
  participants: void
  account: void
  contact: void
}

export type RoomPile = DialogPile<RoomOpenings>
