import type { PersonName } from '../../backend/server/people.ts'
import type { World } from '../../backend/server/world.ts'
import type { Phone } from './Phone.ts'

export interface Figure {
  value: number
  unit: 'ms' | 'kB'
  aim?: number
}

/** Something to be timed. Each file in `measures/` exports a list of them as `measures`. */
export interface Measure {
  name: string
  as?: PersonName
  /** Adds the records it needs to a new world. */
  prepare?: (world: World) => void
  /** Runs several times, each on a new phone; the medians are printed under these labels. */
  take: (phone: Phone) => Promise<Record<string, Figure>>
}

/** `outcome`: from a deed until what came of it shows, the way over the network included. */
export const AIMS = {
  paint: 2500,
  blocked: 300,
  tap: 100,
  outcome: 1000,
  nextVisit: 1000,
  frame: 34,
}

export const ms = (value: number, aim?: number): Figure => ({ value, unit: 'ms', aim })
