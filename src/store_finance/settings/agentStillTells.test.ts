/*
 * Checks that accounts and addresses a store has given up are found in the texts its agent answers
 * from. The values are made by settingsValuesOf from a small store, so the cases pass through the
 * real field names.
 */
import { expect, test } from 'vitest'
import type { Store } from '@/store/records'
import { accountsOf, leftAccounts, leftAddress } from './agentStillTells'
import { settingsValuesOf } from './settingsValues'

const storeWith = (fields: object) => ({ id: 1, slug: 'a', name: 'A', ...fields }) as Store
const valuesOf = (instructions: string, public_info: string) =>
  settingsValuesOf(
    storeWith({ public_info, settings: { payment_methods: { bs_transfer: { instructions } } } }),
  )

// In the first case both spellings of the phone number end in 4145550101, so they match, and the
// result keeps the old spelling. Opening hours have too few digits to count as an account.
test.each([
  ['Banesco 0414-5550101, V-18.452.310', 'Pago móvil: +58 414 5550101 Banesco', ['0414-5550101']],
  ['Zelle: ana@mail.test', 'Zelle a Ana@mail.test, o en caja', ['ana@mail.test']],
  ['Banesco 0414-5550101', 'Abrimos de 7 a 19. Escríbenos al 0212-5550000', []],
])('%s, while the agent says: %s', (before, told, left) => {
  const accounts = accountsOf(valuesOf(before, told))
  expect(leftAccounts(accounts, valuesOf(before, told))).toEqual([])
  expect(leftAccounts(accounts, valuesOf('Mercantil 0424-5550199', told))).toEqual(left)
})

test('an old address that the agent still names is found', () => {
  const now = { ...valuesOf('', 'Estamos en la avenida Bolívar, de 7 a 19.'), address: 'Calle 5' }
  expect(leftAddress('Avenida Bolivar, local 3', now)).toBe(true)
  expect(leftAddress('Calle Madrid, local 3', now)).toBe(false)
  expect(leftAddress('Avenida Bolívar', { ...now, address: 'Avenida Bolívar, local 4' })).toBe(
    false,
  )
})
