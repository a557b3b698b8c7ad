import type { Game } from './game.ts'
import type { StoredRoom } from './room.ts'
import type { Table } from './table.ts'

/** For all absences from one running game together. */
const COME_BACK_MS = 60_000
/** Outside a game, people leave the page to send a friend the code. */
export const WAIT_MS = 10 * 60_000
/** An open room is read every 5 s at least. */
export const LOOK_MS = 15_000
/** A reload or a short gap in the signal is no farewell. */
export const GAP_MS = 10_000
/** For the move that was stuck in a silent line, once the line speaks again. */
const STUCK_MOVE_MS = 2000

/** When a player who is away will count as gone; nothing for one who is there. */
export function awayUntil(room: StoredRoom, userId: string): number | undefined {
  const since = room.left_at[userId]
  if (since === undefined) return undefined
  return since + (room.status === 'playing' ? COME_BACK_MS - (room.away_ms[userId] ?? 0) : WAIT_MS)
}

/** Who is connected to a room, how long the others may stay away, and the turn that waits for them. */
export class Presence<Room extends StoredRoom> {
  private readonly room: Room

  constructor(
    private readonly table: Table<Room>,
    private readonly game: Game<Room>,
  ) {
    this.room = table.room
  }

  isHere(userId: string): boolean {
    return Object.values(this.room.connections).includes(userId)
  }

  noteLook(userId: string): void {
    this.room.looked_at[userId] = this.table.now()
  }

  hasLookedSince(userId: string, time: number): boolean {
    return (this.room.looked_at[userId] ?? 0) >= time
  }

  /** A page behind another application reads nothing. */
  isLooking(userId: string, withinMs = LOOK_MS): boolean {
    return this.table.now() - (this.room.looked_at[userId] ?? -Infinity) < withinMs
  }

  /** Whether a game may begin for them: a phone keeps the line of a hidden page for minutes. */
  isReachable(userId: string): boolean {
    return this.isHere(userId) && this.isLooking(userId)
  }

  isGone(userId: string): boolean {
    return this.room.gone_ids.includes(userId)
  }

  connect(userId: string, connectionId: string): void {
    const { room, table } = this
    const wasDeserted = !room.player_ids.some((id) => this.isHere(id))
    room.connections[connectionId] = userId
    this.noteLook(userId)
    const since = room.left_at[userId]
    this.forget(userId)
    this.resumeTurnOf(userId)
    if (since !== undefined && room.status === 'playing') {
      room.away_ms[userId] = (room.away_ms[userId] ?? 0) + table.now() - since
      this.game.onBack?.(table, userId)
      // Those whose time ran out in an empty room were spared only as long as it stayed empty.
      if (wasDeserted) for (const id of room.gone_ids) this.tellGone(id)
    }
    this.noticeAbsences()
  }

  /** `unnoticedMs`: for how long the line may have been dead already; the turn gets that back. */
  disconnect(connectionId: string, unnoticedMs = 0): void {
    if (!(connectionId in this.room.connections)) return
    delete this.room.connections[connectionId]
    this.setSilent(connectionId, false)
    this.noticeAbsences(unnoticedMs)
  }

  /** A turn doesn't end on a silent line, until the line has answered or counts as lost. */
  setSilent(connectionId: string, isSilent: boolean): void {
    const { room } = this
    room.silent_ids = room.silent_ids.filter((id) => id !== connectionId)
    if (isSilent) room.silent_ids.push(connectionId)
    else this.resumeTurnOf(room.connections[connectionId])
  }

  /** Starts the time of every player who has no connection and whose time isn't running yet. */
  noticeAbsences(unnoticedMs = 0): void {
    const { room, table } = this
    if (room.status === 'cancelled') return
    for (const userId of room.player_ids) {
      if (this.isHere(userId) || userId in room.left_at) continue
      room.left_at[userId] = table.now()
      const ms = Math.max(0, awayUntil(room, userId)! - table.now())
      table.after(`away:${userId}`, ms, () => this.giveUpOn(userId))
      this.stopTurnOf(userId, unnoticedMs)
      this.game.onAway?.(table, userId, ms)
    }
  }

  /** Gives everybody their whole time again. */
  restart(): void {
    for (const userId of Object.keys(this.room.left_at)) this.forget(userId)
    this.room.away_ms = {}
    this.noticeAbsences()
  }

  forget(userId: string): void {
    delete this.room.left_at[userId]
    this.room.gone_ids = this.room.gone_ids.filter((id) => id !== userId)
    this.table.cancel(`away:${userId}`)
  }

  /** Its clock stands while the player is away; for one who is gone it is over at once. */
  startTurn(userId: string, ms: number, onOver: () => void): void {
    this.endTurn()
    const left_ms = this.isGone(userId) ? 0 : ms
    this.room.turn = { user_id: userId, ms, left_ms, spare_ms: ms, was_held: false, onOver }
    if (this.isGone(userId) || !(userId in this.room.left_at)) this.runTurn()
  }

  endTurn(): void {
    delete this.room.turn
    this.table.cancel('turn')
  }

  /** In ms. */
  turnLeft(): number {
    return this.table.timeLeft('turn') ?? this.room.turn?.left_ms ?? 0
  }

  private runTurn(ms = this.turnLeft()): void {
    const { turn } = this.room
    this.table.after('turn', ms, () => {
      if (turn && !turn.was_held && this.isSilent(turn.user_id)) {
        Object.assign(turn, { left_ms: STUCK_MOVE_MS, was_held: true })
        return
      }
      this.endTurn()
      turn?.onOver()
    })
  }

  private stopTurnOf(userId: string, unnoticedMs: number): void {
    const { turn } = this.room
    if (turn?.user_id !== userId) return
    const left = this.turnLeft()
    const givenBack = Math.min(unnoticedMs, turn.spare_ms, turn.ms - left)
    turn.left_ms = left + givenBack
    turn.spare_ms -= givenBack
    this.table.cancel('turn')
  }

  private resumeTurnOf(userId: string | undefined): void {
    if (userId && this.room.turn?.user_id === userId) this.runTurn()
  }

  private isSilent(userId: string): boolean {
    const { connections, silent_ids } = this.room
    const own = Object.keys(connections).filter((id) => connections[id] === userId)
    return own.length > 0 && own.every((id) => silent_ids.includes(id))
  }

  private giveUpOn(userId: string): void {
    const { room } = this
    room.gone_ids = [...room.gone_ids, userId]
    if (room.status !== 'playing' || room.player_ids.some((id) => this.isHere(id))) {
      this.tellGone(userId)
    } else if (room.player_ids.every((id) => this.isGone(id))) this.game.onDeserted(this.table)
  }

  private tellGone(userId: string): void {
    // Telling of the one before may have ended the game.
    if (!this.isGone(userId)) return
    if (this.room.turn?.user_id === userId) this.runTurn(0)
    const giveUp = () => this.game.onGone(this.table, userId)
    if (this.room.status === 'waiting') this.table.tellOfRefund(giveUp)
    else giveUp()
  }
}
