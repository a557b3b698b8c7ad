import { refuse } from '../../server/refusal.ts'
import { isWholeBetween } from '../checks.ts'
import { GAP_MS, LOOK_MS } from '../presence.ts'
import { keepGoing } from './play.ts'
import {
  type BingoTable,
  closeRoom,
  holdersOf,
  makeHost,
  nextHost,
  type StoredBingoRoom,
  tellState,
} from './room.ts'
import { cardCount, holdCards, newRound } from './rules.ts'

const without = (ids: string[], userId: string) => ids.filter((id) => id !== userId)

function mustWait({ room }: BingoTable): void {
  if (room.status === 'playing') refuse(409, 'La partida ya comenzó')
  if (room.status !== 'waiting') refuse(409, 'Esta sala ya terminó')
}

function mustHost(table: BingoTable, userId: string): void {
  if (table.room.host_id !== userId) refuse(403, 'Solo el host puede hacer esto')
}

/** Gives somebody a seat without cards. */
export function admit(table: BingoTable, userId: string): void {
  if (table.room.bingo.kicked_ids.includes(userId)) refuse(409, 'El host te expulsó de esta sala')
  if (!table.seat(userId)) return
  table.emit('bingo:player_joined', { userId })
  freeIdleSeats(table)
}

/** Frees the seats of visitors who have left a full room, for people who want to pay. */
export function freeIdleSeats(table: BingoTable): void {
  const { status, player_ids, max_players, host_id, left_at, bingo } = table.room
  if (status !== 'waiting' || player_ids.length < max_players) return
  const hasLeft = (id: string) => table.now() - (left_at[id] ?? Infinity) >= GAP_MS
  const isIdle = (id: string) => id !== host_id && cardCount(bingo.round, id) === 0 && hasLeft(id)
  for (const id of player_ids.filter(isIdle)) leave(table, id)
}

/** Sets a player's number of cards to `total`, and charges or refunds the difference. */
export function buyCards(table: BingoTable, userId: string, total: number, isReady = false): void {
  mustWait(table)
  const { bingo, mode, host_id } = table.room
  if (!isWholeBetween(total, 1, bingo.max_cards)) {
    refuse(400, `Elige entre 1 y ${bingo.max_cards} cartones`)
  }
  const held = cardCount(bingo.round, userId)
  const price = (total - held) * bingo.card_cost
  if (price > table.user(userId)[`${mode}_balance`]) refuse(400, 'Balance insuficiente')
  admit(table, userId)
  if (price >= 0) table.stake(userId, price)
  else table.refund(userId, -price)
  holdCards(bingo.round, userId, total, table.world.chance)
  // A player who comes from the lobby may still have the last result.
  delete bingo.results[userId]
  bingo.ready_ids = without(bingo.ready_ids, userId)
  if (isReady) setReady(table, userId)
  // Changed cards need an event of their own: it makes the player's page ask for "ready" again.
  else table.emit(held > 0 ? 'bingo:player_cards_updated' : 'bingo:player_joined', { userId })
  const isFirstGuest = holdersOf(table.room).every((id) => id === userId || id === host_id)
  if (held === 0 && isFirstGuest && userId !== host_id) {
    table.callAbsentHost(userId, (id) => table.presence.isHere(id))
  }
}

/** The players for whom the start still waits. */
const lateIn = (room: StoredBingoRoom) =>
  without(holdersOf(room), room.host_id).filter((id) => !room.bingo.ready_ids.includes(id))

/** Tells a host who couldn't begin that everybody is ready, as they may be on another page. */
function callHeldUpHost(table: BingoTable): void {
  const { room, presence } = table
  if (!room.bingo.is_held_up || lateIn(room).length > 0) return
  room.bingo.is_held_up = false
  if (holdersOf(room).length > 1) table.callAwaitedHost((id) => presence.isLooking(id))
}

export function setReady(table: BingoTable, userId: string): void {
  mustWait(table)
  const { bingo } = table.room
  if (cardCount(bingo.round, userId) === 0) refuse(409, 'Primero compra un cartón')
  bingo.ready_ids = [...without(bingo.ready_ids, userId), userId]
  table.emit('bingo:player_ready', { userId })
  callHeldUpHost(table)
}

