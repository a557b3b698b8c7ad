import { AIMS, type Measure, ms } from '../measure.ts'

export const measures: Measure[] = [
  {
    name: 'searching 1,000 expenses',
    async take(phone) {
      const { content } = await phone.visit('/mercadeo', 'main canvas')
      await phone.page.getByRole('button', { name: 'Menú' }).tap()
      await phone.page.getByRole('button', { name: 'Gastos' }).tap()
      await phone.page.getByRole('searchbox').tap()
      await phone.page.waitForTimeout(1000)
      const letter = await phone.answerTo((page) => page.keyboard.type('vi', { delay: 300 }))
      // The list follows after a pause, when no key waits for it; Enter asks for it at once.
      const list = await phone.answerTo((page) => page.keyboard.type('n\n'))
      return {
        'the first chart': ms(content),
        'a letter of a search': ms(letter, AIMS.tap),
        'Enter, which filters at once': ms(list, AIMS.tap),
      }
    },
  },
]
