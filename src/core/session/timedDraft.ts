import { like, or, readKept, type Shape } from '@/core/kept'
import { type StorageArea, storedKeys, writeStored } from '@/core/storage'
import { DRAFTS } from './formerNames'
import { privateDraft } from './privateDraft'

interface Times {
  keptAt?: number
  endsAt?: number
}
const times = like<Times>({})

/**
 * A private draft that ends by itself, `lastsMs` after it was last written. The end of a tab is no
 * such limit: a phone's tab lives for months, and an application has none.
 */
export function timedDraft<Draft extends object>(
  name: string,
  shape: Shape<Draft>,
  lastsMs: number,
  scope: StorageArea,
) {
  const draft = privateDraft<Draft & Times>(
    name,
    (kept) => {
      const { keptAt, endsAt } = times(kept)
      return { ...shape(kept), keptAt, endsAt }
    },
    scope,
  )
  /** Null deletes the draft. */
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
      // An older release stored no time. The draft counts from now: it may be an open payment.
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
 * Deletes the drafts that have ended: nobody may read them again, such as photos of an identity
 * card.
 */
export function forgetEndedDrafts(): void {
  for (const area of ['local', 'session'] as const) {
    for (const key of storedKeys(DRAFTS, area)) {
      const endsAt = readKept(key, or(times, null), area)?.endsAt
      if (endsAt && endsAt < Date.now()) writeStored(key, null, area)
    }
  }
}
