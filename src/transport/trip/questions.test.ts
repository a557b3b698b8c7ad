/*
 * Pins down when a step is preceded by a question and how it is worded. The table varies the
 * driver's distance from the destination; the later tests vary the day, the kind of request and
 * the trip that is named.
 */
import { expect, test } from 'vitest'
import type { LatLng, TransportRequest } from '../records'
import { questionBefore } from './questions'

const HOME = { lat: 10.5, lng: -66.9 }
/**
 * A degree of latitude is about 111.2 km, so 2.5 km adds some 0.0225 degrees. The longitude stays,
 * which makes the distance exactly the northward one.
 */
const north = (km: number): LatLng => ({ ...HOME, lat: HOME.lat + km / 111.2 })
const ride: TransportRequest = {
  id: 'ride',
  kind: 'ride',
  status: 'accepted',
  requester_user_id: 'maria',
  requester_display_name: 'María',
  to_location: { coords: HOME },
}
const NO_WAY_BACK = 'Después no se puede cancelar.'
const ONLY_IF = 'Confirma solo si ya llegaste: se le paga y el viaje termina.'

// The limit is 0.5 km: 0.4 asks nothing, 2.5 is named in the question, and an unknown position
// asks without a figure.
test.each([
  ['deliver', north(2.5), `Estás a 2,5 km del destino. ¿Ya dejaste a María allí? ${NO_WAY_BACK}`],
  ['deliver', null, `¿Ya dejaste a María en su destino? ${NO_WAY_BACK}`],
  ['deliver', north(0.4), null],
  [
    'confirm',
    north(2.5),
    `Cuando marcó la llegada, tu transportista estaba a 2,5 km de tu destino. ${ONLY_IF}`,
  ],
  ['confirm', null, ONLY_IF],
  ['confirm', north(0.4), null],
  ['accept', north(9), null],
] as const)('before "%s" with the driver at %j: %s', (step, driver, question) => {
  expect(questionBefore(step, ride, driver)).toBe(question)
})

test('an order is not asked about its distance, and a trip for later about its day', () => {
  expect(questionBefore('deliver', { ...ride, kind: 'delivery' }, north(9))).toBeNull()
  const later = { ...ride, scheduled_at: new Date(Date.now() + 86_400_000).toISOString() }
  // At the destination there is no doubt about the distance, so the short question follows the
  // date.
  expect(questionBefore('deliver', later, HOME)).toMatch(/^Programado: .*\. ¿Ya llegaste\?$/)
  expect(questionBefore('deliver', later, null)).toMatch(/^Programado: .*\. ¿Ya dejaste a María/)
  // An arrival marked already must still bring up the date, which is why questionBefore sets the
  // status back to accepted for its check.
  const marked = { ...later, status: 'delivered_pending' as const }
  expect(questionBefore('confirm', marked, HOME)).toMatch(/^Programado: .*\. Confirma solo si/)
  expect(questionBefore('confirm', { ...marked, kind: 'delivery' }, HOME)).toBeNull()
})

test('before cancelling one of several trips, the question says which one it is', () => {
  const [mine, order] = [
    { ...ride, to_location: { label: 'Plaza Altamira' } },
    {
      ...ride,
      kind: 'delivery' as const,
      store_name: 'La Espiga',
      to_location: { label: 'Chacao' },
    },
  ]
  // The pattern ends right after the place: without a scheduled time, no third part or stray comma
  // may follow.
  expect(questionBefore('cancel', mine, null)).toMatch(/solicitud\?\nMaría, Plaza Altamira$/)
  expect(questionBefore('cancel', order, null)).toMatch(/\nLa Espiga, Chacao\nEl pedido sigue/)
})
