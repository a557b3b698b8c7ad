import { asNumber, oneOf, or, readKept, record, type Shape, asText } from '@/core/kept'
import { tabUserId } from '@/core/session/storedSession'
import { storedKeys } from '@/core/storage'
import type { Attempt } from './outcomes/attempts'

/** Where the browser keeps what was sent and must not happen twice. */
export const ATTEMPTS = 'tq_attempt_v1:'

const STATES = ['sent', 'unanswered', 'failing', 'refused', 'missing', 'done'] as const

/** One that lacks its time was sent just now: its outcome is asked for all the same. */
export const attemptShape: Shape<Attempt> = (kept) =>
  record<Attempt>({
    id: asText,
    identity: or(asText, ''),
    sentAt: or(asNumber, Date.now()),
    state: or(oneOf(...STATES), 'unanswered'),
  })(kept)

/** Whether the outcome of a write named `<start>…` may be unknown: asked before the code loads that looks it up. */
export const mayBeOpen = (start: string): boolean => storedKeys(ATTEMPTS + start).length > 0

const AN_HOUR_MS = 3_600_000

/** What the browser keeps of the user's write of that name, if it was sent within the hour and got no answer. */
export function justSent<Kept>(name: string): Kept | undefined {
  const attempt = readKept(`${ATTEMPTS}${name}:${tabUserId() ?? 'anon'}`, attemptShape)
  const isOpen = attempt && attempt.state !== 'missing' && Date.now() - attempt.sentAt < AN_HOUR_MS
  return isOpen ? (attempt.kept as Kept) : undefined
}
