/*
 * Checks which question, if any, staff must answer before a step. Every order passes through
 * questionBefore with a fixed clock, so whether an appointment, a trip or a scheduled day still
 * lies ahead depends only on the dates in the table. A null means that the step goes ahead
 * unasked.
 */
import { expect, test, vi } from 'vitest'
import type { Order, OrderStatus } from './orderRecords'
import { questionBefore } from './questions'

// Must run before NOW is built: its text has no zone and is read in the local one.
vi.stubEnv('TZ', 'America/Caracas')
const NOW = new Date('2026-12-29T10:30:00')
const booked = (...hours: string[]): Partial<Order> => ({
  appointments: hours.map((start_at, id) => ({ id, start_at })),
})
const meantFor = (scheduled_for: string): Partial<Order> => ({
  scheduled_order: { enabled: true, scheduled_for },
})

/** A seat on a trip, with its payment. */
const seat = (payment_status: Order['payment_status'], departure_at = '2027-01-30T05:00') => ({
  payment_status,
  items: [{ travel_booking: { metadata: { departure_at } } }] as unknown as Order['items'],
})

// Hours ahead are sorted and past ones dropped, so 15:00 and 13:00 read as 13:00 first, and the
// bus of 05:00 is gone by 10:30. In the last case the warning about the second charge takes the
// place of "¿Ya lo entregaste?" but keeps the day in front.
test.each<[string, Partial<Order>, OrderStatus, string | null]>([
  [
    'a seat whose last part is still to come, handed over',
    seat('unpaid'),
    'completed',
    'El viaje sale el 30/01/2027, 05:00. ¿Ya te lo pagaron todo?',
  ],
  ['the ticket of who has paid', seat('paid'), 'completed', null],
  [
    'its cancellation',
    seat('paid'),
    'cancelled',
    'El viaje sale el 30/01/2027, 05:00. ¿Cancelar este pedido?',
  ],
  ['a seat on a bus that has left', seat('unpaid', '2026-12-29T05:00'), 'completed', null],
  [
    'a wedding in May, handed over',
    booked('2027-05-29T10:00:00'),
    'completed',
    'La cita es el 29/05/2027, 10:00. ¿Ya la atendiste?',
  ],
  [
    'its cancellation',
    booked('2027-05-29T10:00:00'),
    'cancelled',
    'La cita es el 29/05/2027, 10:00. ¿Cancelarla?',
  ],
  [
    'the cancellation of a haircut and a manicure',
    booked('2026-12-30T15:00:00', '2026-12-30T13:00:00'),
    'cancelled',
    'Las citas son el 30/12/2026, 13:00 y el 30/12/2026, 15:00. ¿Cancelarlas?',
  ],
  ['its acceptance', booked('2027-05-29T10:00:00'), 'confirmed', null],
  ['an hour that has begun', booked('2026-12-29T10:00:00'), 'completed', null],
  [
    'the second of two hours',
    booked('2026-12-30T09:00:00', '2026-12-28T09:00:00'),
    'completed',
    'La cita es el 30/12/2026, 09:00. ¿Ya la atendiste?',
  ],
  [
    "tomorrow's bread",
    meantFor('2026-12-30T10:00'),
    'completed',
    'Es para el 30/12, 10:00. ¿Ya lo entregaste?',
  ],
  [
    'its cancellation',
    meantFor('2026-12-30T10:00'),
    'cancelled',
    'Es para el 30/12, 10:00. ¿Cancelar este pedido?',
  ],
  ['its refusal', { ...meantFor('2026-12-30T10:00'), status: 'pending' }, 'cancelled', null],
  ['bread for this afternoon', meantFor('2026-12-29T16:00'), 'completed', null],
  [
    "tomorrow's bread, charged anew",
    { ...meantFor('2026-12-30T10:00'), payment_status: 'unpaid', corrected_by: 7 },
    'completed',
    'Es para el 30/12, 10:00. Ya se facturó la #7, que corrige esta. Si la reemplaza, anula esta. ¿Cobrar también esta?',
  ],
])('what is asked before %s', (_, order, status, question) => {
  // The case comes last so that it can override the status, as the refusal does with pending. A
  // pickup keeps the questions about drivers of a delivery out.
  const known = { status: 'ready', type: 'pickup', ...order } as Order
  expect(questionBefore(known, status, NOW)).toBe(question)
})
