import { randomInt } from 'node:crypto'
import type { Socket } from 'socket.io'
import { type Backend, PING_MS } from '../server/backend.ts'
import { Refusal, refuse } from '../server/refusal.ts'
import type { Game } from './game.ts'
import { isOpen, newRoom, type RoomDraft, type StoredRoom } from './room.ts'
import { Table } from './table.ts'

/** What a device has sent. None of it can be trusted, above all not a `userId`. */
type Payload = Record<string, any>

interface Attendance<Room extends StoredRoom> {
  join: string
  leave?: string
  /** Refuses people who may not even watch. */
  admit?: (table: Table<Room>) => void
  onRefusal?: (error: string) => unknown
}

/** All rooms of one game, and their connections. All data is in the rooms themselves. */
export class Tables<Room extends StoredRoom> {
  constructor(
    private readonly backend: Backend,
    private readonly game: Game<Room>,
  ) {}

  /** All rooms, including closed ones. */
  all(): Table<Room>[] {
    return this.backend.world.rooms
      .filter(({ game_type }) => game_type === this.game.type)
      .map((room) => new Table(this.backend, this.game, room as Room))
  }

  open(): Table<Room>[] {
    return this.all().filter(({ room }) => isOpen(room))
  }

  find(code: unknown): Table<Room> | undefined {
    const room = this.backend.world.rooms.find(
      (one) => one.code === code && one.game_type === this.game.type,
    )
    return room && new Table(this.backend, this.game, room as Room)
  }

  get(code: unknown): Table<Room> {
    return this.find(code) ?? refuse(404, 'Sala no encontrada', { code: 'ROOM_NOT_FOUND' })
  }

  /** Creates a room with a code of its own. With `hostStake`, even 0, its host pays that and takes a seat. */
  create(draft: Omit<RoomDraft<Room>, 'code' | 'game_type'>, hostStake?: number): Table<Room> {
    const { backend, game } = this
    const room = newRoom({
      ...draft,
      game_type: game.type,
      code: this.freeCode(),
    } as RoomDraft<Room>)
    const table = new Table(backend, game, room)
    if (hostStake !== undefined) table.seat(room.host_id, hostStake)
    backend.world.rooms.push(room)
    return table
  }

  /**
   * Handles an event for the room that its payload names. The device gets the result of `act` as an
   * answer or, after a refusal, that of `onRefusal`.
   */
  on(
    socket: Socket,
    event: string,
    act: (table: Table<Room>, payload: Payload) => unknown,
    onRefusal = (error: string): unknown => ({ success: false, error }),
  ): void {
    socket.on(event, (payload?: Payload, acknowledge?: unknown) => {
      let answer: unknown
      try {
        answer = act(this.get(payload?.roomCode ?? payload?.code ?? payload?.tableId), payload!)
      } catch (error) {
        if (!(error instanceof Refusal)) console.error(error)
        answer = onRefusal(error instanceof Refusal ? error.message : 'Error interno del servidor')
      }
      if (typeof acknowledge === 'function') acknowledge(answer)
    })
  }

  /**
   * Knows who has a room open: from the `join` event to the `leave` event, as long as the
   * connection lasts. `onJoin` runs for everybody who comes or comes back.
   */
  attend(
    socket: Socket,
    { join, leave, admit, onRefusal }: Attendance<Room>,
    onJoin?: (table: Table<Room>) => void,
  ): void {
    let attended: Table<Room> | undefined
    const depart = (unnoticedMs = 0) => {
      const table = attended
      attended = undefined
      // After a test's reset, the room no longer exists.
      if (!table || !this.backend.world.rooms.includes(table.room)) return
      void socket.leave(table.channel)
      table.presence.disconnect(socket.id, unnoticedMs)
    }
    const enter = (table: Table<Room>) => {
      admit?.(table)
      // Most events don't name a room, so a connection follows only one room of each game.
      if (attended?.room !== table.room) depart()
      attended = table
      void socket.join(table.channel)
      table.presence.connect(socket.data.userId, socket.id)
      onJoin?.(table)
    }
    this.on(socket, join, enter, onRefusal)
    if (leave) this.on(socket, leave, ({ room }) => (attended?.room === room ? depart() : null))
    socket.on('disconnect', (reason) => depart(reason === 'ping timeout' ? 2 * PING_MS : 0))

    let lateness: NodeJS.Timeout | undefined
    const setSilent = (isSilent: boolean) => {
      clearTimeout(lateness)
      attended?.presence.setSilent(socket.id, isSilent)
    }
    socket.conn.on('heartbeat', () => setSilent(false))
    socket.conn.on('packetCreate', ({ type }: { type: string }) => {
      if (type !== 'ping' || !attended) return
      lateness = setTimeout(() => setSilent(true), this.backend.pongWithinMs / 4).unref()
    })
  }

  /** A code that no other room or raffle has, as one field accepts the codes of all. */
  private freeCode(): string {
    const { rooms, raffles } = this.backend.world
    const code = String(randomInt(100_000, 1_000_000))
    const hasIt = (other: { code: string }) => other.code === code
    return rooms.some(hasIt) || raffles.some(hasIt) ? this.freeCode() : code
  }
}
