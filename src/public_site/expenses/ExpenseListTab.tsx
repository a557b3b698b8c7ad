/*
 * Shows the expenses as a table that a text search and four select fields narrow down. Each edit
 * makes a new filter object; applyFilter turns a deferred copy of it into the table's rows and the
 * values that each select still offers. The fields show the current filter, so for a moment they
 * can be ahead of the rows and the two figures above the table.
 */
import { SlidersHorizontal } from 'lucide-react'
import { useDeferredValue, useState } from 'react'
import { countOf, formatCount, formatUsd } from '@/core/format'
import { Button } from '@/ui/Button'
import { Stat } from '@/ui/Card'
import { Chip } from '@/ui/Chip'
import { SearchField } from '@/ui/fields/SearchField'
import { SelectField } from '@/ui/fields/SelectField'
import { DataTable } from '@/ui/lists/DataTable'
import { atHand } from '@/ui/lists/Loaded'
import { titleCased, EXPENSE_COLUMNS } from './columns'
import { totalOf } from './expenses'
import { applyFilter, type Facet, FACETS, isFiltering, NO_FILTER, withSearch } from './filter'
import { useMarketingExpenses } from './MarketingExpensesProvider'

/**
 * The table's columns follow the order in which EXPENSE_COLUMNS lists its keys.
 */
const COLUMNS = Object.values(EXPENSE_COLUMNS)

/**
 * The Record type makes the compiler ask for an entry here when a facet is added to FACETS. The
 * whole entry is spread into that facet's SelectField.
 */
const CHOICES: Record<Facet, { label: string; placeholder: string }> = {
  categoria: { label: 'Categoría', placeholder: 'Todas las categorías' },
  mes: { label: 'Mes', placeholder: 'Todos los meses' },
  ubicacion: { label: 'Ubicación', placeholder: 'Todas las ubicaciones' },
  tiendaId: { label: 'Tienda', placeholder: 'Todas las tiendas' },
}

export function ExpenseListTab() {
  const expenses = useMarketingExpenses()
  const [filter, setFilter] = useState(NO_FILTER)
  // Closing the panel leaves its choices in force; Limpiar resets them together with the search,
  // whether the panel is open or not.
  const [isPanelOpen, setIsPanelOpen] = useState(false)
  // Deferred, so that typing doesn't wait for the rows.
  const { rows, options } = applyFilter(expenses, useDeferredValue(filter))
  // An empty value stays in choices as '', which applyFilter treats like a missing choice. The
  // other choices are kept. A new search goes through withSearch instead, because it can leave the
  // choices without a matching row, and then they have to go.
  const choose = (facet: Facet, value: string) =>
    setFilter({ ...filter, choices: { ...filter.choices, [facet]: value } })
  return (
    <>
      <div className="flex flex-wrap gap-2 sm:gap-3">
        <SearchField
          label="Buscar por descripción..."
          className="grow basis-full sm:basis-0"
          value={filter.search}
          onChange={(search) => setFilter(withSearch(expenses.gastos, filter, search))}
        />
        <Chip
          isChosen={isPanelOpen}
          icon={<SlidersHorizontal />}
          onClick={() => setIsPanelOpen(!isPanelOpen)}
        >
          Filtros
        </Chip>
        <Button
          look="quiet"
          className="min-h-11! py-0!"
          disabled={!isFiltering(filter)}
          onClick={() => setFilter(NO_FILTER)}
        >
          Limpiar
        </Button>
      </div>
      {isPanelOpen && (
        <div className="grid animate-appear gap-3 sm:grid-cols-2 xl:grid-cols-4">
          {FACETS.map((facet) => (
            <SelectField
              key={facet}
              {...CHOICES[facet]}
              isLabelHidden
              options={options[facet].map((value) => ({ value, label: titleCased(value) }))}
              value={filter.choices[facet] ?? ''}
              onChange={(value) => choose(facet, value)}
            />
          ))}
        </div>
      )}
      <div className="grid grid-cols-[auto_auto] gap-2 sm:grid-cols-2 sm:gap-4">
        <Stat label="Registros filtrados" value={formatCount(rows.length)} />
        <Stat label="Total USD" value={formatUsd(totalOf(rows))} />
      </div>
      <DataTable
        label="Gastos"
        read={atHand(rows)}
        columns={COLUMNS}
        keyOf={({ id }) => id}
        isStriped
        empty="Ningún gasto coincide con tu búsqueda"
      />
      {rows.length > 0 && (
        <p role="status" className="text-center text-note text-soft">
          Mostrando {countOf(rows.length, 'registro')}
        </p>
      )}
    </>
  )
}
