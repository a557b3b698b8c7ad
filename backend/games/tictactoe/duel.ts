import { markAt, TURN_SECONDS } from '@/games/tables/tictactoe/grid'
import type {
  Board,
  Cell,
  Difficulty,
  Mark,
  RoomStatus,
  TicTacToeMoveResult,
  TicTacToeRoom,
} from '@/games/tables/tictactoe/records'
import { refuse } from '../../server/refusal.ts'
import { LOOK_MS } from '../presence.ts'
import type { StoredRoom } from '../room.ts'
import type { Table } from '../table.ts'
import { emptyBoard, freeCells, moveOfBexo, outcomeOf, played, rivalOf, toMove } from './rules.ts'

/** Bexo needs an id, as a game without a winner's id counts as a draw. */
export const BEXO_ID = 'bexo'
const BEXO_THINKS_MS = 600
/** Added to each turn, for the time that a move takes to arrive. */
const TRAVEL_MS = 3000

export interface DuelRoom extends StoredRoom {
  /** Players whom the quick match has seated here, and who haven't come yet. */
  summoned_ids?: string[]
  /** `player_ids` are X and O, in this order. */
  tictactoe: {
    bet: number
    /** Bexo's level, if it is the second player. */
    bexo?: Difficulty
    board: Board
    is_guest_ready: boolean
    winner_id: string | null
    rematch_count: number
    rematch_ids: string[]
    /** Players who have left a game that had begun. They keep their seats. */
    left_ids: string[]
  }
}
export type Duel = Table<DuelRoom>

/** The fields of a new room, except its host and currency. */
export const duelFor = (bet: number, bexo?: Difficulty) => ({
  name: 'La Vieja',
  max_players: bexo ? 1 : 2,
  tictactoe: {
    bet,
    bexo,
    board: emptyBoard(),
    is_guest_ready: Boolean(bexo),
    winner_id: null,
    rematch_count: 0,
    rematch_ids: [],
    left_ids: [],
  } satisfies DuelRoom['tictactoe'],
})

const idOf = ({ player_ids, tictactoe }: DuelRoom, mark: Mark) =>
  mark === 'O' && tictactoe.bexo ? BEXO_ID : (player_ids[mark === 'X' ? 0 : 1] ?? null)

export const statusOf = (room: DuelRoom): RoomStatus =>
  room.status === 'waiting' && idOf(room, 'O') ? 'ready' : room.status

export const nameAt = (duel: Duel, mark: Mark) =>
  idOf(duel.room, mark) === BEXO_ID ? 'Bexo IA' : duel.nameOf(idOf(duel.room, mark)) || null

export const tell = (duel: Duel, event: string, payload: object = {}) =>
  duel.emit(`room:${event}`, { roomCode: duel.room.code, ...payload })

const secondsLeft = (duel: Duel) =>
  Math.max(0, Math.ceil((duel.presence.turnLeft() - TRAVEL_MS) / 1000))

export function recordOf(duel: Duel, readerId: string): TicTacToeRoom {
  const { room } = duel
  const { bet, bexo, board, is_guest_ready, winner_id, rematch_count, rematch_ids, left_ids } =
    room.tictactoe
  const [x, o] = [idOf(room, 'X'), idOf(room, 'O')]
  return {
    code: room.code,
    status: statusOf(room),
    mode: room.mode,
    bet_amount: bet,
    [`pot_${room.mode}`]: room.pot,
    [`prize_${room.mode}`]: 2 * bet,
    host_id: room.host_id,
    player_x_id: x,
    player_o_id: o,
    player_x_username: nameAt(duel, 'X'),
    player_o_username: nameAt(duel, 'O'),
    player_x_ready: true,
    player_o_ready: is_guest_ready,
    player_x_left: left_ids.includes(x!),
    player_o_left: left_ids.includes(o!),
    opponent_type: bexo ? 'jov_ai' : 'player',
    current_turn: toMove(board),
    turn_seconds_left: secondsLeft(duel),
    board,
    winning_line: outcomeOf(board)?.line ?? null,
    winner_id,
    is_participant: duel.isSeated(readerId) && !left_ids.includes(readerId),
    // The client takes any number, even 0, for a rematch.
    rematch_count: rematch_count || undefined,
    rematch_player_ids: rematch_ids,
  }
}

/** Begins a game. The players' stakes are in the pot already, and the platform adds Bexo's. */
export function begin(duel: Duel): void {
  const game = duel.room.tictactoe
  Object.assign(game, { board: emptyBoard(), winner_id: null, rematch_ids: [] })
  if (game.bexo) duel.toHouse(-game.bet)
  duel.setStatus('playing')
  passTurn(duel)
}

