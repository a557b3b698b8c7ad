import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatDateTime, formatFires } from '@/core/format'
import { Card, Section } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { List, ListRow } from '@/ui/List'
import { type Column, Table } from '@/ui/Table'
import type { RuvoOperation } from '../promoterRecords'
import { promoterQueries } from './queries'

export function CommissionsByType() {
  const { data, isPending } = useQuery(promoterQueries.summary)
  const types = data?.byType ?? []
  return (
    <Section title="Comisiones por tipo de operación">
      {types.length > 0 ? (
        <List label="Comisiones por tipo de operación">
          {types.map(({ operation_type, total_ruvo_commission }) => (
            <ListRow
              key={operation_type}
              title={operation_type.toUpperCase()}
              end={formatFires(total_ruvo_commission)}
            />
          ))}
        </List>
      ) : (
        <Card>
          <EmptyState title={isPending ? 'Cargando...' : 'Aún no tienes comisiones registradas.'} />
        </Card>
      )}
    </Section>
  )
}

const COLUMNS: Column<RuvoOperation>[] = [
  { title: 'Fecha', cell: ({ created_at }) => formatDateTime(created_at) },
  { title: 'Tipo', cell: ({ operation_type }) => operation_type.toUpperCase() },
  { title: 'Base', isNumber: true, cell: ({ amount_base }) => formatAmount(amount_base) },
  {
    title: 'Ruvo',
    isNumber: true,
    isMain: true,
    cell: ({ ruvo_commission_amount }) => formatFires(ruvo_commission_amount),
  },
]

export function LatestOperations() {
  const { data = [], isPending } = useQuery(promoterQueries.operations)
  return (
    <Section title="Últimas operaciones">
      <Table
        label="Últimas operaciones"
        columns={COLUMNS}
        rows={data}
        keyOf={({ id }) => id}
        empty={<EmptyState title={isPending ? 'Cargando...' : 'No hay operaciones todavía.'} />}
      />
    </Section>
  )
}
