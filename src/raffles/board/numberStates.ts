/*
 * Reduces a raffle's list of numbers to the taken ones and their counts, and works out how a
 * number looks to the viewer.
 */
import { sameId } from '@/core/wire'
import type { RaffleNumber } from '../records'

export type TakenState = 'sold' | 'reserved'

export const isTaken = (state: string): state is TakenState =>
  state === 'sold' || state === 'reserved'

/**
 * Taken entries without an owner are left out too, not only the user's own.
 */
export const takenByOthers = (numbers: readonly RaffleNumber[], userId: string | undefined) =>
  numbers
    .filter(({ state, ownerId }) => isTaken(state) && ownerId && !sameId(ownerId, userId))
    .map(({ idx }) => idx)

/** Which numbers are taken, and how many. Any other state counts as available. */
export function numberStates(range: number | null | undefined, numbers: readonly RaffleNumber[]) {
  const total = range ?? 0
  const taken = new Map<number, TakenState>()
  // A later entry for a number replaces an earlier one. With range 100, the entries 5 sold, 7
  // reserved, 7 available and 120 sold leave only 5: 1 sold, 0 reserved, 99 available.
  for (const { idx, state } of numbers) {
    if (isTaken(state) && idx >= 1 && idx <= total) taken.set(idx, state)
    else taken.delete(idx)
  }
  let sold = 0
  for (const state of taken.values()) if (state === 'sold') sold++
  return { taken, total, sold, reserved: taken.size - sold, available: total - taken.size }
}
export type NumberStates = ReturnType<typeof numberStates>

export type NumberLook = TakenState | 'bought' | 'held' | 'selected' | 'free'

export function lookOf(
  state: TakenState | undefined,
  isMine: boolean,
  isSelected: boolean,
): NumberLook {
  // Selection counts only while a number isn't taken; a chosen number that becomes taken shows as
  // taken.
  if (!state) return isSelected ? 'selected' : 'free'
  if (!isMine) return state
  return state === 'sold' ? 'bought' : 'held'
}

/**
 * Works because `lookOf` renames the viewer's own taken numbers to bought or held.
 */
export const isSomebodyElses = (look: NumberLook) => isTaken(look)
