import type { PersonName } from '../../backend/server/people.ts'
import type { World } from '../../backend/server/world.ts'
import type { Phone } from './Phone.ts'

export interface Figure {
  ms: number
  aim?: number
}

/** Something to be timed. Each file in `measures/` exports a list of them as `measures`. */
export interface Measure {
  name: string
  as?: PersonName
  /** On an office's computer, whose user sits there all day, in place of the cheap phone. */
  isDesktop?: boolean
  /** Adds the records it needs to a new world. */
  prepare?: (world: World) => void
  /** Runs on a new phone, and again where an aim is missed; the best times count. */
  take: (phone: Phone) => Promise<Record<string, Figure>>
}

/** In ms. `content`: from the start of a visit until what one came for is painted. */
export const AIMS = {
  content: 2500,
  /** Where most people come in: signing in, the lobby, a store, a raffle's link. */
  contentAtTheDoor: 2300,
  /** The till, and desks with thousands of rows. */
  contentOfDesk: 3000,
  nextVisit: 1500,
  /** Beyond 50 ms at a time, while people already want to tap. */
  blocked: 300,
  tap: 100,
  /** The first time, what it is made of has to be read. */
  firstDialog: 150,
  /** From a deed until what came of it shows, the way over the network included. */
  outcome: 1000,
  frame: 34,
  work: 8,
}

export const ms = (time: number, aim?: number): Figure => ({ ms: time, aim })
