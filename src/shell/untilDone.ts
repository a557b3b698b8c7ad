import type { InboxMessage } from './records'

/** Whether a message brings something that the user has to accept. */
export const waitsForClaim = ({ metadata }: InboxMessage): boolean =>
  Boolean(
    (metadata?.type === 'welcome_event' && metadata.event_id) ||
    (metadata?.type === 'gift_pending' && metadata.gift_id) ||
    (metadata?.type === 'settlement_claim' && metadata.claimed !== true),
  )

/** Kinds of messages that ask for something: the back end marks them as read once it is done. */
const TASKS = [
  'pedido nuevo',
  'driver_gone',
  'delivery_check',
  'por terminar',
  'solicitud_de_rifa',
  'sorteo_en_espera',
]

/** Whether a message stays unread when the user looks at it, because it asks for something. */
export const staysUntilDone = (message: InboxMessage): boolean =>
  [message.message_type, message.metadata?.type].some((kind) => TASKS.includes(kind ?? '')) ||
  waitsForClaim(message)
