import { useEffect, useState, useSyncExternalStore } from 'react'
import { showFailure } from '@/core/net/failures'
import { beforeHandover } from '@/core/session/handover'
import type { WireId } from '@/core/wire'
import { askToStay } from '@/ui/overlays/unsavedWork'
import { contentOf, type Cv } from '../cvRecords'
import { CvDraft } from './CvDraft'
import { forgetKeptEdits, keepEditsOf } from './keptEdits'
import { savingOf } from './queries'

/** They outlast their editor: what couldn't be saved on the way out is there at the next opening. */
const drafts = new Map<WireId, CvDraft>()
// A sign-out takes them off the device, and the line may be back since.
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

/** The working copy of a CV. It is saved when the editor goes, by whichever way. */
export function useCvDraft(cv: Cv) {
  const [draft] = useState(() => draftOf(cv))
  useEffect(() => draft.receive(contentOf(cv)), [draft, cv])
  useEffect(() => {
    const close = () => void draft.close().catch((error) => showFailure(error, 'Error al guardar'))
    // A phone ends a page that is out of sight without asking.
    const closeIfHidden = () => document.hidden && close()
    document.addEventListener('visibilitychange', closeIfHidden)
    return () => {
      document.removeEventListener('visibilitychange', closeIfHidden)
      close()
    }
  }, [draft])
  return { draft, ...useSyncExternalStore(draft.watch, draft.current) }
}
