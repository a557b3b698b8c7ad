/*
 * Lists the people who registered with the promoter's link, beside a button that asks for a longer
 * list. The limit held in state is part of the query's key, so raising it starts another query,
 * whose state feeds both the table and the button.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatDateTime } from '@/core/format'
import { Section } from '@/ui/Card'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { EarlierButton } from '@/ui/lists/EarlierButton'
import type { RuvoReferral } from '../promoterRecords'
import { promoterQueries } from './queries'

/**
 * Both the first limit and the step: presses ask for the first 100 rows, then the first 150, not
 * for a separate page.
 */
const AT_ONCE = 50

const COLUMNS: Column<RuvoReferral>[] = [
  { title: 'Usuario', cell: ({ username }) => username },
  {
    title: 'Fecha de registro',
    isMain: true,
    cell: ({ created_at }) => formatDateTime(created_at) || '-',
  },
]

export function InvitedPeople() {
  const [limit, setLimit] = useState(AT_ONCE)
  const referrals = useQuery(promoterQueries.referrals(limit))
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
      <EarlierButton read={referrals} limit={limit} onPress={() => setLimit(limit + AT_ONCE)} />
    </Section>
  )
}
