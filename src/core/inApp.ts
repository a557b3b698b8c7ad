import { isNativeShell } from './environment'
import { telegramWebApp } from './session/telegram'

/** Whether the page is open in the small browser inside Instagram or Facebook. */
export const isInSocialApp = (): boolean =>
  // Unit tests have no `navigator`.
  /Instagram|FBAN|FBAV/.test(globalThis.navigator?.userAgent)

/**
 * Whether the page runs inside the Android application, Telegram, Instagram or Facebook. These have
 * no tabs and no second window, can't save files or print, and fail at all of it silently.
 */
export const isInApp = (): boolean => isNativeShell || telegramWebApp() !== null || isInSocialApp()