function passTurn(duel: Duel): void {
  const { board, bexo } = duel.room.tictactoe
  const mark = toMove(board)
  if (bexo && mark === 'O') {
    duel.presence.endTurn()
    duel.after('bexo', BEXO_THINKS_MS, () => play(duel, moveOfBexo(board, bexo, duel.world.chance)))
    return
  }
  const lose = () => finish(duel, rivalOf(mark))
  duel.presence.startTurn(idOf(duel.room, mark)!, TURN_SECONDS * 1000 + TRAVEL_MS, lose)
}

function finish(duel: Duel, winner: Mark | undefined): void {
  const { room } = duel
  const winnerId = winner ? idOf(room, winner) : null
  writeToAbsent(duel, winner)
  if (!winnerId) for (const id of room.player_ids) duel.refund(id, undefined, 'tictactoe_draw')
  else if (winnerId !== BEXO_ID) duel.pay(winnerId, room.pot)
  duel.toHouse(room.pot)
  room.tictactoe.winner_id = winnerId
  duel.recordResult(winnerId ? [winnerId] : [])
  duel.cancel('bexo')
  duel.setStatus('finished')
  tell(duel, 'game-over')
}

/** Sends the result to players who aren't in the room. */
function writeToAbsent(duel: Duel, winner: Mark | undefined): void {
  const { room, presence } = duel
  const { bet, left_ids } = room.tictactoe
  const [prize, stake] = [duel.money(room.pot), duel.money(bet)]
  const write = (id: string, result: string, news: string) =>
    duel.writeResult(id, `${result} en la sala ${room.code} de La Vieja`, news)
  for (const id of room.player_ids) {
    const hasGivenUp = left_ids.includes(id) && !presence.isGone(id)
    if (presence.isHere(id) || hasGivenUp) continue
    if (!winner) write(id, 'Empataste', `recuperaste ${stake}`)
    else if (idOf(room, winner) === id) write(id, 'Ganaste', `te llevaste ${prize}`)
    else write(id, 'Perdiste', `tu apuesta de ${stake} fue para ${nameAt(duel, winner)}`)
  }
}

function play(duel: Duel, cell: Cell): TicTacToeMoveResult {
  const game = duel.room.tictactoe
  game.board = played(game.board, cell)
  const outcome = outcomeOf(game.board)
  if (!outcome) {
    passTurn(duel)
    tell(duel, 'move-made')
    return { gameOver: false }
  }
  const { winner } = outcome
  finish(duel, winner)
  return { gameOver: true, winner, winnerId: game.winner_id ?? undefined, isDraw: !winner }
}

function demandTurn({ room }: Duel, userId: string): Mark {
  if (room.status !== 'playing') refuse(409, 'La partida no está en curso')
  const mark = toMove(room.tictactoe.board)
  return idOf(room, mark) === userId ? mark : refuse(409, 'No es tu turno')
}

export function makeMove(duel: Duel, userId: string, cell: Cell): TicTacToeMoveResult {
  demandTurn(duel, userId)
  const { board } = duel.room.tictactoe
  const free = freeCells(board).find(({ row, col }) => row === cell.row && col === cell.col)
  if (free) return play(duel, free)
  return refuse(400, markAt(board, cell) ? 'Esa casilla ya está ocupada' : 'Casilla no válida')
}

/**
 * Ends a turn that the player's page reports as over. Checked, as a phone without signal goes on
 * counting while the turn stands still.
 */
export function reportTimeout(duel: Duel, userId: string): void {
  const mark = demandTurn(duel, userId)
  if (secondsLeft(duel) > 0) refuse(409, 'Aún te queda tiempo')
  finish(duel, rivalOf(mark))
}

export function join(duel: Duel, userId: string): void {
  if (duel.room.status === 'finished') refuse(410, 'Esta partida ya terminó')
  if (!duel.seat(userId, duel.room.tictactoe.bet)) return
  look(duel, userId)
  tell(duel, 'player-joined')
  duel.callAbsentHost(userId, (id) => duel.presence.isReachable(id))
}

export function markReady(duel: Duel, userId: string): void {
  if (statusOf(duel.room) !== 'ready' || idOf(duel.room, 'O') !== userId) {
    refuse(409, 'Solo el invitado marca listo, antes de la partida')
  }
  duel.room.tictactoe.is_guest_ready = true
  tell(duel, 'player-ready')
  const { host_id } = duel.room
  // A host who is connected sees it in the room, even on a hidden page.
  if (!duel.presence.isHere(host_id)) duel.callPlayer(host_id)
}

export function look(duel: Duel, userId: string): void {
  const isBack = !duel.presence.isLooking(userId)
  duel.presence.noteLook(userId)
  if (isBack) callRivalFor(duel, userId)
  // A player who takes a seat and goes to another page may not know that they have to press "start"
  // or "ready".
  duel.after(`look:${userId}`, LOOK_MS, () => {
    const { player_ids } = duel.room
    const waiting = player_ids.find((id) => id !== userId && duel.presence.isReachable(id))
    if (waiting) callRivalFor(duel, waiting)
  })
}

