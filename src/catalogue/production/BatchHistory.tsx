/*
 * Lists a store's production batches in a table that is polled for news. The query result goes to
 * the table whole, together with the texts for loading, failure and an empty history, so this
 * component has no branches of its own.
 */
import { useQuery } from '@tanstack/react-query'
import { formatDateTime, formatDecimals } from '@/core/format'
import { pollEvery } from '@/core/net/polling'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { inventoryQueries } from '@/store/stock/inventoryQueries'
import type { ProductionBatch } from '@/store/stock/inventoryRecords'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { QuietLine } from '@/ui/TitledCard'
import { withUnit } from '../inventory/quantities'

/**
 * Defined once outside the component, so the columns stay the same objects through the renders
 * that polling causes.
 */
const COLUMNS: Column<ProductionBatch>[] = [
  {
    title: 'Fecha',
    // Takes the latest stage that has a time: completion, else start, else creation.
    cell: (batch) =>
      formatDateTime(batch.completed_at || batch.started_at || batch.created_at) || '-',
  },
  { title: 'Receta', cell: (batch) => batch.recipe_name || '-' },
  { title: 'Producto destino', cell: (batch) => batch.target_product_name || 'N/A' },
  {
    title: 'Cantidad',
    isNumber: true,
    isMain: true,
    // A missing or zero actual quantity gives way to the planned one: with 20 planned, the cell
    // shows 20 until an actual 18 is noted.
    cell: (batch) =>
      withUnit(toNumber(batch.actual_quantity) || batch.planned_quantity, batch.unit),
  },
  {
    title: 'Costo total USD',
    isNumber: true,
    cell: (batch) => formatDecimals(batch.total_cost_usdt, 4),
  },
  { title: 'Estado', cell: (batch) => batch.status },
]

export function BatchHistory({ storeId }: { storeId: WireId }) {
  // A batch noted on another phone must show up here, or staff would note it twice: none can be taken back.
  const refetchInterval = pollEvery(60_000)
  // The interval is added to a copy of the shared query options, so other users of the same query
  // don't start polling through it.
  const read = useQuery({ ...inventoryQueries.batches(storeId), refetchInterval })
  return (
    <DataTable
      isShort
      label="Lotes de producción"
      read={read}
      skeleton={<QuietLine>Cargando lotes de producción...</QuietLine>}
      failure="No pudimos cargar los lotes de producción"
      empty={
        <QuietLine>
          Aún no has ejecutado lotes de producción. Cuando ejecutes uno, verás aquí el historial.
        </QuietLine>
      }
      columns={COLUMNS}
      keyOf={({ id }) => id}
    />
  )
}
