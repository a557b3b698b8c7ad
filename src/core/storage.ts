/**
 * Browser storage that never throws: private windows, full disks and foreign values
 * count as "nothing stored".
 */
export type StorageArea = 'local' | 'session'

const areaOf = (area: StorageArea) => (area === 'local' ? localStorage : sessionStorage)

export function readStored(key: string, area: StorageArea = 'local'): string | null {
  try {
    return areaOf(area).getItem(key)
  } catch {
    return null
  }
}

/** The stored JSON value; its shape is the caller's to check. */
export function readStoredJson<T>(key: string, area: StorageArea = 'local'): T | null {
  try {
    return JSON.parse(readStored(key, area) ?? 'null') as T | null
  } catch {
    return null
  }
}

export function storedKeys(prefix: string, area: StorageArea = 'local'): string[] {
  try {
    return Object.keys(areaOf(area)).filter((key) => key.startsWith(prefix))
  } catch {
    return []
  }
}

/** Stores a text as it is and anything else as JSON; null removes the key. False when it can't. */
export function writeStored(key: string, value: unknown, area: StorageArea = 'local'): boolean {
  try {
    if (value === null || value === undefined) areaOf(area).removeItem(key)
    else areaOf(area).setItem(key, typeof value === 'string' ? value : JSON.stringify(value))
    return true
  } catch {
    return false
  }
}
