import { logFailure } from '@/core/failures'
import { safeHref } from '@/core/sitePaths'

const SIZE = 'popup,width=800,height=600'
const STANDS_MS = 3000

/**
 * Opens a window that knows nothing of this page, yet can be closed by it. A link inside the new
 * window leads on, so that the map learns no referrer either.
 */
function openPopup(url: string): Window | null {
  const popup = window.open('', '_blank', SIZE)
  if (!popup) return null
  popup.opener = null
  const link = popup.document.createElement('a')
  link.href = url
  link.rel = 'noreferrer'
  popup.document.body.append(link)
  link.click()
  return popup
}

/** Shows a map in a small window that closes by itself: on a phone the map's own app took over. */
export function openMapWithAutoClose(address: string, delay: number = STANDS_MS): void {
  const url = safeHref(address)
  if (!url) return
  try {
    const popup = openPopup(url)
    if (popup) setTimeout(() => popup.close(), delay)
  } catch (error) {
    logFailure('Error al abrir mapa:', error)
    window.open(url, '_blank', 'noopener,noreferrer')
  }
}

/** The map's search for a text, as an address. */
export const mapSearchUrl = (text: string): string =>
  `https://www.google.com/maps/search/?${new URLSearchParams({ api: '1', query: text })}`

export const openLocationSearch = (text: string, delay?: number): void =>
  openMapWithAutoClose(mapSearchUrl(text), delay)
