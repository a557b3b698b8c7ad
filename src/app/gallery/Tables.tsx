/*
 * Renders two tables over generated orders: a large one with search, filters, row actions and
 * selection, and a small one with a short page limit. Both share the columns and the row key. Each
 * has its own list state, which holds the filters or the limit and is passed to its table.
 */
import { Ellipsis, Printer } from 'lucide-react'
import { useState } from 'react'
import { isInRange } from '@/core/dates/dayRange'
import { DayRangeChoice } from '@/core/dates/DayRangeChoice'
import { countOf, formatDateTime, formatInvoiceNumber, formatUsd } from '@/core/format'
import { useListAddress } from '@/core/links/useListAddress'
import { searchIn } from '@/core/search'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { SearchField } from '@/ui/fields/SearchField'
import { IconButton } from '@/ui/IconButton'
import { type Column, DataTable, type RowKey } from '@/ui/lists/DataTable'
import { FilterChoice } from '@/ui/lists/FilterChoice'
import { atHand } from '@/ui/lists/Loaded'
import { Menu } from '@/ui/overlays/Menu'
import { toast } from '@/ui/overlays/toast'

/**
 * Seven names and nine surnames share no factor, so the pairs repeat only after 7 × 9 = 63 orders.
 */
const NAMES = ['María', 'José', 'Ana', 'Óscar', 'Carla', 'Pedro', 'Yelitza']
const SURNAMES = ['Pérez', 'Luna', 'Rivas', 'Gil', 'Soto', 'Mata', 'Núñez', 'Rondón', 'Díaz']
const TONES = { Preparando: 'accent', Listo: 'good', Anulado: 'bad' } as const
/**
 * Object.keys returns plain strings, hence the cast. The order is that of the tones above, and
 * both the samples and the filter use it.
 */
const STATES = Object.keys(TONES) as (keyof typeof TONES)[]

/**
 * Computed from the index, so invoices, customers, totals and states are the same at every load;
 * the dates count back from now, an hour per order. The first totals are 16.80, 95.99 and 75.11:
 * for index 2, 17518 % 10007 = 7511, divided by 100. The states run 0, 1, 2, 0, 1 in every five
 * orders, so "Anulado" is rarer than the others.
 */
const ORDERS = Array.from({ length: 10_000 }, (_, index) => ({
  invoice: `#${formatInvoiceNumber(10_000 - index)}`,
  customer: `${NAMES[index % NAMES.length]} ${SURNAMES[index % SURNAMES.length]}`,
  total: ((index * 7919 + 1680) % 10_007) / 100,
  state: STATES[(index % 5) % STATES.length]!,
  at: Date.now() - index * 3_600_000,
}))
type Order = (typeof ORDERS)[number]
/**
 * More than the limit of 5 set below, so they don't fit on one page.
 */
const FEW_ORDERS = ORDERS.slice(0, 12)

const COLUMNS: Column<Order>[] = [
  { title: 'Factura', cell: ({ invoice }) => invoice, sortBy: ({ invoice }) => invoice },
  { title: 'Cliente', cell: ({ customer }) => customer, sortBy: ({ customer }) => customer },
  {
    title: 'Total',
    isNumber: true,
    isMain: true,
    cell: ({ total }) => formatUsd(total),
    // Sorts by the number, since formatted text would put 100 before 16.
    sortBy: ({ total }) => total,
    // Adds the raw totals and formats once at the end. Without orders the sum is 0.
    sum: (orders) => formatUsd(orders.reduce((sum, { total }) => sum + total, 0)),
  },
  { title: 'Estado', cell: ({ state }) => <Badge tone={TONES[state]}>{state}</Badge> },
  { title: 'Fecha', cell: ({ at }) => formatDateTime(at), sortBy: ({ at }) => at },
]
/**
 * Each invoice number occurs once, so it can identify a row in the selection too.
 */
const keyOf = ({ invoice }: Order) => invoice
/**
 * Built once for the module; given a query, it returns the test for a single order.
 */
const orderSearch = searchIn(({ invoice, customer }: Order) => [invoice, customer])

/**
 * An order is kept if it passes the search, the state and the day range together. An empty state
 * lets every order through.
 */
function ManyOrders() {
  // The keys here are the names that the search and state fields bind to. The two ends of the day
  // range change together, through setFilters.
  const list = useListAddress('orders', { filters: { q: '', state: '', from: '', to: '' } })
  const { filters } = list
  // Holds row keys, not orders, apart from the filters. The export button counts this whole set.
  const [selected, setSelected] = useState(new Set<RowKey>())
  // Prepared once per render, so that the query isn't processed again for each of the 10,000
  // orders.
  const isFound = orderSearch(filters.q)
  return (
    <>
      <div className="flex flex-wrap gap-2">
        <SearchField
          label="Buscar pedidos"
          placeholder="Factura o cliente"
          className="grow basis-60"
          {...list.filter('q')}
        />
        <FilterChoice
          label="Estado"
          options={STATES.map((value) => ({ value, label: value }))}
          {...list.filter('state')}
        />
        <DayRangeChoice value={filters} onChange={list.setFilters} />
        {list.isFiltered && (
          <Button look="plain" size="small" onClick={list.clearFilters}>
            Limpiar
          </Button>
        )}
      </div>
      <DataTable
        label="Pedidos"
        read={atHand(ORDERS)}
        list={list}
        columns={COLUMNS}
        keyOf={keyOf}
        keeps={(order) =>
          isFound(order) &&
          (!filters.state || order.state === filters.state) &&
          isInRange(order.at, filters)
        }
        empty="Aún no hay pedidos."
        onOpen={({ invoice }) => toast(`Abrir ${invoice}`)}
        actions={({ invoice }) => (
          <Menu
            trigger={<IconButton isPlain label={`Acciones de ${invoice}`} icon={<Ellipsis />} />}
            items={[
              {
                label: 'Imprimir',
                icon: <Printer />,
                onSelect: () => toast(`Imprimir ${invoice}`),
              },
            ]}
          />
        )}
        selection={{
          keys: selected,
          onChange: setSelected,
          actions: (
            <Button
              look="quiet"
              size="small"
              onClick={() => toast(countOf(selected.size, 'pedido'))}
            >
              Exportar
            </Button>
          ),
        }}
      />
    </>
  )
}

export function Tables() {
  // Needs a name other than "orders", so that the two lists on this screen stay apart.
  const pages = useListAddress('latest', { limit: 5 })
  return (
    <Section title="Tablas">
      <ManyOrders />
      <DataTable
        label="Últimas ventas"
        read={atHand(FEW_ORDERS)}
        list={pages}
        columns={COLUMNS}
        keyOf={keyOf}
        empty="Aún no hay ventas."
      />
    </Section>
  )
}
