import { bytesOfBase64Url } from '@/core/device/base64Url'
import { toNumber } from '@/core/numbers'
import { readStored, writeStored } from '@/core/storage'
import { storedUserId } from './storedSession'
import type { UserRecord } from './user'

/** Reads the user from the address of Google's return: base64url of UTF-8 JSON. */
export function decodeGoogleUser(text: string): UserRecord {
  const user = JSON.parse(new TextDecoder().decode(bytesOfBase64Url(text))) as UserRecord | null
  if (!user?.id) throw new Error('the Google return names no user')
  return user
}

const STARTED_KEY = 'tq_google_started'
const RETURN_WITHIN_MS = 15 * 60_000

/** All tabs share this note: a renewal opens Google in a tab of its own. */
export const noteGoogleStart = () => writeStored(STARTED_KEY, Date.now())

/**
 * Whether a return from Google may sign in its account; to be asked once for each. Anybody can
 * write such a link, and it must not move a signed-in user to the writer's account.
 */
export function mayTakeGoogleReturn(): boolean {
  const startedAt = toNumber(readStored(STARTED_KEY))
  writeStored(STARTED_KEY, null)
  return storedUserId() === null || Date.now() - startedAt < RETURN_WITHIN_MS
}

const TAKEN_KEY = 'tq_google_taken'

/**
 * Whether this return was taken before: at each start, the phone gives the Android application the
 * return that had first opened it. Only the end of each token is stored, which can't sign in.
 */
export function isHeardBefore(token: string): boolean {
  const mark = token.slice(-8)
  const marks = readStored(TAKEN_KEY)?.split(' ') ?? []
  if (marks.includes(mark)) return true
  writeStored(TAKEN_KEY, [mark, ...marks].slice(0, 20).join(' '))
  return false
}

export const UNASKED_RETURN =
  'Ese enlace abre otra cuenta, y tu sesión sigue abierta. Para usar las dos, elige «Cambiar de cuenta» en tu perfil.'

/** The address to which Google returns after a renewed session; it names that session's user. */
export const renewalPath = (userId: string) => `/lobby?renewal=${encodeURIComponent(userId)}`

/** The id of the user whose session a return to `next` renews; null for an ordinary sign-in. */
export const renewedUserId = (next: string | null) =>
  new URLSearchParams(next?.split('?')[1]).get('renewal')

/**
 * Said when the user has chosen another Google account than the expired session's. With that one,
 * the waiting payment would be lost, or be offered in another user's name.
 */
export const notTheRenewed = ({ username }: UserRecord) =>
  `Esa cuenta de Google es de @${username}, no de la sesión que venció. Elige la tuya.`

/** The parameters of Google's return link; null for any other link that opened the application. */
export function readGoogleReturn(address: string): URLSearchParams | null {
  const [beforeQuery = ''] = address.split(/[?#]/)
  if (!beforeQuery.includes('/auth/google/callback')) return null
  return new URL(address).searchParams
}
