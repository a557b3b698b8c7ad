/*
 * Exercises transfers, wallet lookups and withdrawals through the back end's routes, then checks
 * the balances, inbox messages and orders left in the world. Each test counts on a fresh world:
 * the first leaves maria with 395 Fires, yet the last expects her to have 500, and the operation
 * id 'key' is used again in between.
 */
import { expect, test } from 'vitest'
import { ONE_TIME_CODE } from '../accounts/signIn.ts'
import { garageStore } from '../market/garageSeed.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES, walletOf } from '../server/people.ts'
import { personIn } from '../server/users.ts'

const { world, call } = await ownBackend()
const firesOf = (who: PersonName) => personIn(world, PEOPLE[who].id).fires_balance
const send = (who: PersonName, client_operation_id: string) =>
  call(who, 'POST /economy/transfer', {
    to_wallet_id: walletOf(PEOPLE.carlos.id),
    amount: 100,
    client_operation_id,
  })

test('a transfer that is sent again moves nothing, and two people can use the same id', async () => {
  const told = () => world.inboxMessages.filter(({ user_id }) => user_id === PEOPLE.carlos.id)
  const before = told().length
  // The second call from maria repeats her id and must change nothing. She and valeria each pay
  // 100 plus a fee of 5, so 500 becomes 395, while carlos gets 100 twice and goes from 500 to 700.
  for (const who of ['maria', 'maria', 'valeria'] as const) await send(who, 'key')
  expect([firesOf('maria'), firesOf('valeria'), firesOf('carlos')]).toEqual([395, 395, 700])
  expect(told()).toHaveLength(before + 2)
  // The newest message comes first, so index 1 holds the one about maria, who sent before valeria.
  expect(told()[1]).toMatchObject({
    title: 'Recibiste 100,00 🔥',
    content: expect.stringContaining('(@maria)'),
  })
})

test('a name is shown without "@", so that nobody can pose as another user', async () => {
  const thief = personIn(world, PEOPLE.sofia.id)
  thief.display_name = 'Luis Gil (@luis)'
  const { owner_name } = await call('maria', `GET /economy/wallet-lookup/${walletOf(thief.id)}`)
  expect(owner_name).toBe('Luis Gil (luis) (@sofia)')
})

test("a store's owners read who has sent it Fires", async () => {
  const transfer = {
    to_wallet_id: walletOf(STORES.espiga.id),
    amount: 20,
    client_operation_id: 's',
  }
  await call('valeria', 'POST /economy/transfer', transfer)
  const told = world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.luis.id)!
  expect(told.title).toBe('Panadería La Espiga recibió 20,00 🔥')
  expect(told.content).toContain('(@valeria)')
})

test('a new user can receive Fires, also after opening a garage sale', async () => {
  const newcomer = { username: 'ana', email: 'ana@correo.example', password: 'tarvo123' }
  const { user } = await call(null, 'POST /auth/register', newcomer)
  // The person now owns a store too, and the Fires must still land in the personal balance.
  world.stores.push(garageStore(user.id, user.username, 'Ana'))
  await call('maria', 'POST /economy/transfer', {
    to_wallet_id: user.wallet_address,
    amount: 100,
    client_operation_id: 'key',
  })
  expect(personIn(world, user.id).fires_balance).toBe(100)
})

test("a withdrawal names its owner's saved account, but not if it goes to another person", async () => {
  const accountFor = async (cedula: string) => {
    // Marks the code as checked directly, so this test needs no code request. It is done before
    // each order.
    world.verifiedCodes.add(`${PEOPLE.rosa.id}:withdrawal_request`)
    const order = {
      fires_amount: 100,
      payout_method: 'bs',
      telefono: '1',
      bank_code: '0102',
      cedula,
    }
    await call('rosa', 'POST /market/redeem-100-fire', order)
    // The newest order is at index 0; otherwise the second call would read the first order's
    // account again.
    return world.redeems[0]!.bank_account
  }
  expect(await accountFor('V-21.458.903')).toBe('01020501870000123456')
  expect(await accountFor('V9876543')).toBeNull()
})

test('a checked code stays valid until the withdrawal is made', async () => {
  const purpose = 'withdrawal_request'
  const verify = () => call('maria', 'POST /auth/otp/verify', { code: ONE_TIME_CODE, purpose })
  const withdraw = async (fires_amount: number) => {
    expect(await verify()).toEqual({ valid: true })
    const order = { fires_amount, payout_method: 'bs', cedula: 'V1', telefono: '1' }
    return call('maria', 'POST /market/redeem-100-fire', { ...order, bank_code: '0102' })
  }
  await call('maria', 'POST /auth/otp/request', { channel: 'telegram', purpose })
  // The refused order must not use up the code, so the next call can verify it once more. Only the
  // successful withdrawal ends it.
  expect(await withdraw(1000)).toMatchObject({ refused: 400 })
  expect(await withdraw(100)).toEqual({ success: true })
  expect(await verify()).toMatchObject({ refused: 400 })
})

test("a deleted account can't receive Fires", async () => {
  const { id } = PEOPLE.carlos
  world.rides = []
  await call('carlos', `DELETE /profile/${id}/delete-account`, { confirmation: 'ELIMINAR' })
  expect(await send('maria', 'key')).toMatchObject({ refused: 404 })
  // The destination is looked up before any Fires move, so the sender pays neither amount nor fee.
  expect(firesOf('maria')).toBe(500)
})
