/*
 * Lists the stores with what was spent on each, and narrows the list by name and location. Each
 * store is joined with its sum from getEstadisticas. DataTable gets the full list and the test for
 * rows separately, so a filter hides stores but doesn't change their amounts.
 */
import { useState } from 'react'
import { formatUsd } from '@/core/format'
import { plainText } from '@/core/search'
import { SearchField } from '@/ui/fields/SearchField'
import { SelectField } from '@/ui/fields/SelectField'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { atHand } from '@/ui/lists/Loaded'
import { titleCased } from './columns'
import { distinct, type MarketingStore } from './expenses'
import { useMarketingExpenses } from './MarketingExpensesProvider'

/**
 * MarketingStore has no usd field; the component adds it to each store before the table reads it.
 */
const COLUMNS: Column<MarketingStore & { usd: number }>[] = [
  { title: 'ID', cell: ({ id }) => id },
  { title: 'Nombre', cell: ({ nombre }) => nombre, isOffCards: true },
  { title: 'Marca', cell: ({ marca }) => marca },
  { title: 'Ubicación', cell: ({ ubicacion }) => titleCased(ubicacion) },
  { title: 'Gastos USD', cell: ({ usd }) => formatUsd(usd), isNumber: true, isMain: true },
]

export function ExpenseStoresTab() {
  const { tiendas, getEstadisticas } = useMarketingExpenses()
  const { gastosPorTienda } = getEstadisticas()
  const stores = tiendas.map((store) => ({ ...store, usd: gastosPorTienda.get(store.id) ?? 0 }))
  // distinct drops the empty location of stores whose rows name none, so '' is free to mean all
  // locations in the select.
  const locations = distinct(tiendas.map(({ ubicacion }) => ubicacion)).toSorted()
  const [search, setSearch] = useState('')
  const [location, setLocation] = useState('')
  // Both names go through plainText, so a search without accents still finds the store. The
  // location is compared exactly, because its options are taken from the same field.
  const passes = ({ nombre, ubicacion }: MarketingStore) =>
    plainText(nombre).includes(plainText(search)) && (!location || ubicacion === location)
  return (
    <>
      <div className="grid gap-3 sm:grid-cols-[1fr_16rem]">
        <SearchField label="Buscar tienda..." value={search} onChange={setSearch} />
        <SelectField
          label="Ubicación"
          isLabelHidden
          placeholder="Todas las ubicaciones"
          options={locations.map((value) => ({ value, label: titleCased(value) }))}
          value={location}
          onChange={setLocation}
        />
      </div>
      <DataTable
        label="Tiendas"
        read={atHand(stores)}
        columns={COLUMNS}
        keyOf={({ id }) => id}
        keeps={passes}
        isStriped
        empty="Aún no hay tiendas"
      />
    </>
  )
}
