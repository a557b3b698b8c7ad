import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'

const { world, call } = await ownBackend()
const assign = (by: PersonName, to: PersonName, role_key: string) =>
  call(by, `POST /store/${STORES.espiga.id}/roles/assign`, { user_id: PEOPLE[to].id, role_key })
const roleOf = (name: PersonName) =>
  world.staff.find(({ user_id }) => user_id === PEOPLE[name].id)!.role

test('only an owner gives or takes the role of an owner', async () => {
  await assign('luis', 'sofia', 'admin')
  expect(await assign('sofia', 'sofia', 'owner')).toMatchObject({ refused: 403 })
  expect(await assign('sofia', 'luis', 'seller')).toMatchObject({ refused: 403 })
  expect([roleOf('luis'), roleOf('sofia')]).toEqual(['owner', 'admin'])
  await assign('luis', 'sofia', 'owner')
  await assign('sofia', 'luis', 'seller')
  expect([roleOf('luis'), roleOf('sofia')]).toEqual(['seller', 'owner'])
})
