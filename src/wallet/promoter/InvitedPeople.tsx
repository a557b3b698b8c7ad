import { useQuery } from '@tanstack/react-query'
import { formatDateTime } from '@/core/format'
import { Section } from '@/ui/Card'
import { type Column, DataTable } from '@/ui/lists/DataTable'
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
  const referrals = useQuery(promoterQueries.referrals)
  return (
    <Section title="Usuarios registrados">
      <DataTable
        label="Usuarios registrados"
        isShort
        columns={COLUMNS}
        read={referrals}
        keyOf={({ id }) => id}
        failure="No pudimos leer tus usuarios registrados"
        empty="Aún no tienes usuarios registrados con tu link."
      />
    </Section>
  )
}
