import { turnOf } from '@/games/tables/poker/betting'
import type { PokerAction, PokerActionType } from '@/games/tables/poker/records'
import { shuffled } from '../../server/chance.ts'
import { cents } from '../../server/money.ts'
import { refuse } from '../../server/refusal.ts'
import { isWholeBetween } from '../checks.ts'
import { LOOK_MS, WAIT_MS } from '../presence.ts'
import type { Table } from '../table.ts'
import { DECK } from './cards.ts'
import {
  buyInRange,
  isInHand,
  type PokerRoom,
  type Seat,
  seatOf,
  stackOf,
  toChips,
  toMoney,
} from './pokerRoom.ts'
import {
  act,
  actionOfStandIn,
  actionOnTimeout,
  deal,
  dealStreet,
  type Hand,
  isOver,
  settle,
  showdownOf,
} from './rules.ts'
import { viewOf } from './views.ts'

const TURN_MS = 30_000
/** How long each card is shown before the next when nobody can bet any more. */
const RUN_OUT_MS = 2000
const EMPTY_TABLE_MS = 10 * 60_000
/** The connection through which the back end plays for an absent user of the demo. */
export const STAND_IN = 'stand-in'
const STAND_IN_MS = 1500

/** Runs one poker table: its seats and money, its turns and its events. */
export class Dealer {
  private readonly poker: PokerRoom['poker']

  constructor(private readonly table: Table<PokerRoom>) {
    this.poker = table.room.poker
  }

  sit(userId: string, seat: number, buyIn: number): void {
    const { table, poker } = this
    const { min_buy_in, max_buy_in } = buyInRange(table.room)
    if (table.isSeated(userId)) refuse(409, 'Ya estás sentado en esta mesa')
    if (!isWholeBetween(seat, 0, table.room.max_players - 1)) refuse(400, 'Asiento no válido')
    if (poker.seats.some((other) => other.seat === seat)) refuse(409, 'Ese asiento está ocupado')
    if (!(buyIn >= min_buy_in && buyIn <= max_buy_in)) {
      refuse(400, `El buy-in debe estar entre ${min_buy_in} y ${max_buy_in}`)
    }
    const stack = toChips(buyIn)
    table.seat(userId, toMoney(stack))
    poker.seats.push({ seat, userId, stack })
    table.cancel('empty')
    table.emit('poker:player_action', { seat_number: seat, action_type: 'sit' })
    const isAlone = !table.room.player_ids.some((id) => id !== userId && this.isThere(id))
    if (isAlone && userId !== table.room.host_id) table.callHost(userId)
    // While nobody was there, the turn of an absent player stood still.
    if (table.presence.isGone(table.room.turn?.user_id ?? '')) this.goOn(poker.hand!)
  }

  /** Stands up a player, and gives the chips that they take with them. */
  leave(userId: string): number {
    const seat = this.ownSeat(userId)
    if (isInHand(seat)) refuse(409, 'No puedes levantarte durante una mano')
    this.standUp(seat)
    return stackOf(seat)
  }

  /** Stands up an absent player; with cards in hand, only after the hand. */
  giveUpOn(userId: string): void {
    const { table, poker } = this
    const seat = seatOf(table.room, userId)
    if (!seat || isInHand(seat)) return
    // Between hands, the caller sends the message.
    if (poker.hand) this.dismiss(seat)
    else this.standUp(seat)
  }

  startHand(userId: string): void {
    const { table, poker } = this
    this.ownSeat(userId)
    // Two players may press "start" at once, and both get the same hand.
    if (poker.hand && poker.dealtIds?.includes(userId)) return
    if (poker.hand) refuse(409, 'Ya hay una mano en curso')
    if (poker.seats.length < 2) refuse(409, 'Se necesitan al menos 2 jugadores')
    // Absent players aren't dealt in, as they would pay blinds for a hand that they don't see.
    const away = poker.seats.filter((seat) => seat.userId !== userId && !this.isThere(seat.userId))
    if (poker.seats.length - away.length < 2) {
      for (const seat of away) table.callPlayer(seat.userId)
      const names = away.map((seat) => table.nameOf(seat.userId))
      refuse(409, `Aún no han vuelto a la mesa: ${names.join(', ')}`)
    }
    for (const seat of away) if (!table.presence.isLooking(seat.userId, WAIT_MS)) this.dismiss(seat)
    this.deal(poker.seats.filter((seat) => !away.includes(seat)))
  }

