import { randomUUID } from 'node:crypto'
import { toCents, toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type { AccountingAccount, JournalEntry } from '@/store_finance/bookRecords'
import { addUp, cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'

/** The accounts of every store. The first digit of a code is its class. */
const CHART = {
  cash: ['1.1.01', 'Caja'],
  banks: ['1.1.02', 'Bancos'],
  receivable: ['1.1.03', 'Cuentas por cobrar'],
  stock: ['1.1.04', 'Inventario'],
  equipment: ['1.2.01', 'Equipos'],
  payable: ['2.1.01', 'Cuentas por pagar'],
  wagesDue: ['2.1.02', 'Nómina por pagar'],
  withheld: ['2.1.03', 'Retenciones por pagar'],
  vatDue: ['2.1.04', 'IVA por pagar'],
  loans: ['2.2.01', 'Préstamos por pagar'],
  capital: ['3.1.01', 'Capital social'],
  takenOut: ['3.1.02', 'Retiros del dueño'],
  sales: ['4.1.01', 'Ventas'],
  otherIncome: ['4.2.01', 'Otros ingresos'],
  goodsSold: ['5.1.01', 'Costo de ventas'],
  wages: ['5.2.01', 'Sueldos y salarios'],
  rent: ['5.2.02', 'Alquiler'],
  utilities: ['5.2.03', 'Servicios públicos'],
} as const

const CLASSES = { assets: '1', liabilities: '2', equity: '3', income: '4', expenses: '5' }
export type AccountClass = keyof typeof CLASSES

export const ACCOUNTS: AccountingAccount[] = Object.entries(CHART).map(([id, [code, name]]) => ({
  id,
  code,
  name,
}))

export const accountIn = (id: string) =>
  ACCOUNTS.find((account) => account.id === id) ?? refuse(404, 'Cuenta no encontrada')

export const isOfClass = ({ code }: AccountingAccount, name: AccountClass) =>
  code.startsWith(CLASSES[name])

/** 1 for accounts that grow with a debit (assets and expenses), else -1. */
export const signOf = (account: AccountingAccount) =>
  isOfClass(account, 'assets') || isOfClass(account, 'expenses') ? 1 : -1

/** An account and an amount in dollars: above 0 a debit, below 0 a credit. */
export type Posting = readonly [accountId: string, amount: number]

export interface StoredEntry extends Omit<JournalEntry, 'lines' | 'total_debit_usdt'> {
  store_id: WireId
  /** The bolívares for a dollar at the time of booking. */
  rate: number
  postings: Posting[]
  /** The id of the entry that this one cancels out. */
  reverses?: string
}

/** Makes an entry, or refuses one that doesn't balance. All entries are made here, also the seed's. */
export function entryOf(fields: Omit<StoredEntry, 'id' | 'status'>): StoredEntry {
  const postings = fields.postings
    .map(([id, amount]): Posting => [accountIn(id).id, toCents(amount) / 100])
    .filter(([, amount]) => amount !== 0)
  if (postings.length < 2) return refuse(400, 'El asiento necesita al menos dos líneas')
  if (addUp(postings.map(([, amount]) => amount)) !== 0) {
    return refuse(400, 'Los débitos y los créditos no coinciden')
  }
  return { ...fields, id: randomUUID(), status: 'posted', postings }
}

export const sidesOf = (amount: number) => ({
  debit_usdt: Math.max(0, amount),
  credit_usdt: Math.max(0, -amount),
})

export function toListedEntry(entry: StoredEntry): JournalEntry {
  const { id, entry_date, description, status, rate, postings } = entry
  const lines = postings.map(([account_id, amount], place) => {
    const sides = sidesOf(amount)
    return {
      id: `${id}:${place}`,
      account_id,
      ...sides,
      debit_bs: cents(sides.debit_usdt * rate),
      credit_bs: cents(sides.credit_usdt * rate),
    }
  })
  const total_debit_usdt = addUp(lines.map(({ debit_usdt }) => toNumber(debit_usdt)))
  return { id, entry_date, description, status, total_debit_usdt, lines }
}

/** An account's balance after these entries. Reversed ones count as well, as their counter-entries do. */
export function balanceIn(entries: StoredEntry[], account: AccountingAccount) {
  const moves = entries.flatMap(({ postings, rate }) =>
    postings
      .filter(([id]) => id === account.id)
      .map(([, amount]) => ({ usd: amount * signOf(account), rate })),
  )
  return {
    usd: addUp(moves.map(({ usd }) => usd)),
    bs: addUp(moves.map(({ usd, rate }) => toCents(usd * rate) / 100)),
  }
}
