import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useSearchParams } from 'react-router'
import { openInAppBrowser } from '@/core/device/nativeShell'
import { openInBrowser } from '@/core/device/openInBrowser'
import { isNativeShell } from '@/core/environment'
import { isInSocialApp } from '@/core/inApp'
import { paths } from '@/core/links/paths'
import { safeHref } from '@/core/links/sitePaths'
import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import {
  decodeGoogleUser,
  mayTakeGoogleReturn,
  noteGoogleStart,
  notTheRenewed,
  renewedUserId,
  UNASKED_RETURN,
} from '@/core/session/googleReturn'
import { readInvite } from '@/core/session/referral'
import { useAuth } from '@/core/session/session'
import { telegramWebApp } from '@/core/session/telegram'
import { sameId } from '@/core/wire'
import { toast } from '@/ui/overlays/toast'
import { accountQueries } from '../queries'

/**
 * Google turns away whatever page another application shows. To link Telegram in the browser would be
 * refused to whoever has pressed "Telegram" before: it opens a second account by then.
 */
const sayWayInTelegram = () =>
  toast(
    'Google no deja entrar dentro de Telegram. Entra en tu navegador, ponte allí una contraseña con «Cambiar Contraseña» y entra aquí con ella.',
    {
      duration: 15_000,
      action: {
        label: 'Abrir navegador',
        onClick: () => void openInBrowser(new URL(paths.profile, window.location.href).href),
      },
    },
  )

/** Whoever came by a link goes on in their browser, which must know as well who has brought them. */
function sayWayOut(ref?: string): void {
  const page = new URL(window.location.href)
  const invite = readInvite()
  if (invite) page.searchParams.set('ruvo', invite)
  else if (ref) page.searchParams.set('ref', ref)
  toast('Google no deja entrar desde aquí. Sigue en tu navegador, o entra de otra forma.', {
    duration: 15_000,
    action: { label: 'Abrir navegador', onClick: () => void openInBrowser(page.href) },
  })
}

/** The way out to Google; the visitor comes back with a session and goes on to `next`. */
export function useGoogleSignIn(next: string, ref?: string) {
  const { data: isAvailable = false } = useQuery(accountQueries.isGoogleOffered)

  const goToGoogle = async (tab: Window | null) => {
    try {
      const mode = isNativeShell ? 'native' : 'web'
      const answer = await http.get<{ url?: string }>('/api/auth/google/url', {
        params: { mode, next, ref, ruvoToken: readInvite() },
      })
      const url = safeHref(answer.url)
      if (!url || !tab) throw new Error('no address to go to, or no tab for it')
      noteGoogleStart()
      if (isNativeShell) await openInAppBrowser(url)
      else tab.location.href = url
    } catch (error) {
      if (tab !== window) tab?.close()
      logFailure('Google:', error)
      toast.error('Error al conectar con Google')
    }
  }

  const start = async () => {
    if (!isAvailable) return
    if (telegramWebApp()) sayWayInTelegram()
    else if (isInSocialApp()) sayWayOut(ref)
    else await goToGoogle(window)
  }
  /** Leaves this page as it is; it takes the session over once the other tab has stored it. */
  const startBeside = () => {
    // Opened at the press, since a browser blocks a tab that waits for an answer first.
    const tab = isNativeShell ? window : window.open()
    if (tab && tab !== window) tab.opener = null
    return goToGoogle(tab)
  }

  return { isAvailable, start, startBeside }
}

/** Takes over the session with which Google's consent page sends a visitor back. */
export function useGoogleReturn(onSignedIn: () => void): void {
  const { persistSession } = useAuth()
  const [params, setParams] = useSearchParams()

  const receive = useEffectEvent(() => {
    if (!params.has('google_callback')) return
    const token = params.get('google_token')
    const record = params.get('google_user')
    // A session must not stay in the address, where it would be shared and remembered.
    const others = [...params].filter(([name]) => !name.startsWith('google_'))
    if (!mayTakeGoogleReturn()) {
      setParams({}, { replace: true })
      toast.error(UNASKED_RETURN, { duration: 15_000 })
      return
    }
    setParams(others, { replace: true })
    if (!token || !record) return
    try {
      const user = decodeGoogleUser(record)
      const renewed = renewedUserId(params.get('next'))
      if (renewed && !sameId(user.id, renewed)) {
        toast.error(notTheRenewed(user), { duration: 15_000 })
        return
      }
      const { username } = persistSession(token, user)
      toast.success(`Entraste como @${username}`)
      onSignedIn()
      // This tab was opened for the renewal alone; the payment waits in the one behind it.
      if (renewed) window.close()
    } catch (error) {
      logFailure('Google:', error)
      toast.error('Error en el login con Google')
    }
  })
  useEffect(() => receive(), [params])
}
