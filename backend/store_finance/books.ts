/*
 * Keeps the journal of every store and works out the balance sheet, the income statement and the
 * ledger from it at each request. New entries are added by book(), and a mistake is undone with a
 * counter-entry rather than by deleting. booksOf guards the routes and gives the store id,
 * entriesOf picks that store's entries for some days, and the statements are built from the
 * balances per account. The state declared here also holds the bank accounts, payroll periods and
 * tax settings.
 */
import type { Request } from 'express'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { dashboardAccessOf } from '@/store/dashboardAccess'
import { hasAccountingView } from '@/store/people/staffRights'
import type {
  BalanceSheet,
  BankAccount,
  IncomeStatement,
  JournalEntryCreateRequest,
  JournalEntryList,
  LedgerLine,
  PayrollEntryCreateRequest,
  PayrollPeriodCreateRequest,
  TaxSettings,
} from '@/store_finance/bookRecords'
import type { Backend, Family } from '../server/backend.ts'
import { addUp } from '../server/money.ts'
import { pageOf } from '../server/pages.ts'
import { refuse } from '../server/refusal.ts'
import { storeDayOf } from '../server/storeDays.ts'
import { employmentOf, ofStore } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { bcvRateOn } from '../wallet/rates.ts'
import { seedBooks } from './booksSeed.ts'
import {
  type AccountClass,
  accountIn,
  ACCOUNTS,
  balanceIn,
  entryOf,
  isOfClass,
  sidesOf,
  signOf,
  type StoredEntry,
  toListedEntry,
} from './journal.ts'

export interface StoredPayrollPeriod extends PayrollPeriodCreateRequest {
  id: string
  store_id: WireId
  /**
   * Reversed is not a stored status: it follows from the state of the entry that booked_as points
   * to.
   */
  status: 'open' | 'closed'
  entries: PayrollEntryCreateRequest[]
  /** The id of its journal entry, once it is closed. */
  booked_as?: string
}

export interface BooksState {
  /** In the order in which they were booked. */
  journal: StoredEntry[]
  bankAccounts: (BankAccount & { store_id: WireId })[]
  payrollPeriods: StoredPayrollPeriod[]
  taxSettings: Record<WireId, TaxSettings>
}

/**
 * Adds these fields to the type of World, so that other modules can use world.journal or
 * world.payrollPeriods with their types.
 */
declare module '../server/world.ts' {
  interface World extends BooksState {}
}

export const BOOKS = '/store/:id/accounting'

/** The store whose books a call uses. Reading them takes the right to view; only owners can change them. */
export function booksOf(backend: Backend, req: Request<{ id: string }>): WireId {
  const user = backend.staffOf(req, req.params.id, hasAccountingView)
  const isOwner = employmentOf(backend.world, user, req.params.id)?.role === 'owner'
  // Apart from owners, users whose roles include the right to manage accounting may also change
  // the books.
  const mayChange = isOwner || dashboardAccessOf(user.roles, null).canManageAccounting
  // Every method but GET counts as a change, so a route that only reads has to be a GET to be open
  // to those who may just view.
  if (req.method !== 'GET' && !mayChange) {
    return refuse(403, 'No tienes permiso para modificar la contabilidad')
  }
  // Gives the id as the store itself has it, not the text from the path, because it is saved with
  // new records.
  return backend.storeOf(req.params.id).id
}

export type Days = { from?: string; to?: string }
/**
 * Both ends are included, and a missing or empty end leaves that side open. Days are compared as
 * text, so they must be written year-month-day with leading zeros.
 */
export const isWithin = (day: string, { from, to }: Days) =>
  day >= (from ?? '') && (!to || day <= to)

/** Books an entry, by default at the rate of its date. */
export function book(
  world: World,
  fields: Omit<StoredEntry, 'id' | 'status' | 'rate'> & { rate?: number },
): StoredEntry {
  // The fields come after the looked-up rate, so a rate given by the caller wins. Reversals depend
  // on this to keep the rate of the first entry.
  const entry = entryOf({ rate: bcvRateOn(world, fields.entry_date), ...fields })
  world.journal.push(entry)
  return entry
}

