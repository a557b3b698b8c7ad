import { useQuery } from '@tanstack/react-query'
import { formatDateTime } from '@/core/format'
import { Section } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { type Column, Table } from '@/ui/Table'
import type { RuvoReferral } from '../promoterRecords'
import { promoterQueries } from './queries'

const COLUMNS: Column<RuvoReferral>[] = [
  { title: 'Usuario', cell: ({ username }) => username },
  {
    title: 'Fecha de registro',
    isMain: true,
    cell: ({ created_at }) => formatDateTime(created_at) || '-',
  },
]

export function InvitedPeople() {
  const { data = [], isPending } = useQuery(promoterQueries.referrals)
  return (
    <Section title="Usuarios registrados">
      <Table
        label="Usuarios registrados"
        isShort
        columns={COLUMNS}
        rows={data}
        keyOf={({ id }) => id}
        empty={
          <EmptyState
            title={isPending ? 'Cargando...' : 'Aún no tienes usuarios registrados con tu link.'}
          />
        }
      />
    </Section>
  )
}
