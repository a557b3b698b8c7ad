import { useEffect, useState } from 'react'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { privateDraft } from '@/core/session/privateDraft'

const draftOf = <Work>(name: string) => privateDraft<Work>(`work:${name}`, 'session')

/**
 * For a long form that makes something new. Taking its photo, or a call, hides the page, and a cheap
 * phone drops it then: the next opening begins with what this gives, once. Without a name, with none.
 */
export function useWorkFromBefore<Work>(name: string | null): Work | undefined {
  const [work] = useState(() => (name && draftOf<Work>(name).read()) || undefined)
  useEffect(() => {
    if (name) draftOf(name).write(null)
  }, [name])
  return work
}

/** Keeps it for as long as the page is hidden. Photos are too large; null when nothing is unsaved. */
export function useKeptWork<Work>(name: string | null, work: Work | null): void {
  useKeepOnLeaving(() => {
    if (name) draftOf<Work>(name).write(document.hidden ? work : null)
  })
}
