import { sameId } from '@/core/wire'
import type { User } from './user'

/** Any version has the five plain calls; the optional ones came later. */
interface TelegramWebApp {
  initData?: string
  platform?: string
  expand: () => void
  enableClosingConfirmation: () => void
  setHeaderColor: (color: string) => void
  setBackgroundColor: (color: string) => void
  ready: () => void
  disableVerticalSwipes?: () => void
  /** Shown, it takes the phone's Back, which would else ask to close everything. */
  BackButton?: { show: () => void; hide: () => void; onClick: (run: () => void) => void }
  openLink?: (url: string, options?: { try_browser?: 'chrome' }) => void
  /** For Telegram's own addresses: a browser would only send people back. */
  openTelegramLink?: (url: string) => void
}

declare global {
  interface Window {
    Telegram?: { WebApp?: TelegramWebApp }
  }
}

const BACKGROUND = '#0B0E14'

/** Telegram's object, only when the page really runs inside Telegram. */
export function telegramWebApp(): TelegramWebApp | null {
  const app = window.Telegram?.WebApp
  return app && app.platform !== 'unknown' ? app : null
}

/** The Telegram number of whoever opened the page there. */
export const telegramId = (app: TelegramWebApp): string =>
  String(JSON.parse(new URLSearchParams(app.initData).get('user') ?? '{}').id)

/**
 * Whether "Telegram" opens this account here. People change their number, and with it their Telegram:
 * the account may be linked to the one before.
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
  // A thumb that pulls a game's stick or a map down would put the whole application away.
  app.disableVerticalSwipes?.()
}
