import { doubtPush } from '@/core/device/endPush'
import { readStored, writeStored } from '@/core/storage'
import { createListeners } from '@/ui/listeners'
import { toast } from '@/ui/overlays/toast'
import { forgetToken } from './account/savedAccounts'
import { readLoginNote, writeLoginNote } from './loginNote'
import { staysWithoutSession } from './publicPaths'
import { adoptStoredSession, clearStoredSession, storedUser, tabUserId } from './storedSession'
import { opensBySms } from './user'

/**
 * The id of the user whose session has expired, so that other tabs can tell that from a sign-out.
 */
const EXPIRED_KEY = 'tq_expired_session'
const EXPIRED_TEXT = 'Tu sesión venció'

/**
 * The ids of the open screens on which one can sign in again without leaving; the last is on top.
 */
let spots: string[] = []
/** Exists while such a screen waits for its user to sign in again. */
let renewal: { ended: Promise<void>; end: () => void } | null = null
let expiredName: string | undefined
let onSessionExpired: (() => void) | undefined
const { watch, tell } = createListeners()
export const watchRenewal = watch

/** Set by the session provider: removes the user that the tab shows. */
export function setOnSessionExpired(hook: (() => void) | undefined): void {
  onSessionExpired = hook
}

export const pendingRenewal = () => renewal?.ended
export const askingSpot = () => (renewal ? spots.at(-1) : undefined)
export const hasExpiredElsewhere = () => readStored(EXPIRED_KEY) === tabUserId()

/** Keeps the page open if the session expires, until the returned function is called. */
export function addSpot(spot: string): () => void {
  spots = [...spots, spot]
  tell()
  return () => {
    spots = spots.filter((other) => other !== spot)
    if (renewal && spots.length === 0) leaveExpiredSession()
    tell()
  }
}

function endRenewal(): void {
  renewal?.end()
  renewal = null
  tell()
}

/**
 * Ends all notices about an expiry, because somebody has signed in, or has signed out themselves.
 */
export function forgetExpiry(): void {
  writeStored(EXPIRED_KEY, null)
  writeLoginNote(null)
  toast.dismiss(EXPIRED_TEXT)
  endRenewal()
}

/**
 * Notes the expiry for the login, also after a reload: the phone may close this page while its user
 * looks up the password.
 */
function noteExpiry(): void {
  const { pathname, search } = window.location
  writeLoginNote({ username: expiredName, returnTo: pathname + search })
}

/** Offers the login on a page that goes on for a visitor: without it, the cart would seem lost. */
function offerWayBack(): void {
  const goToLogin = () => {
    // The page's own link may have led to the login already, which would then lead back to itself.
    if (window.location.pathname === '/login') return
    noteExpiry()
    window.location.assign('/login')
  }
  toast(EXPIRED_TEXT, { duration: 30_000, action: { label: 'Entrar', onClick: goToLogin } })
}

/** Goes on as a visitor where the page allows that, else to the login, which leads back here. */
export function leaveExpiredSession({ toLogin = false } = {}): void {
  const { location } = window
  const stays = !toLogin && staysWithoutSession(location)
  if (tabUserId() !== null) {
    const returnTo = stays ? undefined : location.pathname + location.search
    writeLoginNote({ username: expiredName, returnTo })
    if (stays && location.pathname !== '/login') offerWayBack()
  }
  adoptStoredSession()
  endRenewal()
  onSessionExpired?.()
  if (!stays) location.assign('/login')
}

/** Offers the login again on a page that the phone closed while it asked for the sign-in. */
export function resumeExpiry(): void {
  const { location } = window
  // The login reads the note itself.
  if (location.pathname === '/login') return
  // Meanwhile somebody has signed in in another tab, or has signed out themselves.
  if (!readStored(EXPIRED_KEY)) return writeLoginNote(null)
  const note = readLoginNote()
  const isWhereItWas = note?.returnTo === location.pathname + location.search
  if (tabUserId() || !isWhereItWas || !staysWithoutSession(location)) return
  expiredName = note.username
  writeLoginNote({ username: expiredName })
  offerWayBack()
}

/** Called when the back end refuses this tab's token. */
export function expireSession(): void {
  if (renewal) return
  const id = tabUserId()
  if (id) {
    writeStored(EXPIRED_KEY, id)
    forgetToken(id)
    doubtPush(id)
  }
  const user = storedUser()
  expiredName = user && !opensBySms(user) ? user.username : undefined
  clearStoredSession()
  if (!id || spots.length === 0) return leaveExpiredSession()
  noteExpiry()
  let end!: () => void
  renewal = { ended: new Promise((resolve) => (end = resolve)), end }
  tell()
}
