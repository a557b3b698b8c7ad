/*
 * Reads, writes and deletes saved places over HTTP. Rows from the back end pass through
 * `normalizeSavedLocation`, so that readers get strings for name, label and address, and a whole
 * point or null. In the other direction `saveLocation` lets `placeOf` settle the label before it
 * sends an entry. The writes don't touch the cached list under `SAVED` themselves.
 */
import { queryOptions } from '@tanstack/react-query'
import { statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { pointText, toPoint } from '../points'
import type { LatLng, SavedLocation, TransportLocation } from '../records'

const ALL = '/api/transport/saved-locations'
const pathOf = (id: WireId) => apiPath`/api/transport/saved-locations/${id}`

interface SavedRow extends Omit<SavedLocation, 'name' | 'location'> {
  name?: string | null
  location?: TransportLocation | null
}

/**
 * Label and address stand in for each other, and `||` makes an empty string count as missing. A
 * row with only the address "Calle 5" gets it as its label, too. Half a point becomes null.
 */
const normalizeSavedLocation = ({ name, location, ...row }: SavedRow): SavedLocation => ({
  ...row,
  name: name ?? '',
  location: {
    label: location?.label || location?.address || '',
    address: location?.address || location?.label || '',
    coords: toPoint(location?.coords),
  },
})

export const SAVED = sharedKey('transport-saved-locations')

export const savedLocationsQuery = (userId: string | undefined) =>
  queryOptions({
    queryKey: [...SAVED, userId],
    queryFn: async ({ signal }) => {
      try {
        const { locations } = await http.get<{ locations?: SavedRow[] }>(ALL, { signal })
        return Array.isArray(locations) ? locations.map(normalizeSavedLocation) : []
      } catch (error) {
        // With these two statuses the back end says that nothing is saved yet.
        if (statusOf(error) === 404 || statusOf(error) === 500) return []
        // Other failures must reach the query: an empty list would look as if the user had saved
        // nothing.
        throw error
      }
    },
    staleTime: 0,
  })

export interface SavedEntry {
  id?: WireId
  name: string
  label: string
  point: LatLng
}

/** The name that a saved place is chosen by, and its point. */
export type KnownPlace = Pick<SavedLocation['location'], 'label' | 'coords'>

/**
 * A blank label gives way to the point: lat 10.5 and lng -66.9 become "10.5,-66.9".
 */
export const placeOf = ({ label, point }: SavedEntry): KnownPlace => ({
  label: label.trim() || pointText(point),
  coords: point,
})

/**
 * Only an undefined id creates a place; any other id updates that one. The label is sent as the
 * address as well, so an address that differed from it isn't kept in the body.
 */
export function saveLocation(entry: SavedEntry) {
  const { id, name } = entry
  const { label, coords } = placeOf(entry)
  const body = { name: name.trim(), location: { label, address: label, coords } }
  return id === undefined ? http.post(ALL, body) : http.put(pathOf(id), body)
}

export const deleteLocation = (id: WireId) => http.delete(pathOf(id))
