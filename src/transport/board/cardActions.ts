import type { TransportRequest } from '../records'
import { isOwnRide } from '../riders'
import type { Step } from '../trip/useRequestSteps'

export interface CardAction {
  label: string
  /** A step of the request, or a dialog about it. */
  does: Step | 'tracking' | 'invoice'
  tone: 'primary' | 'secondary' | 'danger'
  needsPhoto?: boolean
}

export interface Viewer {
  id: string | undefined
  isDriver: boolean
}

const primary = (label: string, does: CardAction['does']): CardAction => ({
  label,
  does,
  tone: 'primary',
})
const INVOICE: CardAction = { label: 'Factura QR', does: 'invoice', tone: 'secondary' }
const CANCEL: CardAction = { label: 'Cancelar', does: 'cancel', tone: 'danger' }

/** The driver's next step on a trip under way. */
export function nextStepOf({ status, kind }: TransportRequest, rideLabel: string) {
  const step = (label: string, does: Step, needsPhoto = false) =>
    ({ label, does, needsPhoto, tone: 'primary' }) satisfies CardAction
  if (status === 'arrived_at_store') return step('Recoger pedido (Foto)', 'pickup', true)
  if (status === 'picked_up') return step('Entregado (Foto)', 'deliver', true)
  if (status !== 'accepted') return null
  return kind === 'delivery' ? step('Llegué a la tienda', 'arrive') : step(rideLabel, 'deliver')
}

/** Whether a user carries out a request, or may do so. A store's own staff can bring its orders, too. */
export const isCarrier = (request: TransportRequest, { id, isDriver }: Viewer): boolean =>
  (isDriver && !isOwnRide(request, id)) ||
  (request.driver_user_id
    ? request.driver_user_id === id
    : request.kind === 'delivery' && request.requester_user_id !== id)

/**
 * Whether a user sees a request's notes and fare. A delivery's are for its courier only: its
 * buyer has paid the store, and may think that the cash is due again.
 */
export const isToldDues = (request: TransportRequest, viewer: Viewer): boolean =>
  request.kind === 'ride' ||
  (viewer.id !== undefined && request.driver_user_id === viewer.id) ||
  (request.requester_user_id !== viewer.id && isCarrier(request, viewer))

/**
 * What the requester or the store wants the courier to know. If the back end sends no such
 * notes, the courier is told to ask the store what to collect.
 */
export function notesFor(request: TransportRequest, viewer: Viewer): string {
  if (!isToldDues(request, viewer)) return ''
  const isCarried = viewer.id === request.driver_user_id && nextStepOf(request, '') !== null
  return request.notes === undefined && request.kind === 'delivery' && isCarried
    ? 'Pregunta en la tienda qué debes cobrar al entregar'
    : (request.notes ?? '')
}

/** The actions on a card, by the request's status and the viewer's part in it. */
export function cardActions(request: TransportRequest, viewer: Viewer): CardAction[] {
  const isRequester = Boolean(viewer.id) && viewer.id === request.requester_user_id
  const isItsDriver = Boolean(viewer.id) && viewer.id === request.driver_user_id
  const next = isItsDriver && nextStepOf(request, 'Marcar Llegada')
  const invoice = isItsDriver && INVOICE
  const confirmation = request.kind === 'delivery' ? 'Confirmo que entregó' : 'Confirmo que llegó'
  const offers: Partial<Record<string, (CardAction | false | null)[]>> = {
    // "Aceptar" first opens the route, where a second button accepts.
    open: [isCarrier(request, viewer) && primary('Aceptar', 'tracking'), isRequester && CANCEL],
    accepted: [
      isItsDriver && primary('Seguimiento', 'tracking'),
      next,
      invoice,
      (isRequester || isItsDriver) && CANCEL,
    ],
    arrived_at_store: [next, invoice],
    picked_up: [next, invoice],
    delivered_pending: [isRequester && primary(confirmation, 'confirm'), invoice],
  }
  return offers[request.status]?.flatMap((offer) => offer || []) ?? []
}
