import { endPush } from '@/core/device/endPush'
import { baseOrigin } from '@/core/environment'
import { isTokenError, logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { pause } from '@/core/pause'
import { toast } from '@/ui/overlays/toast'
import { giveUpThePage } from '@/ui/overlays/unsavedWork'
import { forgetExpiry } from '../expiry'
import { handOver } from '../handover'
import { followStoredSession } from '../otherTabs'
import {
  adoptStoredSession,
  clearStoredSession,
  forgetDrafts,
  idOf,
  isOwnSession,
  ownToken,
  storeSession,
  tabUserId,
} from '../storedSession'
import { forgetAccount, forgetToken, readOpenAccounts, type SavedAccount } from './savedAccounts'

/** How long a sign-out may take: it must not fail on a shared phone because the network hangs. */
const SIGN_OUT_PATIENCE_MS = 5000
const PUSH_PATIENCE_MS = 3000
const SWITCH_PATIENCE_MS = 15_000
const LOGOUT = '/api/auth/logout'

/** Calls the back end for another account; `http` speaks for the present session only. */
export const callAs = (
  token: string,
  method: 'GET' | 'POST',
  path: string,
  patience = SWITCH_PATIENCE_MS,
) =>
  fetch(baseOrigin + path, {
    method,
    headers: { Authorization: `Bearer ${token}` },
    credentials: 'omit',
    signal: AbortSignal.timeout(patience),
  })

const endSessionOf = ({ token }: SavedAccount) =>
  callAs(token!, 'POST', LOGOUT, SIGN_OUT_PATIENCE_MS)

/**
 * Ends this account's session on the device, and those of `others`, whatever the back end answers.
 */
export async function signOut(others: SavedAccount[]): Promise<void> {
  const token = ownToken()
  let isForgotten = false
  // Only once: the next user may sign in on this very page before the calls below have ended.
  const forget = () => {
    if (!isForgotten) forgetSession()
    isForgotten = true
  }
  // A hidden page may be closed without notice, so hiding it forgets the session at once.
  document.addEventListener('visibilitychange', forget)
  for (const id of [tabUserId(), ...others.map(idOf)]) forgetToken(id)
  // Awaited, or the phone's next user would get this one's notifications.
  if (isOwnSession()) {
    await handOver()
    await Promise.race([endPush(), pause(PUSH_PATIENCE_MS)])
  }
  const signal = AbortSignal.timeout(SIGN_OUT_PATIENCE_MS)
  const headers = token ? { Authorization: `Bearer ${token}` } : undefined
  const endings = [http.post(LOGOUT, undefined, { signal, headers }), ...others.map(endSessionOf)]
  for (const ending of await Promise.allSettled(endings)) {
    if (ending.status === 'rejected') logFailure('Logout error:', ending.reason)
  }
  document.removeEventListener('visibilitychange', forget)
  forget()
}

/** Removes an account from the list, with its session and its unsaved work. */
export function removeAccount(id: string): void {
  const open = readOpenAccounts().find((account) => account.id === id)
  forgetAccount(id)
  forgetDrafts()
  if (open) endSessionOf(open).catch((error) => logFailure('Logout error:', error))
}

/** Removes this tab's session from the device. */
export function forgetSession(): void {
  // A user who has signed in meanwhile in another tab stays signed in.
  if (isOwnSession()) clearStoredSession()
  forgetDrafts()
  adoptStoredSession()
  forgetExpiry()
}

async function isAlive(token: string): Promise<boolean> {
  const path = `/api/roles/me?_ts=${Date.now()}`
  const answer = await callAs(token, 'GET', path)
  if (answer.ok || answer.status === 403) return answer.ok
  const { error } = (await answer.json()) as { error?: string }
  if (answer.status === 401 && isTokenError(error)) return false
  throw new Error(`GET /api/roles/me: ${answer.status}`)
}

/** With any outcome but "switched", the present session stays. A failure has been shown. */
export type SwitchOutcome = 'switched' | 'needs-sign-in' | 'failed'

export async function switchTo(account: SavedAccount): Promise<SwitchOutcome> {
  const { id, token, username, display_name, avatar_url } = account
  try {
    if (!id || !token || !(await isAlive(token))) {
      forgetToken(idOf(account))
      return 'needs-sign-in'
    }
  } catch (error) {
    logFailure('Cambio de cuenta:', error)
    toast.error('No se pudo cambiar de cuenta. Intenta de nuevo.')
    return 'failed'
  }
  if (isOwnSession()) await handOver()
  storeSession(token, { id, username, display_name: display_name || username, avatar_url })
  // The user was asked about typed work before. A "no" to the browser's own question would come too
  // late: the page would stay, but couldn't save anything.
  giveUpThePage()
  // The page reloads, and its check at the start completes the user.
  followStoredSession()
  return 'switched'
}
