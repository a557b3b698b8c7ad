/*
 * Checks that a shortcut appears only for a known target and exactly one fitting store.
 */
import { expect, test } from 'vitest'
import { shortcutOf } from './storeRoles'

test.each([
  ['pos', ['seller'], '/store/s0/pos'],
  ['pos', ['marketing', 'manager'], '/store/s1/pos'],
  ['pos', ['seller', 'owner'], null],
  ['store_dashboard', ['seller', 'owner'], '/store/s1/dashboard'],
  ['store_dashboard', ['seller'], null],
  ['pay', ['owner'], null],
])('the target %s with the roles %j leads to %s', (target, roles, path) => {
  // Ids follow the position in the list, so "s1" in an expected path means the store of the second
  // role.
  const entries = roles.map((role, index) => {
    const id = `s${index}`
    return { id, store_id: id, store_slug: id, store_name: id, role, is_active: false }
  })
  expect(shortcutOf(target, entries)).toBe(path)
})
