import { isNativeShell } from './environment'
import { telegramWebApp } from './session/telegram'

/** Whether Instagram or Facebook shows the page: in a small browser of their own, over their application. */
export const isInSocialApp = (): boolean =>
  // What a unit test calls has no browser.
  /Instagram|FBAN|FBAV/.test(globalThis.navigator?.userAgent)

/**
 * Whether the page runs inside the Android application, Telegram or such a small browser. They have no
 * tabs and no second window, keep no file and print nothing, and fail at all of it without a word.
 */
export const isInApp = (): boolean => isNativeShell || telegramWebApp() !== null || isInSocialApp()
