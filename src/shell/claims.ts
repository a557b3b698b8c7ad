import type { InboxMessage } from './records'

/** Whether it brings something that is its reader's only once they accept it. */
export const waitsForClaim = ({ metadata }: InboxMessage): boolean =>
  Boolean(
    (metadata?.type === 'welcome_event' && metadata.event_id) ||
    (metadata?.type === 'gift_pending' && metadata.gift_id) ||
    (metadata?.type === 'settlement_claim' && metadata.claimed !== true),
  )
