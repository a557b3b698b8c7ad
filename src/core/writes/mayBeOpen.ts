import { asNumber, asText, oneOf, or, readKept, record, type Shape } from '@/core/kept'
import { tabUserId } from '@/core/session/storedSession'
import { storedKeys } from '@/core/storage'
import type { Attempt } from './outcomes/attempts'

/** The storage keys of writes that must not happen twice begin with this. */
export const ATTEMPTS = 'tq_attempt_v1:'

const OPEN = ['sent', 'unanswered', 'failing'] as const
/** Whether nobody knows yet how an attempt ended. */
export const isOpen = ({ state }: Attempt) => OPEN.some((one) => one === state)

/** An attempt that lacks a field still counts as sent; without its time, as sent just now. */
export const attemptShape: Shape<Attempt> = (kept) => {
  const sent = record<Attempt>({
    id: or(asText, ''),
    identity: or(asText, ''),
    sentAt: or(asNumber, Date.now()),
    state: or(oneOf(...OPEN, 'refused', 'missing', 'done'), 'unanswered'),
  })(kept)
  // An attempt without its id can't be sent again, as the back end might carry it out twice.
  return sent.id ? sent : { ...sent, identity: '', kept: undefined }
}

/** Whether a write named `<start>…` may be open: tells if the code that looks it up has to load. */
export const mayBeOpen = (start: string): boolean => storedKeys(ATTEMPTS + start).length > 0

const AN_HOUR_MS = 3_600_000

/** The input of the user's last write of that name, if it got no answer within the last hour. */
export function justSent(name: string): { [field: string]: unknown } | undefined {
  const sent = readKept(`${ATTEMPTS}${name}:${tabUserId() ?? 'anon'}`, attemptShape)
  const isNews = sent && isOpen(sent) && Date.now() - sent.sentAt < AN_HOUR_MS
  return isNews ? { ...(sent.kept as object) } : undefined
}
