import { lastingDraft } from '@/core/session/lastingDraft'
import { privateDraft } from '@/core/session/privateDraft'
import { type Draft, NEW_DRAFT } from './draft'

type Photos = Pick<Draft, 'prizeImage' | 'logo'>

const kept = () => privateDraft<Partial<Draft>>('raffle-wizard')
/** Apart, as they are large: in this tab alone, and not written with each letter. */
const keptPhotos = () => lastingDraft<Photos>('raffle-photos', 3 * 86_400_000)

/** The raffle that its host has begun: the Fires for it may take an administrator's word. */
export function readKeptDraft(): Draft {
  const draft = kept().read()
  // Without it, another tab has created the raffle that they were for.
  return { ...NEW_DRAFT, ...draft, ...(draft && keptPhotos().read()) }
}

/** Bank data doesn't belong in the browser's storage. */
export const keepDraft = (draft: Draft): void =>
  kept().write({ ...draft, prizeImage: undefined, logo: undefined, account: undefined })

/** Nobody looks for a photo that was there, and a raffle gets none later. */
export const keepPhotos = (photos: Photos): void =>
  keptPhotos().write(Object.values(photos).some(Boolean) ? photos : null)

export const forgetDraft = (): void => {
  kept().write(null)
  keptPhotos().write(null)
}
