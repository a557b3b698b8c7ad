import { isOutcomeUnknown, logFailure, statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pause } from '@/core/pause'
import { readStored } from '@/core/storage'
import { adoptStoredSession, clearStoredSession, storedUser, storeOwnUser } from '../storedSession'
import type { ProfileAnswer, User, UserRecord } from '../user'
import { normalizeRoles } from './roles'
import { profileRecord } from './userFromWire'

const SECOND_TRY_AFTER_MS = 1000

const isId = (id: unknown): id is string => Boolean(id) && id !== 'null' && id !== 'undefined'

/** The user's profile; undefined if it can't be read: the session goes on with the stored user. */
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

/** The stored user with the back end's current data; null if the record names nobody. */
async function readUser(stored: UserRecord | null): Promise<User | null> {
  const rolesAnswer = http.get<{ roles?: []; wallet_address?: string } | undefined>(
    '/api/roles/me',
    { params: { _ts: Date.now() } },
  )
  // Both are read at once, which halves the wait on a slow network.
  const profileAnswer = isId(stored?.id) ? readProfile(stored.id) : undefined
  const answer = await rolesAnswer
  if (!stored || !profileAnswer) return null
  const roles = normalizeRoles(answer?.roles ?? [])
  const walletAddress = answer?.wallet_address || stored.wallet_address || null
  const profile = await profileAnswer
  return profile
    ? profileRecord(profile, stored, roles, profile.wallet_address || walletAddress)
    : ({ ...stored, roles, wallet_address: walletAddress } as User)
}

/** Asks the back end whether the stored session is still valid; gives its user, or null. */
export async function checkStoredSession(): Promise<User | null> {
  const token = readStored('token')
  if (!token || !readStored('user')) return null
  const stored = storedUser()
  // An answer that comes after a sign-out or another sign-in doesn't concern the new session.
  const isCurrent = () => readStored('token') === token
  const discard = () => {
    if (!isCurrent()) return
    clearStoredSession()
    adoptStoredSession()
  }
  try {
    const user = await readUser(stored).catch(async (error: unknown) => {
      if (!isOutcomeUnknown(error)) throw error
      await pause(SECOND_TRY_AFTER_MS)
      if (!isCurrent()) throw error
      return readUser(stored)
    })
    if (stored && !user) discard()
    return user && storeOwnUser(user) ? user : null
  } catch (error) {
    logFailure('Session validation failed:', error)
    // `http` has already dealt with a refused token.
    if (statusOf(error) === 403) discard()
    else if (statusOf(error) === 429) {
      console.warn('Rate limit alcanzado, sesión válida pero temporalmente bloqueada')
    }
    return null
  }
}
