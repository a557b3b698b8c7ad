import { bytesOfBase64Url } from '@/core/device/base64Url'
import { toNumber } from '@/core/numbers'
import { readStored, writeStored } from '@/core/storage'
import { storedUserId } from './storedSession'
import type { UserRecord } from './user'

/** Reads the user that the Google sign-in hands back in an address: base64url of UTF-8 JSON. */
export function decodeGoogleUser(text: string): UserRecord {
  const user = JSON.parse(new TextDecoder().decode(bytesOfBase64Url(text))) as UserRecord | null
  if (!user?.id) throw new Error('the Google return names no user')
  return user
}

const STARTED_KEY = 'tq_google_started'
const RETURN_WITHIN_MS = 15 * 60_000

/** Kept for all tabs: a renewal goes to Google in one of its own. */
export const noteGoogleStart = () => writeStored(STARTED_KEY, Date.now())

/**
 * Whether a return may sign in its account, asked once for each. Anybody can write such a link, and
 * it must not lead a person who is signed in into the writer's account.
 */
export function mayTakeGoogleReturn(): boolean {
  const startedAt = toNumber(readStored(STARTED_KEY))
  writeStored(STARTED_KEY, null)
  return storedUserId() === null || Date.now() - startedAt < RETURN_WITHIN_MS
}

const TAKEN_KEY = 'tq_google_taken'

/**
 * Whenever the phone starts the Android application again, it hands it once more the return that had first
 * opened it, even after its account has signed out, or another came by Google since. The marks are too
 * short to sign in with.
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

/** Where Google sends back who renews a session: the path names whose session it is. */
export const renewalPath = (userId: string) => `/lobby?renewal=${encodeURIComponent(userId)}`

/** Whose session a return to `next` is to renew; null for an ordinary sign-in. */
export const renewedUserId = (next: string | null) =>
  new URLSearchParams(next?.split('?')[1]).get('renewal')

/** Taking that account in would throw away the payment that waits, and offer it in another name. */
export const notTheRenewed = ({ username }: UserRecord) =>
  `Esa cuenta de Google es de @${username}, no de la sesión que venció. Elige la tuya.`

/** The parameters of a Google return link; null for any other link that opened the app. */
export function readGoogleReturn(address: string): URLSearchParams | null {
  const [beforeQuery = ''] = address.split(/[?#]/)
  if (!beforeQuery.includes('/auth/google/callback')) return null
  return new URL(address).searchParams
}
