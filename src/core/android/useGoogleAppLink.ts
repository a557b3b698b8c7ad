import { useEffect, useEffectEvent } from 'react'
import { toast } from '@/ui/toast'
import { isNativeShell } from '../environment'
import { logFailure } from '../failures'
import { decodeGoogleUser, readGoogleReturn } from '../googleReturn'
import { pendingRenewal } from '../session/expiry'
import type { PersistSession } from '../session/signIn'
import { tabUserId } from '../session/storedSession'
import { sitePath } from '../sitePaths'
import { onAppLink } from './nativeStart'

/** Inside the Android shell: takes over the session with which Google's page opens the app. */
export function useGoogleAppLink(persistSession: PersistSession): void {
  const handleAppLink = useEffectEvent((address: string) => {
    try {
      const params = readGoogleReturn(address)
      const token = params?.get('token')
      const record = params?.get('user')
      if (!params || !token || !record) return
      const user = decodeGoogleUser(record)
      const isRenewal = pendingRenewal() && user.id === tabUserId()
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
