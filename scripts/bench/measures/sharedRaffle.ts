import { RAFFLE_CODES } from '../../../backend/raffles/seed.ts'
import { paths } from '../../../src/core/links/paths.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

export const measures: Measure[] = [
  {
    name: "a raffle's shared link",
    async take(phone) {
      const first = await phone.visit(paths.publicRaffle(RAFFLE_CODES.moto), '[data-idx]')
      if (process.env.WATERFALL) console.table(first.requests)
      const prompt = await phone.answerTo((page) =>
        page.getByRole('button', { name: 'Participar en la Rifa' }).tap(),
      )
      return {
        content: ms(first.content, AIMS.contentAtTheDoor),
        blocked: ms(first.blocked, AIMS.blocked),
        'the tap to take part': ms(prompt, AIMS.firstDialog),
      }
    },
  },
]
