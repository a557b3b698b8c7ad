import { tabUserId } from '@/core/session/storedSession'
import { readStoredJson, storedKeys } from '@/core/storage'
import type { Attempt } from './outcomes/attempts'

/** Where the browser keeps what was sent and must not happen twice. */
export const ATTEMPTS = 'tq_attempt_v1:'

/** Whether the outcome of a write named `<start>…` may be unknown: asked before the code loads that looks it up. */
export const mayBeOpen = (start: string): boolean => storedKeys(ATTEMPTS + start).length > 0

const AN_HOUR_MS = 3_600_000

/** What the browser keeps of the user's write of that name, if it was sent within the hour and got no answer. */
export function justSent<Kept>(name: string): Kept | undefined {
  const attempt = readStoredJson<Attempt<Kept>>(`${ATTEMPTS}${name}:${tabUserId() ?? 'anon'}`)
  const isOpen = attempt && attempt.state !== 'missing' && Date.now() - attempt.sentAt < AN_HOUR_MS
  return isOpen ? attempt.kept : undefined
}
