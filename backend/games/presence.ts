import type { Game } from './game.ts'
import type { StoredRoom } from './room.ts'
import type { Table } from './table.ts'

/** How long a player may be away from one running game, all absences together. */
const COME_BACK_MS = 60_000
/** How long players may be away when no game is running: they may be sending a friend the code. */
export const WAIT_MS = 10 * 60_000
/**
 * After this time without a read, a room no longer counts as open. An open page reads it at least
 * every 5 s.
 */
export const LOOK_MS = 15_000
/** Shorter absences don't count: the page may be reloading, or the signal weak. */
export const GAP_MS = 10_000
/** The extra time for a move that was held up by a silent connection. */
const STUCK_MOVE_MS = 2000

/** When an absent player will count as gone; undefined for one who is there. */
export function awayUntil(room: StoredRoom, userId: string): number | undefined {
  const since = room.left_at[userId]
  if (since === undefined) return undefined
  return since + (room.status === 'playing' ? COME_BACK_MS - (room.away_ms[userId] ?? 0) : WAIT_MS)
}

/** Knows who is connected to a room, how long the others may stay away, and whose turn waits for them. */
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

  /** Whether a player has the room in sight. A page behind another application doesn't read it. */
  isLooking(userId: string, withinMs = LOOK_MS): boolean {
    return this.table.now() - (this.room.looked_at[userId] ?? -Infinity) < withinMs
  }

  /**
   * Whether a game can begin for a player. Being connected isn't enough, as phones keep a hidden
   * page's connection for minutes.
   */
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
      // Players whose time ran out while the room was empty are given up only now.
      if (wasDeserted) for (const id of room.gone_ids) this.tellGone(id)
    }
    this.noticeAbsences()
  }

  /**
   * A connection is lost. It may have been dead for `unnoticedMs` already, which the player's turn
   * gets back.
   */
  disconnect(connectionId: string, unnoticedMs = 0): void {
    if (!(connectionId in this.room.connections)) return
    delete this.room.connections[connectionId]
    this.setSilent(connectionId, false)
    this.noticeAbsences(unnoticedMs)
  }

  /** Marks a connection that doesn't answer. A turn can't end on it until it answers or counts as lost. */
  setSilent(connectionId: string, isSilent: boolean): void {
    const { room } = this
    room.silent_ids = room.silent_ids.filter((id) => id !== connectionId)
    if (isSilent) room.silent_ids.push(connectionId)
    else this.resumeTurnOf(room.connections[connectionId])
  }

  /** Starts the time to come back for all players who have lost their connection. */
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

  /** Gives all players their whole time to come back again. */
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

  /** Starts a player's turn. Its time stands still while they are away; if they are gone, it ends at once. */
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
    // Giving up on the player before may have ended the game.
    if (!this.isGone(userId)) return
    if (this.room.turn?.user_id === userId) this.runTurn(0)
    const giveUp = () => this.game.onGone(this.table, userId)
    if (this.room.status === 'waiting') this.table.tellOfRefund(giveUp)
    else giveUp()
  }
}
