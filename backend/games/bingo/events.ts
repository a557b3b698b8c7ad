/*
 * Carries the live side of bingo over a socket: joining, heartbeats, the host's actions and the
 * players' marks and calls. A join leads to welcome, which starts the silence timer, offers a seat
 * and sends the room with whatever else its status calls for. Each heartbeat sets that timer
 * again, and when it runs out the connection counts as gone. Game actions go straight to the play
 * and waiting modules, and refusals go back in the form each event expects.
 */
import type { Socket } from 'socket.io'
import { Refusal } from '../../server/refusal.ts'
import type { Tables } from '../tables.ts'
import { autoCallEvent, callBingo, drawByHand, keepGoing, markNumber, setAutoCall } from './play.ts'
import { type BingoTable, type StoredBingoRoom, viewOf } from './room.ts'
import { admit, kick, leave, requestNewRound, setReady, start } from './waiting.ts'

/**
 * After this silence, a player counts as away: a page that closes sends nothing, and only its
 * heartbeat, every 30 s, stops.
 */
const SILENCE_MS = 45_000

/** The time at which a player counts as away, if none of their connections sends anything until then. */
export function silentAt(table: BingoTable, userId: string): number | undefined {
  // A connection without a running timer adds nothing to the list.
  const left = Object.entries(table.room.connections).flatMap(([connectionId, ownerId]) =>
    ownerId === userId ? (table.timeLeft(`beat:${connectionId}`) ?? []) : [],
  )
  // The last connection to fall silent decides: with 10 s and 40 s left, the player counts as away
  // in 40 s. The length check matters because Math.max of nothing is -Infinity.
  return left.length > 0 ? table.now() + Math.max(...left) : undefined
}

export function listen(tables: Tables<StoredBingoRoom>, socket: Socket, userId: string): void {
  const sayRefusal = (message: string) => void socket.emit('bingo:error', { message })
  const awaitHeartbeat = (table: BingoTable) =>
    table.after(`beat:${socket.id}`, SILENCE_MS, () => table.presence.disconnect(socket.id))

  // A refusal is only reported, so welcome goes on and the player still sees the room. Other
  // errors are thrown on.
  const offerSeat = (table: BingoTable) => {
    if (table.room.bingo.kicked_ids.includes(userId)) return void socket.emit('bingo:kicked', {})
    try {
      admit(table, userId)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      sayRefusal(error.message)
    }
  }

  const welcome = (table: BingoTable) => {
    const { status, code, bingo } = table.room
    awaitHeartbeat(table)
    // The seat comes before viewOf, so that the state sent already takes it into account.
    if (status === 'waiting') offerSeat(table)
    const room = viewOf(table, userId)
    socket.emit('bingo:room_state', room)
    if (status === 'cancelled') socket.emit('bingo:room_closed', { roomCode: code })
    if (status === 'playing') {
      // A running game can be without a timer, and then the first arrival sets it going. An
      // existing timer is left alone, or each arrival would put off the next number.
      if (table.timeLeft('next') === undefined) keepGoing(table)
      socket.emit(autoCallEvent(table), {})
    }
    if (bingo.results[userId]) socket.emit('bingo:game_over', bingo.results[userId])
    if (status === 'waiting' && bingo.returning_ids.includes(userId)) {
      // Taken off the list so that the news of a new round reaches each returning player once.
      bingo.returning_ids = bingo.returning_ids.filter((id) => id !== userId)
      socket.emit('bingo:new_round_ready', { room })
    }
  }

  // The action runs as the argument, so a refusal thrown there means no success is sent.
  const done = (_: void) => ({ success: true })

  tables.attend(socket, { join: 'bingo:join_room', leave: 'bingo:leave_room' }, welcome)
  tables.on(socket, 'bingo:leave_room', (table) => leave(table, userId))
  tables.on(socket, 'bingo:heartbeat', (table) => {
    table.presence.noteLook(userId)
    if (socket.id in table.room.connections) return awaitHeartbeat(table)
    // The silence timer has dropped this connection, yet its socket is still in the table's
    // channel. A socket outside the channel is ignored.
    if (!socket.rooms.has(table.channel)) return
    // The page was only in the background, where heartbeats come late.
    table.presence.connect(userId, socket.id)
    welcome(table)
  })
  tables.on(socket, 'bingo:player_ready', (table) => setReady(table, userId))
  tables.on(socket, 'bingo:start_game', (table) => done(start(table, userId)))
  tables.on(socket, 'bingo:kick_player', (table, { targetUserId }) =>
    done(kick(table, userId, targetUserId)),
  )
  tables.on(socket, 'bingo:request_new_round', (table) => requestNewRound(table, userId))
  tables.on(socket, 'bingo:call_number', (table) => drawByHand(table, userId), sayRefusal)
  tables.on(
    socket,
    'bingo:toggle_auto_call',
    (table, { enabled }) => setAutoCall(table, userId, enabled === true),
    sayRefusal,
  )
  // A refused mark is answered with marked: false and the reason, not with bingo:error, so the
  // page can tell which mark failed.
  tables.on(
    socket,
    'bingo:mark_number',
    (table, { cardId, position }) => {
      markNumber(table, userId, cardId, position)
      return { marked: true }
    },
    (error) => ({ marked: false, error }),
  )
  tables.on(
    socket,
    'bingo:call_bingo',
    (table, { cardId }) => done(callBingo(table, userId, cardId)),
    (message) => ({ success: false, message }),
  )
}
