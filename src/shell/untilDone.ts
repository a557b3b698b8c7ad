import type { InboxMessage } from './records'

/** Whether it brings something that is its reader's only once they accept it. */
export const waitsForClaim = ({ metadata }: InboxMessage): boolean =>
  Boolean(
    (metadata?.type === 'welcome_event' && metadata.event_id) ||
    (metadata?.type === 'gift_pending' && metadata.gift_id) ||
    (metadata?.type === 'settlement_claim' && metadata.claimed !== true),
  )

/** By its `message_type` or the `type` of its metadata: the back end marks it as read once that is done. */
const TASKS = [
  'pedido nuevo',
  'driver_gone',
  'delivery_check',
  'por terminar',
  'solicitud_de_rifa',
  'sorteo_en_espera',
]

/** Whether a message asks for something, and so keeps its mark when it is looked at, alone or with all others. */
export const staysUntilDone = (message: InboxMessage): boolean =>
  [message.message_type, message.metadata?.type].some((kind) => TASKS.includes(kind ?? '')) ||
  waitsForClaim(message)
