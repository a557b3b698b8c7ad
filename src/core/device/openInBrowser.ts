import { isInSocialApp } from '@/core/inApp'
import { telegramWebApp } from '@/core/session/telegram'
import { openOutside } from './nativeShell'

/** An address that leaves the small browser of Instagram or Facebook for the phone's own. */
function outOfSocialApp(url: string): string {
  const [scheme, rest] = url.split(/:(.*)/s)
  const isAndroid = /android/i.test(navigator.userAgent)
  return isAndroid ? `intent:${rest}#Intent;scheme=${scheme};end` : `x-safari-${url}`
}

/**
 * Opens a page of the site in the device's own browser. Telegram on Android is asked for Chrome:
 * its own browser can't save files either.
 */
export async function openInBrowser(url: string): Promise<void> {
  const telegram = telegramWebApp()
  if (telegram?.openLink) telegram.openLink(url, { try_browser: 'chrome' })
  else if (isInSocialApp()) window.location.assign(outOfSocialApp(url))
  else await openOutside(url)
}
