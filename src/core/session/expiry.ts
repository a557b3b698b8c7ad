import { doubtPush } from '@/core/device/endPush'
import { readStored, writeStored } from '@/core/storage'
import { createListeners } from '@/ui/listeners'
import { toast } from '@/ui/overlays/toast'
import { forgetToken } from './account/savedAccounts'
import { readLoginNote, writeLoginNote } from './loginNote'
import { staysWithoutSession } from './publicPaths'
import { adoptStoredSession, clearStoredSession, storedUser, tabUserId } from './storedSession'
import { opensBySms } from './user'

/** Names whose session ran out, so that their other tabs can tell it from a sign-out. */
const EXPIRED_KEY = 'tq_expired_session'
const EXPIRED_TEXT = 'Tu sesión venció'

/** The open screens on which one signs in again without leaving; the last is on top. */
let spots: string[] = []
/** Under way while such a screen waits for its person to sign in again. */
let renewal: { ended: Promise<void>; end: () => void } | null = null
let expiredName: string | undefined
let onSessionExpired: (() => void) | undefined
const { watch, tell } = createListeners()
export const watchRenewal = watch

/** The session provider's part: it empties the held user. */
export function setOnSessionExpired(hook: (() => void) | undefined): void {
  onSessionExpired = hook
}

export const pendingRenewal = () => renewal?.ended
export const askingSpot = () => (renewal ? spots.at(-1) : undefined)
export const hasExpiredElsewhere = () => readStored(EXPIRED_KEY) === tabUserId()

/** Keeps the page through an expiry until the returned function is called. */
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

/** Somebody signed in, or out by their own will: nothing is left to say about an expiry. */
export function forgetExpiry(): void {
  writeStored(EXPIRED_KEY, null)
  writeLoginNote(null)
  toast.dismiss(EXPIRED_TEXT)
  endRenewal()
}

/** For the login, also that of the next page: a phone may drop this one while they look up their password. */
function noteExpiry(): void {
  const { pathname, search } = window.location
  writeLoginNote({ username: expiredName, returnTo: pathname + search })
}

/** A page that goes on without its person says so, or their cart would look lost. */
function offerWayBack(): void {
  const goToLogin = () => {
    // They may have gone there by the page's own link: the login would lead back to itself.
    if (window.location.pathname === '/login') return
    noteExpiry()
    window.location.assign('/login')
  }
  toast(EXPIRED_TEXT, { duration: 30_000, action: { label: 'Entrar', onClick: goToLogin } })
}

/** Goes on as a visitor where visitors may be, else to the login, which will lead back here. */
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

/** For a page that begins without its person, as the phone dropped it while they were asked to sign in again. */
export function resumeExpiry(): void {
  const { location } = window
  // It reads the note itself.
  if (location.pathname === '/login') return
  // Somebody has signed in since, in another tab, or out by their own will.
  if (!readStored(EXPIRED_KEY)) return writeLoginNote(null)
  const note = readLoginNote()
  const isWhereItWas = note?.returnTo === location.pathname + location.search
  if (tabUserId() || !isWhereItWas || !staysWithoutSession(location)) return
  expiredName = note.username
  writeLoginNote({ username: expiredName })
  offerWayBack()
}

/** The back end no longer takes this tab's token. */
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
