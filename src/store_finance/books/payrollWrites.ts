import { apiPath, http } from '@/core/net/http'
import { toCents } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { economyOf } from '@/store/orders/salesKey'
import type { PayrollEntryCreateRequest, PayrollPeriodCreateRequest } from '../bookRecords'
import { bookQueries, booksPath, journalOf } from './queries'

const periodPath = (storeId: WireId, periodId: string) =>
  booksPath(storeId, apiPath`payroll-periods/${periodId}`)

const periodsOf = (storeId: WireId) => readNow(bookQueries.payroll(storeId))
const periodOf = async (storeId: WireId, periodId: string) =>
  (await periodsOf(storeId)).find(({ id }) => id === periodId)

/** Creates a period. It can't be removed, so after a lost answer the list tells whether it exists. */
export const useCreatePeriod = (storeId: WireId, onSuccess: () => void) =>
  useCheckedWrite({
    name: `payroll-period:${storeId}`,
    send: (period: PayrollPeriodCreateRequest) =>
      http.post<unknown>(booksPath(storeId, 'payroll-periods'), period),
    ...byNewRow({
      read: () => periodsOf(storeId),
      fits: ({ period_start }, period: PayrollPeriodCreateRequest) =>
        period_start?.startsWith(period.period_start) ?? false,
    }),
    refreshes: [bookQueries.payroll(storeId).queryKey],
    success: 'Periodo de nómina creado',
    failure: 'Error al crear periodo',
    onSuccess,
  })

export const useClosePeriod = (storeId: WireId) =>
  useWrite({
    send: (periodId: string) =>
      orFoundInPlace(
        http.patch<unknown>(periodPath(storeId, periodId), { status: 'closed' }),
        async () => (await periodOf(storeId, periodId))?.status === 'closed',
      ),
    rowOf: (periodId) => periodId,
    // Closing a period books its wages, which lowers the profit.
    refreshes: [bookQueries.payroll(storeId).queryKey, journalOf(storeId), economyOf(storeId)],
    success: 'Periodo cerrado',
    failure: 'Error al cerrar periodo',
  })

/**
 * Adds an employee to a period. A single one can't be seen or removed, and a repeated one would be paid
 * twice. So after a lost answer, the period's gross total tells whether the salary is in it.
 */
export function useAddEmployee(storeId: WireId, onSuccess: () => void) {
  const grossOf = async (periodId: string) =>
    toCents((await periodOf(storeId, periodId))?.total_gross_usdt)
  return useCheckedWrite({
    name: `payroll-entry:${storeId}`,
    send: ({ periodId, entry }: { periodId: string; entry: PayrollEntryCreateRequest }) =>
      http.post<unknown>(`${periodPath(storeId, periodId)}/entries`, entry),
    before: ({ periodId }) => grossOf(periodId),
    find: async ({ periodId, entry }, before) => {
      const added = (await grossOf(periodId)) - before
      return added > 0 && added >= toCents(entry.gross_salary_usdt) ? entry : null
    },
    refreshes: [bookQueries.payroll(storeId).queryKey],
    success: 'Entrada de nómina creada',
    failure: 'Error al crear entrada',
    onSuccess,
  })
}