  deal(players = this.poker.seats): void {
    const { table, poker } = this
    const seats = players.toSorted((a, b) => a.seat - b.seat)
    const button = seats.find(({ seat }) => seat > (poker.lastDealer ?? -1)) ?? seats[0]!
    const first = seats.indexOf(button) + 1
    const inOrder = [...seats.slice(first), ...seats.slice(0, first)]
    const hand = deal(poker.limits, inOrder, shuffled(DECK, table.world.chance))
    poker.hand = hand
    poker.lastDealer = button.seat
    poker.dealtIds = seats.map((seat) => seat.userId)
    // Comes first: hidden pages also read the new hand, which would count as having seen the last one.
    this.tellLosers()
    table.setStatus('playing')

    table.emit('poker:hand_started', {})
    for (const [place, seat] of inOrder.entries()) {
      seat.player = hand.players[place]!
      table.emitTo(seat.userId, 'poker:cards_dealt', { cards: seat.player.cards })
    }
    this.goOn(hand)
  }

  act(userId: string, { action_type, amount, turn }: PokerAction): void {
    const { hand } = this.poker
    const { player } = this.ownSeat(userId)
    const isLate = turn !== undefined && turn !== turnOf(viewOf(this.table, userId))
    if (!player || hand?.toAct !== player || isLate) return refuse(409, 'No es tu turno')
    this.play(hand, action_type, toChips(amount))
  }

  /** Tells a player who connects that it is their turn, as the table's record doesn't say so. */
  greet(userId: string): void {
    const { table, poker } = this
    if (poker.hand?.toAct) table.emitTo(userId, 'poker:action_required', this.turn())
  }

  /** Closes the table. A running hand doesn't count: all chips in it are refunded. */
  close(): void {
    this.table.close()
    this.table.emit('poker:table_closed', {})
  }

  closeIfLeftEmpty(): void {
    const { table, poker } = this
    if (poker.seats.length > 0) return
    table.after('empty', EMPTY_TABLE_MS, () => {
      // An empty table stays open while somebody who looked at it recently may still wait for friends.
      const { looked_at } = table.room
      const isAwaited = Object.keys(looked_at).some((id) => table.presence.isLooking(id, WAIT_MS))
      if (isAwaited) this.closeIfLeftEmpty()
      else this.close()
    })
  }

  private ownSeat(userId: string): Seat {
    return seatOf(this.table.room, userId) ?? refuse(409, 'No estás sentado en esta mesa')
  }

  private hasStandIn(userId: string): boolean {
    const { connections } = this.table.room
    const own = Object.keys(connections).filter((id) => connections[id] === userId)
    return own.join() === STAND_IN
  }

  private isThere(userId: string): boolean {
    return this.hasStandIn(userId) || this.table.presence.isReachable(userId)
  }

  private standUp(seat: Seat): void {
    const { table, poker } = this
    const { connections } = table.room
    table.refund(seat.userId, stackOf(seat))
    table.unseat(seat.userId)
    if (connections[STAND_IN] === seat.userId) delete connections[STAND_IN]
    poker.seats = poker.seats.filter((other) => other !== seat)
    table.emit('poker:player_action', { seat_number: seat.seat, action_type: 'leave' })
    this.closeIfLeftEmpty()
  }

  /** Stands up an absent player, and tells them that their chips are refunded. */
  private dismiss(seat: Seat): void {
    this.table.tellOfRefund(() => this.standUp(seat))
  }

