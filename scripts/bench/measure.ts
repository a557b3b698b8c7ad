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
  /** Runs on a desktop with an office's connection, in place of the cheap phone. */
  isDesktop?: boolean
  /** Adds the records that it needs to a new world. */
  prepare?: (world: World) => void
  /** Runs on a new phone, and again if it misses an aim; the best times count. */
  take: (phone: Phone) => Promise<Record<string, Figure>>
}

/** In ms. `content` is the time from the start of a visit until what users come for is painted. */
export const AIMS = {
  content: 2500,
  /** For the screens where most visits begin: the login, the lobby, a store, a raffle's link. */
  contentAtTheDoor: 2300,
  /** For the till, and for desks with thousands of rows. */
  contentOfDesk: 3000,
  nextVisit: 1500,
  /** The time in which the page can't react, beyond 50 ms at a stretch, after its content shows. */
  blocked: 300,
  tap: 100,
  /** Longer than a tap: the first time, the dialog's code has to be read. */
  firstDialog: 150,
  /** From a press until its result shows, with the way over the network. */
  outcome: 1000,
  frame: 34,
  work: 8,
}

export const ms = (time: number, aim?: number): Figure => ({ ms: time, aim })
