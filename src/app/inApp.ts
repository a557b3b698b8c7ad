import { matchRoutes } from 'react-router'
import { followArrival, goOnWhereItWas, ownPath } from '@/core/device/arrivals'
import { openInBrowser } from '@/core/device/openInBrowser'
import { baseOrigin, isNativeShell } from '@/core/environment'
import { isInSocialApp } from '@/core/inApp'
import { goTo } from '@/core/links/goTo'
import { showWayToFile } from '@/core/net/downloadFile'
import { logFailure } from '@/core/net/failures'
import { telegramWebApp } from '@/core/session/telegram'
import { hideFirstView } from '@/public_site/firstView'
import { replaceBackKey, topLayer } from '@/ui/overlays/layers'
import { framedRoutes, openRoutes } from './routeTable'

const isPage = (path: string) => matchRoutes([...openRoutes, ...framedRoutes], path) !== null

/**
 * Replaces a new window, which doesn't exist here: a page of ours opens in this one, where the user
 * is signed in, and anything else in the device's browser.
 */
function openBeside(address: string): void {
  const path = ownPath(address)
  if (path && isPage(path)) return void goTo(path)
  if (/^(blob|data):/.test(address)) return void showWayToFile(address)
  const { href, protocol, hostname } = new URL(path ?? address, baseOrigin || window.location.href)
  const telegram = telegramWebApp()
  if (!protocol.startsWith('http') || (isInSocialApp() && !path)) window.location.assign(href)
  // All remaining addresses are files of ours, or other sites.
  else if (telegram?.openTelegramLink && hostname === 't.me') telegram.openTelegramLink(href)
  else if (telegram?.openLink && !path) telegram.openLink(href)
  else void openInBrowser(href)
}

function replaceWindows(): void {
  window.open = (address) => {
    if (address) openBeside(String(address))
    return null
  }
  document.addEventListener('click', (event) => {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]')
    if (!link || event.defaultPrevented) return
    // Another site would replace the application, and with it a payment under way.
    const staysHere = !link.protocol.startsWith('http') || ownPath(link.href) !== null
    if (link.target !== '_blank' && staysHere) return
    event.preventDefault()
    openBeside(link.href)
  })
}

/** Makes Telegram's Back close the topmost layer, else go back: by itself it closes everything. */
function followTelegramsBack(): void {
  const BackButton = telegramWebApp()?.BackButton
  if (!BackButton) return
  const { history } = window
  let isCovered = false
  const update = () => {
    if (isCovered || history.state?.idx > 0) BackButton.show()
    else BackButton.hide()
  }
  const cover = (isNow: boolean) => {
    isCovered = isNow
    update()
  }
  replaceBackKey(() => {
    cover(true)
    return () => cover(false)
  })
  BackButton.onClick(() => {
    const top = topLayer()
    if (top) top.close()
    else history.back()
  })
  window.addEventListener('popstate', update)
  for (const name of ['pushState', 'replaceState'] as const) {
    const write = history[name].bind(history)
    history[name] = (...step) => {
      write(...step)
      update()
    }
  }
}

/**
 * Without this listener, the Android shell ignores Back on the first page, and nobody could leave.
 */
async function followShellsBack(): Promise<void> {
  replaceBackKey(() => () => undefined)
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', ({ canGoBack }) => {
    const top = topLayer()
    if (top) top.close()
    else if (canGoBack) window.history.back()
    else void App.minimizeApp()
  })
}

async function followNotifications(): Promise<void> {
  const { PushNotifications } = await import('@capacitor/push-notifications')
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
    followArrival(notification.data?.url, notification.id || undefined),
  )
}

/** Adapts the page to the application around it, before its first screen shows. */
export function settleIn(): void {
  replaceWindows()
  // Instagram and Facebook restore the page by themselves, and their Back closes it without asking.
  if (isInSocialApp()) return void import('@/core/device/doorstep').catch(() => undefined)
  if (isNativeShell) {
    followShellsBack().catch((error: unknown) => logFailure('Sin tecla de volver:', error))
    followNotifications().catch((error: unknown) => logFailure('Sin notificaciones:', error))
  } else {
    followTelegramsBack()
  }
  goOnWhereItWas()
  if (window.location.pathname !== '/') hideFirstView()
}
