import { readStored, writeStored } from './storage'

const FLAG = 'chunk_reload_done'

/** Reloads the page, at most once in this tab: a release may have replaced the code it asks for. */
export function reloadOnce(): boolean {
  if (readStored(FLAG, 'session') === '1') return false
  writeStored(FLAG, '1', 'session')
  window.location.reload()
  return true
}

/**
 * Loads code on demand. Without a network it waits for one; when the code itself is gone, the
 * page starts again with the current release.
 */
export async function loadCode<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await load()
  } catch (error) {
    if (!navigator.onLine) {
      await new Promise((resolve) => window.addEventListener('online', resolve, { once: true }))
      return loadCode(load)
    }
    // The reload takes over; until then the caller's spinner stays.
    if (reloadOnce()) return new Promise(() => undefined)
    throw error
  }
}
