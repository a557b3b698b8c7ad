import { isInApp } from '@/core/inApp'
import { readKept, type Shape } from '@/core/kept'
import { type StorageArea, writeStored } from '@/core/storage'
import { pendingRenewal } from './expiry'
import { draftKey, storedUserId, tabUserId } from './storedSession'

/**
 * The storage for the drafts of one tab. The Android application and Telegram have no tabs, and
 * lose their session storage when the phone ends them behind a bank's application.
 */
export const tabArea = (): StorageArea => (isInApp() ? 'local' : 'session')

/**
 * A user's unsaved work on the device, or in this tab alone (`session`). It outlasts a reload, an
 * expired session and a change of account; a sign-out only if its name begins with `shop:`, `kept:` or `left:`.
 */
export function privateDraft<Draft>(
  name: string,
  shape: Shape<Draft>,
  scope: StorageArea = 'local',
) {
  const owner = tabUserId()
  const area = scope === 'session' ? tabArea() : scope
  const key = draftKey(name)
  // After a sign-out in another tab, this one still has its user until it reloads.
  const isOwnerHere = () =>
    tabUserId() === owner && (storedUserId() ?? (pendingRenewal() ? owner : null)) === owner
  return {
    read: () => readKept(key, shape, area),
    /** Null deletes the draft. Nothing is written once its owner has left. */
    write(draft: Draft | null): void {
      if (isOwnerHere()) writeStored(key, draft, area)
    },
    /** Calls `hear` with each draft that another tab writes; the returned function stops it. */
    follow(hear: (draft: Draft) => void): () => void {
      const listen = (event: StorageEvent) => {
        const draft = event.key === key && readKept(key, shape, area)
        if (draft) hear(draft)
      }
      window.addEventListener('storage', listen)
      return () => window.removeEventListener('storage', listen)
    },
  }
}
