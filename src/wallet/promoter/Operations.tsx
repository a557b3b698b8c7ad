/*
 * Shows a promoter's earnings in two independent sections: totals by type of operation, and a
 * table of single operations. Each section runs its own query and has its own texts for a failed
 * or an empty read, so one can fail while the other still shows its rows.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatDateTime, formatFires } from '@/core/format'
import { Section } from '@/ui/Card'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { ListRow } from '@/ui/lists/List'
import { LoadedList, partOf } from '@/ui/lists/Loaded'
import type { RuvoOperation } from '../promoterRecords'
import { promoterQueries } from './queries'

export function CommissionsByType() {
  // An answer without `byType` counts as an empty list. The type serves as the row's key, so it
  // has to be unique within the answer.
  const summary = useQuery(promoterQueries.summary)
  return (
    <Section title="Comisiones por tipo de operación">
      <LoadedList
        label="Comisiones por tipo de operación"
        read={partOf(summary, ({ byType }) => byType ?? [])}
        failure="No pudimos leer tus comisiones"
        empty="Aún no tienes comisiones registradas."
      >
        {({ operation_type, total_ruvo_commission }) => (
          <ListRow
            key={operation_type}
            title={operation_type?.toUpperCase()}
            end={formatFires(total_ruvo_commission)}
          />
        )}
      </LoadedList>
    </Section>
  )
}

const COLUMNS: Column<RuvoOperation>[] = [
  { title: 'Fecha', cell: ({ created_at }) => formatDateTime(created_at) },
  { title: 'Tipo', cell: ({ operation_type }) => operation_type?.toUpperCase() },
  { title: 'Base', isNumber: true, cell: ({ amount_base }) => formatAmount(amount_base) },
  {
    title: 'Ruvo',
    isNumber: true,
    isMain: true,
    // The amount may be null or missing in a record, and goes to the formatter as it is.
    cell: ({ ruvo_commission_amount }) => formatFires(ruvo_commission_amount),
  },
]

export function LatestOperations() {
  // Takes no limit, unlike the list of invited people: the query asks for 20 operations and
  // nothing here loads more.
  const operations = useQuery(promoterQueries.operations)
  return (
    <Section title="Últimas operaciones">
      <DataTable
        label="Últimas operaciones"
        columns={COLUMNS}
        read={operations}
        keyOf={({ id }) => id}
        failure="No pudimos leer tus operaciones"
        empty="No hay operaciones todavía."
      />
    </Section>
  )
}
