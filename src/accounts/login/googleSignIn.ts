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
 * Google allows no sign-in inside other applications. This names the way by a password: linking Telegram
 * in the browser is refused once "Telegram" was pressed, because that has created a second account.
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

/**
 * Leads a visitor from another application's page to their browser, with the invitation that brought them.
 */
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

/** The way to Google's sign-in. The visitor returns with a session, and goes on to `next`. */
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
  /** Signs in on another tab. This page stays as it is, and takes the session over once it is stored. */
  const startBeside = () => {
    // Opened at the press: browsers block a tab that is opened after waiting for an answer.
    const tab = isNativeShell ? window : window.open()
    if (tab && tab !== window) tab.opener = null
    return goToGoogle(tab)
  }

  return { isAvailable, start, startBeside }
}

/** Takes over the session that a visitor brings back from Google. */
export function useGoogleReturn(onSignedIn: () => void): void {
  const { persistSession } = useAuth()
  const [params, setParams] = useSearchParams()

  const receive = useEffectEvent(() => {
    if (!params.has('google_callback')) return
    const token = params.get('google_token')
    const record = params.get('google_user')
    // The session is removed from the address at once, so that nobody shares it.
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
      // This tab was only opened to sign in again: the payment waits in the other one.
      if (renewed) window.close()
    } catch (error) {
      logFailure('Google:', error)
      toast.error('Error en el login con Google')
    }
  })
  useEffect(() => receive(), [params])
}
