import type {
  PokerActionType,
  PokerBettingStructure,
  PokerCard,
} from '@/games/tables/poker/records'
import { refuse } from '../../server/refusal.ts'
import { nameOfHand, strengthOf } from './cards.ts'

// Texas Hold'em. Chips are counted in cents, so that nothing has to be rounded.

export interface Limits {
  structure: PokerBettingStructure
  smallBlind: number
  bigBlind: number
}

export interface Player {
  seat: number
  stack: number
  cards: PokerCard[]
  /** Chips put in during this round. */
  bet: number
  /** Chips put in during the whole hand. */
  paid: number
  hasFolded: boolean
  /** The highest bet at the time of this player's last action in the round. */
  actedAt?: number
}

export interface Hand extends Limits {
  /** Clockwise from the dealer's left, with the dealer last. */
  players: Player[]
  deck: PokerCard[]
  board: PokerCard[]
  currentBet: number
  leastRaise: number
  /** The number of full bets and raises in this round. */
  bets: number
  /** Undefined once the betting round is over. */
  toAct?: Player
}

const MOST_FIXED_BETS = 4

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)
const inWords = (chips: number) => (chips / 100).toLocaleString('es-VE')
const contenders = ({ players }: Hand) => players.filter(({ hasFolded }) => !hasFolded)
const hasOpponentWithChips = (hand: Hand, player: Player) =>
  contenders(hand).some((other) => other !== player && other.stack > 0)

export const potOf = ({ players }: Hand) => sum(players.map(({ paid }) => paid))

/** With only two players, the dealer posts the small blind. */
export function rolesOf({ players }: Hand) {
  const [small, big] = players.length === 2 ? players.toReversed() : players
  return { dealer: players.at(-1)!, small: small!, big: big! }
}

/** Deals a hand. `seats` are in order, clockwise from the dealer's left. */
export function deal(
  limits: Limits,
  seats: { seat: number; stack: number }[],
  shuffledDeck: PokerCard[],
): Hand {
  const deck = [...shuffledDeck]
  const hand: Hand = {
    ...limits,
    players: seats.map(({ seat, stack }) => ({
      seat,
      stack,
      cards: deck.splice(0, 2),
      bet: 0,
      paid: 0,
      hasFolded: false,
    })),
    deck,
    board: [],
    currentBet: limits.bigBlind,
    leastRaise: limits.bigBlind,
    bets: 1,
  }
  const { small, big } = rolesOf(hand)
  putIn(small, Math.min(small.stack, limits.smallBlind))
  putIn(big, Math.min(big.stack, limits.bigBlind))
  passTurn(hand, big)
  return hand
}

/** Acts for the player whose turn it is. `chips` is the amount that a bet or raise takes from the stack. */
export function act(hand: Hand, action: PokerActionType, chips = 0): void {
  const player = hand.toAct ?? refuse(409, 'No es tu turno')
  const toCall = hand.currentBet - player.bet
  switch (action) {
    case 'fold':
      player.hasFolded = true
      break
    case 'check':
      if (toCall > 0) refuse(400, 'Debes igualar la apuesta o retirarte')
      break
    case 'call':
      putIn(player, Math.min(toCall, player.stack))
      break
    case 'all_in':
      // If all others are all in, only the call is taken: anything more would come back.
      if (player.stack > toCall && hasOpponentWithChips(hand, player)) {
        raise(hand, player, player.stack)
      } else putIn(player, Math.min(toCall, player.stack))
      break
    case 'bet':
    case 'raise':
      raise(hand, player, chips)
      break
    default:
      refuse(400, 'Acción no válida')
  }
  player.actedAt = hand.currentBet
  passTurn(hand, player)
}

/** The action of a player whose time has run out. */
export const actionOnTimeout = (hand: Hand): PokerActionType =>
  hand.toAct?.bet === hand.currentBet ? 'check' : 'fold'

/** The absent user's action in the demo: calls small bets, so that a single visitor can see a whole hand. */
export function actionOfStandIn({ toAct, currentBet }: Hand): PokerActionType {
  const toCall = currentBet - toAct!.bet
  if (toCall === 0) return 'check'
  return toCall <= toAct!.stack / 5 ? 'call' : 'fold'
}

export const isOver = (hand: Hand) =>
  !hand.toAct && (contenders(hand).length === 1 || hand.board.length === 5)

