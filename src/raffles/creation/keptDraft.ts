import { like, typedInto } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import { timedDraft } from '@/core/session/timedDraft'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { type Draft, NEW_DRAFT } from './draft'

type Photos = Pick<Draft, 'prizeImage' | 'logo'>

const kept = () => privateDraft('raffle-wizard', typedInto(NEW_DRAFT))
/** Bank data is kept for an hour, in this tab only. */
const keptAccount = () =>
  timedDraft('raffle-account', like({ account: NEW_DRAFT.account }), AN_HOUR_MS, 'session')
/** Photos are large, so they are kept apart: in this tab only, and not written with each letter. */
const keptPhotos = () =>
  timedDraft('raffle-photos', like<Photos>({ prizeImage: '', logo: '' }), 3 * 86_400_000, 'session')

/**
 * The raffle that its host has begun. It is kept, as the host may have to wait until an
 * administrator confirms the Fires for it.
 */
export function readKeptDraft(): Draft {
  const draft = kept().read()
  // Without a draft, the account and photos belong to a raffle that another tab has created.
  const rest = draft && { ...keptAccount().read(), ...keptPhotos().read() }
  return { ...NEW_DRAFT, ...draft, ...rest }
}

export function keepDraft({ account, ...draft }: Draft): void {
  kept().write({ ...draft, prizeImage: undefined, logo: undefined })
  keptAccount().write({ account })
}

/** Photos are kept too: a host doesn't notice that one is missing, and can't add it later. */
export const keepPhotos = (photos: Photos): void =>
  keptPhotos().write(Object.values(photos).some(Boolean) ? photos : null)

export function forgetDraft(): void {
  for (const part of [kept(), keptAccount(), keptPhotos()]) part.write(null)
}
