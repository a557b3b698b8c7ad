/*
 * Checks the console's user and staff routes through real requests to a backend made here. Each
 * test calls routes as a named person, then compares the answers or reads the shared world
 * directly, where roles, withdrawals and inbox messages show up. Steps within a test build on each
 * other, so their order matters. Refusals arrive as a value with the status in refused, not as an
 * exception. Inbox messages are read newest first, so index 0 is the latest one for a person.
 */
import { beforeEach, expect, test } from 'vitest'
import { paths } from '@/core/links/paths'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { userIn } from '../server/users.ts'
import { deliver } from '../shell/inbox.ts'

const { backend, world, call } = await ownBackend()
/**
 * Looks the person up anew on each call, by ID, so a test sees the current fields after a request
 * has changed them.
 */
const user = (name: PersonName) => world.users.find(({ id }) => id === PEOPLE[name].id)!
// Without this delivery, new staff get no message about it, which these tests would have to expect.
beforeEach(() => {
  // The array is replaced, not edited, so a test has to read world.orders afresh instead of
  // keeping an earlier reference.
  world.orders = world.orders.filter(({ id }) => id !== 'espiga-order-delivered')
})

test('only the owner can change roles, and the platform always keeps an owner', async () => {
  // Who sends the request comes first, whose roles change second; the list replaces all earlier
  // roles.
  const change = (who: PersonName, whose: 'maria' | 'mavo', roles: string[]) =>
    call(who, `PATCH /admin/users/${PEOPLE[whose].id}/roles`, { roles })
  expect(await change('admin', 'maria', ['admin'])).toMatchObject({ refused: 403 })
  // At this point mavo is the sole owner, so giving up the role would leave none, and the route
  // answers 409.
  expect(await change('mavo', 'mavo', ['user'])).toMatchObject({ refused: 409 })
  // Every object inherits toString, so this name would pass as a role if the route looked it up
  // with "in" instead of Object.hasOwn.
  expect(await change('mavo', 'maria', ['toString'])).toMatchObject({ refused: 400 })
  // With maria as a second owner, the same change that was refused above becomes possible, and she
  // can make it herself.
  await change('mavo', 'maria', ['user', 'mavo'])
  expect(await change('maria', 'mavo', ['user'])).toMatchObject({ data: { roles: ['user'] } })
})

test('after a reset, nobody can sign in by the name alone', async () => {
  const reset = (who: PersonName) =>
    call('admin', `POST /admin/users/${PEOPLE[who].id}/reset-credentials`)
  // Both sign-ins below use this password. Resets hand out one constant, so it would open the
  // account of luis too if his reset had set it.
  const { temporary_password: password } = await reset('maria')
  const signIn = (email: string) => call(null, 'POST /auth/login-email', { email, password })
  expect(await signIn('maria')).toMatchObject({ user: { must_change_password: true } })

  // An account with only a phone can be opened only by a code sent there.
  Object.assign(user('luis'), { email: null, tg_id: null })
  // With neither e-mail nor Telegram left, the reset stores null as the password, and nothing is
  // shown to the administrator.
  expect(await reset('luis')).toMatchObject({ temporary_password: null })
  expect(await signIn('luis')).toMatchObject({ refused: 401 })
  const first = { new_password: 'ladron1', new_password_confirm: 'ladron1' }
  const question = { security_question: '¿?', security_answer: 'sí' }
  const setUp = { user_id: PEOPLE.luis.id, ...first, ...question }
  // The account now has no password, which must not let somebody without a session choose the
  // first one just by knowing the user's ID.
  expect(await call(null, 'POST /auth/setup-first-password', setUp)).toMatchObject({ refused: 401 })
  const phone = user('luis').phone!
  await call(null, 'POST /auth/otp/phone/request', { phone })
  const code = { phone, code: '123456' }
  // A token proves that the phone still opens the account, so the reset hasn't locked its owner
  // out.
  expect(await call(null, 'POST /auth/otp/phone/verify-login', code)).toHaveProperty('token')
})

