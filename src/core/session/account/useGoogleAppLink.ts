import { useEffect, useEffectEvent } from 'react'
import { onAppLink } from '@/core/device/nativeStart'
import { isNativeShell } from '@/core/environment'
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

const followLink = async (address: string) =>
  (await import('@/core/device/arrivals')).followArrival(address)

/**
 * Inside the Android shell: takes over the session with which Google's page opens the app. Any other
 * link of ours leads to its page.
 */
export function useGoogleAppLink(persistSession: PersistSession): void {
  const handleAppLink = useEffectEvent((address: string) => {
    try {
      const params = readGoogleReturn(address)
      if (!params) return void followLink(address)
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
      // Who signed in again at a payment stays there, with all that was typed.
      if (isRenewal) return
      toast.success('¡Bienvenido a TARVOQOR!')
      window.location.assign(sitePath(params.get('next')) ?? '/lobby')
    } catch (error) {
      logFailure('Google:', error)
      toast.error('Error al procesar el inicio de sesión con Google')
    }
  })

  useEffect(() => (isNativeShell ? onAppLink((address) => handleAppLink(address)) : undefined), [])
}
