import { Inbox, Wallet } from 'lucide-react'
import { useState } from 'react'
import { formatUsd } from '@/core/format'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Section, Stat } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Figures } from '@/ui/Figures'
import { List, ListRow } from '@/ui/List'
import { ListSkeleton } from '@/ui/Skeleton'
import { type Column, Table } from '@/ui/Table'
import { Tabs } from '@/ui/Tabs'

const ORDERS = Array.from({ length: 40 }, (_, index) => ({
  invoice: `#${String(1284 - index).padStart(7, '0')}`,
  customer: ['María Pérez', 'José Luna', 'Ana Rivas'][index % 3],
  total: 16.8 + index,
}))
const COLUMNS: Column<(typeof ORDERS)[number]>[] = [
  { title: 'Factura', cell: ({ invoice }) => invoice },
  { title: 'Cliente', cell: ({ customer }) => customer },
  { title: 'Total', isNumber: true, isMain: true, cell: ({ total }) => formatUsd(total) },
  { title: 'Estado', cell: () => <Badge tone="good">Listo</Badge> },
]

export function Data() {
  const [tab, setTab] = useState('all')
  const [offset, setOffset] = useState(0)
  return (
    <Section title="Datos">
      <div className="grid grid-cols-2 gap-3 sm:grid-cols-4">
        <Stat label="Ventas de hoy" value="$1.284,50" note="42 órdenes" />
        <Stat label="Pedidos" value="42" />
      </div>
      <Figures
        figures={[
          { label: 'Comisión', value: '5,00 🔥' },
          { label: 'Total', value: '105,00 🔥', isTotal: true },
        ]}
      />
      <List>
        <ListRow
          icon={<Wallet />}
          title="Transferencia recibida"
          note="Hoy, 10:42"
          end={<span className="text-good">+250,00</span>}
          endNote="Saldo 1.250,00"
        />
        <ListRow icon={<Avatar name="Luis" />} title="Luis Gil" note="@luis" onPress={() => {}} />
      </List>
      <Tabs
        label="Pedidos"
        value={tab}
        onChange={setTab}
        tabs={[
          { value: 'all', label: 'Todos' },
          { value: 'open', label: 'Abiertos' },
        ]}
      >
        <Table
          label="Pedidos"
          rows={tab === 'all' ? ORDERS.slice(offset, offset + 5) : []}
          keyOf={({ invoice }) => invoice}
          columns={COLUMNS}
          empty={<EmptyState icon={<Inbox />} title="No hay pedidos abiertos" />}
          paging={{ offset, limit: 5, total: tab === 'all' ? 40 : 0, onOffset: setOffset }}
        />
      </Tabs>
      <ListSkeleton rows={2} />
    </Section>
  )
}
