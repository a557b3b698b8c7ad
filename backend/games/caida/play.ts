import type { CaidaCard, CaidaGameState, CaidaGameUpdate } from '@/games/tables/caidaRecords'
import { refuse } from '../../server/refusal.ts'
import { WAIT_MS } from '../presence.ts'
import type { StoredRoom } from '../room.ts'
import type { Table } from '../table.ts'
import { isSameCard, lowestCard, type Match, newMatch, playCard } from './rules.ts'

const TURN_MS = 60_000

export interface StoredCaida extends StoredRoom {
  caida: { bet_amount: number; match?: Match; result?: string }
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
}

/** In a running game the seat stays, and its cards are played for it. */
export function leave(table: CaidaTable, userId: string): void {
  if (table.room.status !== 'waiting') return
  table.refund(userId)
  table.unseat(userId)
  if (table.room.player_ids.length === 0) table.close()
}

/**
 * The room's screen sends nothing as it closes, and the connection stays for the rest of the
 * application. That its reads have stopped is the only sign that somebody has left.
 */
export function noteLook(table: CaidaTable, userId: string): void {
  if (table.room.status !== 'waiting' || !table.isSeated(userId)) return
  table.after(`look:${userId}`, WAIT_MS, () => leave(table, userId))
}

export function start(table: CaidaTable, userId: string): void {
  const { room } = table
  if (room.host_id !== userId) refuse(400, 'Solo el anfitrión puede iniciar la partida')
  if (room.status !== 'waiting') refuse(409, 'La partida ya comenzó')
  if (room.player_ids.length < 2) refuse(400, 'Necesitas al menos 2 jugadores para comenzar')
  const seats = room.player_ids.map((id) => ({ id, name: table.nameOf(id) }))
  room.caida.match = newMatch(seats, table.world.chance)
  table.setStatus('playing')
  table.emit('caida:game-started', { roomCode: room.code })
  startTurn(table, room.caida.match)
}

export function play(table: CaidaTable, userId: string, asked?: Partial<CaidaCard>): void {
  const { room } = table
  const { match } = room.caida
  if (!match || room.status !== 'playing') return refuse(409, 'La partida no está en curso')
  const player = match.players[match.turn]!
  if (player.id !== userId) refuse(409, 'No es tu turno')
  const card = player.hand.find((held) => isSameCard(held, asked))
  const news = playCard(match, card ?? refuse(400, 'No tienes esa carta'), table.world.chance)

  if (match.winner) {
    const { id, name, score } = match.winner
    const sign = room.mode === 'coins' ? '💰' : '🔥'
    room.caida.result = `¡${name} gana con ${score} puntos y se lleva ${room.pot} ${sign}!`
    table.pay(id, room.pot)
    table.recordResult([id])
    table.setStatus('finished')
  } else startTurn(table, match)
  table.emitEach('caida:game-update', (id) => updateFor(match, id, room.caida.result ?? news))
}

function startTurn(table: CaidaTable, match: Match): void {
  const player = match.players[match.turn]!
  table.presence.startTurn(player.id, TURN_MS, () => play(table, player.id, lowestCard(player)))
}
