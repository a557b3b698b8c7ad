import { like, typedInto } from '@/core/kept'
import { lastingDraft } from '@/core/session/lastingDraft'
import { privateDraft } from '@/core/session/privateDraft'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { type Draft, NEW_DRAFT } from './draft'

type Photos = Pick<Draft, 'prizeImage' | 'logo'>

const kept = () => privateDraft('raffle-wizard', typedInto(NEW_DRAFT))
/** Bank data doesn't stay in the browser's storage. */
const keptAccount = () =>
  lastingDraft('raffle-account', like({ account: NEW_DRAFT.account }), AN_HOUR_MS, 'session')
/** Apart, as they are large: in this tab alone, and not written with each letter. */
const keptPhotos = () =>
  lastingDraft(
    'raffle-photos',
    like<Photos>({ prizeImage: '', logo: '' }),
    3 * 86_400_000,
    'session',
  )

/** The raffle that its host has begun: the Fires for it may take an administrator's word. */
export function readKeptDraft(): Draft {
  const draft = kept().read()
  // Without it, another tab has created the raffle that they were for.
  const rest = draft && { ...keptAccount().read(), ...keptPhotos().read() }
  return { ...NEW_DRAFT, ...draft, ...rest }
}

export function keepDraft({ account, ...draft }: Draft): void {
  kept().write({ ...draft, prizeImage: undefined, logo: undefined })
  keptAccount().write({ account })
}

/** Nobody looks for a photo that was there, and a raffle gets none later. */
export const keepPhotos = (photos: Photos): void =>
  keptPhotos().write(Object.values(photos).some(Boolean) ? photos : null)

export function forgetDraft(): void {
  for (const part of [kept(), keptAccount(), keptPhotos()]) part.write(null)
}
