/*
 * Checks the way of settings from the store to the form and back, along with the reading of
 * coordinates from links. The stores hold only what a case needs, so the defaults for absent
 * fields are tested as well.
 */
import { expect, test } from 'vitest'
import type { Store } from '@/store/records'
import { coordinatesInLink } from './linkCoordinates'
import { checkSettings, settingsUpdateOf, settingsValuesOf } from './settingsValues'

const storeWith = (settings: object) => ({ id: 1, slug: 'a', name: 'A', settings }) as Store

// The third link holds two points: the one after @ wins, because its pattern is tried first,
// although it comes later in the link. "query=" isn't taken for "q=".
test.each([
  ['https://m.example/@10.4806,-66.9036,17z', { lat: 10.4806, lng: -66.9036 }],
  ['https://m.example/?z=1&q=10.5, -66.9', { lat: 10.5, lng: -66.9 }],
  ['https://m.example/!3d3!4d4/@1,2', { lat: 1, lng: 2 }],
  ['https://m.example/!3d3!4d4', { lat: 3, lng: 4 }],
  ['https://m.example/?query=10.5,-66.9', null],
  ['10.5,-66.9', null],
])('the coordinates in %s', (link, point) => {
  expect(coordinatesInLink(link)).toEqual(point)
})

// tables_count goes before tablesCount even when it is unusable, and only a real false, not the
// text 'false', turns messaging off.
test.each([
  [{ tables_count: 'muchas' }, { tablesCount: 0 }],
  [{ tables_count: -2, tablesCount: 5 }, { tablesCount: 0 }],
  [{ tablesCount: 7.9 }, { tablesCount: 7 }],
  [{ catalog_display_currency: 'ves' }, { currencies: ['ves'] }],
  [
    { messaging: { enabled: 'false', notify_roles: [' seller ', ' ', 4] } },
    { isMessagingOn: true, notifiedRoles: ['seller'] },
  ],
])('older and malformed settings can be read: %j', (settings, values) => {
  expect(settingsValuesOf(storeWith(settings))).toMatchObject(values)
})

test('a save keeps commissions without a field, and an emptied one takes the default', () => {
  const store = storeWith({
    seller_commissions: { default: 1.5, by_role: { waiter: 4, manager: 3 }, by_user: { u: 9 } },
  })
  const values = settingsValuesOf(store)
  // The emptied manager must vanish from by_role, while waiter, which has no field, must survive.
  Object.assign(values, { commission_manager: '', commission_seller: '2,5' })
  const { settings_patch, location_patch } = settingsUpdateOf(
    { ...values, notifiedRoles: [] },
    store,
  )
  expect(settings_patch?.seller_commissions).toEqual({
    default: 1.5,
    by_role: { waiter: 4, seller: 2.5 },
    by_user: { u: 9 },
  })
  // An empty list is sent as the default roles.
  expect(settings_patch?.messaging?.notify_roles).toEqual(['owner', 'admin', 'marketing'])
  expect(location_patch).toEqual({ address: null, maps_url: null })
})

// The first is below zero; the second isn't a number.
test.each(['-1', 'dos'])('a commission of %s is refused', (defaultCommission) => {
  const values = { ...settingsValuesOf(storeWith({})), defaultCommission }
  expect(checkSettings(values).defaultCommission).toBeTruthy()
})
