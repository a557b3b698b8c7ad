/*
 * Shows the movements of one account within the period, with the balance after each. The choice of
 * account is local state and goes into the query together with the store and the period, so a new
 * choice asks for that account's lines. Until one is chosen, a hint takes the place of the table.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatDate } from '@/core/format'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { NoRows } from '@/ui/lists/Loaded'
import type { LedgerLine } from '../bookRecords'
import { AccountChoice } from './AccountChoice'
import { AccountsFailure, Loading } from './pieces'
import { bookQueries, MOST_ROWS, type Placed } from './queries'
import type { SectionProps } from './section'
import { side, usd } from './texts'

/**
 * `BlankPage` draws its heading from these titles too and uses them as keys, so they have to
 * differ from one another. The date falls back to the time of creation, and the reference is cut
 * to 30 characters.
 */
const COLUMNS: Column<Placed<LedgerLine>>[] = [
  { title: 'Fecha', cell: (line) => formatDate(line.entry_date || line.created_at) },
  { title: 'Ref', cell: (line) => line.entry_description?.slice(0, 30) },
  { title: 'Débito', isNumber: true, cell: (line) => side(line.debit_usdt) },
  { title: 'Crédito', isNumber: true, cell: (line) => side(line.credit_usdt) },
  {
    title: 'Saldo',
    isNumber: true,
    isMain: true,
    cell: (line) => (
      <>
        {/* On a card the column has no title, so the balance needs its name. */}
        <span className="text-note font-normal text-faint @lg:hidden">Saldo </span>
        <b>{usd(line.balance_usdt)}</b>
      </>
    ),
  },
]

export function Ledger({ storeId, period, accounts }: SectionProps) {
  // An empty string means that no account is chosen yet; the select shows its placeholder and the
  // table is left out.
  const [accountId, setAccountId] = useState('')
  const ledger = useQuery(bookQueries.ledger(storeId, accountId, period))
  // A line may lack an id, in which case its place is the key. A ledger of exactly `MOST_ROWS`
  // lines is taken as cut short and gets the note; with one line fewer there is none.
  return (
    <>
      <AccountChoice
        accounts={accounts}
        placeholder="Seleccionar cuenta..."
        className="@3xl:max-w-88"
        value={accountId}
        onChange={setAccountId}
      />
      <AccountsFailure accounts={accounts} />
      {accountId === '' ? (
        <NoRows>Selecciona una cuenta para ver su mayor.</NoRows>
      ) : (
        <DataTable
          label="Mayor"
          read={ledger}
          columns={COLUMNS}
          keyOf={({ id, place }) => id ?? place}
          failure="No pudimos cargar el Mayor"
          skeleton={<Loading>Cargando Mayor...</Loading>}
          empty={<BlankPage />}
        />
      )}
      {ledger.data?.length === MOST_ROWS && (
        <p className="text-note text-soft">
          Se muestran {MOST_ROWS} movimientos. Acorta el rango para ver los demás.
        </p>
      )}
    </>
  )
}

/**
 * Passed to the table as its `empty` content. It repeats the column titles, so an account without
 * movements still looks like a ledger page.
 */
const BlankPage = () => (
  <Card className="p-0!">
    <div className="flex justify-between border-b border-line px-4 py-3 text-note font-medium text-soft">
      {COLUMNS.map(({ title }) => (
        <span key={title}>{title}</span>
      ))}
    </div>
    <EmptyState title="Sin movimientos en este rango." />
  </Card>
)
