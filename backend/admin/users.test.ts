import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'

const { world, call } = await ownBackend()
const user = (name: PersonName) => world.users.find(({ id }) => id === PEOPLE[name].id)!

test('only the owner changes roles, and the platform always keeps one', async () => {
  const change = (who: PersonName, whose: 'maria' | 'mavo', roles: string[]) =>
    call(who, `PATCH /admin/users/${PEOPLE[whose].id}/roles`, { roles })
  expect(await change('admin', 'maria', ['admin'])).toMatchObject({ refused: 403 })
  expect(await change('mavo', 'mavo', ['user'])).toMatchObject({ refused: 409 })
  expect(await change('mavo', 'maria', ['toString'])).toMatchObject({ refused: 400 })
  await change('mavo', 'maria', ['user', 'mavo'])
  expect(await change('maria', 'mavo', ['user'])).toMatchObject({ data: { roles: ['user'] } })
})

test('only the owner resets an administrator', async () => {
  const reset = (who: 'admin' | 'mavo') =>
    call(who, `POST /admin/users/${PEOPLE.admin.id}/reset-credentials`)
  expect(await reset('admin')).toMatchObject({ refused: 403 })
  await reset('mavo')
  expect(user('admin')).toMatchObject({ password: null, security_question: null })
  expect(await call('admin', 'GET /roles/me')).toMatchObject({ refused: 401 })
})

test("a store's new owner keeps its books, until the store is theirs no more", async () => {
  const { id: store_id } = STORES.aurora
  const make = (role: string) =>
    call('admin', 'POST /admin/store-staff/assign', { user_id: PEOPLE.maria.id, store_id, role })
  const newBank = async () =>
    (await call('maria', `POST /store/${store_id}/accounting/bank-accounts`, { bank_name: 'B' }))
      .refused
  await make('owner')
  expect((await call('maria', 'GET /roles/me')).roles).toContain('store_owner')
  expect(await newBank()).toBeUndefined()
  await make('admin')
  expect(await newBank()).toBe(403)
})

test('a second role in the same store takes the place of the first', async () => {
  const assign = (role: string) =>
    call('admin', 'POST /admin/store-staff/assign', {
      user_id: PEOPLE.maria.id,
      store_id: STORES.espiga.id,
      role,
    })
  await assign('seller')
  expect(await call('maria', `GET /store/${STORES.espiga.id}/roles`)).toHaveLength(7)
  await assign('owner')
  const jobs = await call('maria', `GET /admin/store-staff/user/${PEOPLE.maria.id}`)
  expect(jobs).toMatchObject([{ role: 'owner', store_slug: 'la-espiga' }])
  await call('admin', `DELETE /admin/store-staff/${jobs[0].id}`)
  expect(await call('maria', `GET /store/${STORES.espiga.id}/roles`)).toMatchObject({
    refused: 403,
  })
})
