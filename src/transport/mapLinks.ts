/*
 * Builds map links from points and reads places out of links that people paste. A name is parsed
 * here from the URL itself, while coordinates come from the back end. `resolveMapLink` wraps
 * `normalizeMapLink` and turns a failure into null; a form that shows the reason calls the
 * throwing one directly.
 */
import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { parseUrl } from '@/core/parseUrl'
import { MAP_LINKS_ORIGIN } from '@/core/settings'
import { mapSearchUrl } from './openMap'
import { holdsPair, isBarePair, pointText, validPoint } from './points'
import type { LatLng, MapLinkAnswer } from './records'

export const isWebLink = (text: string | null | undefined): boolean =>
  /^https?:\/\//i.test(text?.trim() ?? '')

/** Whether a text locates a place, as a link or a pair of numbers does. Words only name it. */
export const saysWhere = (text: string): boolean => isWebLink(text) || isBarePair(text)

export const mapPointLink = (point: LatLng): string => mapSearchUrl(pointText(point))

export function mapDirectionsLink(from?: LatLng | null, to?: LatLng | null): string | null {
  if (!from || !to) return null
  const way = { origin: pointText(from), destination: pointText(to), travelmode: 'driving' }
  return `${MAP_LINKS_ORIGIN}/maps/dir/?${new URLSearchParams({ api: '1', ...way })}`
}

const spaced = (text: string) => text.replaceAll('+', ' ')
const unlessPoint = (text: string) => (holdsPair(text) ? '' : text)

export function placeNameFromMapLink(link: string | null | undefined): string | null {
  const url = parseUrl(link?.trim() ?? '')
  if (!url) return null
  const segments = url.pathname.split('/').filter(Boolean)
  const after = (name: string) => {
    // Takes the segment behind the named one: for `/maps/place/Plaza+Venezuela` and `place` that
    // is `Plaza Venezuela`. Pluses become spaces before the decoding, so an encoded `%2B` stays a
    // plus.
    const segment = segments.includes(name) ? segments[segments.indexOf(name) + 1] : undefined
    return decodeURIComponent(spaced(segment ?? '')).trim()
  }
  const asked = spaced(url.searchParams.get('q') || url.searchParams.get('query') || '').trim()
  try {
    // A search for bare coordinates names nothing, so `unlessPoint` empties such a text and the
    // next source is tried.
    return after('place') || unlessPoint(after('search')) || unlessPoint(asked) || null
  } catch {
    // `decodeURIComponent` throws on a malformed escape such as `%zz`; the link then counts as
    // nameless.
    return null
  }
}

export interface MapLinkResolution {
  link: string
  coords: LatLng | null
  place_name: string | null
}

/** Lets the back end follow a link, which short ones need. Throws when it can't. */
export async function normalizeMapLink(link: string): Promise<MapLinkResolution> {
  const url = link.trim()
  const answer = await http.post<MapLinkAnswer | undefined>('/api/ubicacion/normalize-map-link', {
    url,
  })
  return {
    link: answer?.url?.trim() || url,
    coords: validPoint(answer?.coords),
    place_name: answer?.place_name ?? null,
  }
}

/** The same for any text. It never throws. */
export async function resolveMapLink(link: string): Promise<MapLinkResolution | null> {
  if (!isWebLink(link)) return null
  try {
    return await normalizeMapLink(link)
  } catch (error) {
    logFailure('[transportHelper] Error resolving map link:', error)
    return null
  }
}
