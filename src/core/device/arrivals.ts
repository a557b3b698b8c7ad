import { like, rowsOf, readKept, asText } from '@/core/kept'
import { paths } from '@/core/links/paths'
import { sitePath } from '@/core/links/sitePaths'
import { parseUrl } from '@/core/parseUrl'
import { isDialogTypedInto } from '@/core/screens/typedWork'
import { lastingDraft } from '@/core/session/lastingDraft'
import { captureInvite, captureReferral } from '@/core/session/referral'
import { PUBLIC_WEB_ORIGIN } from '@/core/settings'
import { readStored, writeStored } from '@/core/storage'
import { notePage, topLayer, watchNextPage } from '@/ui/overlays/closeRequests'
import { toast } from '@/ui/overlays/toast'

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

function keepTypedInto(uncover: () => void): void {
  if (!isDialogTypedInto()) uncover()
}

/** It may be a game that begins, or a match to accept: whoever types must have the time to read it. */
function unlessTypedInto(uncover: () => void): void {
  if (!isDialogTypedInto()) return uncover()
  toast('La página que te espera está detrás de esta ventana.', { duration: 10_000 })
}

/** Shows the page that is open already: what it waited for has come, below the chat. */
export function uncoverPage(): void {
  watchNextPage(unlessTypedInto)
  notePage()
}

/**
 * Leads to a page from outside of what is open, also a notice: nothing goes on hiding it. The router hears of
 * it as of a step in the history. False where its reader was asked, and stays to end a match or a form.
 */
export function goTo(address: string, isRedirect = false): boolean {
  // That page lies outside of the frame, which would go with all that was typed in its dialogs.
  const path = address === '/messages' ? paths.inbox : address
  const { history, location } = window
  // Whoever is called back to where they are needs no second step there: Back would seem dead.
  const isHere = path === location.pathname + location.search + location.hash
  const isInPlace = isRedirect || isHere
  const place: number = history.state?.idx ?? 0
  const state = {
    // A game's own steps lie there, too: without them it would take this for Back, and end.
    ...(isHere && history.state),
    idx: isInPlace ? place : place + 1,
    key: Math.random().toString(36).slice(2),
  }
  if (isInPlace) history.replaceState(state, '', path)
  else history.pushState(state, '', path)
  if (history.state?.key !== state.key) return false
  // No page loads that would note who has brought its reader.
  const { searchParams } = new URL(path, window.location.href)
  captureInvite(searchParams)
  captureReferral(searchParams.get('ref'))
  // A tapped notification seemed to do nothing, its page below the chat. What it opens lies above.
  const opensDialog = /[?&](open\w*=|requestId=|tab=(fires|coins)\b)/.test(path)
  watchNextPage(opensDialog ? keepTypedInto : unlessTypedInto)
  window.dispatchEvent(new PopStateEvent('popstate', { state }))
  window.scrollTo(0, 0)
  return true
}

const KEPT_FOR_MS = 15 * 60_000
const keptPlace = () => lastingDraft('place', like({ path: '' }), KEPT_FOR_MS, 'local')
/** Only a tab's own storage tells a new start from a page that loads anew. */
const STARTED = 'tq_started'
/** The link that had opened the application, whoever uses it since. */
const OPENED_BY = 'tq_opened_by'

/** From a start that went on where it was until its user leaves: a link that is opened later is no repetition. */
let isReturn = false

/**
 * The phone ends the page behind a bank's application, and it would begin at "/" again. So it goes on
 * where it was, once: a page that can't be opened must not come back for ever.
 */
export function goOnWhereItWas(): void {
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') return
    const place = new URL(window.location.href)
    // What the address had opened is closed by then, as the inbox that somebody has read.
    if (!topLayer()) place.searchParams.delete('open')
    keptPlace().write({ path: place.pathname + place.search })
    isReturn = false
  })
  const kept = keptPlace().read()
  keptPlace().write(null)
  const isStart = window.location.pathname + window.location.search === '/'
  const isNew = readStored(STARTED, 'session') === null
  writeStored(STARTED, '1', 'session')
  // Pressed once more after that visit, it is no repetition.
  if (isNew && !kept) writeStored(OPENED_BY, null)
  const path = sitePath(kept?.path)
  if (!isStart || !isNew || !kept || !path) return
  // These are where a start leads by itself.
  if (path === '/' || path === '/lobby') return
  isReturn = true
  window.history.replaceState({ idx: 0 }, '')
  window.history.pushState({ idx: 1 }, '', path)
}

/** The notifications that were followed. The phone may tell of one again days later. */
const FOLLOWED = 'tq_notifications_followed'
const MOST_KEPT = 20

function wasFollowed(id: string): boolean {
  const followed = readKept(FOLLOWED, rowsOf(asText)) ?? []
  if (followed.includes(id)) return true
  writeStored(FOLLOWED, [id, ...followed].slice(0, MOST_KEPT))
  return false
}

/**
 * Follows a link that opened the application, or a notification, which has an `id`. Started again by the
 * phone, the application also hears again of what had first opened it. A link may have been pressed once
 * more since, a notification can't.
 */
export function followArrival(address: string | undefined, id?: string): void {
  const path = address && ownPath(address)
  if (!path || (id ? wasFollowed(id) : isReturn && readStored(OPENED_BY) === address)) return
  if (!id) writeStored(OPENED_BY, address)
  // Back leads to where the phone had ended it: somebody may have paid at the bank, and not yet said so here.
  goTo(path)
}
