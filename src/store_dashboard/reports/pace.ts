/** Compares a day's sales at an hour (0 to 23) with a target, which is always a fifth above them. */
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
