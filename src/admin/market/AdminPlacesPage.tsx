import { useQuery } from '@tanstack/react-query'
import { formatDate } from '@/core/format'
import { useListAddress } from '@/core/links/useListAddress'
import { lazyPart } from '@/core/screens/lazyPart'
import { MarketGroups } from './MarketGroups'
import { placesQuery } from './queries'

const PlaceEditorModal = lazyPart(() =>
  import('./PlaceEditorModal').then((m) => m.PlaceEditorModal),
)

/** The shopping centres, fairs and events to which stores belong. */
export function AdminPlacesPage() {
  const list = useListAddress('places', { filters: { search: '' } })
  const places = placesQuery(list.filters.search)
  return (
    <MarketGroups
      title="Lugares"
      newOne="Crear lugar"
      search={list.filter('search')}
      groups={useQuery(places)}
      failure="No pudimos cargar los lugares"
      empty="No hay lugares configurados."
      factsOf={({ place_type, status, location, event_end_date: end }) => [
        place_type.toUpperCase(),
        `Estado: ${status ?? 'active'}`,
        location?.city && `Ciudad: ${location.city}`,
        end && `Finaliza: ${formatDate(end)}`,
      ]}
      editor={(control, place) => <PlaceEditorModal {...control} item={place} list={places} />}
    />
  )
}
