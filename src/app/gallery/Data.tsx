/*
 * Renders sample figures, a list and a tab bar from fixed text. The chosen tab is the one value
 * that changes.
 */
import { Inbox, Wallet } from 'lucide-react'
import { useState } from 'react'
import { Avatar } from '@/ui/Avatar'
import { Section, Stat } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Figures } from '@/ui/Figures'
import { List, ListRow } from '@/ui/lists/List'
import { Tabs } from '@/ui/Tabs'

/**
 * The amounts are ready-made strings, so nothing is added up: a new "Comisión" leaves "Total" at
 * 105,00. Of the two list rows, the first has no press handler and the second an empty one.
 */
export function Data() {
  // Has to equal the value of one of the tabs below. Both tabs show the same empty state.
  const [tab, setTab] = useState('all')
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
        <EmptyState icon={<Inbox />} title="No hay pedidos" />
      </Tabs>
    </Section>
  )
}
