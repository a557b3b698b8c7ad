/*
 * Defines the reads of the store's books as query options, so that components and writes share one
 * key and one fetcher for each. Requests go through `read`, which turns an empty body into
 * `undefined`; the layer above replaces that with an empty list or record, since a query function
 * must not resolve to `undefined`. The keys decide what a write refreshes: entries, balance,
 * income and ledgers all begin with `journalOf`, so refreshing that prefix reaches them all, while
 * accounts, banks, payroll and tax settings stand alone.
 */
import { queryOptions } from '@tanstack/react-query'
import type { DayRange } from '@/core/dates/dayRange'
import { apiPath, http, type RequestOptions } from '@/core/net/http'
import { noneYet } from '@/core/net/noneYet'
import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { economyOf } from '@/store/orders/salesKey'
import type {
  AccountingAccount,
  BalanceSheet,
  BankAccount,
  IncomeStatement,
  JournalEntryList,
  LedgerLine,
  PayrollPeriod,
  SeniatBook,
  SeniatPurchasesBookLine,
  SeniatSalesBookLine,
  TaxSettings,
} from '../bookRecords'

/** The journal and a ledger ask for this many rows, and have no further pages. */
export const MOST_ROWS = 200

/**
 * `path` is appended as it is given, so callers build a path that contains an id with `apiPath`.
 */
export const booksPath = (storeId: WireId, path: string) =>
  `${apiPath`/api/store/${storeId}`}/accounting/${path}`

/** An empty body counts as an empty answer. */
const read = async <Answer>(storeId: WireId, path: string, options: RequestOptions) =>
  (await http.get<Answer | null | undefined>(booksPath(storeId, path), options)) || undefined

const readList = async <Row>(storeId: WireId, path: string, options: RequestOptions) =>
  (await read<Row[]>(storeId, path, options)) ?? []

/** A line with its place in the list as its key: some have no id, and two suppliers may use the same number. */
export type Placed<Line> = Line & { place: number }

/**
 * Numbers the rows from 0 in the order of the answer. `place` is spread last, so it would replace
 * a field of that name. It identifies a row only within one answer: after a refresh the same
 * number may belong to another line.
 */
async function readLines<Line>(storeId: WireId, path: string, options: RequestOptions) {
  const answer = await read<{ lines?: Line[] }>(storeId, path, options)
  return (answer?.lines ?? []).map((line, place): Placed<Line> => ({ ...line, place }))
}

/**
 * Joins both kinds of line so that one column type fits both books. A real row comes from one book
 * only, so a field of the other may be absent although the type offers it.
 */
export type SeniatLine = SeniatSalesBookLine & SeniatPurchasesBookLine

/** Begins the key of all that lists or sums journal entries, in any period. */
export const journalOf = (storeId: WireId) => sharedKey('accounting-journal', storeId)

/** The key of the tax books. They begin with the economy, as they list its sales and purchases. */
export const taxBooksOf = (storeId: WireId) => sharedKey(...economyOf(storeId), 'tax-books')

export const bookQueries = {
  accounts: (storeId: WireId) =>
    queryOptions({
      queryKey: ['accounting-accounts', storeId],
      queryFn: ({ signal }) => readList<AccountingAccount>(storeId, 'accounts', { signal }),
    }),

  // Both days are part of the key, so each range is cached on its own. The writes use this same
  // query to look for an entry after a lost answer, and so they see at most `MOST_ROWS` entries.
  journal: (storeId: WireId, { from, to }: DayRange) =>
    queryOptions({
      queryKey: [...journalOf(storeId), 'entries', from, to],
      queryFn: async ({ signal }): Promise<JournalEntryList> => {
        const list = await read<Partial<JournalEntryList>>(storeId, 'journal-entries', {
          params: { from, to, limit: MOST_ROWS },
          signal,
        })
        return { entries: list?.entries ?? [], count: list?.count ?? 0 }
      },
    }),

  // A balance is taken as of one day, so only the period's end counts: two periods that end on the
  // same day share one cached answer.
  balance: (storeId: WireId, to: string) =>
    queryOptions({
      queryKey: [...journalOf(storeId), 'balance', to],
      queryFn: async ({ signal }) =>
        (await read<BalanceSheet>(storeId, 'balance-sheet', { params: { as_of: to }, signal })) ??
        {},
    }),

  income: (storeId: WireId, { from, to }: DayRange) =>
    queryOptions({
      queryKey: [...journalOf(storeId), 'income', from, to],
      queryFn: async ({ signal }) => {
        const options = { params: { from, to }, signal }
        return (await read<IncomeStatement>(storeId, 'income-statement', options)) ?? {}
      },
    }),

  // An empty `accountId` means that no account is chosen yet. The query then stays idle instead of
  // asking for a ledger without an id.
  ledger: (storeId: WireId, accountId: string, { from, to }: DayRange) =>
    queryOptions({
      queryKey: [...journalOf(storeId), 'ledger', accountId, from, to],
      queryFn: ({ signal }) =>
        readLines<LedgerLine>(storeId, apiPath`ledger/${accountId}`, {
          params: { from, to, limit: MOST_ROWS },
          signal,
        }),
      enabled: accountId !== '',
    }),

  banks: (storeId: WireId) =>
    queryOptions({
      queryKey: ['accounting-banks', storeId],
      queryFn: ({ signal }) => readList<BankAccount>(storeId, 'bank-accounts', { signal }),
    }),

  // Takes no period: the whole list is one cached answer per store. The payroll writes search it
  // for a period's status and gross total.
  payroll: (storeId: WireId) =>
    queryOptions({
      queryKey: ['accounting-payroll', storeId],
      queryFn: ({ signal }) => readList<PayrollPeriod>(storeId, 'payroll-periods', { signal }),
    }),

  tax: (storeId: WireId) =>
    queryOptions({
      queryKey: ['accounting-tax', storeId],
      queryFn: async ({ signal }): Promise<Partial<TaxSettings>> => {
        // The `catch` comes before the fallback, so where `noneYet` yields nothing the result is
        // an empty record, and the tax form starts from its defaults. An error that `noneYet`
        // throws again still makes the read fail.
        return (await read<TaxSettings>(storeId, 'tax-settings', { signal }).catch(noneYet)) ?? {}
      },
    }),

  // The book is part of both the key and the path: 'sales' asks for `reports/seniat-sales-book`.
  // As the key begins with the economy's, a write that refreshes the economy also refreshes these
  // books.
  seniat: (storeId: WireId, book: SeniatBook, { from, to }: DayRange) =>
    queryOptions({
      queryKey: [...taxBooksOf(storeId), book, from, to],
      queryFn: ({ signal }) =>
        readLines<SeniatLine>(storeId, `reports/seniat-${book}-book`, {
          params: { from, to },
          signal,
        }),
    }),
}
