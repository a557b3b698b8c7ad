import { like, or, readKept, type Shape } from '@/core/kept'
import { type StorageArea, storedKeys, writeStored } from '@/core/storage'
import { privateDraft } from './privateDraft'
import { DRAFTS } from './storedSession'

interface Times {
  keptAt?: number
  endsAt?: number
}
const times = like<Times>({})

/**
 * A private draft with an end of its own, `lastsMs` after it was last written. "This tab" is none: a
 * phone's lives for months, and an application has no tabs.
 */
export function lastingDraft<Draft extends object>(
  name: string,
  shape: Shape<Draft>,
  lastsMs: number,
  scope: StorageArea,
) {
  const draft = privateDraft<Draft & Times>(
    name,
    (kept) => ({ ...times(kept), ...shape(kept) }),
    scope,
  )
  /** Null forgets it. */
  const write = (kept: Draft | null) => {
    const keptAt = Date.now()
    draft.write(kept && { ...kept, keptAt, endsAt: keptAt + lastsMs })
  }
  return {
    read(): Draft | null {
      const kept = draft.read()
      if (!kept) return null
      const { keptAt, endsAt: _, ...rest } = kept
      const draftNow = rest as unknown as Draft
      // Without its time it begins anew: it may be a payment that nobody has answered.
      if (keptAt === undefined) write(draftNow)
      else if (Date.now() - keptAt >= lastsMs) {
        draft.write(null)
        return null
      }
      return draftNow
    },
    write,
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
      const endsAt = readKept(key, or(times, null), area)?.endsAt
      if (endsAt && endsAt < Date.now()) writeStored(key, null, area)
    }
  }
}
