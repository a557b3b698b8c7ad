/** The tabs that open after a press, in one file that loads after the market's first picture. */
export { Places } from '../places/Places'
export { Trips } from '../trips/Trips'