test('a reset removes the ways to sign in that a thief has linked', async () => {
  const { id } = PEOPLE.sofia
  // All three ways are filled in, so that each one a reset removes can be seen to go.
  const mine = { email: 'sofia@example.com', tg_id: 900900, phone: '+584126660000' }
  const reset = (only: string) =>
    call('admin', `POST /admin/users/${id}/reset-credentials`, { only })
  Object.assign(user('sofia'), mine)
  // The e-mail stays, so a temporary password is still given; keeping only the phone gives null
  // further down.
  expect(await reset('email')).toMatchObject({ temporary_password: expect.any(String) })
  expect(user('sofia')).toMatchObject({ email: mine.email, tg_id: null, phone: null })
  // The reset before has removed the phone. Keeping a way that is empty would leave no way in at
  // all, so the route refuses before it removes anything.
  expect(await reset('phone')).toMatchObject({ refused: 409 })

  // The e-mail may be the thief's; only the phone is surely the owner's.
  Object.assign(user('sofia'), mine)
  expect(await reset('phone')).toMatchObject({ temporary_password: null })
  // A removed e-mail becomes undefined, while the other two become null; toMatchObject tells these
  // apart.
  expect(user('sofia')).toMatchObject({ email: undefined, tg_id: null, phone: mine.phone })
})

test('a reset gives back the Fires of withdrawals that a thief has made', async () => {
  const [redeem] = world.redeems.filter(({ status }) => status === 'pending')
  const owner = userIn(world, redeem!.user_id)!
  // A plain number, so it keeps the old balance while the owner's record changes.
  const before = owner.fires_balance
  const reset = (body?: object) =>
    call('admin', `POST /admin/users/${owner.id}/reset-credentials`, body)
  // Without "only" the reset is an ordinary forgotten password: no way to sign in is removed and
  // open withdrawals stay as they are.
  await reset()
  expect(redeem!.status).toBe('pending')
  // Records mavo as having opened the withdrawal. Without this, nobody would be told to stop. It
  // would hold up a rejection by the usual route for 15 minutes, but not one that comes from a
  // reset.
  await call('mavo', `POST /market/redeems/${redeem!.id}/take`)
  await reset({ only: 'email' })
  // A colleague who is just paying the withdrawal is told to stop.
  expect(world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.mavo.id)).toMatchObject({
    title: expect.stringMatching(/^No pagues el retiro de .* 🔥\): admin ya lo rechazó$/),
  })
  // The rejection changes the stored object in place, so the reference from the start of the test
  // shows the new status.
  expect(redeem).toMatchObject({ status: 'rejected', processed_by_username: 'admin' })
  expect(owner.fires_balance).toBeGreaterThan(before)
  // The Fires are back with the user, so paying as well would give them both; a decided withdrawal
  // can't be decided again.
  const paid = await call('admin', `POST /market/redeems/${redeem!.id}/accept`, {
    transaction_id: '98',
  })
  expect(paid).toMatchObject({ refused: 409 })
})

test('only the owner can reset an administrator', async () => {
  const reset = (who: 'admin' | 'mavo') =>
    call(who, `POST /admin/users/${PEOPLE.admin.id}/reset-credentials`)
  // The rule looks at whose account is reset, so administrators can't even reset their own.
  expect(await reset('admin')).toMatchObject({ refused: 403 })
  await reset('mavo')
  expect(user('admin')).toMatchObject({ must_change_password: true, security_question: null })
  // The reset also ends sessions that were already open, so the administrator's next request is
  // refused.
  expect(await call('admin', 'GET /roles/me')).toMatchObject({ refused: 401 })
})

test('the new owner of a store can change its books until they lose that role', async () => {
  const { id: store_id } = STORES.aurora
  const make = (role: string) =>
    call('admin', 'POST /admin/store-staff/assign', { user_id: PEOPLE.maria.id, store_id, role })
  // Gives the status of a refusal, or undefined if the account was added.
  const newBank = async () =>
    (await call('maria', `POST /store/${store_id}/accounting/bank-accounts`, { bank_name: 'B' }))
      .refused
  await make('owner')
  expect((await call('maria', 'GET /roles/me')).roles).toContain('store_owner')
  expect(await newBank()).toBeUndefined()
  // This is the role within the store, not the platform's administrator. It takes the place of
  // "owner", and the right to change the books goes with it.
  await make('admin')
  expect(await newBank()).toBe(403)
})

test('a second role in the same store replaces the first', async () => {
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
  // toMatchObject also compares the length of arrays, so a leftover job as seller would fail here.
  expect(jobs).toMatchObject([{ role: 'owner', store_slug: 'la-espiga' }])
  // The route takes the ID of the job, not of the user, hence the list read before.
  await call('admin', `DELETE /admin/store-staff/${jobs[0].id}`)
  expect(await call('maria', `GET /store/${STORES.espiga.id}/roles`)).toMatchObject({
    refused: 403,
  })
})

