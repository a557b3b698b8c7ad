import type { WireNumber } from '@/core/wire'
import type { StakeCurrency } from '@/games/rooms/wager'

export type PokerBettingStructure = 'no_limit' | 'pot_limit' | 'fixed_limit'
export type PokerActionType = 'fold' | 'check' | 'call' | 'bet' | 'raise' | 'all_in'
export type PokerSuit = 'hearts' | 'diamonds' | 'clubs' | 'spades'

export interface PokerCard {
  rank: string
  suit: PokerSuit
}

export interface PokerAction {
  action_type: PokerActionType
  /** For a bet or a raise: the total that leaves the player's chips, including the call. */
  amount?: number
  /**
   * The decision that the action is meant for, as named by `turnOf`. After a lost connection an
   * action may arrive late.
   */
  turn?: string
}

interface TableBasics {
  id: string
  code: string
  name: string
  currency_type: StakeCurrency
  betting_structure: PokerBettingStructure
  small_blind: WireNumber
  big_blind: WireNumber
  max_seats: number
}

export interface PokerTableSummary extends TableBasics {
  seats_occupied: number
  host_username: string
  host_avatar?: string | null
  status: string
  /** Whether the signed-in player has created the table or has a seat. */
  is_own?: boolean
}

export interface PokerTableSettings extends TableBasics {
  min_buy_in: WireNumber
  max_buy_in: WireNumber
  total_hands_played: number
}

export interface PokerTableRequest extends Omit<TableBasics, 'id' | 'code'> {
  small_blind: number
  big_blind: number
  is_public: boolean
}

export interface PokerPlayerStats {
  total_hands_played?: WireNumber
  total_hands_won?: WireNumber
  total_won_coins?: WireNumber
  total_won_fires?: WireNumber
}

export interface PokerSeat {
  id: string
  seat_number: number
  status: 'occupied' | 'empty'
  user_id?: string
  username?: string
  avatar_url?: string | null
  stack?: WireNumber
  current_bet?: WireNumber
  is_in_hand?: boolean
  is_all_in?: boolean
  is_dealer?: boolean
  is_small_blind?: boolean
  is_big_blind?: boolean
  /** Cards of other players are null. */
  hole_cards?: (PokerCard | null)[]
}

export interface PokerHand {
  total_pot: WireNumber
  current_bet: WireNumber
  /** The smallest raise; without it, the big blind. */
  min_raise?: WireNumber
  current_round: string
  flop_cards?: PokerCard[] | null
  turn_card?: PokerCard | null
  river_card?: PokerCard | null
  /** Null while the last cards are dealt to players who are all in. */
  action_on_seat: number | null
}

export interface PokerTable {
  table: PokerTableSettings
  seats: PokerSeat[]
  currentHand?: PokerHand | null
  mySeat: number | null
  isHost: boolean
  /** The last hand that has ended, also while the next one runs. */
  lastHand?: PokerResult | null
}

export interface PokerWinner {
  username?: string
  amount: WireNumber
  /** For example "Doble Par". Missing when all others have folded. */
  hand_name?: string
  /** The winner's own two cards, only after a showdown. */
  cards?: PokerCard[]
}

export interface PokerResult {
  winners: PokerWinner[]
  board: PokerCard[]
  /** For a player who was in the showdown. */
  own?: { cards: PokerCard[]; hand_name: string }
}
