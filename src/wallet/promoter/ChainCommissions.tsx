/*
 * Shows a promoter what each referred person has brought in, one row per source, level and
 * currency. Two select fields feed the filters of the paged list, the list turns them and its
 * offset into a query, and the table draws the rows that come back. The column definitions hold
 * the fallbacks for incomplete rows.
 */
import { formatAmount, formatDateTime } from '@/core/format'
import { usePagedList } from '@/core/links/usePagedList'
import { Section } from '@/ui/Card'
import { type Option, SelectField } from '@/ui/fields/SelectField'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import type { ChainCommissionRow } from '../promoterRecords'
import { CHAIN_PAGE, promoterQueries } from './queries'

/**
 * The values go to the query as they stand and only the labels are for reading, so a value must
 * match what the server calls that source.
 */
const SOURCES: Option[] = [
  { value: '', label: 'Todas' },
  { value: 'withdrawal', label: 'Retiros' },
  { value: 'transfer', label: 'Transferencias' },
  { value: 'bingo_room', label: 'Bingo' },
  { value: 'raffle_fire_room', label: 'Rifas (fuegos)' },
  { value: 'store', label: 'Tiendas' },
  { value: 'transport', label: 'Transporte' },
]
/**
 * Levels are kept as text because the select field deals in string values; 1 to 5 are offered.
 */
const LEVELS: Option[] = [
  { value: '', label: 'Todos los niveles' },
  ...['1', '2', '3', '4', '5'].map((value) => ({ value, label: `Nivel ${value}` })),
]

const COLUMNS: Column<ChainCommissionRow>[] = [
  {
    title: 'Referido',
    // Uses `||`, so a blank name is passed over like a missing one. With neither name the first
    // eight characters of the id stand in, and "N/A" comes last.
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
    // Fires get their flame, another currency shows its code as it is, and a missing one leaves
    // just the amount.
    cell: ({ total_amount, currency }) =>
      `${formatAmount(total_amount)} ${currency === 'fires' ? '🔥' : (currency ?? '')}`,
  },
  { title: 'Último', cell: ({ last_at }) => formatDateTime(last_at) || '-' },
]

/** Earnings from each referred person, along the chain of invitations. */
export function ChainCommissions() {
  // The filters live in the list, and `list.filter` ties each select field to its entry by name,
  // so the names here and below must agree.
  const list = usePagedList('chain', {
    filters: { source: '', level: '' },
    limit: CHAIN_PAGE,
    query: ({ filters, offset }) => promoterQueries.chain(filters, offset),
    // Passed on untouched: the answer already has the shape that the list expects.
    pageOf: (chain) => chain,
  })
  // The row key joins four fields because one person can appear several times. Using `referred_id`
  // alone would give duplicate keys to someone with both store and transport earnings.
  return (
    <Section title="Comisiones por referido (cadena)">
      <p className="-mt-2 text-soft">
        Detalle de lo recibido por cada usuario referido, agrupado por fuente y nivel.
      </p>
      <div className="grid gap-3 sm:max-w-lg sm:grid-cols-2">
        <SelectField label="Fuente" options={SOURCES} {...list.filter('source')} />
        <SelectField label="Nivel" options={LEVELS} {...list.filter('level')} />
      </div>
      <DataTable
        label="Comisiones por referido"
        list={list}
        read={list.rows}
        columns={COLUMNS}
        keyOf={(row) => [row.referred_id, row.source, row.level, row.currency].join()}
        failure="No se pudieron cargar las comisiones por referido."
        empty="Aún no tienes comisiones de referidos registradas."
      />
    </Section>
  )
}
