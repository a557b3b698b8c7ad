/** In Fires: a prize's value shared out, rounded up to the cent, so that all numbers cover it. */
export const pricePerNumber = (prizeValue: number, numbers: number): number =>
  numbers > 0 ? Math.ceil((prizeValue * 100) / numbers - 1e-7) / 100 : 0
