/** "1.4.12" as [1, 4, 12]; null when a part doesn't begin with digits. */
function readVersion(text: string): number[] | null {
  const parts = text
    .trim()
    .split('.')
    .map((part) => Number.parseInt(part, 10))
  return parts.every((part) => part >= 0) ? parts : null
}

/** Whether one dotted version comes before another; false where one can't be read. */
export function isOlderVersion(version: string, than: string): boolean {
  const [a, b] = [readVersion(version), readVersion(than)]
  if (!a || !b) return false
  for (let index = 0; index < Math.max(a.length, b.length); index++) {
    const difference = (a[index] ?? 0) - (b[index] ?? 0)
    if (difference !== 0) return difference < 0
  }
  return false
}
