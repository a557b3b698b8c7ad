/*
 * Checks how the option asking buyers for an hour joins a service with a calendar and leaves
 * without it. Plain product records go through draftOf first, and the results are compared as
 * partial drafts.
 */
import { expect, test, vi } from 'vitest'
import { draftOf } from './productDraft'
import { calendarSet, hourMissingIn } from './serviceHour'

// Every request answers one staff member, as with an empty list hourMissingIn would return {} in
// each row.
vi.mock('@/core/net/http', () => ({ apiPath: String, http: { get: async () => [{ id: 'ana' }] } }))

const keratin = { id: 'k', name: 'Keratina', group_name: 'Tratamiento', price_adjustment_usdt: 15 }
const hour = { id: 'h', name: 'Elegir horario #calendario', group_name: 'Cita' }

// An undefined result means {}: switched-off Keratina would otherwise be switched on and charged.
test.each([
  ['none', [], false, true],
  ['some', [keratin], true, true],
  ['some that are switched off', [keratin], false, undefined],
  ['some that are switched off with its hour', [keratin, hour], false, undefined],
])(
  'a service with a calendar and %s gets only the option that asks for an hour',
  async (_, modifiers, has_modifiers, asks) => {
    const cut = { product_type: 'service', has_calendar: true, has_modifiers, modifiers } as const
    const store = { id: 's', slug: 'spa', name: 'Spa', store_type: 'estetica' } as const
    const missing = await hourMissingIn(draftOf(cut), store)
    expect(missing.has_modifiers).toBe(asks)
  },
)

// Removal needs the exact name, so Semipermanente stays despite its #calendario, while the emptied
// Cita goes.
test('without its calendar, a service keeps the options that have a price', () => {
  const nails = { id: 's', name: 'Semipermanente #calendario', group_name: 'Tipo' }
  const draft = draftOf({ has_modifiers: true, modifiers: [nails, hour] })
  const { groups, has_modifiers } = calendarSet(draft, false)
  expect(groups.map(({ groupName }) => groupName)).toEqual(['Tipo'])
  expect(has_modifiers).toBe(true)
  expect(calendarSet(draftOf({ modifiers: [hour] }), false).groups).toEqual([])
})
