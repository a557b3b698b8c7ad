/**
 * Browser storage that never throws. Where it is full or forbidden, values last as long as the
 * page. A value that can't be read counts as none.
 */
export type StorageArea = 'local' | 'session'

const areaOf = (area: StorageArea) => (area === 'local' ? localStorage : sessionStorage)

/** Holds values that the browser refuses to store: otherwise nobody could even sign in there. */
const unkept = { local: new Map<string, string>(), session: new Map<string, string>() }
// Another tab has stored a newer value.
globalThis.window?.addEventListener?.('storage', ({ key }) => unkept.local.delete(key!))

export function readStored(key: string, area: StorageArea = 'local'): string | null {
  try {
    return unkept[area].get(key) ?? areaOf(area).getItem(key)
  } catch {
    return null
  }
}

/** The stored JSON value, in the form of the release that wrote it; `readKept` gives it today's. */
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
    // Storage is forbidden, so it has no keys.
  }
  return keys.filter((key) => key.startsWith(prefix))
}

/**
 * Stores a text as it is and any other value as JSON; null removes the key. False when the browser
 * refuses: the value then lasts as long as the page.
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
