import { endPush } from '@/core/device/endPush'
import { baseOrigin } from '@/core/environment'
import { isTokenError, logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { forgetExpiry } from '../expiry'
import { followStoredSession } from '../otherTabs'
import {
  adoptStoredSession,
  clearStoredSession,
  forgetDrafts,
  idOf,
  isOwnSession,
  storeSession,
  tabUserId,
} from '../storedSession'
import { forgetToken, type SavedAccount } from './savedAccounts'

/** Nobody stays signed in on a shared phone because the network hangs. */
const SIGN_OUT_PATIENCE_MS = 5000
const SWITCH_PATIENCE_MS = 15_000

/** Ends the account's session on this device, whatever the back end says. */
export async function signOut(): Promise<void> {
  forgetToken(tabUserId() ?? '')
  // Beside the call, so that a slow push service holds nobody up.
  if (isOwnSession()) void endPush()
  try {
    const signal = AbortSignal.timeout(SIGN_OUT_PATIENCE_MS)
    await http.post('/api/auth/logout', undefined, { signal })
  } catch (error) {
    logFailure('Logout error:', error)
  }
  forgetSession()
}

/** Takes this tab's session off the device. */
export function forgetSession(): void {
  // Who signed in meanwhile in another tab stays signed in.
  if (isOwnSession()) {
    clearStoredSession()
    forgetDrafts()
  }
  adoptStoredSession()
  forgetExpiry()
}

/** Asked outside the shared client, which speaks for the present session and would end it. */
async function isAlive(token: string): Promise<boolean> {
  const answer = await fetch(`${baseOrigin}/api/roles/me?_ts=${Date.now()}`, {
    headers: { Authorization: `Bearer ${token}` },
    credentials: 'omit',
    signal: AbortSignal.timeout(SWITCH_PATIENCE_MS),
  })
  if (answer.ok || answer.status === 403) return answer.ok
  const { error } = (await answer.json()) as { error?: string }
  if (answer.status === 401 && isTokenError(error)) return false
  throw new Error(`GET /api/roles/me: ${answer.status}`)
}

/** With any outcome but the first, the present session stays. */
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
    return 'failed'
  }
  storeSession(token, { id, username, display_name: display_name || username, avatar_url })
  // The page loads anew, and its start-up check completes the user.
  followStoredSession()
  return 'switched'
}
