import { hashKey } from '@tanstack/react-query'
import { anyRecord, like, or, record, asText, asId } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { contentOf, type Cv, type CvContent, type CvStyleConfig } from '../cvRecords'
import { type CvDraft, laidOver } from './CvDraft'

/** Not at every letter: a CV may hold a photo. */
const KEEP_EVERY_MS = 1000

/** What was typed on this device and isn't saved yet. */
export interface KeptEdits {
  content: CvContent
  /** The stored CV that was edited. Copies from earlier versions lack it. */
  over?: CvContent
  keptAt: string
}

export const keptEdits = record<KeptEdits>({
  content: record<CvContent>({
    cv_data: anyRecord,
    template_id: or(asId, null),
    style_config: like<CvStyleConfig>({} as CvStyleConfig),
  }),
  keptAt: or(asText, ''),
})
const copyOf = (id: WireId) => privateDraft(`cv:${id}`, keptEdits)

export const forgetKeptEdits = (id: WireId) => copyOf(id).write(null)

/** The unsaved edits of a CV. Null when the saved CV already has them: their save did arrive. */
export function readKeptEdits(cv: Cv): KeptEdits | null {
  const kept = copyOf(cv.id).read()
  if (!kept?.content?.cv_data) return null
  const saved = contentOf(cv)
  if (hashKey([laidOver(saved, kept.content, kept.over)]) !== hashKey([saved])) return kept
  forgetKeptEdits(cv.id)
  return null
}

/** Keeps a copy of the draft on this device for as long as it is unsaved. */
export function keepEditsOf(id: WireId, draft: CvDraft): void {
  const copy = copyOf(id)
  let timer: ReturnType<typeof setTimeout> | undefined
  let wasUnsaved = false
  let keptAt = ''

  const keep = () => {
    if (timer !== undefined) keptAt = new Date().toISOString()
    clearTimeout(timer)
    timer = undefined
    const { content, isUnsaved } = draft.current()
    copy.write(isUnsaved ? { content, over: draft.stored, keptAt } : null)
  }
  draft.watch(() => {
    const { isUnsaved } = draft.current()
    if (isUnsaved) timer ??= setTimeout(keep, KEEP_EVERY_MS)
    else if (wasUnsaved) keep()
    wasUnsaved = isUnsaved
  })
  // Written again even if nothing has changed: another tab with this CV may have removed the copy.
  const keepIfUnsaved = () => wasUnsaved && keep()
  document.addEventListener('visibilitychange', keepIfUnsaved)
  window.addEventListener('pagehide', keepIfUnsaved)
}
