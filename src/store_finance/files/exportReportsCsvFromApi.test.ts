/*
 * Runs the whole export with empty answers and a replaced download, to check when files are saved
 * and not what they hold.
 */
import { expect, test, vi } from 'vitest'
import { downloadFile } from '@/core/net/downloadFile'
import { exportReportsCsvFromApi } from './exportReportsCsvFromApi'

vi.mock('@/core/net/downloadFile', () => ({ downloadFile: vi.fn() }))
vi.mock('@/core/net/http', async (original) => ({
  ...(await original<object>()),
  http: { get: async () => ({}) },
}))
vi.mock('@/store/orders/orderQueries', () => ({ readAllOrders: async () => [] }))

test('files are saved one after the other, as Safari keeps only the last of several at once', async () => {
  // The fake clock moves when timers run, so two saves without a wait between them would record
  // the same moment and make the set smaller than five.
  vi.useFakeTimers()
  const moments: number[] = []
  vi.mocked(downloadFile).mockImplementation(() => void moments.push(Date.now()))
  const store = { id: 'uno', slug: 'uno', name: 'Uno' }
  const saving = exportReportsCsvFromApi({ store, reportInterval: 'day', filter: {} })
  await vi.runAllTimersAsync()
  await saving
  expect(moments).toHaveLength(5)
  expect(new Set(moments).size).toBe(5)
})