/** Oldest first. */
const entriesOf = ({ journal }: World, storeId: WireId, days: Days) =>
  ofStore(journal, storeId)
    .filter(({ entry_date }) => isWithin(entry_date, days))
    .toSorted((a, b) => a.entry_date.localeCompare(b.entry_date))

/** The accounts of a class that aren't at zero. */
const balancesOf = (entries: StoredEntry[], name: AccountClass) =>
  ACCOUNTS.filter((account) => isOfClass(account, name))
    .map((account) => ({ code: account.code, name: account.name, ...balanceIn(entries, account) }))
    .filter(({ usd }) => usd !== 0)

/**
 * Both totals are positive in the usual case, so expenses are subtracted: income of 940 and
 * expenses of 350 give 590.
 */
function profitOf(entries: StoredEntry[], currency: 'usd' | 'bs'): number {
  const total = (name: AccountClass) => addUp(balancesOf(entries, name).map((one) => one[currency]))
  return addUp([total('income'), -total('expenses')])
}

/**
 * The entries must reach back to the very first one, as a balance builds up over time; as_of is
 * only a label here and filters nothing.
 */
function balanceSheetOf(entries: StoredEntry[], as_of: string): BalanceSheet {
  const section = (balances: ReturnType<typeof balancesOf>) => ({
    items: balances.map(({ usd, bs, ...name }) => ({ ...name, balance_usdt: usd, balance_bs: bs })),
    total_usdt: addUp(balances.map(({ usd }) => usd)),
  })
  const profit = { usd: profitOf(entries, 'usd'), bs: profitOf(entries, 'bs') }
  const assets = section(balancesOf(entries, 'assets'))
  const liabilities = section(balancesOf(entries, 'liabilities'))
  // No entry moves the profit into equity, so it is added as a line of its own. With 6,000 of
  // capital and a sale of 940, assets are 6,940 and only match once the profit of 940 is counted.
  // Unlike the other lines, this one is shown even at zero.
  const equity = section([
    ...balancesOf(entries, 'equity'),
    { code: '3.2.01', name: 'Resultados acumulados', ...profit },
  ])
  // Only the USDT totals are compared.
  const balanced = assets.total_usdt === addUp([liabilities.total_usdt, equity.total_usdt])
  return { as_of, balanced, assets, liabilities, equity }
}

/**
 * Covers just the entries passed in, so the caller sets the period. The net profit comes from the
 * same balances as the two sections.
 */
function incomeStatementOf(entries: StoredEntry[]): IncomeStatement {
  const section = (of: AccountClass) => {
    const balances = balancesOf(entries, of)
    return {
      items: balances.map(({ code, name, usd }) => ({ code, name, amount_usdt: usd })),
      total_usdt: addUp(balances.map(({ usd }) => usd)),
    }
  }
  const net_profit_usdt = profitOf(entries, 'usd')
  return { income: section('income'), expenses: section('expenses'), net_profit_usdt }
}

