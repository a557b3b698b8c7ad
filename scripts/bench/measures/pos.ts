/*
 * Measures the till as Luis uses it: single taps in a store with 2,000 products, and a whole sale
 * in an ordinary store. The first measure adds the big store to the world together with what its
 * till needs, then times one reaction after another on the same page, so each step starts from the
 * screen that the last one left. The second takes only one time, from the first product to the
 * printed ticket.
 */
import type { World } from '../../../backend/server/world.ts'
import { bigStore } from '../../bigStore.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const PRODUCT = 'main [role=listitem] button'

/**
 * The staff member and the cash session are copies of the first ones, tied to the new store by its
 * id. The session goes to the front of its list, before the one it copies.
 */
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
      const { content } = await phone.visit('/store/mil-cosas/pos', PRODUCT)
      const product = await phone.answerTo((page) => page.locator(PRODUCT).first().tap())
      const frame = await phone.fling()
      // The match must be exact: "Pasillo 1" is also the beginning of "Pasillo 10" to "Pasillo
      // 19".
      const category = await phone.answerTo((page) =>
        page.getByText('Pasillo 1', { exact: true }).tap(),
      )
      // The position is found before the measurement: the search would keep the page busy.
      const { x, y } = (await phone.page.getByRole('button', { name: 'Pagar' }).boundingBox())!
      const openPayment = () => phone.answerTo((page) => page.touchscreen.tap(x + 20, y + 20))
      const firstPayment = await openPayment()
      // The payment has to be closed again, since the same spot is tapped a second time to open
      // the next one.
      await phone.answerTo((page) => page.keyboard.press('Escape'))
      const payment = await openPayment()
      return {
        content: ms(content, AIMS.contentOfDesk),
        'a tap on a product': ms(product, AIMS.firstDialog),
        'a frame while scrolling': ms(frame, AIMS.frame),
        'another category': ms(category, AIMS.tap),
        'opening the first payment': ms(firstPayment, AIMS.firstDialog),
        'opening the next one': ms(payment, AIMS.tap),
      }
    },
  },
  {
    name: 'a whole sale at the till',
    as: 'luis',
    async take(phone) {
      await phone.visit('/store/la-espiga/pos', PRODUCT)
      const { page } = phone
      const tap = (name: string) => page.getByRole('button', { name }).first().tap()
      // Printing does nothing here, so that the last step of the sale opens no print dialog.
      await page.evaluate(() => void (window.print = () => undefined))
      const start = performance.now()
      for (const product of ['Cachito', 'Desayuno criollo', 'Café']) {
        await tap(product)
        await tap('Agregar al carrito')
      }
      await tap('Pagar')
      await page.getByRole('textbox', { name: 'USD (efectivo)' }).fill('5')
      // Each tap waits for its button to appear, so the time includes the reaction of the
      // application to every step.
      for (const step of ['total en Punto de venta', 'Confirmar Pago', 'Factura #', 'Imprimir']) {
        await tap(step)
      }
      return { 'three products to the ticket': ms(performance.now() - start, 20_000) }
    },
  },
]
