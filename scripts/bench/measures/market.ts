/*
 * Times the market with 1,000 stores added to the seeded ones. The shared `visit` covers its first
 * content and a tap; the second measure searches, adds a product that was found, and scrolls.
 */
import type { World } from '../../../backend/server/world.ts'
import { manyStores } from '../../bigStore.ts'
import { AIMS, type Measure, ms } from '../measure.ts'
import { visit } from '../visit.ts'

const PATH = '/market'
const STORE = 'main [role=listitem] a'
const prepare = ({ stores }: World) => stores.push(...manyStores(stores, 1000))

export const measures: Measure[] = [
  visit(PATH, {
    prepare,
    content: STORE,
    tap: (page) => page.getByRole('button', { name: 'Viajes' }),
  }),
  {
    name: 'a market of 1,000 stores',
    prepare,
    async take(phone) {
      await phone.visit(PATH, STORE)
      const { page } = phone
      await page.getByLabel('Buscar productos').tap()
      // The keys go to the search box tapped just before, and the product added next has to be
      // among the hits for "cafe".
      const letter = await phone.answerTo(() => page.keyboard.type('cafe', { delay: 300 }))
      const add = await phone.answerTo(() => page.getByLabel('Agregar Café marrón').tap())
      // Closes what adding has opened, so that the fling meets the page itself.
      await page.keyboard.press('Escape')
      return {
        'a letter of a search': ms(letter, AIMS.tap),
        'adding a hit': ms(add, AIMS.firstDialog),
        'a frame while scrolling': ms(await phone.fling(), AIMS.frame),
      }
    },
  },
]
