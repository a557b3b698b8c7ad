import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'

const { world, call } = await ownBackend()
const APPOINTMENTS = `/store/${STORES.brisa.id}/appointments`

test.each([
  ['status', { status: 'cancelled' }],
  ['credit-note', { reason: 'Prueba' }],
])('an order that ends by %s frees its hour, and everybody reads so', async (end, body) => {
  const { start_at } = world.appointments[0]!
  const isFree = async () => {
    const query = `staff_id=patricia&from=${start_at}&to=${start_at}`
    return (await call('valeria', `GET ${APPOINTMENTS}/availability?${query}`)).slots.length === 1
  }
  const states = () =>
    Promise.all(
      [
        ['patricia', APPOINTMENTS],
        ['patricia', `${APPOINTMENTS}/mine`],
        ['patricia', `/profile/${PEOPLE.patricia.id}/appointments`],
        ['maria', `/profile/${PEOPLE.maria.id}/appointments`],
      ].map(async ([who, path]) => {
        const { appointments } = await call(who as PersonName, `GET ${path}`)
        return appointments.map(({ status }: { status: string }) => status).join()
      }),
    )
  expect([await isFree(), ...(await states())]).toEqual([false, ...Array(4).fill('confirmed')])
  await call('admin', `POST /store/order/brisa-order-1/${end}`, body)
  expect([await isFree(), ...(await states())]).toEqual([true, ...Array(4).fill('cancelled')])
  const [news] = (await call('maria', 'GET /messages')).messages
  expect(news).toMatchObject({ title: 'Brisa Spa y Viajes canceló tu pedido', is_read: false })
  expect(news.content).toContain('Ya no tienes la cita del')
})
