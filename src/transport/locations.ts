import { mapPointLink, placeNameFromMapLink } from './mapLinks'
import { type LoosePoint, pointInText, toPoint, validPoint } from './points'
import type { LatLng, TransportLocation, TransportRequest } from './records'
import { requesterOf } from './riders'

type Place = TransportLocation | null | undefined

const WEB_LINK = /https?:\/\/\S+/i

export function buildTransportLocation(text: string, point: LoosePoint): TransportLocation {
  const coords = toPoint(point) ?? pointInText(text)
  return { label: text, address: text, ...(coords && { coords }) }
}

/** The text of a place that locates it best. */
export const surestText = (place: Place): string =>
  place?.link?.trim() || place?.address?.trim() || place?.label?.trim() || ''

export const locationCoords = (place: Place): LatLng | null =>
  validPoint(place?.coords) ?? validPoint(place) ?? pointInText(surestText(place))

/** Where a request begins and ends: by its places, or by its route if they have no points. */
export function tripEnds({
  from_location,
  to_location,
  route_snapshot,
}: Pick<TransportRequest, 'from_location' | 'to_location' | 'route_snapshot'>) {
  return {
    from: locationCoords(from_location) ?? validPoint(route_snapshot?.from),
    to: locationCoords(to_location) ?? validPoint(route_snapshot?.to),
  }
}

/** What a place is called on screen. */
export function locationLabel(place: Place, fallback?: string | null): string {
  const [label, address, link, otherwise = ''] = [
    place?.label,
    place?.address,
    place?.link,
    fallback,
  ].map((text) => text?.trim())
  if (label) return label
  // A place that the device has found has a link in its address, and often floor and phone beside it.
  const words = address?.replace(WEB_LINK, '').trim()
  if (words) return words
  if (link) return placeNameFromMapLink(link) || otherwise || 'Ubicación'
  const point = locationCoords(place)
  return otherwise || (point ? `${point.lat}, ${point.lng}` : '')
}

/** The origin's name for a passenger who stands there. Drivers get another: "here" tells them nothing. */
export const HERE = 'Mi ubicación actual'

/** The name of one end of a request, for the person who sees it. */
export function endLabel(
  request: TransportRequest,
  end: 'from' | 'to',
  viewerId: string | undefined,
): string {
  const { requester_user_id, store_name } = request
  const label = locationLabel(request[`${end}_location`], end === 'from' ? store_name : null)
  const requester = requesterOf(request)
  return label === HERE && requester && requester_user_id !== viewerId
    ? `Ubicación de ${requester}`
    : label
}

/** The address that opens a place in the map service. */
export function locationLink(place: Place, known?: LatLng | null): string | null {
  const point = known ?? locationCoords(place)
  const [link] = WEB_LINK.exec(`${place?.link ?? ''} ${place?.address ?? ''}`) ?? []
  return link ?? (point && mapPointLink(point))
}
