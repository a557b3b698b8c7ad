import { followArrival } from '@/core/device/arrivals'
import { sitePath } from '@/core/links/sitePaths'
import { logFailure } from '@/core/net/failures'
import { toast } from '@/ui/overlays/toast'
import { pendingRenewal } from '../expiry'
import {
  decodeGoogleUser,
  isHeardBefore,
  mayTakeGoogleReturn,
  notTheRenewed,
  readGoogleReturn,
  UNASKED_RETURN,
} from '../googleReturn'
import { idOf, tabUserId } from '../storedSession'
import type { PersistSession } from './signIn'

/**
 * Follows a link that opened the Android application: Google's brings a new session, any other
 * leads to its page.
 */
export function followAppLink(address: string, persistSession: PersistSession): void {
  try {
    const params = readGoogleReturn(address)
    if (!params) return followArrival(address)
    const token = params.get('token')
    const record = params.get('user')
    if (!token || !record || isHeardBefore(token)) return
    if (!mayTakeGoogleReturn()) {
      toast.error(UNASKED_RETURN, { duration: 15_000 })
      return
    }
    const user = decodeGoogleUser(record)
    const isRenewal = pendingRenewal() !== undefined
    if (isRenewal && idOf(user) !== tabUserId()) {
      toast.error(notTheRenewed(user), { duration: 15_000 })
      return
    }
    persistSession(token, user)
    // A user who signed in again during a payment stays there, with everything typed.
    if (isRenewal) return
    toast.success('¡Bienvenido a TARVOQOR!')
    window.location.assign(sitePath(params.get('next')) ?? '/lobby')
  } catch (error) {
    logFailure('Google:', error)
    toast.error('Error al procesar el inicio de sesión con Google')
  }
}
