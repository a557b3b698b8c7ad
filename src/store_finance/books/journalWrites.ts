import { type DayRange, daysAround } from '@/core/dates/dayRange'
import { apiPath, http } from '@/core/net/http'
import { toCents } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { economyOf } from '@/store/orders/salesKey'
import type { JournalEntryCreateRequest } from '../bookRecords'
import { sidesOf } from './entry'
import { notListed } from './notListed'
import { bookQueries, booksPath, journalOf } from './queries'
import type { SectionProps } from './section'

const entriesOf = async (storeId: WireId, days: DayRange) =>
  (await readNow(bookQueries.journal(storeId, days))).entries

/** Creates an entry. It has no id of its own, so after a lost answer the journal of that day is checked. */
export function useCreateEntry(
  { storeId, period }: Pick<SectionProps, 'storeId' | 'period'>,
  onSuccess: () => void,
) {
  return useCheckedWrite({
    name: `journal-entry:${storeId}`,
    send: (entry: JournalEntryCreateRequest) =>
      http.post<unknown>(booksPath(storeId, 'journal-entries'), entry),
    ...byNewRow({
      read: ({ entry_date }: JournalEntryCreateRequest) =>
        entriesOf(storeId, daysAround(entry_date)),
      fits: ({ description, total_debit_usdt }, entry) =>
        // The back end may add a description to an entry without one.
        (description ?? '').includes(entry.description.trim()) &&
        toCents(total_debit_usdt) === toCents(sidesOf(entry).debit),
    }),
    refreshes: [journalOf(storeId)],
    success: (_, { entry_date }) => `Asiento contable creado${notListed(entry_date, period)}`,
    failure: 'Error al crear asiento',
    onSuccess,
  })
}

/** `period` is the one whose entries are listed. */
export const useReverseEntry = (storeId: WireId, period: DayRange) =>
  useWrite({
    send: (entryId: string) =>
      orFoundInPlace(
        http.post<unknown>(booksPath(storeId, apiPath`journal-entries/${entryId}/reverse`), {
          reason: 'Reversión manual',
        }),
        async () =>
          (await entriesOf(storeId, period)).some(
            ({ id, status }) => id === entryId && status === 'reversed',
          ),
      ),
    rowOf: (entryId) => entryId,
    // Reversing a payroll's entry raises the profit, and shows its period as reversed.
    refreshes: [journalOf(storeId), economyOf(storeId), bookQueries.payroll(storeId).queryKey],
    success: 'Asiento reversado',
    failure: 'Error al reversar',
  })
