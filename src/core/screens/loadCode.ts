import { pause } from '@/core/pause'
import { readStored, writeStored } from '@/core/storage'
import { hasTypedWork } from './typedWork'

const FLAG = 'chunk_reload_done'
const RELEASE_KEY = 'chunk_reload_release'

/** The name of the entry script changes with every release. */
export const runningRelease = () =>
  document.querySelector<HTMLScriptElement>('script[type=module][src]')?.src ?? ''

/**
 * Reloads the page, since a release may have replaced the code it asks for: once for each release
 * that this tab runs, and never over typed work.
 */
export function reloadOnce(): boolean {
  const release = runningRelease()
  const isDone =
    readStored(FLAG, 'session') === '1' && readStored(RELEASE_KEY, 'session') === release
  // Without a note of it the page would reload for ever.
  if (isDone || hasTypedWork() || !writeStored(FLAG, '1', 'session')) return false
  writeStored(RELEASE_KEY, release, 'session')
  window.location.reload()
  return true
}

/** While nothing answers, a reload would leave an empty page. */
const isSiteThere = () =>
  fetch(runningRelease(), { method: 'HEAD', cache: 'no-store' }).then(
    () => true,
    () => false,
  )

const SECOND_TRY_AFTER_MS = 500

/**
 * Loads code on demand. Without a network it waits for one, and a weak one gets a second try; when
 * the code itself is gone, the page starts again with the current release.
 */
export async function loadCode<T>(load: () => Promise<T>, isSecondTry = false): Promise<T> {
  try {
    return await load()
  } catch (error) {
    if (!navigator.onLine) {
      await new Promise((resolve) => window.addEventListener('online', resolve, { once: true }))
      return loadCode(load)
    }
    if (!isSecondTry) {
      await pause(SECOND_TRY_AFTER_MS)
      return loadCode(load, true)
    }
    if (!(await isSiteThere())) throw error
    // The line may be back only now: what still fails has gone with its release.
    return load().catch((lasting: unknown) => {
      // The reload takes over; until then the caller's spinner stays.
      if (reloadOnce()) return new Promise<never>(() => undefined)
      throw lasting
    })
  }
}
