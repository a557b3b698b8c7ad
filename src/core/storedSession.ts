/*
 * Clears or re-checks the session that browser storage holds under `token` and `user`. The check
 * asks for the roles first, then for the profile, and stores the merged user, which the next check
 * starts from. Without a profile it goes on with the roles and the stored data. A null result
 * doesn't by itself mean that the session was cleared.
 */
import { HttpFailure, isTokenError, logFailure } from './failures'
import { apiPath, http } from './http'
import { readStored, readStoredJson, writeStored } from './storage'
import {
  normalizeRoles,
  type ProfileAnswer,
  profileRecord,
  type User,
  type UserRecord,
} from './user'

export function clearStoredSession(): void {
  writeStored('token', null)
  writeStored('user', null)
}

/** Asks the back end whether the stored session still holds; the user it belongs to, or none. */
export async function checkStoredSession(): Promise<User | null> {
  const token = readStored('token')
  if (!token || !readStored('user')) return null
  // An answer that comes after a sign-out or another sign-in says nothing about that session.
  const isCurrent = () => readStored('token') === token
  try {
    const answer = await http.get<{ roles?: []; wallet_address?: string } | undefined>(
      '/api/roles/me',
      { params: { _ts: Date.now() } },
    )
    if (!isCurrent()) return null
    const stored = readStoredJson<UserRecord>('user')
    if (!stored) return null
    // The texts 'null' and 'undefined' are truthy, so they need their own tests before the id goes
    // into the profile's path.
    if (!stored.id || stored.id === 'null' || stored.id === 'undefined') {
      clearStoredSession()
      return null
    }
    const roles = normalizeRoles(answer?.roles ?? [])
    const walletAddress = answer?.wallet_address || stored.wallet_address || null
    let user = { ...stored, roles, wallet_address: walletAddress } as User
    try {
      const profile = await http.get<ProfileAnswer | undefined>(
        apiPath`/api/profile/${stored.id}`,
        {
          params: { _ts: Date.now() },
        },
      )
      if (profile) {
        user = profileRecord(profile, stored, roles, profile.wallet_address || walletAddress)
      }
    } catch (error) {
      logFailure(
        'Error fetching full profile during checkAuth, continuing with cached/roles data:',
        error,
      )
    }
    // The token may have changed during the profile request too; writing now would put this user
    // beside another session's token.
    if (!isCurrent()) return null
    writeStored('user', user)
    return user
  } catch (error) {
    logFailure('Session validation failed:', error)
    const { status, body } = error instanceof HttpFailure ? error : {}
    // A 429, a 5xx or a lost network leaves token and user stored. Only a 403, or a 401 that
    // `isTokenError` confirms, clears them.
    if (status === 429) {
      console.warn('Rate limit alcanzado, sesión válida pero temporalmente bloqueada')
    } else if (isCurrent() && (status === 403 || (status === 401 && isTokenError(body?.error)))) {
      clearStoredSession()
    }
    return null
  }
}
