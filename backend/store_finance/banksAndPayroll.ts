/*
 * Serves a store's bank accounts and payroll periods, and turns both into journal entries: the
 * opening balance of a new account and the wages of a closed period are booked with book(). Each
 * route first goes through booksOf, directly or by way of openPeriodOf, which checks the caller's
 * rights and gives the store whose records are used. A payroll period starts open, collects
 * salaries, and is then closed by a PATCH that books it. Its totals aren't stored; toListed works
 * them out from the salaries for each answer.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { bcvRateOf } from '@/core/money/fiat'
import { toNumber } from '@/core/numbers'
import type {
  BankAccountCreateRequest,
  PayrollEntryCreateRequest,
  PayrollPeriod,
  PayrollPeriodCreateRequest,
} from '@/store_finance/bookRecords'
import type { Family } from '../server/backend.ts'
import { addUp, cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { storeDayOf } from '../server/storeDays.ts'
import { ofStore } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { book, BOOKS, booksOf, type StoredPayrollPeriod } from './books.ts'

/** The part of a wage that is deducted for social security, housing fund and unemployment insurance. */
const DEDUCTED_SHARE = 0.055

/**
 * Keeps entries and booked_as out of the answer and puts totals in their place. Salaries of 140
 * and 180 give a gross of 320, deductions of 7.70 + 9.90 = 17.60 and a net of 302.40.
 */
function toListed({ journal }: World, { entries, booked_as, ...period }: StoredPayrollPeriod) {
  // An open period has no booked_as, so no entry is found and the period's own status is shown.
  const entry = journal.find(({ id }) => id === booked_as)
  const salaries = entries.map(({ gross_salary_usdt }) => gross_salary_usdt)
  const gross = addUp(salaries)
  // Each salary's deduction goes through cents before the sum, so the total is the sum of the
  // deductions per person, not a share of the total gross.
  const deductions = addUp(salaries.map((salary) => cents(salary * DEDUCTED_SHARE)))
  return {
    ...period,
    // A reversed period is shown as such, to tell it from the one that replaces it.
    status: entry?.status === 'reversed' ? 'reversed' : period.status,
    total_gross_usdt: gross,
    total_deductions_usdt: deductions,
    total_net_usdt: cents(gross - deductions),
  } satisfies PayrollPeriod
}

export const banksAndPayroll: Family = {
  routes(router, backend) {
    const { world } = backend

    // Both routes that change a period start here, so the salaries behind a booked entry can't
    // change afterwards. An id from another store isn't found, as only the store's own periods are
    // searched.
    const openPeriodOf = (req: Request<{ id: string; periodId: string }>) => {
      const periods = ofStore(world.payrollPeriods, booksOf(backend, req))
      const period =
        periods.find(({ id }) => id === req.params.periodId) ?? refuse(404, 'Periodo no encontrado')
      return period.status === 'open' ? period : refuse(409, 'El periodo ya está cerrado')
    }

    router.get(`${BOOKS}/bank-accounts`, (req, res) => {
      res.json(ofStore(world.bankAccounts, booksOf(backend, req)))
    })

    router.post(`${BOOKS}/bank-accounts`, (req, res) => {
      const store_id = booksOf(backend, req)
      // The opening balances are split off because the account keeps them under other names, as
      // its current balances.
      const { opening_balance_usdt, opening_balance_bs, ...names } =
        req.body as BankAccountCreateRequest
      if (!names.bank_name?.trim()) return refuse(400, 'Nombre del banco requerido')
      // The fields of the request come first, so that an id, store_id or is_active in the body
      // can't replace the ones set here.
      const account = {
        ...names,
        id: randomUUID(),
        store_id,
        is_active: true,
        current_balance_usdt: toNumber(opening_balance_usdt),
        current_balance_bs: toNumber(opening_balance_bs),
      }
      world.bankAccounts.push(account)
      const { current_balance_usdt, current_balance_bs, account_type } = account
      const rate = bcvRateOf(world.fiat)
      // Bolívares are converted at the current rate: 100 USDT and 24,510 Bs at 245.1 open with
      // 200. Without a rate, only the USDT part counts.
      const opening = cents(current_balance_usdt + (rate ? current_balance_bs / rate : 0))
      if (opening !== 0) {
        // Postings are signed, debits positive and credits negative, so the two add up to zero.
        book(world, {
          store_id,
          entry_date: storeDayOf(Date.now()),
          description: `Saldo de apertura: ${account.bank_name}`,
          postings: [
            [account_type === 'cash' ? 'cash' : 'banks', opening],
            ['capital', -opening],
          ],
        })
      }
      res.json(account)
    })

    router.get(`${BOOKS}/payroll-periods`, (req, res) => {
      res.json(
        ofStore(world.payrollPeriods, booksOf(backend, req)).map((one) => toListed(world, one)),
      )
    })

    router.post(`${BOOKS}/payroll-periods`, (req, res) => {
      const store_id = booksOf(backend, req)
      const { period_start, period_end, notes } = req.body as PayrollPeriodCreateRequest
      if (!period_start || !period_end) return refuse(400, 'Fechas requeridas')
      // The dates are compared as text, which is right for year-month-day strings. A period of a
      // single day is accepted.
      if (period_end < period_start) return refuse(400, 'El periodo termina antes de empezar')
      const fields = { id: randomUUID(), store_id, period_start, period_end, notes }
      const period: StoredPayrollPeriod = { ...fields, status: 'open', entries: [] }
      // New periods go to the front, so the list shows the last one created first.
      world.payrollPeriods.unshift(period)
      res.json(toListed(world, period))
    })

    router.post(`${BOOKS}/payroll-periods/:periodId/entries`, (req, res) => {
      const period = openPeriodOf(req)
      const entry = req.body as PayrollEntryCreateRequest
      const gross_salary_usdt = cents(toNumber(entry.gross_salary_usdt))
      if (!entry.employee_name?.trim()) return refuse(400, 'Nombre requerido')
      if (gross_salary_usdt < 0) return refuse(400, 'Salario inválido')
      // The converted salary comes after the spread, so that it replaces the value as typed and
      // toListed can count on a number.
      period.entries.push({ ...entry, gross_salary_usdt })
      res.json(toListed(world, period))
    })

    router.patch(`${BOOKS}/payroll-periods/:periodId`, (req, res) => {
      const period = openPeriodOf(req)
      // Closing is the only change of status that a call can ask for; there is no way back to
      // open.
      if ((req.body as PayrollPeriod).status !== 'closed') return refuse(400, 'Estado inválido')
      const { total_gross_usdt, total_deductions_usdt, total_net_usdt } = toListed(world, period)
      // This also covers a period without entries, whose gross is zero.
      if (total_gross_usdt === 0) return refuse(400, 'El periodo aún no tiene salarios')
      // The gross is the debit, and deductions and net are the credits. As the net is the gross
      // less the deductions, the entry balances: 320 - 17.60 - 302.40 = 0.
      const { id } = book(world, {
        store_id: period.store_id,
        entry_date: storeDayOf(Date.now()),
        description: `Nómina ${period.period_start} a ${period.period_end}`,
        postings: [
          ['wages', total_gross_usdt],
          ['withheld', -total_deductions_usdt],
          ['wagesDue', -total_net_usdt],
        ],
      })
      // The id of the entry is needed to find out later whether it was reversed. The stored status
      // stays closed even then, so a reversed period still takes no more salaries.
      Object.assign(period, { status: 'closed', booked_as: id })
      res.json(toListed(world, period))
    })
  },
}
