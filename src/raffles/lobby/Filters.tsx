/*
 * Draws the lobby's filter fields and a button that clears them. It keeps no state: values and
 * changes go through `list`.
 */
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { SelectField } from '@/ui/fields/SelectField'
import { RAFFLE_FILTER_OPTIONS } from '../constants'
import type { RaffleList } from './useRaffleList'

const { STATUS, MODE, SORT_BY } = RAFFLE_FILTER_OPTIONS

export function Filters({ list }: { list: RaffleList }) {
  // Both get an explicit `value` after the spread, which therefore wins. A status of several
  // parts, such as 'a,b', selects 'a'; an empty order shows as 'created'.
  const { status, sortBy } = list.filters
  return (
    <Card className="grid animate-appear grid-cols-2 items-end gap-3 md:grid-cols-4">
      <SelectField
        label="Estado"
        placeholder="Todos"
        options={STATUS}
        {...list.filter('status')}
        value={status.split(',')[0]!}
      />
      <SelectField label="Modo" placeholder="Todos" options={MODE} {...list.filter('mode')} />
      <SelectField
        label="Ordenar por"
        options={SORT_BY}
        {...list.filter('sortBy')}
        value={sortBy || 'created'}
      />
      <Button look="plain" onClick={list.dropFilters}>
        Limpiar filtros
      </Button>
    </Card>
  )
}