/** The journal, and the statements made from it. */
export const books: Family = {
  state: seedBooks,
  routes(router, backend) {
    const { world } = backend

    router.get(`${BOOKS}/accounts`, (req, res) => {
      // Called only for its check of rights; the list of accounts is the same for every store.
      booksOf(backend, req)
      res.json(ACCOUNTS)
    })

    router.get(`${BOOKS}/journal-entries`, (req, res) => {
      // Turned around to show the newest first. The sort keeps the booking order within a day, so
      // of two entries with the same date the one booked last comes first.
      const all = entriesOf(world, booksOf(backend, req), req.query).toReversed()
      const entries = pageOf(all, req.query).map(toListedEntry)
      // The count is that of all matching entries, not of the page.
      res.json({ entries, count: all.length } satisfies JournalEntryList)
    })

    router.post(`${BOOKS}/journal-entries`, (req, res) => {
      const store_id = booksOf(backend, req)
      const {
        entry_date,
        description = '',
        lines = [],
      } = req.body as Partial<JournalEntryCreateRequest>
      // Each line becomes one signed amount, debit less credit: a credit of 1 is stored as -1. A
      // missing or empty date means today.
      const entry = book(world, {
        store_id,
        entry_date: entry_date || storeDayOf(Date.now()),
        description,
        postings: lines.map((line) => [
          line.account_id,
          toNumber(line.debit_usdt) - toNumber(line.credit_usdt),
        ]),
      })
      res.json(toListedEntry(entry))
    })

    router.post(`${BOOKS}/journal-entries/:entryId/reverse`, (req, res) => {
      const entry =
        ofStore(world.journal, booksOf(backend, req)).find(({ id }) => id === req.params.entryId) ??
        refuse(404, 'Asiento no encontrado')
      // Without this, a second counter-entry would take the amounts off twice.
      if (entry.status !== 'posted') return refuse(409, 'Este asiento ya fue reversado')
      const { reason } = req.body as { reason: string }
      // The counter-entry has the same date and rate, so that the two cancel each other out in
      // every period.
      const counter = book(world, {
        ...entry,
        description: `${reason}: ${entry.description}`,
        postings: entry.postings.map(([id, amount]) => [id, -amount]),
        reverses: entry.id,
      })
      // The reversed entry stays in the journal and still counts in the balances. Leaving it out
      // would make the counter-entry subtract an amount that is no longer there.
      entry.status = 'reversed'
      // When a reversal is itself reversed, the payroll counts again.
      const payroll = world.payrollPeriods.find(
        ({ booked_as }) => booked_as !== undefined && booked_as === entry.reverses,
      )
      // Say payroll entry A is reversed by B: the period still points to A and shows as reversed.
      // If B is then reversed by C, B.reverses is A, so the period now points to C and shows as
      // closed again. The test for undefined matters, since an ordinary entry reverses nothing and
      // would otherwise match any period not yet booked.
      if (payroll) payroll.booked_as = counter.id
      res.json(toListedEntry(counter))
    })

    router.get(`${BOOKS}/balance-sheet`, (req, res) => {
      // There is no start date, because a balance sheet adds up everything since the first entry.
      const to = (req.query as { as_of?: string }).as_of || storeDayOf(Date.now())
      res.json(balanceSheetOf(entriesOf(world, booksOf(backend, req), { to }), to))
    })

    router.get(`${BOOKS}/income-statement`, (req, res) => {
      res.json(incomeStatementOf(entriesOf(world, booksOf(backend, req), req.query)))
    })

    router.get(`${BOOKS}/ledger/:accountId`, (req, res) => {
      // All entries count for the balance, also those before the period.
      const entries = entriesOf(world, booksOf(backend, req), {})
      const account = accountIn(req.params.accountId)
      const lines: LedgerLine[] = []
      let balance_usdt = 0
      for (const { id, entry_date, description: entry_description, postings } of entries) {
        for (const [place, [accountId, amount]] of postings.entries()) {
          if (accountId !== account.id) continue
          // The sign of the account makes its normal balance positive, also for accounts that grow
          // with credits. The debit and credit columns use the amount without that sign.
          balance_usdt = addUp([balance_usdt, amount * signOf(account)])
          // Must stay after the balance is updated, so that the first line shown already includes
          // what came before the period.
          if (!isWithin(entry_date, req.query)) continue
          const line = { entry_date, entry_description, ...sidesOf(amount), balance_usdt }
          // The place is part of the id because one entry can post to the same account more than
          // once.
          lines.push({ id: `${id}:${place}`, ...line })
        }
      }
      // Pages are cut after all balances are known, so a later page carries on from the one
      // before.
      res.json({ lines: pageOf(lines, req.query) })
    })
  },
}
