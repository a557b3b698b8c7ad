/**
 * Browser storage that never throws. Where it is full or forbidden, this page remembers; foreign values
 * count as "nothing stored".
 */
export type StorageArea = 'local' | 'session'

const areaOf = (area: StorageArea) => (area === 'local' ? localStorage : sessionStorage)

/** What the browser doesn't take: without it, nobody could even sign in there. */
const unkept = { local: new Map<string, string>(), session: new Map<string, string>() }
// Another tab knows better by then.
globalThis.window?.addEventListener?.('storage', ({ key }) => unkept.local.delete(key!))

export function readStored(key: string, area: StorageArea = 'local'): string | null {
  try {
    return unkept[area].get(key) ?? areaOf(area).getItem(key)
  } catch {
    return null
  }
}

/** The stored JSON value, as any release has left it: `readKept` gives it today's shape. */
export function readStoredJson(key: string, area: StorageArea = 'local'): unknown {
  try {
    return JSON.parse(readStored(key, area) ?? 'null')
  } catch {
    return null
  }
}

export function storedKeys(prefix: string, area: StorageArea = 'local'): string[] {
  const keys = [...unkept[area].keys()]
  try {
    keys.push(...Object.keys(areaOf(area)).filter((key) => !unkept[area].has(key)))
  } catch {
    // There are no others.
  }
  return keys.filter((key) => key.startsWith(prefix))
}

/**
 * Stores a text as it is and anything else as JSON; null removes the key. False when the browser doesn't
 * take it, and it ends with the page.
 */
export function writeStored(key: string, value: unknown, area: StorageArea = 'local'): boolean {
  const isGone = value === null || value === undefined
  const text = typeof value === 'string' ? value : JSON.stringify(value)
  unkept[area].delete(key)
  try {
    if (isGone) areaOf(area).removeItem(key)
    else areaOf(area).setItem(key, text)
    return true
  } catch {
    if (!isGone) unkept[area].set(key, text)
    return false
  }
}
