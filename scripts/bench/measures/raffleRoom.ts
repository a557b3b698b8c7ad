/*
 * Measures a raffle board of 10,000 numbers on Maria's phone, first at rest and then while twenty
 * buyers take numbers. The buyers exist only as users and tokens in the world; their requests go
 * out through Playwright, beside the page. The same ten taps are timed in both states, so that the
 * two figures can be compared. The rush ends before scrolling is measured.
 */
import type { Page } from '@playwright/test'
import { seededRaffle, soldToCrowd } from '../../../backend/raffles/seed.ts'
import type { World } from '../../../backend/server/world.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const CODE = '100000'
const CELL = '[data-idx]'
const BUYERS = 20

function prepare({ raffles, users, tokens }: World) {
  const tickets = new Map(soldToCrowd(10_000, 1))
  const fields = { numbersRange: 10_000, entryPriceFire: 1, tickets }
  raffles.push(seededRaffle(CODE, 'La gran rifa', 'luis', fields))
  for (let buyer = 0; buyer < BUYERS; buyer++) {
    const id = `buyer-${buyer}`
    users.push({ ...users[0]!, id, username: id })
    tokens.set(id, id)
  }
}

/** Lets each buyer take one free number after another, until `until` is aborted. */
const keepBuying = (page: Page, until: AbortSignal) =>
  Promise.all(
    Array.from({ length: BUYERS }, async (_, buyer) => {
      // Each buyer sends an own token, which the preparation has set equal to the buyer's id.
      const options = {
        headers: { authorization: `Bearer buyer-${buyer}` },
        ignoreHTTPSErrors: true,
      }
      // No two buyers meet: buyer 0 takes 1003, 1203, 1403, buyer 1 takes 1013, 1213, and buyer 19
      // ends the first round at 1193. All stay clear of the numbers 3, 5 and 9 that Maria taps.
      // The signal is read only between numbers, so a reserved number is still purchased after the
      // abort.
      for (let idx = 1003 + 10 * buyer; !until.aborted; idx += 10 * BUYERS) {
        for (const step of ['reserve', 'purchase']) {
          // The pauses run from 400 ms for buyer 0 to 780 ms for buyer 19, which spreads the
          // requests over time.
          await page.waitForTimeout(400 + 20 * buyer)
          const path = `/api/raffles/v2/${CODE}/numbers/${idx}/${step}`
          await page.request.post(path, { ...options, failOnStatusCode: true })
        }
      }
    }),
  )

const tapFreeNumbers = async (page: Page) => {
  for (const idx of [3, 5, 9, 3, 5, 9, 3, 5, 9, 3]) {
    await page.locator(`[data-idx="${idx}"]`).tap()
    await page.waitForTimeout(330)
  }
}

export const measures: Measure[] = [
  {
    name: 'a raffle of 10,000 numbers',
    as: 'maria',
    prepare,
    async take(phone) {
      const { content, requests } = await phone.visit(`/raffles/${CODE}`, CELL)
      // The board also needs its code, which on a first visit comes a second after the numbers.
      const needed = requests.filter(({ path }) => /numbers$|RaffleRoom|frame/.test(path))
      // Requests that ended after the content cannot have held it up. With ends at 1800, 2600 and
      // 4100 and the content at 2700, the board was ready to draw at 2600 and took 100 ms.
      const ready = Math.max(...needed.map(({ end }) => end).filter((end) => end < content))
      const tap = await phone.answerTo(tapFreeNumbers)
      const rush = new AbortController()
      const buying = keepBuying(phone.page, rush.signal)
      const tapInRush = await phone.answerTo(tapFreeNumbers)
      rush.abort()
      // A refused purchase rejects this promise, and so fails the whole measure.
      await buying
      await phone.page.waitForLoadState('networkidle')
      return {
        content: ms(content, AIMS.content),
        'the board after answer and code': ms(content - ready, AIMS.outcome),
        'a tap on a number': ms(tap, AIMS.tap),
        'a tap while twenty buy': ms(tapInRush, AIMS.tap),
        'a frame while scrolling': ms(await phone.fling(), AIMS.frame),
      }
    },
  },
]
