/*
 * Measures how soon the admin's list shows its first cards once the server has answered with
 * 10,000 withdrawals, and how smoothly it scrolls.
 */
import type { World } from '../../../backend/server/world.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const LIST = '/api/market/redeems/list'

/**
 * Only decided withdrawals are copied, so the number of pending ones stays as it was. With 3
 * decided, `antiguo-0` and `antiguo-3` copy the same one.
 */
function tenThousandWithdrawals({ redeems }: World) {
  const decided = redeems.filter(({ status }) => status !== 'pending')
  for (let number = 0; redeems.length < 10_000; number++) {
    redeems.push({ ...decided[number % decided.length]!, id: `antiguo-${number}` })
  }
}

export const measures: Measure[] = [
  {
    name: 'all of 10,000 withdrawals',
    as: 'admin',
    prepare: tenThousandWithdrawals,
    async take(phone) {
      const { content, requests } = await phone.visit(
        '/admin/redemptions?requests.status=all',
        'main [role=listitem]',
      )
      // Taking off the end of the list's request leaves only the work of the page after it.
      const answered = requests.find(({ path }) => path === LIST)!.end
      return {
        'the first cards after the answer': ms(content - answered, AIMS.outcome),
        'a frame while scrolling': ms(await phone.fling(), AIMS.frame),
      }
    },
  },
]
