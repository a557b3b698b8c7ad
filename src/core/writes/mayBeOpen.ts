import { asNumber, oneOf, or, readKept, record, type Shape, asText } from '@/core/kept'
import { tabUserId } from '@/core/session/storedSession'
import { storedKeys } from '@/core/storage'
import type { Attempt } from './outcomes/attempts'

/** The storage keys of writes that must not happen twice begin with this. */
export const ATTEMPTS = 'tq_attempt_v1:'

const STATES = ['sent', 'unanswered', 'failing', 'refused', 'missing', 'done'] as const

/** An attempt without a time counts as sent just now, so that its outcome is still looked up. */
export const attemptShape: Shape<Attempt> = (kept) =>
  record<Attempt>({
    id: asText,
    identity: or(asText, ''),
    sentAt: or(asNumber, Date.now()),
    state: or(oneOf(...STATES), 'unanswered'),
  })(kept)

/** Whether a write named `<start>…` may be open: tells if the code that looks it up has to load. */
export const mayBeOpen = (start: string): boolean => storedKeys(ATTEMPTS + start).length > 0

const AN_HOUR_MS = 3_600_000

/** The input of the user's last write of that name, if it got no answer within the last hour. */
export function justSent<Kept>(name: string): Kept | undefined {
  const attempt = readKept(`${ATTEMPTS}${name}:${tabUserId() ?? 'anon'}`, attemptShape)
  const isOpen = attempt && attempt.state !== 'missing' && Date.now() - attempt.sentAt < AN_HOUR_MS
  return isOpen ? (attempt.kept as Kept) : undefined
}
