import { privateDraft } from '@/core/session/privateDraft'
import { type Draft, NEW_DRAFT } from './draft'

const kept = () => privateDraft<Partial<Draft>>('raffle-wizard')

/** The raffle that its host has begun: the Fires for it may take an administrator's word. */
export const readKeptDraft = (): Draft => ({ ...NEW_DRAFT, ...kept().read() })

/** Photos and bank data don't belong in the browser's storage. */
export const keepDraft = (draft: Draft): void =>
  kept().write({ ...draft, prizeImage: undefined, logo: undefined, account: undefined })

export const forgetDraft = (): void => kept().write(null)
