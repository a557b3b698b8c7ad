import { useEffect, useState } from 'react'
import { anyRecord, type Shape } from '@/core/kept'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { timedDraft } from '@/core/session/timedDraft'

/** Whoever opens a form after this time has other work for it. */
const LASTS_MS = 3 * 86_400_000
/** For records that others change too, and for accounts that money is sent to. */
export const AN_HOUR_MS = 3_600_000
/** For what a customer at the counter or on the phone dictates: after that, it is the next one's turn. */
export const A_VISIT_MS = 15 * 60_000

const draftOf = <Work extends object>(name: string, shape: Shape<Work>, lastsMs = LASTS_MS) =>
  timedDraft(`work:${name}`, shape, lastsMs, 'session')

/**
 * The work on a long form from before its page was closed: a cheap phone closes hidden pages, even
 * during a photo or a call. Undefined without a name.
 */
export function useWorkFromBefore<Work extends object>(
  name: string | null,
  shape: Shape<Work>,
  lastsMs?: number,
): Work | undefined {
  return useState(() => (name && draftOf(name, shape, lastsMs).read()) || undefined)[0]
}

/**
 * Keeps the work while the page is hidden, also while it is being sent, as it may never arrive.
 * Photos are too large to keep. `work` is null without any, or once it has arrived.
 */
export function useKeptWork<Work extends object>(name: string | null, work: Work | null): void {
  useKeepOnLeaving(() => {
    if (name) draftOf(name, anyRecord).write(document.hidden ? { ...work } : null)
  }, work)
  // A form that closes with its answer still has its work stored: the next form must not begin with it.
  useEffect(() => (name ? () => forgetKeptWork(name) : undefined), [name])
}

/** For work that is known only as the page is hidden, when nothing is drawn any more. */
export function keepInHiddenPage<Work extends object>(name: string, work: Work): void {
  if (document.hidden) draftOf(name, anyRecord).write({ ...(work as object) })
}

/**
 * Forgets work that turned out to have arrived before the page was closed. Where the next work may
 * have begun under the same name, `isIt` tells them apart.
 */
export function forgetKeptWork<Work extends object>(
  name: string,
  isIt: (kept: Partial<Work>) => boolean = () => true,
): void {
  const draft = draftOf(name, anyRecord)
  if (isIt((draft.read() ?? {}) as Partial<Work>)) draft.write(null)
}
