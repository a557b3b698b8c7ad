/*
 * Sets up the shared group page for places with its texts, the facts on each card and the editor.
 * Type, city and end date may be missing; their entries are then falsy, and the cards skip them.
 */
import { formatDate } from '@/core/format'
import { lazyPart } from '@/core/screens/lazyPart'
import { MarketGroups } from './MarketGroups'

/**
 * The dynamic import keeps the editor and its picture fields out of the code loaded with the page.
 */
const PlaceEditorModal = lazyPart(() =>
  import('./PlaceEditorModal').then((m) => m.PlaceEditorModal),
)

/** The shopping centres, fairs and events to which stores belong. */
export const AdminPlacesPage = () => (
  <MarketGroups
    kind="places"
    title="Lugares"
    newOne="Crear lugar"
    failure="No pudimos cargar los lugares"
    empty="No hay lugares configurados."
    factsOf={({ place_type, status, location, event_end_date: end }) => [
      place_type?.toUpperCase(),
      `Estado: ${status ?? 'active'}`,
      location?.city && `Ciudad: ${location.city}`,
      end && `Finaliza: ${formatDate(end)}`,
    ]}
    Editor={PlaceEditorModal}
  />
)
