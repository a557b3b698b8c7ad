import { isRecord } from '@/core/wire'
/**
 * Whether a stored record holds all that was sent. A new picture is stored under an address, so it counts
 * if that differs from `before`.
 */
export const isStored = (sent: object, stored: object, before: object = {}): boolean =>
  Object.entries(sent).every(([name, value]: [string, unknown]) => {
    if (value === undefined) return true
    const [now, old] = [stored, before].map((record) => (record as Record<string, unknown>)[name])
    if (isRecord(value)) return isRecord(now) && isStored(value, now)
    return typeof value === 'string' && value.startsWith('data:')
      ? Boolean(now) && now !== old
      : JSON.stringify(value) === JSON.stringify(now)
  })
