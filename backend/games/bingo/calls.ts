/*
 * Answers the HTTP side of bingo: listing, creating, joining, starting and closing rooms, plus the
 * admin list and the tournament standings. Each handler finds its user and table, leaves the game
 * rules to the waiting and room modules, and sends back a row or a view of the room. Bad input
 * stops in refuse, which doesn't return, so the lines after a check can rely on it. Purchases keep
 * their request ids on the room, so that a repeated request doesn't buy twice.
 */
import type { Request, Router } from 'express'
import type { BingoPurchase, BingoRoomSettings } from '@/games/tables/bingoRecords'
import type { BingoAdminRoom } from '@/profile/records'
import type { ActiveRoom, BingoGrace } from '@/shell/records'
import type { Backend } from '../../server/backend.ts'
import { isAdmin } from '../../server/people.ts'
import { refuse } from '../../server/refusal.ts'
import type { StoredUser } from '../../server/world.ts'
import { isCoin, isWholeBetween } from '../checks.ts'
import { awayUntil } from '../presence.ts'
import { isOpen } from '../room.ts'
import type { Tables } from '../tables.ts'
import { silentAt } from './events.ts'
import {
  type BingoTable,
  closeRoom,
  holdersOf,
  newBingo,
  rowOf,
  type StoredBingoRoom,
  viewOf,
} from './room.ts'
import { newRound } from './rules.ts'
import { standings } from './tournament.ts'
import { buyCards, start } from './waiting.ts'

/**
 * The cast types of a request body prove nothing at run time, so the value is compared with the
 * known ones.
 */
const oneOf = <Value>(value: Value, known: Value[], what: string) =>
  known.includes(value) ? value : refuse(400, `Elige ${what}`)

const whole = (value: unknown, min: number, max: number, what: string) =>
  isWholeBetween(value, min, max)
    ? value
    : refuse(400, `${what}: escribe un número de ${min} a ${max}`)

/**
 * Every wish is checked before tables.create runs, so a refused one leaves no room behind. The
 * round starts without cards: the host gets a room here, not a purchase.
 */
export function createRoom(
  tables: Tables<StoredBingoRoom>,
  host: StoredUser,
  wish: BingoRoomSettings,
) {
  const round = newRound(
    oneOf(wish.mode, ['75', '90-in-5x5', '90'], 'un modo'),
    oneOf(wish.pattern_type, ['line', 'corners', 'fullcard'], 'un patrón'),
  )
  const cardCost = whole(wish.card_cost, 1, 1_000_000, 'Costo por cartón')
  const maxCards = whole(wish.max_cards_per_player, 1, 10, 'Cartones por jugador')
  return tables.create(
    {
      name: `Bingo de ${host.username}`,
      host_id: host.id,
      max_players: whole(wish.max_players, 2, 30, 'Jugadores'),
      mode: isCoin(wish.currency_type) ? wish.currency_type : refuse(400, 'Elige una moneda'),
      is_public: wish.is_public,
      bingo: newBingo(round, cardCost, maxCards),
    },
    0,
  )
}

/**
 * An admin may close a room that is still open, even during play; a host only their own, and only
 * before the start.
 */
const mayClose = ({ room }: BingoTable, user: StoredUser) =>
  isAdmin(user) ? isOpen(room) : room.host_id === user.id && room.status === 'waiting'

/**
 * The money collected is worked out from the cards in the round, not from the pot: 6, 2 and 4
 * cards at 10 each give 120. Seated players without cards count in player_count but not in
 * players_with_cards.
 */
function adminRowOf(table: BingoTable): BingoAdminRoom {
  const { id, code, status, host_name, mode, currency_type, pattern_type } = rowOf(table)
  const { room } = table
  const { round, card_cost, created_at, finished_at } = room.bingo
  return {
    id,
    code,
    status,
    host_name,
    mode,
    currency_type,
    created_at,
    finished_at,
    winning_pattern: pattern_type,
    card_price: card_cost,
    player_count: room.player_ids.length,
    players_with_cards: holdersOf(room).length,
    prize_pool: room.pot,
    total_collected: Object.values(round.cards).flat().length * card_cost,
  }
}

