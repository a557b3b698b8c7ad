/*
 * Measures the page of a store with 2,000 products as Maria sees it: a visit with a tap on the
 * first button for adding, then scrolling, changing the category and searching.
 */
import type { World } from '../../../backend/server/world.ts'
import { bigStore } from '../../bigStore.ts'
import { AIMS, type Measure, ms } from '../measure.ts'
import { visit } from '../visit.ts'

/**
 * Must match the slug that `bigStore` gives its store.
 */
const PATH = '/store/mil-cosas'
const PRODUCT = 'main [role=listitem] h2'
const prepare = ({ stores }: World) => stores.push(bigStore(stores[0]!))

export const measures: Measure[] = [
  visit(PATH, {
    as: 'maria',
    prepare,
    content: PRODUCT,
    contentAim: AIMS.contentAtTheDoor,
    tap: (page) => page.getByRole('button', { name: /^Agregar/ }).first(),
  }),
  {
    name: 'browsing 2,000 products',
    as: 'maria',
    prepare,
    async take(phone) {
      await phone.visit(PATH, PRODUCT)
      const frame = await phone.fling()
      // Without the exact match, "Pasillo 20" to "Pasillo 29" would fit too.
      const category = await phone.answerTo((page) =>
        page.getByText('Pasillo 2', { exact: true }).tap(),
      )
      // The field gets its focus outside the measurement, which then covers only the typing.
      await phone.page.getByLabel('Buscar en esta tienda').tap()
      const letter = await phone.answerTo((page) => page.keyboard.type('cafe', { delay: 300 }))
      return {
        'a frame while scrolling': ms(frame, AIMS.frame),
        'another category': ms(category, AIMS.tap),
        'a letter of a search': ms(letter, AIMS.tap),
      }
    },
  },
]
