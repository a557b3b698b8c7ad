/*
 * Signs the user in from the link with which Google's page returns to the Android app. The link's
 * token and user record are read first, then checked against a pending renewal, and only then
 * stored. A plain sign-in goes on to another page; a renewal leaves the user where they are.
 */
import { useEffect, useEffectEvent } from 'react'
import { toast } from '@/ui/toast'
import { isNativeShell } from '../environment'
import { logFailure } from '../failures'
import { decodeGoogleUser, notTheRenewed, readGoogleReturn } from '../googleReturn'
import { pendingRenewal } from '../session/expiry'
import type { PersistSession } from '../session/signIn'
import { idOf, tabUserId } from '../session/storedSession'
import { sitePath } from '../sitePaths'
import { onAppLink } from './nativeStart'

/** Inside the Android shell: takes over the session with which Google's page opens the app. */
export function useGoogleAppLink(persistSession: PersistSession): void {
  const handleAppLink = useEffectEvent((address: string) => {
    try {
      const params = readGoogleReturn(address)
      const token = params?.get('token')
      const record = params?.get('user')
      // A link without a token or a user record is ignored silently, since other links may open
      // the app too.
      if (!params || !token || !record) return
      const user = decodeGoogleUser(record)
      // Read before the session is stored, because the answer is needed again afterwards.
      const isRenewal = pendingRenewal() !== undefined
      // A renewal must bring back the user of this tab. Another account is refused before anything
      // is stored.
      if (isRenewal && idOf(user) !== tabUserId()) {
        toast.error(notTheRenewed(user), { duration: 15_000 })
        return
      }
      persistSession(token, user)
      // Who signed in again at a payment stays there, with all that was typed.
      if (isRenewal) return
      toast.success('¡Bienvenido a TARVOQOR!')
      // Without a usable `next`, the user lands in the lobby.
      window.location.assign(sitePath(params.get('next')) ?? '/lobby')
    } catch (error) {
      logFailure('Google:', error)
      toast.error('Error al procesar el inicio de sesión con Google')
    }
  })

  // The effect runs once, yet the handler sees the latest `persistSession`, because it is an
  // effect event. What `onAppLink` returns serves as the cleanup.
  useEffect(() => (isNativeShell ? onAppLink((address) => handleAppLink(address)) : undefined), [])
}
