import { isDialogTypedInto } from '@/core/screens/typedWork'
import { captureInvite, captureReferral } from '@/core/session/referral'
import { notePage, watchNextPage } from '@/ui/overlays/nextPage'
import { toast } from '@/ui/overlays/toast'
import { opensDialog, paths } from './paths'

function keepTypedInto(uncover: () => void): void {
  if (!isDialogTypedInto()) uncover()
}

/**
 * Closes the dialogs over a page, unless somebody is typing in one: a notice then says that the
 * page waits. The notice stays long, as the page may be a game that begins.
 */
function unlessTypedInto(uncover: () => void): void {
  if (!isDialogTypedInto()) return uncover()
  toast('La página que te espera está detrás de esta ventana.', { duration: 10_000 })
}

/** Shows the page below the open dialogs: what it waited for has come. */
export function uncoverPage(): void {
  watchNextPage(unlessTypedInto)
  notePage()
}

/**
 * Opens a page from outside the router, as a notification does, and closes what covers it. False
 * where the user was asked and stays, to finish a match or a form.
 */
export function goTo(address: string, isRedirect = false): boolean {
  // `/messages` has no frame, so everything typed in the frame's dialogs would be lost there.
  const path = address === '/messages' ? paths.inbox : address
  const { history, location } = window
  // A link to the page that is open adds no step: Back would seem dead.
  const isHere = path === location.pathname + location.search + location.hash
  const isInPlace = isRedirect || isHere
  const place: number = history.state?.idx ?? 0
  const state = {
    // A game keeps its own steps in the state: without them it would take this for a press of Back, and end.
    ...(isHere && history.state),
    idx: isInPlace ? place : place + 1,
    key: Math.random().toString(36).slice(2),
  }
  if (isInPlace) history.replaceState(state, '', path)
  else history.pushState(state, '', path)
  if (history.state?.key !== state.key) return false
  // No page loads here that would read the invitation from the address.
  const { searchParams } = new URL(path, window.location.href)
  captureInvite(searchParams)
  captureReferral(searchParams.get('ref'))
  // An address that opens a dialog leaves the others open: its dialog lies above them. Any other
  // page would stay hidden below them, as if the tap had done nothing.
  watchNextPage(opensDialog(path) ? keepTypedInto : unlessTypedInto)
  window.dispatchEvent(new PopStateEvent('popstate', { state }))
  window.scrollTo(0, 0)
  return true
}
