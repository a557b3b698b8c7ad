import { useQuery } from '@tanstack/react-query'
import { useListAddress } from '@/core/links/useListAddress'
import { toNumber } from '@/core/numbers'
import { lazyPart } from '@/core/screens/lazyPart'
import { MarketGroups } from './MarketGroups'
import { franchisesQuery } from './queries'

const FranchiseEditorModal = lazyPart(() =>
  import('./FranchiseEditorModal').then((m) => m.FranchiseEditorModal),
)

/** The brands whose branches the market shows together. */
export function AdminFranchisesPage() {
  const list = useListAddress('franchises', { filters: { search: '' } })
  const franchises = franchisesQuery(list.filters.search)
  return (
    <MarketGroups
      title="Franquicias"
      newOne="Crear franquicia"
      search={list.filter('search')}
      groups={useQuery(franchises)}
      failure="No pudimos cargar las franquicias"
      empty="No hay franquicias configuradas."
      factsOf={({ status, store_count }) => [
        `Estado: ${status ?? 'active'}`,
        `Sucursales: ${toNumber(store_count)}`,
      ]}
      editor={(control, franchise) => (
        <FranchiseEditorModal {...control} item={franchise} list={franchises} />
      )}
    />
  )
}
