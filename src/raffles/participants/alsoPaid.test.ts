/*
 * Checks which requests count as paid by the same transfer, with four references that share their
 * last digits.
 */
import { expect, test } from 'vitest'
import type { RafflePurchaseRequest } from '../records'
import { alsoPaidBy } from './alsoPaid'

test('a pending request lists the numbers of others that name its transfer', () => {
  const asked = (number: number, reference: string, status: RafflePurchaseRequest['status']) =>
    ({ requestId: String(number), numbers: [number], status, requestData: { reference } }) as const
  // Only 17 is listed for 7: request 21 is rejected, and 30 shares just four digits. The last
  // three get empty lists because they aren't pending.
  const requests = [
    asked(7, '0012345678', 'pending'),
    asked(17, '345678', 'approved'),
    asked(21, '12345678', 'rejected'),
    asked(30, '5678', 'approved'),
  ] as unknown as RafflePurchaseRequest[]
  expect(requests.map((one) => alsoPaidBy(one, requests))).toEqual([[17], [], [], []])
})
