/*
 * Times a store's product desk with a long list: its first rows, a search, opening a product and
 * ticking a box in its editor. The steps build on each other, as the search finds the product that
 * is opened, and the tick needs the open editor.
 */
import type { World } from '../../../backend/server/world.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

function twoThousandProducts({ stores }: World) {
  const { products } = stores[0]!
  // The copy keeps the number of models fixed while `products` grows. Without it the remainder
  // would always be 0, and all new rows would repeat the first product.
  const seeded = [...products]
  while (products.length < 2000) {
    const model = seeded[products.length % seeded.length]!
    products.push({
      ...model,
      id: `more-${products.length}`,
      name: `${model.name} ${products.length}`,
    })
  }
}

export const measures: Measure[] = [
  {
    name: 'the catalogue with 2,000 products',
    as: 'luis',
    prepare: twoThousandProducts,
    async take(phone) {
      const { content } = await phone.visit(
        '/store/la-espiga/dashboard?tab=products',
        'table[aria-label="Productos"] tbody tr',
      )
      // Puts the focus in the search box before the timing, since the keys go to whatever has the
      // focus.
      await phone.page.getByRole('searchbox').tap()
      const letter = await phone.answerTo((page) => page.keyboard.type('cachito', { delay: 300 }))
      const open = await phone.answerTo((page) =>
        page
          .getByRole('button', { name: /^Cachito/ })
          .first()
          .tap(),
      )
      const tick = await phone.answerTo((page) => page.getByText('Visible en menú').tap())
      return {
        content: ms(content, AIMS.contentOfDesk),
        'a letter of a search': ms(letter, AIMS.tap),
        'opening the editor': ms(open, AIMS.firstDialog),
        'a tick in it': ms(tick, AIMS.tap),
      }
    },
  },
]
