import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { RAFFLE_FILTER_OPTIONS } from '../constants'
import type { RaffleMode, RaffleStatus } from '../records'
import type { RaffleList } from './useRaffleList'

const { STATUS, MODE, SORT_BY } = RAFFLE_FILTER_OPTIONS

export function Filters({ list: { filters, updateFilter, clearFilters } }: { list: RaffleList }) {
  return (
    <Card className="grid animate-appear grid-cols-2 items-end gap-3 md:grid-cols-4">
      <SelectField<RaffleStatus | ''>
        label="Estado"
        placeholder="Todos"
        options={STATUS}
        value={filters.status?.[0] ?? ''}
        onChange={(status) => updateFilter('status', status ? [status] : undefined)}
      />
      <SelectField<RaffleMode | ''>
        label="Modo"
        placeholder="Todos"
        options={MODE}
        value={filters.mode?.[0] ?? ''}
        onChange={(mode) => updateFilter('mode', mode ? [mode] : undefined)}
      />
      <SelectField
        label="Ordenar por"
        options={SORT_BY}
        value={filters.sortBy ?? 'created'}
        onChange={(sortBy) => updateFilter('sortBy', sortBy)}
      />
      <Button look="plain" onClick={clearFilters}>
        Limpiar filtros
      </Button>
    </Card>
  )
}
