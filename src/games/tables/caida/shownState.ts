import type { CaidaGameState, CaidaRoom } from '../caidaRecords'

export type ShownState = Partial<CaidaGameState> | undefined

const handsOf = (state: ShownState) => Object.values(state?.hands ?? {})

/**
 * The cards to show after a read. In a running game they come from the updates, as a read may be
 * older than the last one.
 */
export function stateAfterRead(shown: ShownState, { status, game_state }: CaidaRoom): ShownState {
  if (!game_state || Object.keys(game_state).length === 0) return shown
  if (status !== 'playing' || !shown) return game_state
  return handsOf(shown).length === 0 && handsOf(game_state).length > 0 ? game_state : shown
}

export const cardsLeft = (state: NonNullable<ShownState>) =>
  handsOf(state).reduce((sum, hand) => sum + (hand?.length ?? 0), state.deck?.length ?? 0)

export const turnIdOf = ({ status, player_ids, current_turn_index }: CaidaRoom) =>
  status === 'playing' ? player_ids?.[current_turn_index] : undefined

/** The player with the most points. Two players never end with the same. */
export function winnerIdOf({ status }: CaidaRoom, state: ShownState): string | undefined {
  const scores = Object.entries(state?.scores ?? {}).toSorted(([, a], [, b]) => b - a)
  return status === 'finished' ? scores[0]?.[0] : undefined
}