export function answer(tables: Tables<StoredBingoRoom>, router: Router, backend: Backend): void {
  const ROOM = '/bingo/v2/rooms/:code'
  // Holds only open rooms, so a player's finished games drop out of both the grace answer and the
  // active rooms.
  const tablesOf = (userId: string) => tables.open().filter((table) => table.isSeated(userId))

  const purchase = (req: Request): BingoPurchase => {
    const user = backend.userOf(req)
    const table = tables.get(req.params.code)
    const { cards_count, auto_ready, request_id } = req.body ?? {}
    const { request_ids } = table.room.bingo
    // The user's id is part of the key, so two players who send the same request_id don't block
    // each other.
    const ownRequest = `${user.id}:${request_id}`
    if (!request_ids.includes(ownRequest)) {
      buyCards(table, user.id, cards_count, auto_ready === true)
      // Noted only after buyCards has gone through, so a refused purchase can be tried again with
      // the same id. Without an id, each request counts as a new purchase.
      if (request_id) request_ids.push(ownRequest)
    }
    return {
      success: true,
      updatedBalance: { coins: user.coins_balance, fires: user.fires_balance },
    }
  }

  router.get('/bingo/v2/rooms', (req, res) => {
    const user = backend.userOf(req)
    const { currency = '', mode = '' } = req.query as Record<string, string>
    // A private room is listed only for those who sit in it.
    const rooms = tables
      .open()
      .filter((table) => table.room.is_public || table.isSeated(user.id))
      .map(rowOf)
      .filter((row) => row.currency_type.startsWith(currency) && row.mode.startsWith(mode))
    res.json({ rooms: rooms.toReversed() })
  })
  router.post('/bingo/v2/rooms', (req, res) => {
    const table = createRoom(tables, backend.userOf(req), req.body ?? {})
    res.status(201).json({ success: true, room: rowOf(table) })
  })
  router.get(ROOM, (req, res) => {
    const table = tables.get(req.params.code)
    // A visitor who isn't signed in still gets the room, but has no id to note as present.
    const userId = backend.visitorOf(req)?.id
    // During and after a game, only its own page shows that a player is there.
    if (userId && table.room.status === 'waiting') table.presence.noteLook(userId)
    res.json({ success: true, room: viewOf(table, userId) })
  })
  // Both paths share one handler and one list of request ids, so an id used to join a room is also
  // spent for updating cards there.
  router.post([`${ROOM}/join`, `${ROOM}/update-cards`], (req, res) => void res.json(purchase(req)))
  router.post(`${ROOM}/start`, (req, res) => {
    start(tables.get(req.params.code), backend.userOf(req).id)
    res.json({ success: true })
  })
  router.get(`${ROOM}/can-close`, (req, res) => {
    res.json({ allowed: mayClose(tables.get(req.params.code), backend.userOf(req)) })
  })
  router.delete(ROOM, (req, res) => {
    const user = backend.userOf(req)
    const table = tables.get(req.params.code)
    // This comes before mayClose, which also turns down an admin once the room has ended; the
    // other order would blame the lack of rights.
    if (!isOpen(table.room)) refuse(409, 'Esta sala ya terminó')
    if (!mayClose(table, user)) refuse(403, 'Solo el host puede cerrar la sala, antes de iniciar')
    closeRoom(table, user.id)
    res.json({ message: 'Sala cerrada y cartones reembolsados' })
  })
  router.get(`${ROOM}/grace`, (req, res) => {
    const { id } = backend.userOf(req)
    const table = tablesOf(id).find(({ room }) => room.code === req.params.code)
    if (!table) return refuse(404, 'Sala no encontrada')
    // Other screens ask this, and the player's heartbeat may have stopped only just before.
    const since = table.room.left_at[id] ?? silentAt(table, id)
    // The time goes into a copy of the room, so asking doesn't mark the player as gone. With no
    // time known, endsAt is 0, which gives an inactive grace and a null expiresAt.
    const endsAt = since ? awayUntil({ ...table.room, left_at: { [id]: since } }, id)! : 0
    const isActive = endsAt > table.now()
    res.json({
      active: isActive,
      expiresAt: isActive ? new Date(endsAt).toISOString() : null,
      serverNow: new Date(table.now()).toISOString(),
      status: rowOf(table).status,
    } satisfies BingoGrace)
  })
  router.get('/bingo/v2/active-rooms', (req, res) => {
    const own = tablesOf(backend.userOf(req).id).map(rowOf)
    res.json({ rooms: own.map(({ code, status }): ActiveRoom => ({ code, status })) })
  })
  router.get('/bingo/v2/my-rooms', (req, res) => {
    // Called for its check alone; the result isn't needed.
    backend.adminOf(req)
    res.json({ rooms: tables.all().map(adminRowOf) })
  })
  router.get('/bingo/v2/weekly-tournament', (_req, res) => void res.json(standings(backend.world)))
}
