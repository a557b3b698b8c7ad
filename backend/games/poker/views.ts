/*
 * Turns a stored poker room into the plain records a client gets: a short summary for a list of
 * tables, and a full view for one person. Both start from the same basic fields. The full view
 * adds one entry per chair and the state of the running hand, and the viewer's id decides which
 * cards are filled in. The functions read the room and assign nothing to it.
 */
import type {
  PokerHand,
  PokerSeat,
  PokerTable,
  PokerTableSummary,
} from '@/games/tables/poker/records'
import { userIn } from '../../server/users.ts'
import type { Table } from '../table.ts'
import { buyInRange, isInHand, type PokerRoom, seatOf, stackOf, toMoney } from './pokerRoom.ts'
import { type Hand, potOf, rolesOf } from './rules.ts'

function basicsOf({ id, code, name, mode, max_players, poker: { limits } }: PokerRoom) {
  return {
    id,
    code,
    name,
    currency_type: mode,
    betting_structure: limits.structure,
    small_blind: toMoney(limits.smallBlind),
    big_blind: toMoney(limits.bigBlind),
    max_seats: max_players,
  }
}

/**
 * A host who can't be found gives an empty name and no avatar. Any status but 'playing' is shown
 * as 'waiting', and a host counts as owner even without a seat.
 */
export function summaryOf({ room, world }: Table<PokerRoom>, readerId: string): PokerTableSummary {
  const host = userIn(world, room.host_id)
  return {
    ...basicsOf(room),
    seats_occupied: room.poker.seats.length,
    host_username: host?.username ?? '',
    host_avatar: host?.avatar_url,
    status: room.status === 'playing' ? 'active' : 'waiting',
    is_own: room.host_id === readerId || room.player_ids.includes(readerId),
  }
}

/** The table as one person sees it: without the deck and other people's cards. */
export function viewOf(table: Table<PokerRoom>, viewerId: string): PokerTable {
  const { room } = table
  const { hand, handsPlayed, lastHand } = room.poker
  return {
    table: { ...basicsOf(room), ...buyInRange(room), total_hands_played: handsPlayed },
    seats: Array.from({ length: room.max_players }, (_, seat) => seatView(table, seat, viewerId)),
    currentHand: hand ? handView(hand) : null,
    mySeat: seatOf(room, viewerId)?.seat ?? null,
    isHost: room.host_id === viewerId,
    lastHand: lastHand && {
      winners: lastHand.winners,
      board: lastHand.board,
      own: lastHand.showdown[viewerId],
    },
  }
}

function seatView(table: Table<PokerRoom>, seat_number: number, viewerId: string): PokerSeat {
  const { seats, hand } = table.room.poker
  const place = { id: `${table.room.id}:${seat_number}`, seat_number }
  // The list holds taken seats only, so its index isn't the chair number and the chair has to be
  // searched for.
  const seat = seats.find((one) => one.seat === seat_number)
  if (!seat) return { ...place, status: 'empty' }

  const { userId, player } = seat
  const { username, avatar_url } = table.user(userId)
  const roles = hand && rolesOf(hand)
  // Compares player objects by identity. Without the check for `player`, a seat without one would
  // match an absent role between hands, as undefined equals undefined, and would be shown as
  // dealer and both blinds.
  const plays = (role: 'dealer' | 'small' | 'big') => Boolean(player && roles?.[role] === player)
  const cards = isInHand(seat) ? player!.cards : []
  // Other people's cards become null one by one, so a client learns how many there are but not
  // which.
  return {
    ...place,
    status: 'occupied',
    user_id: userId,
    username,
    avatar_url,
    stack: stackOf(seat),
    current_bet: toMoney(player?.bet ?? 0),
    is_in_hand: isInHand(seat),
    is_all_in: player?.stack === 0,
    is_dealer: plays('dealer'),
    is_small_blind: plays('small'),
    is_big_blind: plays('big'),
    hole_cards: cards.map((card) => (userId === viewerId ? card : null)),
  }
}

function handView(hand: Hand): PokerHand {
  const { board } = hand
  // The round follows from the number of board cards: 3 gives index 0, 'flop', and 5 gives index
  // 2, 'river'. An empty board gives index -3, which finds nothing and falls back to 'preflop'.
  return {
    total_pot: toMoney(potOf(hand)),
    current_bet: toMoney(hand.currentBet),
    min_raise: toMoney(hand.leastRaise),
    current_round: ['flop', 'turn', 'river'][board.length - 3] ?? 'preflop',
    flop_cards: board.slice(0, 3),
    turn_card: board[3],
    river_card: board[4],
    action_on_seat: hand.toAct?.seat ?? null,
  }
}
