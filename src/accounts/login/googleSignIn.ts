import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useSearchParams } from 'react-router'
import { toast } from '@/ui/toast'
import { isNativeShell } from '@/core/environment'
import { logFailure } from '@/core/failures'
import { decodeGoogleUser } from '@/core/googleReturn'
import { http } from '@/core/http'
import { openInAppBrowser } from '@/core/nativeShell'
import { useAuth } from '@/core/session'
import { safeHref } from '@/core/sitePaths'
import { accountQueries } from '../queries'

/** The way out to Google; the visitor comes back with a session and goes on to `next`. */
export function useGoogleSignIn(next: string, ref: string | undefined) {
  const { data: isAvailable = false } = useQuery(accountQueries.isGoogleOffered)

  const start = async () => {
    if (!isAvailable) return
    try {
      const mode = isNativeShell ? 'native' : 'web'
      const answer = await http.get<{ url?: string }>('/api/auth/google/url', {
        params: { mode, next, ref },
      })
      const url = safeHref(answer.url)
      if (!url) throw new Error('no address to go to')
      if (isNativeShell) await openInAppBrowser(url)
      else window.location.assign(url)
    } catch (error) {
      logFailure('Google:', error)
      toast.error('Error al conectar con Google')
    }
  }

  return { isAvailable, start }
}

/** Takes over the session with which Google's consent page sends a visitor back. */
export function useGoogleReturn(onSignedIn: () => void): void {
  const { persistSession } = useAuth()
  const [params, setParams] = useSearchParams()

  const receive = useEffectEvent(() => {
    if (!params.has('google_callback')) return
    const token = params.get('google_token')
    const user = params.get('google_user')
    // A session must not stay in the address, where it would be shared and remembered.
    const others = [...params].filter(([name]) => !name.startsWith('google_'))
    setParams(others, { replace: true })
    if (!token || !user) return
    try {
      persistSession(token, decodeGoogleUser(user))
      onSignedIn()
    } catch (error) {
      logFailure('Google:', error)
      toast.error('Error en el login con Google')
    }
  })
  useEffect(() => receive(), [params])
}
