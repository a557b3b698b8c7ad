import { readStoredJson, type StorageArea, storedKeys, writeStored } from '@/core/storage'
import { privateDraft } from './privateDraft'
import { DRAFTS } from './storedSession'

interface Times {
  keptAt: number
  endsAt: number
}

/**
 * A private draft with an end of its own, `lastsMs` after it was last written. "This tab" is none: a
 * phone's lives for months, and an application has no tabs.
 */
export function lastingDraft<Draft extends object>(
  name: string,
  lastsMs: number,
  scope: StorageArea,
) {
  const draft = privateDraft<Draft & Times>(name, scope)
  return {
    read(): Draft | null {
      const kept = draft.read()
      if (!kept) return null
      const { keptAt, endsAt: _, ...rest } = kept
      if (Date.now() - keptAt < lastsMs) return rest as unknown as Draft
      draft.write(null)
      return null
    },
    /** Null forgets it. */
    write: (kept: Draft | null) => {
      const keptAt = Date.now()
      draft.write(kept && { ...kept, keptAt, endsAt: keptAt + lastsMs })
    },
    follow: (hear: () => void) => draft.follow(hear),
  }
}

/**
 * Nobody may ask again for what belonged to one sale, or for the photos of an identity card: those that
 * have ended go by themselves.
 */
export function forgetEndedDrafts(): void {
  for (const area of ['local', 'session'] as const) {
    for (const key of storedKeys(DRAFTS, area)) {
      const endsAt = readStoredJson<Partial<Times>>(key, area)?.endsAt
      if (endsAt && endsAt < Date.now()) writeStored(key, null, area)
    }
  }
}
