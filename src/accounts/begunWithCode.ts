import { like, type Shape } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'

/** What waits for the one-time code that is on the way to its owner. */
interface Begun {
  codeSentAt: number
  isOpen: boolean
}

const keptBegun = like<Begun>({ codeSentAt: 0, isOpen: false })

const LASTS_MS = 15 * 60_000

/**
 * People fetch the code from another app, while a cheap phone drops the page: so what it was asked
 * for stays in this tab for as long as the code may be of use.
 */
export function begunWithCode<Work extends object = object>(name: string, work: Shape<Work>) {
  const begunWork = (kept: unknown) => ({ ...keptBegun(kept), ...work(kept) })
  const draft = () => privateDraft<Begun & Work>(name, begunWork, 'session')
  const read = () => {
    const begun = draft().read()
    if (!begun || Date.now() - begun.codeSentAt < LASTS_MS) return begun
    draft().write(null)
    return null
  }
  return {
    read,
    keep: (begun: (Begun & Work) | null) => draft().write(begun),
    /** Whether the page went while its dialog waited for the code. */
    wasOpen: () => read()?.isOpen === true,
  }
}
