import type { Raffle } from '../records'

interface RefundTexts {
  /** What a card's question promises, and what its toast says afterwards. */
  card: [question: string, done: string]
  /** The same in the room, where a list has room for more. */
  room: [effects: string[], done: string]
  /** For everybody who is in the room. */
  news: string
}

/** Whoever has cancelled it reads the outcome in place of the news. */
export const CANCELLATION = { id: 'raffle-cancelled', duration: 6000 }

const EVERYTHING: RefundTexts = {
  card: ['Se reembolsarán todos los compradores.', 'Rifa cancelada y compradores reembolsados'],
  room: [
    ['Se reembolsarán todos los compradores desde el pot'],
    'Rifa cancelada exitosamente. Todos los compradores fueron reembolsados.',
  ],
  news: '⚠️ Esta rifa ha sido cancelada. Serás reembolsado automáticamente.',
}

/** Its host has paid here as well, and would create it anew to mend a word. */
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

/** What a cancellation gives back: money that went to the host's bank never passed through here. */
export function refundTexts(raffle: Pick<Raffle, 'mode' | 'prizeMeta'> | undefined): RefundTexts {
  if (raffle?.mode !== 'prize') return EVERYTHING
  return raffle.prizeMeta?.isPromotion ? PROMOTION : PAID_OUTSIDE
}
