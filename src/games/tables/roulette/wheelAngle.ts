/** Clockwise from the top, as in `wheel.svg`. */
const POCKETS = [
  0, 32, 15, 19, 4, 21, 2, 25, 17, 34, 6, 27, 13, 36, 11, 30, 8, 23, 10, 5, 24, 16, 33, 1, 20, 14,
  31, 9, 22, 18, 29, 7, 28, 12, 35, 3, 26,
]

/** The wheel's angle after at least three more turns, with the number's pocket below the pointer. */
export function angleAfterTurn(angle: number, number: number): number {
  const pocketAngle = (POCKETS.indexOf(number) * 360) / POCKETS.length
  return angle + 1440 - ((angle + pocketAngle) % 360)
}
