import { MAP_KEY, MAP_KEYLESS_STYLE_URL, MAP_SERVICE_ORIGIN, MAP_STYLE_URL } from '@/core/settings'

/** The address of the map's streets; empty when the settings name none. */
export function resolveMapStyleUrl(styleUrl = MAP_STYLE_URL, mapKey = MAP_KEY): string {
  if (!mapKey) return MAP_KEYLESS_STYLE_URL
  const key = encodeURIComponent(mapKey)
  const url = styleUrl.trim() || `${MAP_SERVICE_ORIGIN}/maps/streets-v2/style.json`
  if (url.includes('{key}')) return url.replace('{key}', key)
  return /[?&]key=/.test(url) ? url : `${url}${url.includes('?') ? '&' : '?'}key=${key}`
}
