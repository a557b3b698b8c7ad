import { pause } from '@/core/pause'
import { readStored, writeStored } from '@/core/storage'
import { hasTypedWork } from './typedWork'

const FLAG = 'chunk_reload_done'
const RELEASE_KEY = 'chunk_reload_release'

/** The address of the entry script, which changes with every release. */
export const runningRelease = () =>
  document.querySelector<HTMLScriptElement>('script[type=module][src]')?.src ?? ''

/**
 * Reloads the page, because a release may have replaced the code that it asks for. It does so once
 * for each release that this tab runs, and never over typed work.
 */
export function reloadOnce(): boolean {
  const release = runningRelease()
  const isDone =
    readStored(FLAG, 'session') === '1' && readStored(RELEASE_KEY, 'session') === release
  // If the note can't be stored, the page stays: it would reload forever.
  if (isDone || hasTypedWork() || !writeStored(FLAG, '1', 'session')) return false
  writeStored(RELEASE_KEY, release, 'session')
  window.location.reload()
  return true
}

/** Whether the site answers: without it, a reload would leave an empty page. */
const isSiteThere = () =>
  fetch(runningRelease(), { method: 'HEAD', cache: 'no-store' }).then(
    () => true,
    () => false,
  )

const SECOND_TRY_AFTER_MS = 500

/**
 * Loads code on demand. Offline it waits for a connection, and after a failure it tries again. If
 * the code itself is gone, the page reloads with the current release.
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
    // The connection may have come back only now. Code that still fails belongs to an old release.
    return load().catch((lasting: unknown) => {
      // This promise never settles: the caller shows its spinner until the reload.
      if (reloadOnce()) return new Promise<never>(() => undefined)
      throw lasting
    })
  }
}
