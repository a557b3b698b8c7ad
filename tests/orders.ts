import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { placeOrder } from '../backend/store/placeOrder.ts'
import type { OrderPayment } from '../src/store/orders/orderRecords.ts'

/** Orders a loaf at the bakery for María, to pick up. */
export const orderBread = (
  backend: Pick<Backend, 'world' | 'emit'>,
  paid: Omit<OrderPayment, 'source'> = { cash_usdt: 12 },
) =>
  placeOrder(backend, {
    storeId: STORES.espiga.id,
    items: [
      {
        product_id: 'espiga-panjamon',
        quantity: 1,
        modifiers: [],
        doc_forms: [],
        cv_builder_id: null,
      },
    ],
    payment: { source: 'storefront', ...paid },
    type: 'pickup',
    customer: backend.world.users.find(({ id }) => id === PEOPLE.maria.id),
  })
