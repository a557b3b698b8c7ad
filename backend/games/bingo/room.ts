import type { BingoGameOver, BingoRoom } from '@/games/tables/bingoRecords'
import type { StoredRoom } from '../room.ts'
import type { Table } from '../table.ts'
import { cardCount, type Round } from './rules.ts'

export interface StoredBingoRoom extends StoredRoom {
  bingo: {
    round: Round
    card_cost: number
    max_cards: number
    ready_ids: string[]
    /** Whether the host has tried to begin and still waits for somebody. */
    is_held_up?: boolean
    /** Players whom the host has removed. Without this, their page would enter again when it reconnects. */
    kicked_ids: string[]
    /** The ids of the purchases already made. */
    request_ids: string[]
    is_auto: boolean
    drawn_at?: number
    /** The time of the start or of the last number, from which the wait for the next one counts. */
    quiet_since: number
    /** The result for each player, until they go on: they may have been away at the end. */
    results: Record<string, BingoGameOver>
    /** Players who have asked for a new round, and are on the way to its waiting room. */
    returning_ids: string[]
    created_at: string
    finished_at?: string
  }
}
export type BingoTable = Table<StoredBingoRoom>

export const isBingoRoom = (room: StoredRoom): room is StoredBingoRoom => room.game_type === 'bingo'

export const newBingo = (
  round: Round,
  card_cost: number,
  max_cards: number,
): StoredBingoRoom['bingo'] => ({
  round,
  card_cost,
  max_cards,
  ready_ids: [],
  kicked_ids: [],
  request_ids: [],
  is_auto: false,
  quiet_since: 0,
  results: {},
  returning_ids: [],
  created_at: new Date().toISOString(),
})

export const holdersOf = ({ player_ids, bingo }: StoredBingoRoom) =>
  player_ids.filter((id) => cardCount(bingo.round, id) > 0)

export function rowOf(table: BingoTable): BingoRoom {
  const { id, code, host_id, status, max_players, is_public, mode, pot, player_ids, bingo } =
    table.room
  return {
    id,
    code,
    host_id,
    host_name: table.nameOf(host_id),
    mode: bingo.round.mode,
    pattern_type: bingo.round.pattern,
    card_cost: bingo.card_cost,
    currency_type: mode,
    max_players,
    max_cards_per_player: bingo.max_cards,
    is_public,
    total_pot: pot,
    status: status === 'playing' ? 'in_progress' : status,
    player_count: player_ids.length,
  }
}

/** The room as one person sees it: with their own cards only. */
export function viewOf(table: BingoTable, viewerId?: string): BingoRoom {
  const { round, ready_ids } = table.room.bingo
  return {
    ...rowOf(table),
    drawn_numbers: [...round.drawn],
    players: table.room.player_ids.map((id) => ({
      user_id: id,
      username: table.nameOf(id),
      cards_purchased: cardCount(round, id),
      is_ready: id === table.room.host_id ? cardCount(round, id) > 0 : ready_ids.includes(id),
      cards: id === viewerId ? (round.cards[id] ?? []) : [],
    })),
  }
}

export const tellState = (table: BingoTable) =>
  table.emitEach('bingo:room_state', (userId) => viewOf(table, userId))

/**
 * The next host: somebody who is there, has left the last result and, if possible, has paid.
 * Visitors have no reason to begin.
 */
export function nextHost({ room, presence }: BingoTable): string | undefined {
  const here = room.player_ids.filter((id) => presence.isHere(id))
  const movedOn = here.filter((id) => !room.bingo.results[id])
  const paid = holdersOf(room).filter((id) => movedOn.includes(id))
  const able = paid.length > 0 ? paid : movedOn
  // Prefers a player whose page is surely open: one who has just left still counts as present.
  return able.find((id) => presence.isLooking(id)) ?? able[0] ?? here[0]
}

export function makeHost(table: BingoTable, userId: string): void {
  table.room.host_id = userId
  const { code, host_id } = table.room
  table.emit('bingo:host_transferred', {
    roomCode: code,
    newHostId: host_id,
    newHostUsername: table.nameOf(host_id),
  })
}

/** Closes the room and refunds all cards. The user who closes it by hand gets no message. */
export function closeRoom(table: BingoTable, closerId?: string): void {
  table.closeAndTell(closerId, `de bingo ${table.room.code}`, 'tus cartones')
  table.room.bingo.finished_at = new Date().toISOString()
  tellState(table)
  for (const userId of new Set(Object.values(table.room.connections))) {
    if (userId !== closerId)
      table.emitTo(userId, 'bingo:room_closed', { roomCode: table.room.code })
  }
}
