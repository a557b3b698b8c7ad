/*
 * Defines poker as a Game: its demo table, HTTP routes and socket events, and what happens when
 * players vanish. A request is checked for its user and an open table, then handed to a new
 * Dealer, which changes the room; answers are built by viewOf and summaryOf. Amounts arrive as
 * money and are kept as cents.
 */
import { toNumber } from '@/core/numbers'
import type { PokerAction, PokerTableRequest } from '@/games/tables/poker/records'
import { PEOPLE } from '../../server/people.ts'
import { refuse } from '../../server/refusal.ts'
import { isCoin, isWholeBetween } from '../checks.ts'
import type { Game } from '../game.ts'
import { isOpen, newRoom } from '../room.ts'
import { Tables } from '../tables.ts'
import { Dealer, STAND_IN } from './Dealer.ts'
import { newPoker, type PokerRoom, toChips } from './pokerRoom.ts'
import { summaryOf, viewOf } from './views.ts'

/**
 * With this big blind the largest buy-in is 100 million, or 10,000,000,000 cents, so sums of chips
 * stay exact integers.
 */
const HIGHEST_BLIND = 1_000_000

export const poker: Game<PokerRoom> = {
  type: 'poker',
  title: 'Poker',
  // Winnings stay on the table, and reach the wallet when the player leaves.
  movements: { stake: 'game_bet', refund: 'poker_cashout', prize: 'poker_cashout' },
  // The stake of 500 and the stack of toChips(500), 50,000 cents, are the same money in two units
  // and have to agree.
  seed: () => [
    newRoom<PokerRoom>({
      id: 'room-poker',
      game_type: 'poker',
      code: '759346',
      name: 'Mesa El Ávila',
      host_id: PEOPLE.miguel.id,
      player_ids: [PEOPLE.miguel.id],
      max_players: 6,
      mode: 'coins',
      stakes: { [PEOPLE.miguel.id]: 500 },
      // Lets somebody who tries the demo alone play a hand.
      connections: { [STAND_IN]: PEOPLE.miguel.id },
      poker: {
        ...newPoker('no_limit', 5, 10),
        seats: [{ seat: 3, userId: PEOPLE.miguel.id, stack: toChips(500) }],
      },
    }),
  ],
  path: ({ code }) => `/poker/table/${code}`,
  onGone: (table, userId) => new Dealer(table).giveUpOn(userId),
  // Closing runs inside tellOfRefund, so the players hear of the money that it returns.
  onDeserted: (table) => table.tellOfRefund(() => new Dealer(table).close()),

  routes(router, backend) {
    const tables = new Tables(backend, poker)
    const tableOf = (code: string) => {
      const table = tables.find(code)
      // A closed table answers like an unknown code. refuse throws, so callers always get an open
      // table.
      return table && isOpen(table.room) ? table : refuse(404, 'Mesa no encontrada')
    }
    // Registers one POST route per deed. What answer returns is merged into the reply, and
    // returning nothing adds nothing.
    const onTable = (
      deed: string,
      answer: (dealer: Dealer, userId: string, body: Record<string, unknown>) => object | void,
    ) =>
      router.post(`/poker/tables/:code/${deed}`, (req, res) => {
        const { id } = backend.userOf(req)
        // Each request makes its own Dealer, so whatever must outlast the request belongs in the
        // room.
        const dealer = new Dealer(tableOf(req.params.code))
        res.json({ success: true, ...answer(dealer, id, req.body ?? {}) })
      })

    router.get('/poker/tables', (req, res) => {
      const { id } = backend.userOf(req)
      // Only filters present in the query count, so without any of them every visible table is
      // listed.
      const filters = (['currency_type', 'betting_structure'] as const).filter((f) => req.query[f])
      // Private tables show up only for their host and for those seated. The sort is stable: own
      // tables come first, and the rest keep their order.
      const rows = tables
        .open()
        .filter((table) => table.room.is_public || table.room.host_id === id || table.isSeated(id))
        .map((table) => summaryOf(table, id))
        .toSorted((one, other) => Number(other.is_own) - Number(one.is_own))
      res.json({ tables: rows.filter((row) => filters.every((f) => row[f] === req.query[f])) })
    })

    router.get('/poker/stats', (req, res) => {
      res.json({ stats: backend.world.pokerStats[backend.userOf(req).id] ?? {} })
    })

    router.post('/poker/tables', (req, res) => {
      const host = backend.userOf(req)
      const request = checked(req.body ?? {})
      const table = tables.create({
        name: request.name.trim().slice(0, 60) || `Mesa de ${host.username}`,
        host_id: host.id,
        max_players: request.max_seats,
        is_public: request.is_public,
        mode: request.currency_type,
        poker: newPoker(request.betting_structure, request.small_blind, request.big_blind),
      })
      // Nobody sits here yet, not even the host, so the wait that cancels an unused table has to
      // begin now.
      new Dealer(table).closeIfLeftEmpty()
      res.status(201).json({ table: viewOf(table, host.id).table })
    })

    router.get('/poker/tables/:code', (req, res) => {
      const { id } = backend.userOf(req)
      const table = tableOf(req.params.code)
      // Reading the table also marks the user as present. Without this, players who only fetch the
      // page would count as away when a hand starts.
      table.presence.noteLook(id)
      res.json(viewOf(table, id))
    })

    onTable('sit', (dealer, id, body) =>
      dealer.sit(id, toNumber(body.seat_number, NaN), toNumber(body.buy_in)),
    )
    onTable('leave', (dealer, id) => ({ cashOut: dealer.leave(id) }))
    onTable('start-hand', (dealer, id) => dealer.startHand(id))
    // The cast checks nothing, so the body is still raw input when it reaches the dealer.
    onTable('action', (dealer, id, body) => dealer.act(id, body as unknown as PokerAction))
  },

  socket(socket, user, backend) {
    const events = { join: 'poker:join_table', leave: 'poker:leave_table' }
    new Tables(backend, poker).attend(socket, events, (table) => {
      // The table may have closed before the page joins, and then the page is told so instead of
      // being greeted.
      if (isOpen(table.room)) new Dealer(table).greet(user.id)
      else socket.emit('poker:table_closed', {})
    })
  },
}

/**
 * Refuses a bad request by throwing, and otherwise returns the same object. The name is only known
 * to be text; the route trims it, cuts it to 60 characters and replaces an empty one.
 */
function checked(request: PokerTableRequest): PokerTableRequest {
  const { name, small_blind, big_blind, max_seats, currency_type, betting_structure } = request
  // includes compares strictly, so a max_seats of "6" sent as text is refused.
  const isKnown =
    [2, 4, 6, 9].includes(max_seats) &&
    isCoin(currency_type) &&
    ['no_limit', 'pot_limit', 'fixed_limit'].includes(betting_structure)
  const isBlind = (blind: number) => isWholeBetween(blind, 1, HIGHEST_BLIND)
  if (!isKnown || typeof name !== 'string') refuse(400, 'Datos de la mesa no válidos')
  if (!isBlind(small_blind) || !isBlind(big_blind)) refuse(400, 'Ciegas no válidas')
  // Equal blinds are refused too, so the smallest pair is 1 and 2.
  if (big_blind <= small_blind) refuse(400, 'La ciega grande debe ser mayor que la pequeña')
  return request
}
