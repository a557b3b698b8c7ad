/*
 * Checks what has to happen around a change of password or phone number, by calling the routes as
 * seeded users and then looking into the world behind them. Most steps follow the order that the
 * routes demand: request a code, verify it, then make the change. Some tests go on to what other
 * parts do with the change, such as push devices, raffle refunds and withdrawals.
 */
import { expect, test } from 'vitest'
import { RAFFLE_CODES } from '../raffles/seed.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE } from '../server/people.ts'
import { TEMPORARY_PASSWORD } from './passwords.ts'
import { openSession } from './signIn.ts'

const { world, call } = await ownBackend()

test('a temporary password must be changed to another one', async () => {
  const maria = world.users.find(({ username }) => username === 'maria')!
  // Puts maria where a reset would leave her, without going through the security question.
  Object.assign(maria, { password: TEMPORARY_PASSWORD, must_change_password: true })
  await call('maria', 'POST /auth/otp/request', { channel: 'email' })
  await call('maria', 'POST /auth/otp/verify', { code: '123456' })
  // The empty current password skips its comparison, so the verified code alone has to carry the
  // change.
  const change = (password: string) =>
    call('maria', 'PUT /auth/change-password', {
      current_password: '',
      new_password: password,
      new_password_confirm: password,
    })
  // This refusal comes before the code is used up, so the next change succeeds without a second
  // code.
  expect(await change(TEMPORARY_PASSWORD)).toMatchObject({ refused: 400 })
  expect(maria.must_change_password).toBe(true)
  expect(await change('nueva123')).toEqual({ success: true })
})

test('a new password signs out all other devices', async () => {
  const maria = world.users.find(({ username }) => username === 'maria')!
  // A second session beside the seeded one, whose token is "token-maria".
  const { token: stolen } = openSession(world, maria)
  const device = { user_id: maria.id, kind: 'webpush' } as const
  // One device for each session, so that the test can tell which one is dropped.
  world.pushDevices = [
    { ...device, id: 'stolen', token: stolen },
    { ...device, id: 'kept', token: 'token-maria' },
  ]
  await call('maria', 'POST /auth/otp/request', { channel: 'email' })
  await call('maria', 'POST /auth/otp/verify', { code: '123456' })
  await call('maria', 'PUT /auth/change-password', {
    current_password: maria.password,
    new_password: 'nueva123',
    new_password_confirm: 'nueva123',
  })
  expect(world.tokens.has(stolen)).toBe(false)
  expect(world.pushDevices).toMatchObject([{ id: 'kept' }])
  // The session that made the change must still be able to call a route.
  expect(await call('maria', 'GET /auth/otp/channels')).toMatchObject({ email: true })
})

test("an unlocked phone alone isn't enough to link a new number to its account", async () => {
  const luis = world.users.find(({ username }) => username === 'luis')!
  // Requests a code on each try, so the first refusal can't be the reason why the second try
  // succeeds or fails.
  const link = async (phone: string) => {
    await call('luis', 'POST /auth/otp/phone/request', { phone })
    return call('luis', 'POST /auth/otp/phone/verify', { phone, code: '123456' })
  }
  expect(await link('+584249998877')).toMatchObject({ refused: 403 })
  // Confirming the password is the one thing that differs between the refused try and the
  // successful one.
  await call('luis', `POST /profile/${luis.id}/check-password`, { password: luis.password })
  expect(await link('+584249998877')).toEqual({ success: true })
})

test('a host repays a raffle’s buyer at their new phone number', async () => {
  const teresa = world.users.find(({ username }) => username === 'teresa')!
  const number = `/raffles/v2/${RAFFLE_CODES.moto}/numbers/1`
  await call('teresa', `POST ${number}/reserve`)
  // The purchase is made with the old number, which the refund must not use any more.
  await call('teresa', `POST ${number}/purchase`, {
    buyerName: 'Teresa Bello',
    buyerDocument: 'V1',
    buyerPhone: teresa.phone,
    paymentMethod: 'mobile',
    paymentReference: '123',
  })
  const phone = '+584123334455'
  await call('teresa', `POST /profile/${teresa.id}/check-password`, { password: teresa.password })
  await call('teresa', 'POST /auth/otp/phone/request', { phone })
  await call('teresa', 'POST /auth/otp/phone/verify', { phone, code: '123456' })
  // Deleting the raffle is what makes the host owe the money back, and the message to luis says to
  // whom.
  await call('luis', `DELETE /raffles/v2/${RAFFLE_CODES.moto}`)
  const told = world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.luis.id)
  expect(told?.content).toContain(`Teresa Bello · $0,15 · ${phone}`)
})

test('after a change of password, the user reads of open withdrawals until they are decided', async () => {
  const [redeem] = world.redeems.filter(({ user_id }) => user_id === PEOPLE.rosa.id)
  // Leaves out the current password, as after forgetting it. Each change uses up its code, hence a
  // new one each time.
  const change = async (new_password: string) => {
    await call('rosa', 'POST /auth/otp/request', { channel: 'email' })
    await call('rosa', 'POST /auth/otp/verify', { code: '123456' })
    const passwords = { new_password, new_password_confirm: new_password }
    return call('rosa', 'PUT /auth/change-password', passwords)
  }
  // Counts unread messages, so a warning that is replaced, removed or marked as read drops out.
  const warnings = () =>
    world.inboxMessages.filter(
      ({ title, is_read }) => title.startsWith('Cambiaste tu contraseña') && !is_read,
    )
  // Two different passwords, as repeating one would be refused and the second change would never
  // reach the warning.
  await change('nueva123')
  await change('nueva124')
  expect(warnings()).toHaveLength(1)
  // Deciding the withdrawal must clear the warning without rosa opening it.
  await call('admin', `POST /market/redeems/${redeem!.id}/accept`, { transaction_id: '98' })
  expect(warnings()).toEqual([])
})
