/*
 * Checks what the deletion of an account means for other people: buyers of a garage seller, owners
 * and clients of a store, and drivers. The tests share one backend, created once, so a deletion in
 * one test still holds in the next. That is why each test deletes people whom the earlier ones
 * have left in place.
 */
import { expect, test } from 'vitest'
import { garageStoreId } from '../market/garageSeed.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { staffIn } from '../server/stores.ts'
import { userIn } from '../server/users.ts'
import { remindCustomers } from '../storefront/remindCustomers.ts'
import { writeToDrivers } from '../transport/callDrivers.ts'

const { backend, world, call } = await ownBackend()
/**
 * A refusal comes back as a value and fails nothing by itself, so a test that expects one has to
 * check the result.
 */
const leave = (who: PersonName) =>
  call(who, `DELETE /profile/${PEOPLE[who].id}/delete-account`, { confirmation: 'ELIMINAR' })

test('nobody can buy from a neighbour who has deleted their account', async () => {
  const order = {
    store_id: garageStoreId(PEOPLE.miguel.id),
    payment_method: 'usd_cash',
    items: [{ product_id: 'garaje-radio', quantity: 1 }],
  }
  await leave('miguel')
  expect(await call('maria', 'POST /store/order/create', order)).toMatchObject({ refused: 400 })
})

test('owners read which appointments are left when a colleague deletes their account; a store without staff sells nothing', async () => {
  const order = {
    store_id: STORES.brisa.id,
    payment_method: { source: 'storefront', cash_usdt: 20 },
    items: [{ product_id: 'brisa-crema', quantity: 1, modifiers: [], doc_forms: [] }],
  }
  const buy = () => call('maria', 'POST /store/order/create', order)
  // An unfinished ride would make the deletions below answer 409.
  world.rides = []
  await leave('patricia')
  expect(world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.daniela.id)).toMatchObject({
    title: `Patricia León (@patricia) ya no trabaja en ${STORES.aurora.name}`,
    message_type: 'tienda',
  })
  // Patricia also works at this second store, so her leaving writes a separate message about it.
  const about = world.inboxMessages.find(({ title }) => title.endsWith(STORES.brisa.name))
  expect(about?.content).toContain('María Pérez')
  // The time is passed in, exactly 24 hours before the appointment starts, so the test needn't
  // wait.
  remindCustomers(backend, Date.parse(world.appointments[0]!.start_at) - 24 * 3_600_000)
  const reminder = world.inboxMessages.find(({ title }) => title.startsWith('Recuerda tu cita'))
  // The pattern must fill a whole line: the service and two words without spaces. A name after
  // them would make it fail.
  expect(reminder?.content, 'without the name of the former employee').toMatch(
    /^Masaje relajante: \S+ \S+$/m,
  )
  expect(await buy()).toHaveProperty('order')
  // An admin can't remove the last member, but that person can still delete their own account,
  // which closes the store to buyers.
  const [last] = staffIn(world, STORES.brisa.id)
  expect(await call('admin', `DELETE /admin/store-staff/${last!.id}`)).toMatchObject({
    refused: 409,
  })
  await leave('daniela')
  expect(await buy()).toMatchObject({ refused: 409 })
})

test("when a store's only chosen driver deletes their account, its orders are offered to all others", async () => {
  // Gives the role to a second driver, who can receive the message once Carlos has lost his.
  userIn(world, PEOPLE.rosa.id)!.roles = ['user', 'transportista']
  world.rides = []
  const [from_location, to_location] = [10.49, 10.5].map((lat) => ({
    coords: { lat, lng: -66.85 },
  }))
  const asked = { kind: 'ride', from_location, to_location }
  const { request } = await call('maria', 'POST /transport/create', asked)
  await call('carlos', `POST /transport/${request.id}/accept`)
  expect(await leave('carlos'), 'a passenger waits for Carlos').toMatchObject({ refused: 409 })
  await call('carlos', `POST /transport/${request.id}/deliver`)
  expect(await leave('maria'), 'María’s driver isn’t paid yet').toMatchObject({ refused: 409 })
  await leave('carlos')
  // Carlos is the only chosen driver named here. His role is gone, so the message must reach Rosa.
  writeToDrivers(backend, [], { title: 'Un pedido', content: '' }, [PEOPLE.carlos.id])
  expect(world.inboxMessages[0]).toMatchObject({ title: 'Un pedido', user_id: PEOPLE.rosa.id })
})