export function start(table: BingoTable, userId: string): void {
  const { room } = table
  mustHost(table, userId)
  // The socket and the HTTP call may both ask for the start.
  if (room.status === 'playing') return
  mustWait(table)
  const holders = holdersOf(room)
  if (!holders.includes(userId)) refuse(409, 'Compra al menos un cartón para iniciar')
  if (holders.length < 2) refuse(409, 'Necesitas al menos un jugador más para iniciar')
  const late = lateIn(room)
  for (const id of late) {
    if (table.presence.isHere(id)) table.emitTo(id, 'bingo:need_ready', { roomCode: room.code })
    else table.callPlayer(id)
  }
  if (late.length > 0) {
    room.bingo.is_held_up = true
    // Players who have just left their page still count as present, so they are checked again
    // later. The host may have given up by then.
    const callLate = () => {
      if (room.host_id !== userId) return
      for (const id of lateIn(room)) if (!table.presence.isLooking(id)) table.callPlayer(id)
    }
    if (table.timeLeft('late') === undefined) table.after('late', LOOK_MS, callLate)
    refuse(409, `Aún no están listos: ${late.map((id) => table.nameOf(id)).join(', ')}`)
  }

  for (const id of room.player_ids) if (!holders.includes(id)) table.unseat(id)
  room.bingo.results = {}
  table.setStatus('playing')
  keepGoing(table)
  table.emit('bingo:game_started', { roomCode: room.code })
  const call = (id: string) => {
    const warning = 'Entra a marcar tus cartones: nadie los marca por ti.'
    table.call(id, `Empezó el bingo en la sala ${room.code}`, warning)
  }
  const away = holders.filter((id) => !table.presence.isHere(id))
  away.forEach(call)
  const startedAt = table.now()
  // Players who left their page just before the start still count as present. All others open the
  // game's page now.
  table.after('begun', LOOK_MS, () => {
    if (room.status !== 'playing') return
    const isMissing = (id: string) =>
      !away.includes(id) && !table.presence.hasLookedSince(id, startedAt)
    without(holders, userId).filter(isMissing).forEach(call)
  })
}

/** Gives up a seat when no game is running. Before the start, the cards are refunded. */
export function leave(table: BingoTable, userId: string): void {
  const { room } = table
  const { bingo, status, host_id } = room
  delete bingo.results[userId]
  if (!table.isSeated(userId) || status === 'playing' || status === 'cancelled') return
  table.unseat(userId)
  if (status === 'finished') return
  table.refund(userId)
  delete bingo.round.cards[userId]
  bingo.ready_ids = without(bingo.ready_ids, userId)
  if (room.player_ids.length === 0) return closeRoom(table)
  table.emit('bingo:player_left', { userId })
  if (room.host_id === host_id) return callHeldUpHost(table)
  makeHost(table, nextHost(table) ?? room.host_id)
  // All players may be on other pages, and not know that the host has left.
  if (holdersOf(room).length > 1) table.callAwaitedHost((id) => table.presence.isReachable(id))
}

export function kick(table: BingoTable, userId: string, targetId: string): void {
  mustWait(table)
  mustHost(table, userId)
  if (targetId === userId || !table.isSeated(targetId)) refuse(404, 'Jugador no encontrado')
  const { bingo, stakes, mode, code } = table.room
  const paid = stakes[targetId] ?? 0
  const refund = paid > 0 ? ` Te devolvimos tus cartones: ${paid} ${mode}.` : ''
  bingo.kicked_ids.push(targetId)
  leave(table, targetId)
  // A player on another page would come back for the game.
  if (paid > 0) {
    const news = `El host te sacó de la sala de bingo ${code}`
    const tell = () => table.writeRefund(targetId, paid, news, 'Te devolvimos tus cartones.')
    table.tellUnlessHeard(targetId, tell)
  }
  table.emitTo(targetId, 'bingo:kicked', { message: `El host te sacó de la sala.${refund}` })
}

/** Opens the room for a new round when the first player asks. Everybody begins without cards. */
export function requestNewRound(table: BingoTable, userId: string): void {
  const { bingo, status } = table.room
  if (!table.isSeated(userId) || status === 'playing' || status === 'cancelled') return
  delete bingo.results[userId]
  bingo.returning_ids = [...without(bingo.returning_ids, userId), userId]
  if (status !== 'finished') return
  const { mode, pattern } = bingo.round
  // Removed players may return: mostly the last round couldn't wait for them.
  const fresh = { ready_ids: [], kicked_ids: [], is_auto: false }
  Object.assign(bingo, { round: newRound(mode, pattern), ...fresh })
  delete bingo.finished_at
  table.setStatus('waiting')
  // A host who has closed the page is replaced.
  if (!table.presence.isHere(table.room.host_id)) makeHost(table, userId)
  tellState(table)
}
