import { isNativeShell } from './environment'
import { telegramWebApp } from './session/telegram'

/**
 * Whether the page runs inside the Android application or Telegram. They have no tabs and no second
 * window, keep no file and print nothing, and fail at all of it without a word.
 */
export const isInApp = (): boolean => isNativeShell || telegramWebApp() !== null
