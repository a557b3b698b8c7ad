/** A target that stays a fifth ahead of the sales, and how they stand against it at an hour (0 to 23). */
export function paceOf(sales: number, hour: number) {
  const target = Math.max(1.2 * sales, 100)
  const elapsed = (hour + 1) / 24
  const expected = target * elapsed
  return {
    target,
    achieved: sales / target,
    elapsed,
    expected,
    pace: sales / expected,
    projected: sales / elapsed,
  }
}
