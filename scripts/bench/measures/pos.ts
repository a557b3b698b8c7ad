import type { World } from '../../../backend/world.ts'
import { bigStore } from '../../bigStore.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const PRODUCT = 'main [role=listitem] button'

function prepare({ stores, staff, cashSessions }: World) {
  const store = bigStore(stores[0]!)
  const store_id = String(store.id)
  stores.push(store)
  staff.push({ ...staff[0]!, id: 'staff-mil-cosas', store_id })
  cashSessions.unshift({ ...cashSessions[0]!, id: 'cash-mil-cosas', store_id })
}

export const measures: Measure[] = [
  {
    name: 'the till with 2,000 products',
    as: 'luis',
    prepare,
    async take(phone) {
      await phone.visit('/store/mil-cosas/pos', PRODUCT)
      const product = await phone.answerTo((page) => page.locator(PRODUCT).first().tap())
      const frame = await phone.fling()
      const category = await phone.answerTo((page) =>
        page.getByText('Pasillo 1', { exact: true }).tap(),
      )
      const payment = await phone.answerTo((page) =>
        page.getByRole('button', { name: 'Pagar' }).tap(),
      )
      return {
        'a tap on a product': ms(product, AIMS.tap),
        'a frame while scrolling': ms(frame, AIMS.frame),
        'another category': ms(category, AIMS.tap),
        'opening the payment': ms(payment, AIMS.tap),
      }
    },
  },
]
