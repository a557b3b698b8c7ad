/** What the market shows after a press: one file, which comes after its first picture. */
export { Places } from '../places/Places'
export { Trips } from '../trips/Trips'
