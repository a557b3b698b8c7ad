import { createContext } from 'react'

/** The dialogs that the frame can open over any screen. */
export const OverThePage = createContext({
  /** Whether one is open. A screen then opens no dialog by itself, as it would cover this one. */
  isCovered: false,
  /** Opens "Comprar Fuegos" over all that is open, which stays. */
  buyFires: () => {},
  /** Opens the current ride, or else the form for a new one. */
  orderRide: () => {},
  /** Opens the scanner for the QR code of a till or a driver. */
  payByQr: () => {},
  /** Opens the chat of a ride over all that is open; undefined where there is no chat. */
  writeAboutRide: undefined as ((rideId: string) => void) | undefined,
})
