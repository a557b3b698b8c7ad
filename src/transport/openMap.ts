import { safeHref } from '@/core/links/sitePaths'
import { logFailure } from '@/core/net/failures'
import { MAP_LINKS_ORIGIN } from '@/core/settings'

const NAME = 'tarvoqor-map'

/**
 * Opens a window that this page can close, but that can't lead this page elsewhere: its opener
 * is an empty frame. Browsers let no page close a window without an opener.
 */
function openPopup(url: string): (() => void) | null {
  const popup = window.open('', NAME, 'popup,width=800,height=600')
  if (!popup) return null
  const opener = document.createElement('iframe')
  opener.hidden = true
  document.body.append(opener)
  opener.contentWindow?.open('', NAME)

  // A link in the new window sends no referrer.
  const link = popup.document.createElement('a')
  link.href = url
  link.referrerPolicy = 'no-referrer'
  popup.document.body.append(link)
  link.click()
  return () => {
    popup.close()
    opener.remove()
  }
}

/** Shows a map in a small window that closes by itself. */
export function openMapWithAutoClose(address: string, delay = 3000): void {
  const url = safeHref(address)
  if (!url) return
  // Inside Telegram and the Android application this opens the device's browser.
  const openBeside = () => window.open(url, '_blank', 'noopener,noreferrer')
  try {
    const close = openPopup(url)
    if (close) setTimeout(close, delay)
    else openBeside()
  } catch (error) {
    logFailure('Error al abrir mapa:', error)
    openBeside()
  }
}

/** The map search for a text, as an address. */
export const mapSearchUrl = (text: string): string =>
  `${MAP_LINKS_ORIGIN}/maps/search/?${new URLSearchParams({ api: '1', query: text })}`

export const openLocationSearch = (text: string, delay?: number): void =>
  openMapWithAutoClose(mapSearchUrl(text), delay)
