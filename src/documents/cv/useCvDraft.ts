import { useEffect, useState, useSyncExternalStore } from 'react'
import { showFailure } from '@/core/net/failures'
import { beforeHandover } from '@/core/session/handover'
import type { WireId } from '@/core/wire'
import { askToStay } from '@/ui/overlays/unsavedWork'
import { contentOf, type Cv } from '../cvRecords'
import { CvDraft } from './CvDraft'
import { forgetKeptEdits, keepEditsOf } from './keptEdits'
import { savingOf } from './queries'

/** Drafts stay when their editor closes, so that a failed save is there at the next opening. */
const drafts = new Map<WireId, CvDraft>()
// Drafts are saved before a sign-out, which removes them from the device.
beforeHandover(() => Promise.all([...drafts.values()].map((draft) => draft.close())))

function askBeforeUnloading(event: Event): void {
  if ([...drafts.values()].some((draft) => draft.current().isUnsaved)) askToStay(event)
}

function draftOf(cv: Cv): CvDraft {
  const known = drafts.get(cv.id)
  if (known) return known
  const draft = new CvDraft(contentOf(cv), savingOf(cv.id))
  keepEditsOf(cv.id, draft)
  drafts.set(cv.id, draft)
  window.addEventListener('beforeunload', askBeforeUnloading)
  return draft
}

export function forgetDraft(id: WireId): void {
  drafts.get(id)?.discard()
  drafts.delete(id)
  forgetKeptEdits(id)
}

/** The working copy of a CV. It is saved when the editor closes, in whatever way. */
export function useCvDraft(cv: Cv) {
  const [draft] = useState(() => draftOf(cv))
  useEffect(() => draft.receive(contentOf(cv)), [draft, cv])
  useEffect(() => {
    const close = () => void draft.close().catch((error) => showFailure(error, 'Error al guardar'))
    // A phone may end a hidden page without notice.
    const closeIfHidden = () => document.hidden && close()
    document.addEventListener('visibilitychange', closeIfHidden)
    return () => {
      document.removeEventListener('visibilitychange', closeIfHidden)
      close()
    }
  }, [draft])
  return { draft, ...useSyncExternalStore(draft.watch, draft.current) }
}
