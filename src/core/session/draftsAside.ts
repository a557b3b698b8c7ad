import { like } from '@/core/kept'
import { readStored, type StorageArea, storedKeys, writeStored } from '@/core/storage'
import { lastingDraft } from './lastingDraft'
import { CARTS, draftKey, OWED, tabUserId } from './storedSession'

const AREAS = ['local', 'session'] as const
/** A crash so soon after another is the same one. */
export const SAME_CRASH_MS = 10 * 60_000

const asideIn = (area: StorageArea) =>
  lastingDraft(
    `aside:${area}`,
    like<{ texts: Record<string, string> }>({ texts: {} }),
    SAME_CRASH_MS,
    area,
  )

/**
 * Takes this person's drafts and cart out of the way: one of them may be what breaks the page. What is owed
 * to them stays, and so does what a shop's people share.
 */
export function setDraftsAside(): void {
  const cart = CARTS + (tabUserId() ?? 'anon')
  const staying = new RegExp(`:(${OWED})$`)
  for (const area of AREAS) {
    const keys = storedKeys('', area).filter(
      (key) => key === cart || (key.startsWith(draftKey('')) && !staying.test(key)),
    )
    const texts = Object.fromEntries(keys.map((key) => [key, readStored(key, area)!]))
    // A full storage has no room for both.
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
  // Whatever still stands of the page reads them again, as after another tab.
  window.dispatchEvent(new StorageEvent('storage'))
}
