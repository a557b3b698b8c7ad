import { isInApp } from '@/core/inApp'
import { readKept, type Shape } from '@/core/kept'
import { type StorageArea, writeStored } from '@/core/storage'
import { pendingRenewal } from './expiry'
import { draftKey, storedUserId, tabUserId } from './storedSession'

/**
 * Where a tab's own drafts are. The Android app and Telegram have no tabs, and lose what a tab would
 * keep when the phone ends them behind a bank's application.
 */
export const tabArea = (): StorageArea => (isInApp() ? 'local' : 'session')

/**
 * Somebody's unsaved work on the device, or in this tab alone (`session`). It outlasts a reload, an
 * expired session and a change to another account, but no sign-out (but for a shop's, and what is
 * `LASTING`); a visitor's also no sign-in.
 */
export function privateDraft<Draft>(
  name: string,
  shape: Shape<Draft>,
  scope: StorageArea = 'local',
) {
  const owner = tabUserId()
  const area = scope === 'session' ? tabArea() : scope
  const key = draftKey(name)
  // A sign-out in another tab leaves this one its user until it has loaded anew.
  const isOwnerHere = () =>
    tabUserId() === owner && (storedUserId() ?? (pendingRenewal() ? owner : null)) === owner
  return {
    read: () => readKept(key, shape, area),
    /** Null forgets it. Nothing is written once its owner has left. */
    write(draft: Draft | null): void {
      if (isOwnerHere()) writeStored(key, draft, area)
    },
    /** Hears of each that another tab writes, until what it returns is called. */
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