/** Calls the rival whose press is missing, for a player who has come back to wait. */
export function callRivalFor(duel: Duel, userId: string): void {
  const { room, presence } = duel
  if (statusOf(room) !== 'ready' || !duel.isSeated(userId)) return
  const awaited = idOf(room, room.tictactoe.is_guest_ready ? 'X' : 'O')!
  if (awaited !== userId && !presence.isReachable(awaited)) duel.callPlayer(awaited)
}

export function start(duel: Duel, userId: string): void {
  const { room } = duel
  if (room.host_id !== userId) refuse(409, 'Solo el host puede iniciar la partida')
  if (room.status !== 'waiting') refuse(409, 'La partida ya comenzó')
  if (!room.tictactoe.is_guest_ready) refuse(409, 'El invitado debe marcar listo primero')
  // The game would run without the absent player, who would lose the stake.
  const away = room.player_ids.find((id) => id !== userId && !duel.presence.isReachable(id))
  if (away) {
    duel.callPlayer(away)
    refuse(409, `${duel.nameOf(away)} no está en la sala`)
  }
  tell(duel, 'game-started')
  begin(duel)
}

/** Asks for another game. True if that begins it. */
export function askForRematch(duel: Duel, userId: string): boolean {
  const { player_ids, status, mode, tictactoe: game } = duel.room
  if (status !== 'finished' || !duel.isSeated(userId)) refuse(409, 'No hay revancha que pedir')
  if (game.left_ids.length > 0) refuse(409, 'Un jugador ya salió de la sala')
  const short = player_ids.filter((id) => duel.user(id)[`${mode}_balance`] < game.bet)
  if (short.includes(userId)) refuse(400, 'Balance insuficiente')
  if (short.length > 0) refuse(409, 'Tu rival no tiene saldo para la revancha')

  // A player who asked and then left must not pay for a game that they don't see.
  const waiting = game.rematch_ids.filter((id) => id !== userId && duel.presence.isReachable(id))
  game.rematch_ids = [...waiting, userId]
  if (game.rematch_ids.length < player_ids.length) {
    tell(duel, 'rematch-request', { playerId: userId })
    return false
  }
  for (const id of player_ids) duel.stake(id, game.bet)
  game.rematch_count++
  begin(duel)
  duel.emitEach('room:rematch-accepted', (readerId) => ({
    roomCode: duel.room.code,
    sameRoom: true,
    room: recordOf(duel, readerId),
  }))
  return true
}

/** Leaves the room. Before the start the stake is refunded; a running game is lost. */
export function leave(duel: Duel, userId: string): void {
  const { room } = duel
  if (!duel.isSeated(userId) || room.status === 'cancelled') return
  if (room.status !== 'waiting') {
    room.tictactoe.left_ids.push(userId)
    if (room.status === 'playing') finish(duel, idOf(room, 'X') === userId ? 'O' : 'X')
    return
  }
  if (room.player_ids.length === 1) return abandon(duel, 'el host salió de la sala')
  const wasHost = room.host_id === userId
  duel.refund(userId)
  duel.unseat(userId)
  room.tictactoe.is_guest_ready = false
  if (wasHost) tell(duel, 'host-transferred', { newHost: room.host_id })
  else tell(duel, 'player-left')
}

/** Leaves a game. If it has only just begun, the player may not have seen that, so all stakes are refunded. */
export function walkOut(duel: Duel, userId: string): void {
  const { status, tictactoe } = duel.room
  const isUntouched = status === 'playing' && freeCells(tictactoe.board).length === 9
  if (!isUntouched || !duel.isSeated(userId)) return leave(duel, userId)
  abandon(duel, 'un jugador salió antes de la primera jugada', true)
}

/** A player who closes a finished game can't be asked for a rematch until they come back. */
export function leaveResult(duel: Duel, userId: string): void {
  const { status, tictactoe: game } = duel.room
  if (status !== 'finished' || !duel.isSeated(userId) || duel.presence.isHere(userId)) return
  if (!game.left_ids.includes(userId)) game.left_ids.push(userId)
  tell(duel, 'player-left')
}

export function returnToResult(duel: Duel, userId: string): void {
  const { status, tictactoe: game } = duel.room
  if (status !== 'finished' || !game.left_ids.includes(userId)) return
  game.left_ids = game.left_ids.filter((id) => id !== userId)
  tell(duel, 'player-reconnected', { userId })
}

/**
 * Closes the room. `refunded` is false if no player is left to read it; spectators only read that
 * the room is closed.
 */
export function abandon(duel: Duel, reason: string, refunded = false): void {
  duel.close()
  tell(duel, 'abandoned', { reason, refunded })
}
