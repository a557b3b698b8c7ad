/*
 * Makes the starting books of a single store: journal, bank account, an open payroll period and
 * tax settings. Dates are counted back from the moment of seeding, so the entries are always
 * recent. The rows of BOOKED become journal entries through entryOf when seedBooks runs.
 */
import { STORES } from '../server/people.ts'
import { DAY_MS, storeDayOf } from '../server/storeDays.ts'
import type { BooksState } from './books.ts'
import { entryOf } from './journal.ts'

const store_id = STORES.espiga.id
const daysAgo = (days: number) => storeDayOf(Date.now() - days * DAY_MS)

/**
 * The amount is positive. seedBooks posts it as it is to the debit account and negated to the
 * credit account, so each row balances.
 */
type Booked = [daysAgo: number, description: string, debit: string, credit: string, usd: number]

/**
 * Oldest first, as the journal is kept in booking order. The rate falls by 0.4 for each day back,
 * so the row of 45 days ago gets 245.1 - 18 = 227.1. The rows for banks add up to 6000 - 2400 +
 * 940 - 350 - 400 = 3790, the USDT balance of the seeded bank account.
 */
const BOOKED: Booked[] = [
  [45, 'Aporte inicial de los socios', 'banks', 'capital', 6000],
  [44, 'Compra del horno de piso', 'equipment', 'banks', 2400],
  [40, 'Harina y levadura a crédito', 'stock', 'payable', 860],
  [33, 'Pan al mayor para el Hotel Ávila', 'banks', 'sales', 940],
  [20, 'Alquiler del local', 'rent', 'banks', 350],
  [12, 'Tortas y pasapalos para una boda', 'cash', 'sales', 1250.5],
  [12, 'Insumos de los pedidos especiales', 'goodsSold', 'stock', 512.3],
  [6, 'Abono al molino', 'payable', 'banks', 400],
  [2, 'Luz y agua', 'utilities', 'cash', 64.8],
  [0, 'Desayunos para el Colegio San Luis', 'receivable', 'sales', 385],
]

/**
 * seedBooks copies this list into the period, so salaries added later don't end up here.
 */
const BAKERS = [
  { employee_name: 'Sofía Luna', gross_salary_usdt: 140 },
  { employee_name: 'Pedro Mata', gross_salary_usdt: 180 },
]

/** The bakery's books, with some weeks of entries made by hand. The other stores have none. */
export const seedBooks = (): BooksState => ({
  journal: BOOKED.map(([days, description, debit, credit, usd]) =>
    entryOf({
      store_id,
      entry_date: daysAgo(days),
      description,
      rate: 245.1 - days * 0.4,
      postings: [
        [debit, usd],
        [credit, -usd],
      ],
    }),
  ),
  bankAccounts: [
    {
      id: 'espiga-bank',
      store_id,
      bank_name: 'Banco de Venezuela',
      account_number: '0102-0000-00-0000004821',
      account_type: 'checking',
      currency: 'bs',
      is_active: true,
      current_balance_usdt: 3790,
      current_balance_bs: 854_521,
    },
  ],
  payrollPeriods: [
    {
      id: 'espiga-payroll',
      store_id,
      period_start: daysAgo(14),
      period_end: daysAgo(0),
      status: 'open',
      entries: [...BAKERS],
    },
  ],
  taxSettings: {
    [store_id]: {
      iva_rate_percent: 16,
      is_iva_exempt: false,
      islr_rate_percent: 0,
      islr_applies_from_usdt: 1500,
      retention_iva_rate_percent: 75,
      tax_id_rif: 'J-40512876-3',
      seniat_resolution: '',
    },
  },
})
