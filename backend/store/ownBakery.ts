import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { personIn } from '../server/users.ts'
import { accountOf } from './storeMoney.ts'

const { espiga } = STORES
export const ORDER = '/store/order'
export const PHOTO =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
export const IN_FIRES = { change_to_fires: { enabled: true } }

export const line = (product_id: string, quantity = 1) => ({
  product_id,
  quantity,
  modifiers: [],
  doc_forms: [],
})

/** A back end for the tests of one file, with the usual steps at its bakery. */
export async function ownBakery() {
  const { backend, world, call } = await ownBackend()
  const firesOf = (who: PersonName) => personIn(world, PEOPLE[who].id).fires_balance
  const stockOf = (id: string) =>
    world.stores.flatMap(({ products }) => products).find((product) => product.id === id)!.stock
  const wallet = () => accountOf(world, espiga.id)

  /** A loaf for 0.80 dollars, paid at the till by María. */
  const sellLoaf = (payment: object, fields = {}) =>
    call('sofia', `POST ${ORDER}/create`, {
      store_id: espiga.id,
      items: [line('espiga-canilla')],
      type: 'dine_in',
      payment_method: { source: 'pos', ...payment },
      customer_id: PEOPLE.maria.id,
      ...fields,
    })
  /** An order from the shop's page, to be picked up: a loaf for María, unless `fields` says otherwise. */
  const orderOnline = (payment: object, fields: object = {}, who: PersonName | null = 'maria') =>
    call(who, `POST ${ORDER}/create`, {
      store_id: espiga.id,
      items: [line('espiga-canilla')],
      type: 'pickup',
      payment_method: { source: 'storefront', ...payment },
      ...fields,
    })
  /** María pays with a note of 20 and wants her change in Fires. */
  const orderLoafForTwenty = async () => (await orderOnline({ cash_usdt: 20 }, IN_FIRES)).order

  const moveTo = ({ id }: { id: string }, status: string, who: PersonName = 'luis') =>
    call(who, `POST ${ORDER}/${id}/status`, { status })
  const undo = ({ id }: { id: string }) =>
    call('luis', `POST ${ORDER}/${id}/credit-note`, { reason: 'Error' })
  /** Staff change the amounts of an invoice. */
  const enter = ({ id }: { id: string }, typed: object) => {
    const { payment_method } = world.orders.find((one) => one.id === id)!
    return call('luis', `PATCH ${ORDER}/${id}/invoice`, {
      payment_method: { ...payment_method, ...typed },
    })
  }
  return {
    backend,
    world,
    call,
    firesOf,
    stockOf,
    wallet,
    sellLoaf,
    orderOnline,
    orderLoafForTwenty,
    moveTo,
    undo,
    enter,
  }
}
