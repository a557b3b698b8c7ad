import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatDateTime } from '@/core/format'
import { useListAddress } from '@/core/useListAddress'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { type Option, SelectField } from '@/ui/SelectField'
import { type Column, Table } from '@/ui/Table'
import type { ChainCommissionRow } from '../promoterRecords'
import { CHAIN_PAGE, promoterQueries } from './queries'

const SOURCES: Option[] = [
  { value: '', label: 'Todas' },
  { value: 'withdrawal', label: 'Retiros' },
  { value: 'transfer', label: 'Transferencias' },
  { value: 'bingo_room', label: 'Bingo' },
  { value: 'raffle_fire_room', label: 'Rifas (fuegos)' },
  { value: 'store', label: 'Tiendas' },
  { value: 'transport', label: 'Transporte' },
]
const LEVELS: Option[] = [
  { value: '', label: 'Todos los niveles' },
  ...['1', '2', '3', '4', '5'].map((value) => ({ value, label: `Nivel ${value}` })),
]

const COLUMNS: Column<ChainCommissionRow>[] = [
  {
    title: 'Referido',
    cell: ({ referred_display_name, referred_username, referred_id }) =>
      referred_display_name || referred_username || referred_id?.slice(0, 8) || 'N/A',
  },
  { title: 'Fuente', cell: ({ source }) => source },
  { title: 'Nivel', isNumber: true, cell: ({ level }) => level },
  { title: 'Operaciones', isNumber: true, cell: ({ operations_count }) => operations_count },
  {
    title: 'Total',
    isNumber: true,
    isMain: true,
    cell: ({ total_amount, currency }) =>
      `${formatAmount(total_amount)} ${currency === 'fires' ? '🔥' : currency}`,
  },
  { title: 'Último', cell: ({ last_at }) => formatDateTime(last_at) || '-' },
]

/** What came in from each referred person, along the chain of who invited whom. */
export function ChainCommissions() {
  const { filters, offset, setFilter, setOffset } = useListAddress('source', 'level')
  const { data, isPending, isError, isPlaceholderData, refetch } = useQuery(
    promoterQueries.chain(filters, offset),
  )
  const { rows, total } = data ?? { rows: [], total: 0 }
  return (
    <Section title="Comisiones por referido (cadena)">
      <p className="-mt-2 text-soft">
        Detalle de lo recibido por cada usuario referido, agrupado por fuente y nivel.
      </p>
      <div className="grid gap-3 sm:max-w-lg sm:grid-cols-2">
        <SelectField
          label="Fuente"
          options={SOURCES}
          value={filters.source}
          onChange={(source) => setFilter('source', source)}
        />
        <SelectField
          label="Nivel"
          options={LEVELS}
          value={filters.level}
          onChange={(level) => setFilter('level', level)}
        />
      </div>
      <div
        aria-busy={isPlaceholderData}
        className={cx('transition-opacity duration-150', isPlaceholderData && 'opacity-60')}
      >
        <Table
          label="Comisiones por referido"
          columns={COLUMNS}
          rows={rows}
          keyOf={(row) => [row.referred_id, row.source, row.level, row.currency].join()}
          empty={
            isError ? (
              <EmptyState
                title="No se pudieron cargar las comisiones por referido."
                action={
                  <Button look="quiet" size="small" onClick={() => void refetch()}>
                    Reintentar
                  </Button>
                }
              />
            ) : (
              <EmptyState
                title={
                  isPending ? 'Cargando...' : 'Aún no tienes comisiones de referidos registradas.'
                }
              />
            )
          }
          paging={{ offset, limit: CHAIN_PAGE, total, onOffset: setOffset }}
        />
      </div>
    </Section>
  )
}
