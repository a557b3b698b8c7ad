import { HttpFailure, isTokenError, logFailure } from '../failures'
import { apiPath, http } from '../http'
import { readStored, readStoredJson, writeStored } from '../storage'
import {
  normalizeRoles,
  type ProfileAnswer,
  profileRecord,
  type User,
  type UserRecord,
} from '../user'

export function clearStoredSession(): void {
  writeStored('token', null)
  writeStored('user', null)
}

const isId = (id: unknown): id is string => Boolean(id) && id !== 'null' && id !== 'undefined'

/** Without a profile the session goes on with what is known of its user. */
async function readProfile(id: string): Promise<ProfileAnswer | undefined> {
  try {
    return await http.get<ProfileAnswer | undefined>(apiPath`/api/profile/${id}`, {
      params: { _ts: Date.now() },
      __suppress403Toast: true,
    })
  } catch (error) {
    logFailure(
      'Error fetching full profile during checkAuth, continuing with cached/roles data:',
      error,
    )
    return undefined
  }
}

/** Asks the back end whether the stored session still holds; the user it belongs to, or none. */
export async function checkStoredSession(): Promise<User | null> {
  const token = readStored('token')
  if (!token || !readStored('user')) return null
  // An answer that comes after a sign-out or another sign-in says nothing about that session.
  const isCurrent = () => readStored('token') === token
  const stored = readStoredJson<UserRecord>('user')
  try {
    const rolesAnswer = http.get<{ roles?: []; wallet_address?: string } | undefined>(
      '/api/roles/me',
      { params: { _ts: Date.now() } },
    )
    // Asked for together: on a slow network every start would else wait for two answers in turn.
    const profileAnswer = isId(stored?.id) ? readProfile(stored.id) : undefined
    const answer = await rolesAnswer
    if (!isCurrent() || !stored) return null
    if (!profileAnswer) {
      clearStoredSession()
      return null
    }
    const roles = normalizeRoles(answer?.roles ?? [])
    const walletAddress = answer?.wallet_address || stored.wallet_address || null
    const profile = await profileAnswer
    const user = profile
      ? profileRecord(profile, stored, roles, profile.wallet_address || walletAddress)
      : ({ ...stored, roles, wallet_address: walletAddress } as User)
    if (!isCurrent()) return null
    writeStored('user', user)
    return user
  } catch (error) {
    logFailure('Session validation failed:', error)
    const { status, body } = error instanceof HttpFailure ? error : {}
    if (status === 429) {
      console.warn('Rate limit alcanzado, sesión válida pero temporalmente bloqueada')
    } else if (isCurrent() && (status === 403 || (status === 401 && isTokenError(body?.error)))) {
      clearStoredSession()
    }
    return null
  }
}