  /** Tells players who lost all chips while on another page: their seat is gone, and soon the hand as well. */
  private tellLosers(): void {
    const { table, poker } = this
    const { loss } = poker
    if (!loss) return
    delete poker.loss
    const title = `Perdiste tus fichas en la mesa ${table.room.code} de Poker`
    for (const userId of loss.userIds) {
      // Players who have read the table since then have seen it.
      if (table.presence.hasLookedSince(userId, loss.at)) continue
      const content = `La mano terminó sin ti: ganó ${loss.winner}.`
      table.write(userId, title, content, 'resultado_de_partida')
    }
  }

  private turn() {
    const timeout = Math.round(this.table.presence.turnLeft() / 1000)
    return { seat_number: this.poker.hand?.toAct?.seat, timeout }
  }

  private play(hand: Hand, action_type: PokerActionType, chips?: number): void {
    const seat_number = hand.toAct?.seat
    act(hand, action_type, chips)
    this.table.presence.endTurn()
    this.table.emit('poker:player_action', { seat_number, action_type })
    this.goOn(hand)
  }

  private goOn(hand: Hand): void {
    const { table, poker } = this
    if (isOver(hand)) return this.finish(hand)
    if (!hand.toAct) this.showStreet(hand)
    if (!hand.toAct) return table.after('run-out', RUN_OUT_MS, () => this.goOn(hand))
    const { userId } = poker.seats.find(({ player }) => player === hand.toAct)!
    const [ms, actionOf] = this.hasStandIn(userId)
      ? ([STAND_IN_MS, actionOfStandIn] as const)
      : ([TURN_MS, actionOnTimeout] as const)
    table.presence.startTurn(userId, ms, () => this.play(hand, actionOf(hand)))
    table.emit('poker:action_required', this.turn())
  }

  private showStreet(hand: Hand): void {
    const cards = dealStreet(hand)
    if (hand.board.length === 3) return this.table.emit('poker:flop', { cards })
    this.table.emit(hand.board.length === 4 ? 'poker:turn' : 'poker:river', { card: cards[0] })
  }

  private finish(hand: Hand): void {
    const { table, poker } = this
    const prizes = [...settle(hand)].map(([winner, chips]) => ({
      userId: poker.seats.find(({ player }) => player === winner)!.userId,
      amount: toMoney(chips),
    }))
    const showdown = Object.fromEntries(
      poker.seats.map(({ userId, player }) => [userId, player && showdownOf(hand, player)]),
    )
    for (const seat of poker.seats) {
      seat.stack = seat.player?.stack ?? seat.stack
      delete seat.player
    }
    table.room.stakes = Object.fromEntries(poker.seats.map((seat) => [seat.userId, stackOf(seat)]))
    delete poker.hand
    const winners = prizes.map(({ userId, amount }) => ({
      username: table.nameOf(userId),
      amount,
      ...showdown[userId],
    }))
    poker.lastHand = { winners, board: hand.board, showdown }
    this.count(prizes)
    const userIds = poker.seats.filter(({ stack }) => stack === 0).map(({ userId }) => userId)
    poker.loss = { userIds, winner: winners[0]!.username, at: table.now() }
    table.after('loss', LOOK_MS, () => this.tellLosers())
    for (const seat of poker.seats) {
      if (seat.stack === 0 || table.presence.isGone(seat.userId)) this.dismiss(seat)
    }
    table.setStatus('waiting')
    table.emit('poker:hand_winner', { winners })
  }

  private count(prizes: { userId: string; amount: number }[]): void {
    const { table, poker } = this
    const winnings = `total_won_${table.room.mode}` as const
    poker.handsPlayed += 1
    table.recordResult(
      prizes.map(({ userId }) => userId),
      poker.dealtIds,
    )
    for (const id of poker.dealtIds ?? []) {
      const stats = (table.world.pokerStats[id] ??= {})
      const prize = prizes.find(({ userId }) => userId === id)
      stats.total_hands_played = (stats.total_hands_played ?? 0) + 1
      stats.total_hands_won = (stats.total_hands_won ?? 0) + (prize ? 1 : 0)
      stats[winnings] = cents((stats[winnings] ?? 0) + (prize?.amount ?? 0))
    }
  }
}
