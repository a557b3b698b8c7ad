/*
 * Decides which hours the day close covers, and reads its figures and orders. The state of the
 * cash box comes first: if it is closed, the sessions are read, then the detail of a closed one,
 * which yields both totals and lists. Otherwise the totals and the orders of today come from two
 * separate reads.
 */
import { useQuery } from '@tanstack/react-query'
import { backendDate } from '@/core/dates/backendClock'
import { useToday } from '@/core/dates/countdown'
import { dayOf, instantsOf } from '@/core/dates/dayRange'
import type { Dashboard } from '@/store/dashboard'
import { cashBox, cashQueries } from '@/store/money/cashQueries'
import { salesReports } from '@/store/money/salesReports'
import { readOrderHistory } from '@/store/orders/orderQueries'
import { salesOf } from '@/store/orders/salesKey'
import { partOf, type Read } from '@/ui/lists/Loaded'
import { closeOfShift, type DayClose, type DayCloseLists, listsOf } from './dayClose'

/**
 * `to` is the present moment, so this is called inside the query functions. In a key it would
 * start a new query at each render.
 */
const soFar = (day: string) => ({
  from: instantsOf({ from: day, to: day }).from!,
  to: backendDate().toISOString(),
})

/** The figures of the day close; its lists are read only if they are wanted. */
export function useDayClose(
  { store: { id }, reportType: type }: Dashboard,
  wantsLists: boolean,
): { close: Read<DayClose>; lists: Read<DayCloseLists> } {
  const status = useQuery({ ...cashQueries.status(id), staleTime: 0 })
  // Null is the answer for a closed box, while undefined means not yet read, hence the strict
  // comparison.
  const isBoxClosed = status.data === null
  const sessions = useQuery({
    queryKey: [...salesOf(id), 'day-close', 'shifts'],
    queryFn: ({ signal }) => cashBox.sessions(id, { limit: 20, offset: 0 }, signal),
    enabled: isBoxClosed,
    staleTime: 0,
  })
  // Takes the first closed one of the 20 sessions read. If there is none, the day so far is shown.
  const shift = isBoxClosed ? sessions.data?.find((one) => one.status === 'closed') : undefined
  const detail = useQuery({
    queryKey: [...salesOf(id), 'day-close', 'shift', shift?.id],
    queryFn: async ({ signal }) => (await cashBox.detail(id, shift!.id, signal)) ?? {},
    enabled: shift !== undefined,
    staleTime: 0,
  })
  const day = dayOf(useToday())
  const today = useQuery({
    queryKey: [...salesOf(id), 'day-close', 'totals', type, day],
    queryFn: async ({ signal }): Promise<DayClose> => {
      const { from, to } = soFar(day)
      const { totals } = await salesReports.kpi(id, { from, to, type }, { signal })
      return { start: from, end: to, totals: totals ?? {} }
    },
    staleTime: 0,
  })
  const orders = useQuery({
    queryKey: [...salesOf(id), 'day-close', 'orders', day],
    queryFn: ({ signal }) => readOrderHistory(id, { limit: 200, offset: 0, ...soFar(day) }, signal),
    enabled: wantsLists && !shift,
    staleTime: 0,
  })

  // The state of the cash box decides which hours count, so it has to be read first.
  const awaited = status.data === undefined ? status : isBoxClosed && !sessions.data && sessions
  if (awaited) {
    const unknown = { ...partOf<unknown, null>(awaited, () => null), data: undefined }
    return { close: unknown, lists: unknown }
  }
  // A shift's detail holds its orders, so both parts come from one read. Its `total` of 0 can't
  // exceed the rows, which keeps the shortfall text away.
  if (!shift) return { close: today, lists: partOf(orders, (page) => listsOf(page, type)) }
  return {
    close: partOf(detail, (read) => closeOfShift(shift, read)),
    lists: partOf(detail, (read) => listsOf({ rows: read.orders ?? [], total: 0 }, type)),
  }
}
