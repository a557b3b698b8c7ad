/*
 * Checks through the accounting routes that a manual entry takes the official rate of its own
 * date, with a fallback to an earlier day. Each entry moves 1 USDT, so the debit in bolívares on
 * its second line is the rate itself.
 */
import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'
import { DAY_MS, storeDayOf } from '../server/storeDays.ts'
import { bcvHistoryOf } from '../wallet/rates.ts'

const { world, call } = await ownBackend()
const daysAgo = (days: number) => storeDayOf(Date.now() - days * DAY_MS)

test('an entry is booked at the official rate of its own date, even if it is typed later', async () => {
  const monthAgo = daysAgo(30)
  const { rate } = bcvHistoryOf(world, 60).find(({ rate_date }) => rate_date === monthAgo)!
  const booked = async (entry_date?: string) => {
    const entry = await call('luis', `POST /store/${STORES.espiga.id}/accounting/journal-entries`, {
      entry_date,
      description: 'Alquiler',
      lines: [
        { account_id: 'cash', debit_usdt: 0, credit_usdt: 1, description: '' },
        { account_id: 'sales', debit_usdt: 1, credit_usdt: 0, description: '' },
      ],
    })
    return entry.lines[1].debit_bs
  }
  // The old rate has to differ from the current 245.1, or the test would also pass if the date
  // were ignored.
  expect(rate).toBeLessThan(245)
  expect(await booked(monthAgo)).toBe(rate)
  expect(await booked()).toBe(245.1)

  // A day without a rate, as a Sunday, uses that of the day before.
  world.fiatRates = world.fiatRates.filter(({ rate_date }) => rate_date !== daysAgo(29))
  expect(await booked(daysAgo(29))).toBe(rate)
})
