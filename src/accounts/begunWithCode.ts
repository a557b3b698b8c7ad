import { like, type Shape } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'

/** What waits for a one-time code that was sent to its owner. */
interface Begun {
  codeSentAt: number
  isOpen: boolean
}

const keptBegun = like<Begun>({ codeSentAt: 0, isOpen: false })

const LASTS_MS = 15 * 60_000

/**
 * Keeps work that waits for a one-time code, in this tab and for as long as the code may be
 * valid: people fetch it in another application, and a cheap phone drops the page then.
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
    /** Whether the dialog was open when the page was reloaded. */
    wasOpen: () => read()?.isOpen === true,
  }
}
