import { like, rowsOf, readKept, asText } from '@/core/kept'
import { goTo } from '@/core/links/goTo'
import { sitePath } from '@/core/links/sitePaths'
import { parseUrl } from '@/core/parseUrl'
import { timedDraft } from '@/core/session/timedDraft'
import { PUBLIC_WEB_ORIGIN } from '@/core/settings'
import { readStored, writeStored } from '@/core/storage'
import { topLayer } from '@/ui/overlays/layers'

/**
 * The path of an address of this site; null for any other. The Android application's own host,
 * which exists only inside it, counts as this site.
 */
export function ownPath(address: string): string | null {
  const url = parseUrl(address, window.location.href)
  if (!url) return null
  const withWww = PUBLIC_WEB_ORIGIN.replace('://', '://www.')
  const isOurs = [window.location.origin, PUBLIC_WEB_ORIGIN, withWww].includes(url.origin)
  return isOurs ? sitePath(url.pathname + url.search + url.hash) : null
}

const KEPT_FOR_MS = 15 * 60_000
const keptPlace = () => timedDraft('place', like({ path: '' }), KEPT_FOR_MS, 'local')
/** Tells a new start from a reload: only a tab's own storage survives a reload and no start. */
const STARTED = 'tq_started'
/** The link that opened the application last, also under another account. */
const OPENED_BY = 'tq_opened_by'

/**
 * Whether this start returned to the last page, and nobody has left it since: only then a link may
 * be a repetition.
 */
let isReturn = false

/**
 * Returns to the page that was open last, because the phone ends the application behind a bank's.
 * It does so only once: a page that can't be opened must not come back forever.
 */
export function goOnWhereItWas(): void {
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') return
    const place = new URL(window.location.href)
    // The address may name a dialog that is closed by now, such as an inbox that was read.
    if (!topLayer()) place.searchParams.delete('open')
    keptPlace().write({ path: place.pathname + place.search })
    isReturn = false
  })
  const kept = keptPlace().read()
  keptPlace().write(null)
  const isStart = window.location.pathname + window.location.search === '/'
  const isNew = readStored(STARTED, 'session') === null
  writeStored(STARTED, '1', 'session')
  // A link that is pressed again later is no repetition.
  if (isNew && !kept) writeStored(OPENED_BY, null)
  const path = sitePath(kept?.path)
  if (!isStart || !isNew || !kept || !path) return
  // The application opens these pages by itself as it starts.
  if (path === '/' || path === '/lobby') return
  isReturn = true
  window.history.replaceState({ idx: 0 }, '')
  window.history.pushState({ idx: 1 }, '', path)
}

/** The ids of the notifications that were followed: the phone may report one again days later. */
const FOLLOWED = 'tq_notifications_followed'
const MOST_KEPT = 20

function wasFollowed(id: string): boolean {
  const followed = readKept(FOLLOWED, rowsOf(asText)) ?? []
  if (followed.includes(id)) return true
  writeStored(FOLLOWED, [id, ...followed].slice(0, MOST_KEPT))
  return false
}

/**
 * Follows a link that opened the application, or a notification, which has an `id`. After a restart
 * the phone reports both again: a notification is followed once, a link may be pressed again.
 */
export function followArrival(address: string | undefined, id?: string): void {
  const path = address && ownPath(address)
  if (!path || (id ? wasFollowed(id) : isReturn && readStored(OPENED_BY) === address)) return
  if (!id) writeStored(OPENED_BY, address)
  // A new step, so that Back leads to the last page: somebody may have paid at the bank, and not
  // yet reported it there.
  goTo(path)
}
