/** In Fires: a prize's value divided by its numbers, rounded up to the cent so that they cover it. */
export const pricePerNumber = (prizeValue: number, numbers: number): number =>
  numbers > 0 ? Math.ceil((prizeValue * 100) / numbers - 1e-7) / 100 : 0
