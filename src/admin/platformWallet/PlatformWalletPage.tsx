/*
 * Reads the platform's wallet and the platform-wide figures, and lays them out as supply, balance,
 * withdrawal form and history. The wallet decides what the page shows: loading, failure, an empty
 * state or the full layout. The figures are an extra that appears when they arrive. Both reads
 * repeat by themselves, so the amounts change while the page is open, and the parts below only
 * format what they are given.
 */
import { useQuery } from '@tanstack/react-query'
import { Landmark } from 'lucide-react'
import { formatAmount, formatDateTime } from '@/core/format'
import { getBackendErrorMessage } from '@/core/net/failures'
import { pollEvery } from '@/core/net/polling'
import { listOf } from '@/core/wire'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { atHand, Loaded } from '@/ui/lists/Loaded'
import { PageSpinner } from '@/ui/Spinner'
import { TitledCard } from '@/ui/TitledCard'
import { adminStatsQuery } from '../platformQueries'
import type { FiresSupply, PlatformMovement } from '../platformRecords'
import { SectionHead } from '../shared/SectionHead'
import { platformWalletQuery } from './queries'
import { WithdrawalForm } from './WithdrawalForm'

/** The Fires that the platform has earned, and the form to withdraw them. */
export function PlatformWalletPage() {
  // The wallet's query brings its own polling, so nothing is added here.
  const read = useQuery(platformWalletQuery)
  // The shared query has no interval of its own. Spreading it here adds one for this page alone
  // and keeps the key, so the cached figures are still shared.
  const stats = useQuery({ ...adminStatsQuery, refetchInterval: pollEvery(30_000) })
  // Undefined while the figures load, and also when the answer has no supply. The supply card is
  // then left out, and the balance and history don't wait for it.
  const supply = stats.data?.supply
  // A read that succeeds can still lack a wallet, as an empty answer becomes an empty object. That
  // case gets the "not found" card, apart from the failure that Loaded shows.
  return (
    <>
      <SectionHead title="Billetera TarvoQOR" />
      <Loaded
        read={read}
        failure="Error al cargar la billetera"
        detail={getBackendErrorMessage(read.error)}
        skeleton={<PageSpinner />}
      >
        {({ wallet, transactions }) =>
          wallet ? (
            <div className="grid gap-4">
              {supply && <SupplyByHolder supply={supply} />}
              <div className="grid items-start gap-4 lg:grid-cols-[22rem_1fr]">
                <div className="grid gap-4">
                  <Balance fires={wallet.fires_balance} />
                  <WithdrawalForm />
                </div>
                <History movements={listOf(transactions)} />
              </div>
            </div>
          ) : (
            <Card>
              <EmptyState icon={<Landmark />} title="Billetera no encontrada." />
            </Card>
          )
        }
      </Loaded>
    </>
  )
}

/**
 * Takes unknown, so that amounts can be passed just as the server sends them, missing ones
 * included; formatAmount deals with them.
 */
const fires = (value: unknown) => `🔥 ${formatAmount(value)}`

/**
 * Shows the supply by state and, below it, who holds the part in circulation.
 */
function SupplyByHolder({ supply }: { supply: FiresSupply }) {
  const { breakdown } = supply
  // The "as const" keeps each pair a tuple, so that the label stays a string and the value a wire
  // number when they are taken apart below.
  const figures = [
    ['Total Emitido', supply.total_emitted],
    ['Circulante Real', supply.total_circulating],
    ['Total Quemado', supply.total_burned],
    ['Reservado', supply.total_reserved],
  ] as const
  // Stays undefined without a breakdown, and the whole lower section is then skipped. With a
  // partial breakdown all three rows remain, and a missing amount goes to the formatter as
  // undefined.
  const holders = breakdown && [
    ['👥 Usuarios', breakdown.users],
    ['🏪 Tiendas', breakdown.stores],
    ['⚙️ Plataforma', breakdown.platform],
  ]
  return (
    <TitledCard title="Suministro Global de Fuegos (Economía)">
      <dl className="grid grid-cols-2 gap-4 lg:grid-cols-4">
        {figures.map(([label, value]) => (
          <div key={label}>
            <dt className="text-note text-soft">{label}</dt>
            <dd className="text-section sm:text-title">{fires(value)}</dd>
          </div>
        ))}
      </dl>
      {holders && (
        <div className="border-t border-line pt-3">
          <h4 className="mb-2 text-note font-medium text-soft">Distribución del Circulante</h4>
          <dl className="grid gap-x-4 gap-y-2 sm:grid-cols-3">
            {holders.map(([label, value]) => (
              <div
                key={label}
                className="flex flex-wrap items-baseline gap-x-2 max-sm:justify-between"
              >
                <dt className="text-soft">{label}</dt>
                <dd className="font-semibold">{fires(value)}</dd>
              </div>
            ))}
          </dl>
        </div>
      )}
    </TitledCard>
  )
}

/**
 * The prop is renamed to balance, because under its own name it would hide the fires function that
 * formats it.
 */
const Balance = ({ fires: balance }: { fires: unknown }) => (
  <Card role="group" aria-label="Saldo">
    <h3 className="text-section">Saldo</h3>
    <p className="text-note text-soft">Comisiones acumuladas (🔥)</p>
    <p className="mt-1 text-figure">{fires(balance)}</p>
  </Card>
)

/**
 * Defined outside the component, so the table gets the same array on every render. The amounts
 * carry no sign of their own, as the column titles already show it.
 */
const COLUMNS: Column<PlatformMovement>[] = [
  { title: 'Fecha', cell: ({ created_at }) => formatDateTime(created_at) },
  { title: 'Tipo', cell: ({ type }) => type },
  {
    title: 'Monto (🔥)',
    isNumber: true,
    isMain: true,
    cell: ({ amount_fires }) => formatAmount(amount_fires),
  },
  { title: 'Saldo (🔥)', isNumber: true, cell: ({ balance_after }) => formatAmount(balance_after) },
  {
    title: 'Descripción',
    // A null or empty description leaves the cell blank. A long one is cut to the column's width,
    // and the title attribute holds the full text.
    cell: ({ description }) =>
      description && (
        <span title={description} className="inline-block max-w-90 truncate align-bottom">
          {description}
        </span>
      ),
  },
]

/**
 * The movements came with the wallet, so atHand wraps them as a finished read for a table that
 * expects one. Rows appear in the order received, and no limit is applied here.
 */
const History = ({ movements }: { movements: readonly PlatformMovement[] }) => (
  <TitledCard title="Historial (últimos 100)">
    <DataTable
      label="Historial de la billetera"
      read={atHand(movements)}
      empty="Sin transacciones."
      keyOf={({ id }) => id}
      columns={COLUMNS}
    />
  </TitledCard>
)
