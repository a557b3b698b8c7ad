/*
 * Checks which dashboard tabs a store and a member of staff get, and who may open the store's
 * wallet. Staff rights first pass through dashboardAccessOf, and tabsFor combines the resulting
 * access with the traits of the store. Tab ids are compared as one joined string, so a changed
 * order fails just as a missing tab does.
 */
import { expect, test } from 'vitest'
import { dashboardAccessOf } from '@/store/dashboardAccess'
import { opensDashboard, type StaffPermissions } from '@/store/people/staffRights'
import type { Store } from '@/store/records'
import { isRestaurant, sellsTrips } from '@/store/storeTraits'
import { tabsFor } from './tabs'

/**
 * Grants each right through the wildcard.
 */
const ALL = { permissions: ['*'] }
/**
 * The tabs that a restaurant and a salon share after their own special tab, in the expected order.
 */
const REST =
  'orders seller reports economy accounting marketing clients documents delivery settings'
/**
 * flags('pos') gives { permission_flags: { pos: true } }.
 */
const flags = (...names: string[]) => ({
  permission_flags: Object.fromEntries(names.map((name) => [name, true])),
})

// Each row holds a title, the store's traits, the staff record and the tabs expected after
// 'overview products'. The two rows without reports show that order depends on rights: with
// settings, delivery comes before accounting; without settings, it comes after.
test.each<[string, Partial<Store>, StaffPermissions | null, string]>([
  ['a restaurant', { store_type: 'restaurante' }, ALL, `inventory kitchen ${REST}`],
  ['a salon', { store_type: 'estetica' }, ALL, `inventory appointments ${REST}`],
  [
    'trips, recognised by the slug',
    { store_type: 'estetica', slug: 'sol-tours' },
    null,
    'travel-plans inventory marketing',
  ],
  [
    'no trips, as "Tourmalina" only begins like "tour"',
    { name: 'Tourmalina' },
    null,
    'inventory marketing',
  ],
  [
    'an owner whose role grants nothing',
    {},
    { role: 'Owner' },
    'inventory orders seller reports marketing clients documents delivery settings',
  ],
  [
    'rights without reports',
    {},
    flags('dashboard', 'accountingView', 'sellerOrders', 'delivery', 'settings'),
    'inventory marketing delivery settings accounting seller',
  ],
  [
    'rights without reports and settings',
    {},
    flags('dashboard', 'accountingView', 'sellerOrders', 'delivery'),
    'inventory marketing accounting delivery seller',
  ],
])('the tabs of %s', (_, traits, staff, expected) => {
  // The traits are spread last, so a row can replace the default slug or name. The trips row
  // relies on this, and it also shows that trips win over the salon type.
  const store = { id: 1, slug: 'tienda', name: 'Tienda', ...traits }
  const tabs = tabsFor({
    store,
    access: dashboardAccessOf(['user'], staff),
    isRestaurantMode: isRestaurant(store),
    isTravelStore: sellsTrips(store),
  })
  expect(tabs.map(({ id }) => id).join(' ')).toBe(`overview products ${expected}`)
})

// These rights lack 'dashboard', so the expected text is the full list, without overview. The
// delivery and pos rights given here add no tab of their own.
test.each([
  ['a field seller sees only the book of shops', ['sellerOrders', 'delivery'], 'seller'],
  ['who keeps the stock sees only that', ['inventoryManage', 'pos'], 'products inventory'],
  [
    'an accountant sees the books and what was bought',
    ['accountingView', 'delivery'],
    'inventory accounting',
  ],
])('%s', (_, rights, expected) => {
  const staff = flags(...rights)
  const access = dashboardAccessOf(['user'], staff)
  const store = { id: 1, slug: 'tienda', name: 'Tienda' }
  const tabs = tabsFor({ store, access, isRestaurantMode: false, isTravelStore: false })
  // Checked besides the tabs, as a narrow right must also be enough to open the dashboard at all.
  expect(opensDashboard(staff)).toBe(true)
  expect(tabs.map(({ id }) => id).join(' ')).toBe(expected)
})

// The wildcard does not open the wallet for a seller, while a Manager gets it without any listed
// permissions.
test.each([
  ['admin', null, false],
  ['mavo', null, true],
  ['user', { role: 'Manager' }, true],
  ['user', { role: 'seller', ...ALL }, false],
])("the store's wallet for %s as %j: %s", (role, staff, isOpen) => {
  expect(dashboardAccessOf([role], staff).canOpenStoreWallet).toBe(isOpen)
})
