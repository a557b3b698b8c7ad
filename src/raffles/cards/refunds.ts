import type { Raffle } from '../records'

interface RefundTexts {
  /** On a card: the question before a cancellation, and the toast after it. */
  card: [question: string, done: string]
  /** In the room: the same, with the effects as a list. */
  room: [effects: string[], done: string]
  /** For all others in the room. */
  news: string
}

/** By this id the outcome replaces the news, for the person who has cancelled. */
export const CANCELLATION = { id: 'raffle-cancelled', duration: 6000 }

const EVERYTHING: RefundTexts = {
  card: ['Se reembolsarán todos los compradores.', 'Rifa cancelada y compradores reembolsados'],
  room: [
    ['Se reembolsarán todos los compradores desde el pot'],
    'Rifa cancelada exitosamente. Todos los compradores fueron reembolsados.',
  ],
  news: '⚠️ Esta rifa ha sido cancelada. Serás reembolsado automáticamente.',
}

/** Said before a host cancels a raffle only to create it again with a corrected word. */
const COST = 'Lo que costó crearla no se devuelve'

const ONLY_FIRES = 'Se devolverán solo los Fuegos pagados aquí'
const BY_HOST =
  'Lo pagado fuera de la aplicación lo devuelve el organizador; su buzón le dice cuánto y a quién'
const PAID_OUTSIDE: RefundTexts = {
  card: [`${ONLY_FIRES}.\n${BY_HOST}.\n${COST}.`, 'Rifa cancelada y Fuegos devueltos'],
  room: [[ONLY_FIRES, BY_HOST, COST], 'Rifa cancelada. Los Fuegos pagados aquí fueron devueltos.'],
  news: '⚠️ Esta rifa ha sido cancelada. Los Fuegos pagados aquí se devuelven automáticamente.',
}

const FREE = 'Nadie ha pagado por participar: no hay nada que devolver'
const PROMOTION: RefundTexts = {
  card: [`${FREE}.\n${COST}.`, 'Los participantes recibirán un aviso'],
  room: [[FREE, COST], 'Los participantes recibirán un aviso.'],
  news: '⚠️ Esta rifa ha sido cancelada.',
}

/**
 * What a cancellation gives back. Only Fires: money paid to the host's bank never passes through
 * the platform.
 */
export function refundTexts(raffle: Pick<Raffle, 'mode' | 'prizeMeta'> | undefined): RefundTexts {
  if (raffle?.mode !== 'prize') return EVERYTHING
  return raffle.prizeMeta?.isPromotion ? PROMOTION : PAID_OUTSIDE
}