test('owners read of a new owner, and a buyer reads of withdrawals that the seller still gets', async () => {
  const { id: store_id } = STORES.espiga
  // Includes messages already read; unread, further down, leaves those out.
  const titles = ({ id }: { id: string }) =>
    world.inboxMessages.filter(({ user_id }) => user_id === id).map(({ title }) => title)
  const payout_details = {
    bank: 'Banesco',
    id_number: null,
    phone: null,
    account: '1',
    notes: null,
  }
  Object.assign(world.storeAccounts[store_id]!, { owedToPlatform: 0, owedToSellers: {} })
  const withdrawal = { amount_fires: 500, payout_details }
  await call('luis', `POST /store/${store_id}/wallet/external-withdrawals`, withdrawal)
  const { id: user_id } = PEOPLE.teresa
  await call('admin', 'POST /admin/store-staff/assign', { user_id, store_id, role: 'owner' })
  expect(titles(PEOPLE.luis)[0]).toBe('Panadería La Espiga tiene un dueño más')
  const jobs = await call('admin', `GET /admin/store-staff/user/${PEOPLE.luis.id}`)
  await call('admin', `DELETE /admin/store-staff/${jobs[0].id}`)
  // Newest first: teresa got access, then the note about the accounts, and then heard that luis
  // had left.
  expect(titles(PEOPLE.teresa).slice(0, 3)).toEqual([
    'Luis Gil (@luis) ya no trabaja en Panadería La Espiga',
    'A estas cuentas pagan los clientes de Panadería La Espiga',
    'Ya tienes acceso a Panadería La Espiga',
  ])
  // The seller may leave before the buyer comes, or stay as a cashier.
  const owed = 'Aún salen 500,00 🔥 de Panadería La Espiga'
  const assign = (to: string, role: string) =>
    call('admin', 'POST /admin/store-staff/assign', { user_id: to, store_id, role })
  // The withdrawal by luis is still open and he no longer works here, so rosa, who comes as an
  // owner now, has to be told that 500 Fires will still leave the store.
  await assign(PEOPLE.rosa.id, 'owner')
  expect(titles(PEOPLE.rosa)[0]).toBe(owed)
  expect(titles(PEOPLE.teresa)).not.toContain(owed)
  // Now the seller returns with a lesser role. teresa was an owner beside him before, so this is
  // her first message about his open withdrawal.
  await assign(PEOPLE.luis.id, 'seller')
  expect(titles(PEOPLE.teresa)[0]).toBe(owed)
  await assign(PEOPLE.rosa.id, 'seller')
  expect(titles(PEOPLE.rosa)[0]).toBe('Tu rol en Panadería La Espiga es ahora: Vendedor')
  // Messages that no longer hold are marked as read but stay in the inbox, so checking that one
  // has ended needs this and not titles.
  const unread = ({ id } = PEOPLE.teresa) =>
    world.inboxMessages.filter((one) => one.user_id === id && !one.is_read).map((one) => one.title)
  await assign(PEOPLE.luis.id, 'owner')
  expect(unread(), 'Luis is an owner again').not.toContain(owed)
  const accounts = 'A estas cuentas pagan los clientes de Panadería La Espiga'
  expect(unread(PEOPLE.luis)).toContain(accounts)
  const own = { user_id: PEOPLE.luis.id, role_key: 'seller' }
  // Goes through the store's own route, not the console's; the other owners must hear of the
  // withdrawal either way.
  await call('luis', `POST /store/${store_id}/roles/assign`, own)
  expect(titles(PEOPLE.teresa)[0], 'Luis gives up the role himself').toBe(owed)
  expect(unread(PEOPLE.luis), 'a cashier can’t change the accounts').not.toContain(accounts)
  // teresa has been told twice by now, but the first message ended when luis became an owner
  // again.
  expect(unread().filter((title) => title === owed)).toHaveLength(1)
  const reason = { reason: 'Falta la cédula' }
  // The first withdrawal in the list is the one luis asked for. Once it is rejected, nothing is
  // left to leave the store.
  await call('admin', `POST /market/redeems/${world.redeems[0]!.id}/reject`, reason)
  expect(unread()).not.toContain(owed)
  expect(unread(), 'both have lost the role').not.toContain(
    'Panadería La Espiga tiene un dueño más',
  )
})

