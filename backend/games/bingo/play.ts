import type { BingoPosition } from '@/games/tables/bingoRecords'
import { refuse } from '../../server/refusal.ts'
import { type BingoTable, closeRoom, holdersOf, makeHost, nextHost, viewOf } from './room.ts'
import { cardCount, drawNumber, hasBingo, isDrawnOut, mark, splitPot } from './rules.ts'
import { countWin } from './tournament.ts'

const AUTO_MS = 4000
const BY_HAND_MS = 2000
const IDLE_HOST_MS = 20_000
const LAST_CALL_MS = 60_000

function mustRun({ room }: BingoTable): void {
  if (room.status !== 'playing') refuse(409, 'La partida no está en curso')
}

function mustCall(table: BingoTable, userId: string): void {
  mustRun(table)
  if (table.room.host_id !== userId) refuse(403, 'Solo el host canta los números')
  if (isDrawnOut(table.room.bingo.round)) refuse(409, 'All numbers have been called')
}

/** Sets the timer of a running game: for the next number, the end of the host's time, or the last minute. */
function awaitNext(table: BingoTable): void {
  const { bingo } = table.room
  const after = (ms: number, run: () => void) =>
    table.after('next', Math.max(0, bingo.quiet_since + ms - table.now()), run)
  if (isDrawnOut(bingo.round)) return after(LAST_CALL_MS, () => closeRoom(table))
  if (bingo.is_auto) return after(AUTO_MS, () => draw(table))
  after(IDLE_HOST_MS, () => {
    bingo.is_auto = true
    table.emit('bingo:auto_call_forced', {})
    draw(table)
  })
}

export function keepGoing(table: BingoTable): void {
  table.room.bingo.quiet_since = table.now()
  awaitNext(table)
}

function draw(table: BingoTable): void {
  const { bingo } = table.room
  const number = drawNumber(bingo.round, table.world.chance)
  bingo.drawn_at = table.now()
  table.emit('bingo:number_called', { number, drawnNumbers: bingo.round.drawn })
  keepGoing(table)
}

export function drawByHand(table: BingoTable, userId: string): void {
  mustCall(table, userId)
  const { drawn_at = -Infinity, is_auto } = table.room.bingo
  if (is_auto || table.now() - drawn_at < BY_HAND_MS) refuse(429, 'Por favor espera un momento')
  draw(table)
}

export const autoCallEvent = ({ room }: BingoTable) =>
  room.bingo.is_auto ? 'bingo:auto_call_enabled' : 'bingo:auto_call_disabled'

export function setAutoCall(table: BingoTable, userId: string, isAuto: boolean): void {
  mustCall(table, userId)
  table.room.bingo.is_auto = isAuto
  // The time goes on from the last number, so that switching can't delay a game.
  awaitNext(table)
  table.emit(autoCallEvent(table), {})
}

export function markNumber(table: BingoTable, userId: string, cardId: unknown, at?: BingoPosition) {
  mustRun(table)
  mark(table.room.bingo.round, userId, cardId, at)
}

/** Ends the game with the first correct call. */
export function callBingo(table: BingoTable, userId: string, cardId: unknown): void {
  const { room } = table
  const { bingo } = room
  // The winner may call again, as the first answer can be lost.
  const winner = room.status === 'finished' ? bingo.results[userId]?.winner : undefined
  if (winner?.userId === userId) return
  if (winner) refuse(409, `${winner.username} cantó bingo primero`)
  mustRun(table)
  if (!hasBingo(bingo.round, userId, cardId)) {
    refuse(409, 'El patrón aún no está completo. Continúa marcando números.')
  }
  const { platform, ...prizes } = splitPot(room.pot)
  const holders = holdersOf(room)
  table.cancel('next')
  table.setStatus('finished')
  const result = {
    winner: { userId, username: table.nameOf(userId), pattern: bingo.round.pattern },
    prizes,
    room: viewOf(table),
  }
  table.pay(userId, prizes.winnerPrize)
  table.pay(room.host_id, prizes.hostPrize, 'game_reward')
  table.toHouse(
    platform,
    holders.flatMap((id) => Array<string>(cardCount(bingo.round, id)).fill(id)),
  )
  table.recordResult([userId])
  countWin(table.world, table.user(userId), holders.length)
  bingo.finished_at = new Date().toISOString()
  bingo.results = Object.fromEntries(room.player_ids.map((id) => [id, result]))
  table.emit('bingo:game_over', result)
  // The game's page answers at once, and so shows who has seen the end.
  room.looked_at = {}
  const news = `ganó ${table.nameOf(userId)}, con ${table.money(prizes.winnerPrize)}`
  for (const id of holders) {
    if (id === userId) continue
    // Players who saw the result and then left need no message.
    const hasSeen = () => id in room.looked_at
    table.writeResult(id, `Ya hay bingo en la sala ${room.code}`, news, hasSeen)
  }
}

/**
 * Gives an absent host's part to another player, who then calls the numbers. The old host keeps
 * their cards.
 */
export function replaceAbsentHost(table: BingoTable): void {
  const { room, presence } = table
  const { host_id, status, bingo } = room
  // A host who closed the page at the last result won't come to the new round.
  const isMissed = status === 'waiting' && bingo.results[host_id] && !presence.isHere(host_id)
  const next = nextHost(table)
  if (!next || (!isMissed && !presence.isGone(host_id))) return
  makeHost(table, next)
  if (status !== 'playing') return
  // They would come back expecting the host's part of the pot.
  const caller = `Estuviste fuera y ahora canta ${table.nameOf(next)}, que recibirá la parte del host.`
  const title = `Ya no eres el host del bingo ${room.code}`
  table.write(host_id, title, `${caller} Tus cartones siguen en juego.`)
}
