import { useEffect, useState } from 'react'
import { anyRecord, type Shape } from '@/core/kept'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { lastingDraft } from '@/core/session/lastingDraft'

/** Whoever opens the form after that begins something else. */
const LASTS_MS = 3 * 86_400_000
/** For changes of what is stored, which others change too, and for where money goes. */
export const AN_HOUR_MS = 3_600_000
/** For what somebody tells who stands there, or calls: after that it is the next one's turn. */
export const A_VISIT_MS = 15 * 60_000

const draftOf = <Work extends object>(name: string, shape: Shape<Work>, lastsMs = LASTS_MS) =>
  lastingDraft(`work:${name}`, shape, lastsMs, 'session')

/**
 * For a long form that makes something new. Taking its photo, or a call, hides the page, and a cheap
 * phone drops it then: the next opening begins with what this gives. Without a name, with none.
 */
export function useWorkFromBefore<Work extends object>(
  name: string | null,
  shape: Shape<Work>,
  lastsMs?: number,
): Work | undefined {
  return useState(() => (name && draftOf(name, shape, lastsMs).read()) || undefined)[0]
}

/**
 * Keeps it for as long as the page is hidden, also on its way to the back end: it may never arrive.
 * Photos are too large; null once it has arrived, or when there is none.
 */
export function useKeptWork<Work extends object>(name: string | null, work: Work | null): void {
  useKeepOnLeaving(() => {
    if (name) draftOf(name, anyRecord).write(document.hidden ? { ...work } : null)
  }, work)
  // A form that closes with its answer still holds what it has saved, and the next one would begin so.
  useEffect(() => (name ? () => forgetKeptWork(name) : undefined), [name])
}

/** The same for what is told only as the page goes, when nothing is drawn any more. */
export function keepInHiddenPage<Work extends object>(name: string, work: Work): void {
  if (document.hidden) draftOf(name, anyRecord).write({ ...(work as object) })
}

/**
 * What was sent before the page went has arrived after all. Where the next one can be begun meanwhile,
 * under the same name, `isIt` tells them apart.
 */
export function forgetKeptWork<Work extends object>(
  name: string,
  isIt: (kept: Partial<Work>) => boolean = () => true,
): void {
  const draft = draftOf(name, anyRecord)
  if (isIt((draft.read() ?? {}) as Partial<Work>)) draft.write(null)
}