test('users get one message for each role or job that the console gives or takes', async () => {
  const { id: user_id } = PEOPLE.valeria
  const inbox = () => world.inboxMessages.filter((one) => one.user_id === user_id)
  const before = inbox().length
  const hire = { user_id, store_id: STORES.espiga.id, role: 'manager' }
  // Sends the same change twice. The second request changes nothing, so it must not add a message.
  const twice = async (route: string, body: object, who: PersonName) => {
    await call(who, route, body)
    await call(who, route, body)
  }
  // Leaves mavo without the admin role; the role changes below still work, as they ask for the
  // owner alone.
  user('mavo').roles = ['mavo']
  await twice('POST /admin/store-staff/assign', hire, 'admin')
  for (const roles of [['user', 'transportista', 'ruvo'], ['user']]) {
    await twice(`PATCH /admin/users/${user_id}/roles`, { roles }, 'mavo')
  }
  const [job] = await call('admin', `GET /admin/store-staff/user/${user_id}`)
  await call('admin', `DELETE /admin/store-staff/${job.id}`)
  // New messages stand in front, so the old ones are cut off the end: with 2 before and 8 now,
  // slice(0, -2) keeps 6. With none before, -0 would cut everything, and "|| undefined" keeps the
  // whole list instead. Within one request the Ruvo message comes second, so it stands above the
  // one about driving.
  expect(inbox().slice(0, -before || undefined)).toMatchObject([
    { title: 'Ya no tienes acceso a Panadería La Espiga' },
    { title: 'Ya no eres promotor Ruvo' },
    { title: 'Ya no puedes conducir' },
    { title: 'Ya eres promotor Ruvo' },
    { title: 'Ya puedes conducir' },
    { title: 'Ya tienes acceso a Panadería La Espiga' },
  ])
})

test('when somebody leaves a store, its owners read of their appointments and commissions', async () => {
  const { id: store_id } = STORES.espiga
  // Sofia is also one of the store's couriers, which the message to the owner must mention after
  // she has left her job.
  world.deliveryStaff[store_id] = [PEOPLE.sofia.id]
  userIn(world, PEOPLE.sofia.id)!.roles.push('transportista')
  const [job] = await call('admin', `GET /admin/store-staff/user/${PEOPLE.sofia.id}`)
  const start = new Date(Date.now() + 3_600_000).toISOString()
  const order = world.orders.find((one) => one.store_id === store_id && one.status === 'completed')!
  // The hold itself has lapsed; the order added below is what makes this a confirmed appointment.
  const hour = { service_product_id: 'any', start_at: start, end_at: start, held_until: 0 }
  // Appointments refer to the job's ID here, not to the user's.
  world.appointments.push({ ...hour, id: 'later', staff_id: job.id, order_id: order.id })
  world.storeAccounts[store_id]!.owedToSellers[PEOPLE.sofia.id] = 200
  const { slug } = STORES.espiga
  // Two messages that lead into the store. deliver returns the stored message, so its is_read can
  // be checked after the job has ended.
  const called = [paths.invoice(slug, 21), paths.storeChat(slug)].map((url) =>
    deliver(backend, PEOPLE.sofia.id, { title: 'Cita', content: '', metadata: { url } }),
  )
  await call('admin', `DELETE /admin/store-staff/${job.id}`)
  const left = called.filter(({ is_read }) => !is_read)
  expect(left, 'no message leads to the store any more').toEqual([])
  const messageTo = (who: PersonName) =>
    world.inboxMessages.find(({ user_id }) => user_id === PEOPLE[who].id)!
  const { content } = messageTo('luis')
  // The 200 set above is still owed to her, and both sides have to read the amount.
  for (const text of [content, messageTo('sofia').content]) expect(text).toContain('200,00 🔥')
  expect(content).toMatch(/Estas citas eran con esa persona:\n• .*\nSigue entre los transportistas/)

  // The person was removed by mistake, and the appointments are theirs again.
  const back = { user_id: PEOPLE.sofia.id, store_id, role: 'seller' }
  await call('admin', 'POST /admin/store-staff/assign', back)
  expect(messageTo('luis').title).toMatch(/vuelve a trabajar en Panadería La Espiga$/)
  const toRead = {
    title: 'Vuelves a atender tus citas en Panadería La Espiga',
    content: expect.stringMatching(/\n• /),
    message_type: 'reserva_cambiada',
  }
  expect(messageTo('sofia'), 'also shown above every page').toMatchObject(toRead)
  // Correcting the role right after the return must not push the message about her appointments
  // from the top of the inbox.
  const right = { user_id: PEOPLE.sofia.id, role_key: 'mesonero' }
  await call('luis', `POST /store/${store_id}/roles/assign`, right)
  expect(messageTo('sofia'), 'the first role was a mistake').toMatchObject(toRead)
  const unread = world.inboxMessages.filter(
    (one) => !one.is_read && /ya no trabaja/.test(one.title),
  )
  // Once she is back, the owners' news that she left is no longer true, so it must not stay
  // unread. Titles begin with the person's name, which picks out hers.
  expect(unread.filter(({ title }) => title.startsWith('Sof'))).toEqual([])
})
