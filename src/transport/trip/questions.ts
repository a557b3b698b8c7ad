import { formatDateTime } from '@/core/format'
import { isForLater } from '../activeRide'
import { locationLabel, tripEnds } from '../locations'
import { formatKm, haversineKm } from '../points'
import type { LatLng, TransportRequest } from '../records'
import { requesterOf } from '../riders'
import type { Step } from './useRequestSteps'

const CANCEL_QUESTION = '¿Seguro que quieres cancelar esta solicitud?'
/** Said because the button looks as if it cancelled the order, which only the store can do. */
const ORDER_STAYS = 'El pedido sigue en pie: lo llevará otro transportista.'
const ONLY_ONCE_THERE = 'Confirma solo si ya llegaste: se le paga y el viaje termina.'
/** A phone indoors may be this far off, and a street's entrance this far from its number. */
const THERE_KM = 0.5

/** Asks about an arrival far from the destination: marked by mistake, it ends the ride and pays for it. */
function doubtOf(step: Step, ride: TransportRequest, driver: LatLng | null): string | null {
  if (ride.kind !== 'ride' || (step !== 'deliver' && step !== 'confirm')) return null
  const km = haversineKm(driver, tripEnds(ride).to)
  if (km !== null && km <= THERE_KM) return null
  const away = km === null ? null : formatKm(km)
  if (step === 'deliver') {
    const [where, there] = away ? [`Estás a ${away} del destino. `, 'allí'] : ['', 'en su destino']
    const passenger = requesterOf(ride) || 'tu pasajero'
    return `${where}¿Ya dejaste a ${passenger} ${there}? Después no se puede cancelar.`
  }
  const where = away
    ? `Cuando marcó la llegada, tu transportista estaba a ${away} de tu destino. `
    : ''
  return where + ONLY_ONCE_THERE
}

/** Says which trip is meant: a driver may have several, and somebody waits for each. */
const whichOf = (request: TransportRequest): string =>
  [
    request.kind === 'delivery' ? request.store_name : requesterOf(request),
    locationLabel(request.to_location),
    formatDateTime(request.scheduled_at),
  ]
    .filter(Boolean)
    .join(', ')

/** The question before a step that can't be undone; null if there is nothing to ask. */
export function questionBefore(
  step: Step,
  request: TransportRequest,
  driver: LatLng | null,
): string | null {
  if (step === 'cancel') {
    const question = [CANCEL_QUESTION, whichOf(request)].join('\n')
    return request.kind === 'delivery' ? `${question}\n${ORDER_STAYS}` : question
  }
  const doubt = doubtOf(step, request, driver)
  // The status is replaced, as an arrival that is marked already would make this a ride for now.
  if (!isForLater({ ...request, status: 'accepted' })) return doubt
  const hour = `Programado: ${formatDateTime(request.scheduled_at)}.`
  if (step === 'arrive' || step === 'deliver') return `${hour} ${doubt ?? '¿Ya llegaste?'}`
  // The driver may have marked tomorrow's ride in place of the one that has just ended.
  if (step === 'confirm' && request.kind === 'ride') return `${hour} ${doubt ?? ONLY_ONCE_THERE}`
  return doubt
}
