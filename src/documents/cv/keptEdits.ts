import { hashKey } from '@tanstack/react-query'
import { anyRecord, like, or, record, asText, asId } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { contentOf, type Cv, type CvContent, type CvStyleConfig } from '../cvRecords'
import { type CvDraft, laidOver } from './CvDraft'

/** A CV may hold a photo: too much to write down at every key. */
const KEEP_EVERY_MS = 1000

/** What was typed on this device and never reached the back end. */
export interface KeptEdits {
  content: CvContent
  /** What they changed. Those of earlier versions lack it. */
  over?: CvContent
  keptAt: string
}

const keptEdits = record<KeptEdits>({
  content: record<CvContent>({
    cv_data: anyRecord,
    template_id: or(asId, null),
    style_config: like<CvStyleConfig>({} as CvStyleConfig),
  }),
  keptAt: or(asText, ''),
})
const copyOf = (id: WireId) => privateDraft(`cv:${id}`, keptEdits)

export const forgetKeptEdits = (id: WireId) => copyOf(id).write(null)

/** Nothing when the saved CV has them all: their save arrived after all. */
export function readKeptEdits(cv: Cv): KeptEdits | null {
  const kept = copyOf(cv.id).read()
  if (!kept?.content?.cv_data) return null
  const saved = contentOf(cv)
  if (hashKey([laidOver(saved, kept.content, kept.over)]) !== hashKey([saved])) return kept
  forgetKeptEdits(cv.id)
  return null
}

/** From now on the device holds a copy of the draft for as long as that is unsaved. */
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
  // Also when written already: another tab with this CV may have removed the copy since.
  const keepIfUnsaved = () => wasUnsaved && keep()
  document.addEventListener('visibilitychange', keepIfUnsaved)
  window.addEventListener('pagehide', keepIfUnsaved)
}
