import { sitePath } from '@/core/links/sitePaths'
import { parseUrl } from '@/core/parseUrl'
import { PUBLIC_WEB_ORIGIN } from '@/core/settings'

/**
 * An address of this site as a path, whether it names the public site or the host that only exists
 * inside the Android application; null for any other.
 */
export function ownPath(address: string): string | null {
  const url = parseUrl(address, window.location.href)
  if (!url) return null
  const withWww = PUBLIC_WEB_ORIGIN.replace('://', '://www.')
  const isOurs = [window.location.origin, PUBLIC_WEB_ORIGIN, withWww].includes(url.origin)
  return isOurs ? sitePath(url.pathname + url.search + url.hash) : null
}

/** Leads to a page from outside the router, which hears of it as of a step in the history. */
export function goTo(path: string, isRedirect = false): void {
  const { history } = window
  const place: number = history.state?.idx ?? 0
  const state = { idx: isRedirect ? place : place + 1, key: Math.random().toString(36).slice(2) }
  if (isRedirect) history.replaceState(state, '', path)
  else history.pushState(state, '', path)
  // Refused where typed work would be lost.
  if (history.state?.key !== state.key) return
  window.dispatchEvent(new PopStateEvent('popstate', { state }))
  window.scrollTo(0, 0)
}
