/*
 * Keeps count of the gifts given, once per rule and once in a book that separates rules from
 * staff. `noteGift` gets this state from the world, which the module declaration below extends
 * with `GiftsState`, and changes it in place. `isSoldOut` compares a rule's own count with its
 * maximum.
 */
import type { WelcomeEvent, WelcomeEventFields } from '@/admin/giftRecords'
import { refuse } from '../server/refusal.ts'
import type { StoredUser, World } from '../server/world.ts'

export interface StoredWelcomeEvent extends WelcomeEventFields, Pick<WelcomeEvent, 'tutorial_id'> {
  id: string
  is_active: boolean
  total_claims: number
  total_coins_claimed: number
}

interface Given {
  claims: number
  coins: number
  fires: number
}

export interface GiftsState {
  welcomeEvents: StoredWelcomeEvent[]
  giftBook: {
    byEvents: Given
    byStaff: Given
    /** The people who received a gift, each with their number of games at that time. */
    receivers: Map<string, number>
    returned: Set<string>
  }
}

declare module '../server/world.ts' {
  interface World extends GiftsState {}
}

/** Records a gift, from a rule or from the staff. */
export function noteGift(
  { welcomeEvents, giftBook }: World,
  { id, total_games_played = 0 }: StoredUser,
  { coins, fires, eventId }: { coins: number; fires: number; eventId?: string },
): void {
  const event = welcomeEvents.find((one) => one.id === eventId)
  if (event) {
    // This comes before the first change, so a refused gift leaves all counts as they were.
    if (isSoldOut(event)) refuse(410, 'Este regalo ya se agotó')
    event.total_claims += 1
    event.total_coins_claimed += coins
  }
  const book = eventId === undefined ? giftBook.byStaff : giftBook.byEvents
  book.claims += 1
  book.coins += coins
  book.fires += fires
  // Only the first gift sets the number of games, so later gifts don't restart the count of games
  // played since.
  if (!giftBook.receivers.has(id)) giftBook.receivers.set(id, total_games_played)
}

/**
 * With a maximum of 500, the 500th claim still goes through and the next one doesn't. Null means
 * no limit.
 */
export const isSoldOut = ({ max_claims, total_claims }: StoredWelcomeEvent) =>
  max_claims !== null && total_claims >= max_claims
