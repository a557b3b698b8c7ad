/*
 * Measures a long table under scrolling, selecting and searching, in one visit, so the search runs
 * with the rows already selected.
 */
import { AIMS, type Measure, ms } from '../measure.ts'

export const measures: Measure[] = [
  {
    name: 'a table of 10,000 rows',
    async take(phone) {
      await phone.visit('/controles?only=Tables&orders.sort=Cliente', 'tbody td')
      const frame = await phone.fling()
      const selection = await phone.answerTo((page) => page.getByText('Seleccionar todo').tap())
      await phone.page.getByRole('searchbox').tap()
      const blocked = () => phone.page.evaluate(() => window.timings.blocked)
      // `blocked` grows throughout the visit, so the search's share is the difference: 400 before
      // and 650 after give 250.
      const before = await blocked()
      const letter = await phone.answerTo((page) => page.keyboard.type('mari', { delay: 400 }))
      return {
        'a frame while scrolling': ms(frame, AIMS.frame),
        'selecting all': ms(selection, AIMS.tap),
        'a letter of a search': ms(letter, AIMS.tap),
        'blocked by four searches': ms((await blocked()) - before, AIMS.blocked),
      }
    },
  },
]
