import type { StorageArea } from '@/core/storage'
import { privateDraft } from './privateDraft'

/**
 * A private draft with an end of its own, `lastsMs` after it was last written. "This tab" is none: a
 * phone's lives for months, and an application has no tabs.
 */
export function lastingDraft<Draft extends object>(
  name: string,
  lastsMs: number,
  scope: StorageArea = 'session',
) {
  const draft = privateDraft<Draft & { keptAt: number }>(name, scope)
  return {
    read(): Draft | null {
      const kept = draft.read()
      if (!kept) return null
      const { keptAt, ...rest } = kept
      if (Date.now() - keptAt < lastsMs) return rest as unknown as Draft
      draft.write(null)
      return null
    },
    /** Null forgets it. */
    write: (kept: Draft | null) => draft.write(kept && { ...kept, keptAt: Date.now() }),
  }
}
