import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, walletOf } from '../server/people.ts'
import { personIn } from '../transport/fares.ts'

const { world, call } = await ownBackend()
const firesOf = (who: PersonName) => personIn(world, PEOPLE[who].id).fires_balance
const send = (who: PersonName, client_operation_id: string) =>
  call(who, 'POST /economy/transfer', {
    to_wallet_id: walletOf(PEOPLE.carlos.id),
    amount: 100,
    client_operation_id,
  })

test("a transfer sent again moves nothing; the same id is another person's own", async () => {
  for (const who of ['maria', 'maria', 'valeria'] as const) await send(who, 'key')
  expect([firesOf('maria'), firesOf('valeria'), firesOf('carlos')]).toEqual([395, 395, 700])
})

test('no Fires go to a deleted account', async () => {
  const { id } = PEOPLE.carlos
  await call('carlos', `DELETE /profile/${id}/delete-account`, { confirmation: 'ELIMINAR' })
  expect(await send('maria', 'key')).toMatchObject({ refused: 404 })
  expect(firesOf('maria')).toBe(500)
})
