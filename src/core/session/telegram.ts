import { sameId } from '@/core/wire'
import type { User } from './user'

/** All versions have the five plain functions; the optional ones came later. */
interface TelegramWebApp {
  initData?: string
  platform?: string
  expand: () => void
  enableClosingConfirmation: () => void
  setHeaderColor: (color: string) => void
  setBackgroundColor: (color: string) => void
  ready: () => void
  disableVerticalSwipes?: () => void
  /** While it shows, it gets the phone's Back, which otherwise closes the whole application. */
  BackButton?: { show: () => void; hide: () => void; onClick: (run: () => void) => void }
  openLink?: (url: string, options?: { try_browser?: 'chrome' }) => void
  /** For Telegram's own addresses: a browser would only lead back to Telegram. */
  openTelegramLink?: (url: string) => void
}

declare global {
  interface Window {
    Telegram?: { WebApp?: TelegramWebApp }
  }
}

const BACKGROUND = '#0B0E14'

/** Telegram's object; null unless the page really runs inside Telegram. */
export function telegramWebApp(): TelegramWebApp | null {
  const app = window.Telegram?.WebApp
  return app && app.platform !== 'unknown' ? app : null
}

/** The Telegram id of the user who has opened the page there. */
export const telegramId = (app: TelegramWebApp): string =>
  String(JSON.parse(new URLSearchParams(app.initData).get('user') ?? '{}').id)

/**
 * Whether signing in by this Telegram opens this account. It may be linked to another one: people
 * change their number, and their Telegram with it.
 */
export function isLinkedHere({ tg_id }: Pick<User, 'tg_id'>): boolean {
  const app = telegramWebApp()
  return Boolean(app?.initData) && sameId(tg_id, telegramId(app!))
}

export function prepareTelegram(): void {
  const app = telegramWebApp()
  if (!app) return
  app.expand()
  app.enableClosingConfirmation()
  app.setHeaderColor(BACKGROUND)
  app.setBackgroundColor(BACKGROUND)
  app.ready()
  // Otherwise a thumb that pulls a game's stick or a map down would close the application.
  app.disableVerticalSwipes?.()
}
