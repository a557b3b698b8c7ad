import { useState } from 'react'
import type { LatLng } from '../records'

export type Corrections = Record<'from' | 'to', LatLng | null>

export const NO_CORRECTIONS: Corrections = { from: null, to: null }
const BLANK = { corrections: NO_CORRECTIONS, boostText: '' }

/** What a passenger has set for a ride. It is kept when the dialog closes, until the ride ends. */
export function useRideNotes(rideId: string | undefined) {
  const [held, setHeld] = useState({ rideId, notes: BLANK })
  const notesIn = (state: typeof held) => (state.rideId === rideId ? state.notes : BLANK)
  return {
    ...notesIn(held),
    set: (changes: Partial<typeof BLANK>) =>
      setHeld((state) => ({ rideId, notes: { ...notesIn(state), ...changes } })),
  }
}

export type RideNotes = ReturnType<typeof useRideNotes>
