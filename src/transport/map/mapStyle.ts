import { MAP_KEY, MAP_KEYLESS_STYLE_URL, MAP_SERVICE_ORIGIN, MAP_STYLE_URL } from '@/core/settings'

/** The address of the map's streets; empty when the settings name none. */
export function resolveMapStyleUrl(styleUrl = MAP_STYLE_URL, mapKey = MAP_KEY): string {
  if (!mapKey) return MAP_KEYLESS_STYLE_URL
  const key = encodeURIComponent(mapKey)
  const url = styleUrl.trim() || `${MAP_SERVICE_ORIGIN}/maps/streets-v2/style.json`
  if (url.includes('{key}')) return url.replace('{key}', key)
  return /[?&]key=/.test(url) ? url : `${url}${url.includes('?') ? '&' : '?'}key=${key}`
}

const SQUARE_PX = 64

/** One square of the grid that stands in for streets, so that a moving map is seen to move. */
export function gridSquare(): ImageData {
  const square = new ImageData(SQUARE_PX, SQUARE_PX)
  // A thin grey that shows on the ground of either theme.
  const line = [130, 148, 180, 56]
  for (let step = 0; step < SQUARE_PX; step++) {
    square.data.set(line, step * 4)
    square.data.set(line, step * SQUARE_PX * 4)
  }
  return square
}
