import { createContext } from 'react'

/** What the frame tells its screens of the dialogs that it lays over any of them. */
export const OverThePage = createContext({
  /** One is open: a dialog that a screen opened now, by itself, would cover it. */
  isCovered: false,
  /** Lays "Comprar Fuegos" over all that is open, which stays. */
  buyFires: () => {},
  /** The ride under way, else the form for one that begins here. */
  orderRide: () => {},
  /** The scanner for what a till or a driver shows. */
  payByQr: () => {},
  /** Puts the chat of a ride on top of all that is open; none where there is no chat. */
  writeAboutRide: undefined as ((rideId: string) => void) | undefined,
})