/** A player's cards at the end of a hand; undefined if they folded, or if all others did. */
export function showdownOf(hand: Hand, { cards, hasFolded }: Player) {
  if (hasFolded || contenders(hand).length === 1) return undefined
  return { cards, hand_name: nameOfHand([...cards, ...hand.board]) }
}

/** Turns up the flop, the turn or the river, and opens the next betting round. */
export function dealStreet(hand: Hand): PokerCard[] {
  const cards = hand.deck.splice(0, hand.board.length === 0 ? 3 : 1)
  hand.board.push(...cards)
  for (const player of hand.players) Object.assign(player, { bet: 0, actedAt: undefined })
  const isDoubled = hand.structure === 'fixed_limit' && hand.board.length > 3
  Object.assign(hand, { currentBet: 0, bets: 0, leastRaise: hand.bigBlind * (isDoubled ? 2 : 1) })
  passTurn(hand, rolesOf(hand).dealer)
  return cards
}

/** Pays the pots into the winners' stacks, and gives each amount won, the main pot's first. */
export function settle(hand: Hand): Map<Player, number> {
  const won = new Map<Player, number>()
  const strength = ({ cards }: Player) => strengthOf([...cards, ...hand.board])
  const paidUpTo = (level: number) => sum(hand.players.map(({ paid }) => Math.min(paid, level)))
  const levels = [...new Set(contenders(hand).map(({ paid }) => paid))].toSorted((a, b) => a - b)

  for (const [place, level] of levels.entries()) {
    const isLast = place === levels.length - 1
    const pot = paidUpTo(isLast ? Infinity : level) - paidUpTo(levels[place - 1] ?? 0)
    const eligible = contenders(hand).filter(({ paid }) => paid >= level)
    const best = Math.max(...eligible.map(strength))
    const winners = eligible.filter((player) => strength(player) === best)
    for (const [order, winner] of winners.entries()) {
      // Leftover cents go to the first winners left of the dealer.
      const share = Math.floor(pot / winners.length) + Number(order < pot % winners.length)
      winner.stack += share
      won.set(winner, (won.get(winner) ?? 0) + share)
    }
  }
  return won
}

function putIn(player: Player, chips: number): void {
  player.stack -= chips
  player.bet += chips
  player.paid += chips
}

function raise(hand: Hand, player: Player, chips: number): void {
  const toCall = hand.currentBet - player.bet
  const by = chips - toCall
  const isFixed = hand.structure === 'fixed_limit'
  // An all-in below a full raise (with fixed limit, below half a bet) doesn't let others raise again.
  const fullRaise = isFixed ? hand.leastRaise / 2 : hand.leastRaise
  const isOpen = player.actedAt === undefined || hand.currentBet - player.actedAt >= fullRaise
  const most = { no_limit: Infinity, pot_limit: potOf(hand) + toCall, fixed_limit: 0 }
  const mostRaise = Math.max(hand.leastRaise, most[hand.structure])

  if (!isOpen || (isFixed && hand.bets >= MOST_FIXED_BETS)) {
    refuse(400, 'Ya no se puede subir: iguala o retírate')
  }
  if (chips > player.stack) refuse(400, 'No tienes tantas fichas')
  if (!(by >= hand.leastRaise || (by > 0 && chips === player.stack))) {
    refuse(400, `La apuesta mínima es ${inWords(toCall + hand.leastRaise)}`)
  }
  if (by > mostRaise) refuse(400, `La apuesta máxima es ${inWords(toCall + mostRaise)}`)

  putIn(player, chips)
  hand.currentBet = player.bet
  hand.leastRaise = Math.max(hand.leastRaise, by)
  if (by >= fullRaise) hand.bets += 1
}

function mustAct(hand: Hand, player: Player): boolean {
  if (player.hasFolded || player.stack === 0) return false
  if (!hasOpponentWithChips(hand, player)) {
    return contenders(hand).some(({ bet }) => bet > player.bet)
  }
  return player.actedAt === undefined || player.bet < hand.currentBet
}

function passTurn(hand: Hand, from: Player): void {
  const next = hand.players.indexOf(from) + 1
  const inOrder = [...hand.players.slice(next), ...hand.players.slice(0, next)]
  hand.toAct = inOrder.find((player) => mustAct(hand, player))
  if (hand.toAct) return
  // The part of a bet that nobody has called goes back.
  const [highest, second] = hand.players.toSorted((a, b) => b.bet - a.bet)
  if (!highest!.hasFolded) putIn(highest!, second!.bet - highest!.bet)
}
