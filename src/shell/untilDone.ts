import { isNews, ruleOf } from './inbox/urgent'
import type { InboxMessage } from './records'

/** Whether it brings something that is its reader's only once they accept it. */
export const waitsForClaim = ({ metadata }: InboxMessage): boolean =>
  Boolean(
    (metadata?.type === 'welcome_event' && metadata.event_id) ||
    (metadata?.type === 'gift_pending' && metadata.gift_id) ||
    (metadata?.type === 'settlement_claim' && metadata.claimed !== true),
  )

/** Whether a message keeps its mark when it is looked at, alone or with all others. */
export const staysUntilDone = (message: InboxMessage): boolean => {
  const { invoice_number, url, raffleCode, request_id } = message.metadata ?? {}
  // Where a back end doesn't say which order it is, or where, nothing would ever end it.
  const isNamed = Boolean(raffleCode || request_id || (invoice_number && url))
  const isTask = Boolean(ruleOf(message).untilDone) && isNamed && isNews(message)
  return isTask || waitsForClaim(message)
}
