import { like } from '@/core/kept'
import { readStored, type StorageArea, storedKeys, writeStored } from '@/core/storage'
import { CARTS, draftKey, tabUserId } from './storedSession'
import { timedDraft } from './timedDraft'

const AREAS = ['local', 'session'] as const
/** A crash within this time after another counts as the same one. */
export const SAME_CRASH_MS = 10 * 60_000

const asideIn = (area: StorageArea) =>
  timedDraft(
    `aside:${area}`,
    like<{ texts: Record<string, string> }>({ texts: {} }),
    SAME_CRASH_MS,
    area,
  )

/**
 * Sets this user's drafts and cart aside, because one of them may be what breaks the page. The
 * `kept:` drafts stay, and so do those that a store's staff share.
 */
export function setDraftsAside(): void {
  const cart = CARTS + (tabUserId() ?? 'anon')
  for (const area of AREAS) {
    const keys = storedKeys('', area).filter(
      (key) => key === cart || (key.startsWith(draftKey('')) && !key.startsWith(draftKey('kept:'))),
    )
    const texts = Object.fromEntries(keys.map((key) => [key, readStored(key, area)!]))
    // The originals go first: a full storage has no room for both.
    for (const key of keys) writeStored(key, null, area)
    asideIn(area).write({ texts })
  }
}

export const areDraftsAside = () => AREAS.some((area) => asideIn(area).read())

export function bringDraftsBack(): void {
  for (const area of AREAS) {
    const texts = asideIn(area).read()?.texts ?? {}
    asideIn(area).write(null)
    for (const [key, text] of Object.entries(texts)) writeStored(key, text, area)
  }
  // Parts of the page that still work read their drafts again, as after a change in another tab.
  window.dispatchEvent(new StorageEvent('storage'))
}
