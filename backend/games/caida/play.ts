import type { CaidaCard, CaidaGameState, CaidaGameUpdate } from '@/games/tables/caidaRecords'
import { refuse } from '../../server/refusal.ts'
import { GAP_MS, LOOK_MS, WAIT_MS } from '../presence.ts'
import type { StoredRoom } from '../room.ts'
import type { Table } from '../table.ts'
import { isSameCard, lowestCard, type Match, newMatch, playCard } from './rules.ts'

const TURN_MS = 60_000
/** The time of an absent player's turn: short, but long enough for the others to see each card. */
const ABSENT_TURN_MS = 1500

export interface StoredCaida extends StoredRoom {
  caida: {
    bet_amount: number
    match?: Match
    result?: string
    /** Players who let a turn run out while away, until they look at the room again. */
    absent_ids?: string[]
  }
}
export type CaidaTable = Table<StoredCaida>

const faceDown = (cards: CaidaCard[]) => cards.map(() => null)

export const stateFor = ({ players, table, deck }: Match, userId: string): CaidaGameState => ({
  hands: Object.fromEntries(
    players.map(({ id, hand }) => [id, id === userId ? hand : faceDown(hand)]),
  ),
  table_cards: table,
  deck: faceDown(deck),
  scores: Object.fromEntries(players.map(({ id, score }) => [id, score])),
})

export const updateFor = (match: Match, userId: string, message = ''): CaidaGameUpdate => ({
  gameState: stateFor(match, userId),
  lastMove: { result: { message } },
})

export function join(table: CaidaTable, userId: string): void {
  if (table.isSeated(userId)) return
  if (table.room.status === 'playing') refuse(409, 'La partida ya comenzó')
  if (table.room.status === 'finished') refuse(410, 'La partida ya terminó')
  table.seat(userId, table.room.caida.bet_amount)
  noteLook(table, userId)
  table.emit('caida:player-joined', { username: table.nameOf(userId) })
  table.callAbsentHost(userId, (id) => table.presence.isLooking(id))
}

/**
 * Gives up a seat before the start. In a running game the seat stays, and its cards are played
 * automatically.
 */
export function leave(table: CaidaTable, userId: string): void {
  if (table.room.status !== 'waiting') return
  const wasHost = table.room.host_id === userId
  table.refund(userId)
  table.unseat(userId)
  if (table.room.player_ids.length === 0) table.close()
  else if (wasHost) table.callAwaitedHost((id) => table.presence.isLooking(id))
}

/**
 * Notes that a player reads the room. Its page sends nothing when it closes and the connection
 * stays open, so only missing reads show that somebody has left.
 */
export function noteLook(table: CaidaTable, userId: string): void {
  const { status, caida } = table.room
  if (!table.isSeated(userId)) return
  table.presence.noteLook(userId)
  if (status === 'waiting') {
    return table.after(`look:${userId}`, WAIT_MS, () =>
      table.tellOfRefund(() => leave(table, userId)),
    )
  }
  if (status !== 'playing' || !caida.match || !caida.absent_ids?.includes(userId)) return
  caida.absent_ids = caida.absent_ids.filter((id) => id !== userId)
  if (caida.match.players[caida.match.turn]!.id === userId) startTurn(table, caida.match)
}

export function start(table: CaidaTable, userId: string): void {
  const { room } = table
  if (room.host_id !== userId) refuse(400, 'Solo el anfitrión puede iniciar la partida')
  if (room.status !== 'waiting') refuse(409, 'La partida ya comenzó')
  if (room.player_ids.length < 2) refuse(400, 'Necesitas al menos 2 jugadores para comenzar')
  const seats = room.player_ids.map((id) => ({ id, name: table.nameOf(id) }))
  room.caida.match = newMatch(seats, table.world.chance)
  room.caida.absent_ids = []
  table.setStatus('playing')
  table.emit('caida:game-started', { roomCode: room.code })
  const callAway = (ids: string[], withinMs?: number) => {
    const away = ids.filter((id) => !table.presence.isLooking(id, withinMs))
    const warning = 'Caída: entra a jugar, o tus cartas se juegan por ti.'
    for (const id of away) {
      table.call(id, `La partida empezó en la sala ${room.code} de Caída`, warning)
    }
    return away
  }
  const others = room.player_ids.filter((id) => id !== userId)
  const called = callAway(others)
  // The others are checked again a little later: a player who left just before the start still
  // counts as present, and so does one whose phone goes on reading in a pocket.
  table.after('begun', LOOK_MS, () => {
    const uncalled = others.filter((id) => !called.includes(id))
    if (room.status === 'playing') callAway(uncalled, GAP_MS)
  })
  startTurn(table, room.caida.match)
}

export function play(table: CaidaTable, userId: string, asked?: Partial<CaidaCard>): void {
  const { room } = table
  const { match } = room.caida
  if (!match || room.status !== 'playing') return refuse(409, 'La partida no está en curso')
  const player = match.players[match.turn]!
  if (player.id !== userId) refuse(409, 'No es tu turno')
  const card = player.hand.find((held) => isSameCard(held, asked))
  const moveNews = playCard(match, card ?? refuse(400, 'No tienes esa carta'), table.world.chance)
  const isAbsent = room.caida.absent_ids?.includes(userId)
  const news = isAbsent ? `${player.name} no está: se jugó por su turno. ${moveNews}` : moveNews

  if (match.winner) {
    const { id, name, score } = match.winner
    const sign = room.mode === 'coins' ? '💰' : '🔥'
    room.caida.result = `¡${name} gana con ${score} puntos y se lleva ${room.pot} ${sign}!`
    table.pay(id, room.pot)
    table.recordResult([id])
    table.setStatus('finished')
    writeUnlessSeen(table, id, room.caida.result)
  } else startTurn(table, match)
  table.emitEach('caida:game-update', (id) => updateFor(match, id, room.caida.result ?? news))
}

/** Sends the result to players who don't have the room open: their cards were played on without them. */
function writeUnlessSeen(table: CaidaTable, winnerId: string, result: string): void {
  const { room } = table
  // Only reads after the end count.
  room.looked_at = {}
  table.after('result', LOOK_MS, () => {
    for (const id of room.player_ids) {
      if (id in room.looked_at) continue
      const verb = id === winnerId ? 'Ganaste' : 'Perdiste'
      const title = `${verb} en la sala ${room.code} de Caída`
      table.write(id, title, result, 'resultado_de_partida')
    }
  })
}

function startTurn(table: CaidaTable, match: Match): void {
  const player = match.players[match.turn]!
  const { caida } = table.room
  const isAbsent = (id: string) => caida.absent_ids?.includes(id) ?? false
  // If all players are away, each keeps the whole time to come back.
  const isWaitedFor = match.players.some(({ id }) => !isAbsent(id))
  const ms = isWaitedFor && isAbsent(player.id) ? ABSENT_TURN_MS : TURN_MS
  table.presence.startTurn(player.id, ms, () => {
    // Looks from before the turn count too: players often leave when they see that it is theirs.
    const isAway = !table.presence.isLooking(player.id)
    if (isAway && !isAbsent(player.id)) {
      caida.absent_ids = [...(caida.absent_ids ?? []), player.id]
    }
    play(table, player.id, lowestCard(player))
  })
}
