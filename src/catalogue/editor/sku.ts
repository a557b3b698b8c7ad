/**
 * Draws a nine-digit string from 100000000 to 999999999; repeats are possible.
 */
export const generateNumericSku = () =>
  String(100_000_000 + Math.floor(Math.random() * 900_000_000))
