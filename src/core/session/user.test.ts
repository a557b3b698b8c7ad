/*
 * Pins down how back-end records become the held user, who counts as the platform's owner, and
 * which form field a refused registration blames. Each case passes small literal records straight
 * to the functions, so no session or storage has to be set up.
 */
import { expect, test } from 'vitest'
import { registrationFieldErrors } from './account/registrationErrors'
import { isPlatformOwner } from './account/roles'
import { normalizeUser, profileRecord } from './account/userFromWire'
import type { User, UserRecord } from './user'

// A missing field gives the default role, but an empty list stays empty. Entries without a name
// are dropped.
test.each<[UserRecord['roles'], string[]]>([
  [undefined, ['user']],
  [[], []],
  ['Admin', ['admin']],
  [
    ['Admin', { name: 'VIP' }, {}, null, ''],
    ['admin', 'vip'],
  ],
])('roles %j are held as %j', (roles, held) => {
  expect(normalizeUser({ roles }).roles).toEqual(held)
})

test('a sign-in answer becomes the user that every screen relies on', () => {
  const user = normalizeUser({
    id: '7',
    username: 'maria',
    security_answer: 'canela',
    home_store_slug: 'la-espiga',
  })
  expect(user).toMatchObject({
    my_referrer_code: 'maria',
    must_change_password: false,
    home_store: { slug: 'la-espiga', name: null },
  })
  expect(JSON.stringify(user), 'the answer itself is never kept').not.toContain('canela')
  // The flag counts only while the answer itself is absent: an empty answer outweighs it.
  expect(normalizeUser({ has_security_answer: true }).security_answer).toBe(true)
  expect(normalizeUser({ has_security_answer: true, security_answer: '' }).security_answer).toBe(
    false,
  )
})

test('fields that a profile lacks are kept from the user known before', () => {
  const before: UserRecord = {
    home_store_id: '3',
    home_store_slug: 'la-espiga',
    home_store: { id: '3', slug: 'la-espiga', name: 'La Espiga' },
    my_referrer_code: 'MP77',
  }
  // The balance is taken out of `stats` as the text it came as; coins, which neither record has,
  // become 0.
  const user = profileRecord({ id: '7', stats: { fires_balance: '12.5' } }, before, ['vip'], null)
  expect(user).toMatchObject({ ...before, roles: ['vip'], fires_balance: '12.5', coins_balance: 0 })
})

test('a user who changes to another store loses the rights of the former one', () => {
  const before = { home_store_id: '3', home_store_slug: 'la-espiga', home_store_name: 'La Espiga' }
  const user = profileRecord({ id: '7', home_store_slug: 'brisa-spa' }, before, [], null)
  // The former id and name belong to `la-espiga`; kept beside the new slug, they would mix two
  // stores.
  expect(user).toMatchObject({ home_store_id: null, home_store_slug: 'brisa-spa' })
  expect(user.home_store_name).toBeNull()
})

test.each<[Partial<User>, boolean]>([
  [{ username: 'Jefa' }, true],
  [{ username: 'x', tg_id: 700100 }, true],
  [{ username: 'x', tg_id: null }, false],
])('%j owns the platform: %s', (fields, isOwner) => {
  const user = { id: '1', roles: [], username: '', ...fields }
  // `Jefa` matches in spite of its capital, and the number 700100 matches its text in the list.
  expect(isPlatformOwner(user, ['jefa', '700100'])).toBe(isOwner)
})

test.each([
  [400, 'Formato de email inválido', { email: 'Email inválido' }],
  [
    400,
    'El usuario solo puede contener letras',
    { username: 'Solo letras, números y guiones bajos' },
  ],
  [409, 'Este correo ya está registrado', { email: 'Este correo ya está registrado' }],
  [409, 'El USUARIO ya está registrado', { username: 'Este usuario ya está registrado' }],
  [500, 'Este correo ya está registrado', {}],
])('a registration refused with %d "%s"', (status, error, shown) => {
  // The same text blames the email at 409 but no field at 500.
  expect(registrationFieldErrors(status, { error }, '')).toEqual(shown)
})
