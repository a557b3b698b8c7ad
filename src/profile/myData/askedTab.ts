import { isLinkedHere, telegramWebApp } from '@/core/session/telegram'
import type { User } from '@/core/session/user'

/** The tab of "Mis Datos" that an address asks for: see `paths.myContact` and `paths.myTelegram`. */
export function askedTab(search: string, user: User): 'contact' | 'telegram' | undefined {
  const asked = new URLSearchParams(search).get('open')
  const isLinked = telegramWebApp() ? isLinkedHere(user) : Boolean(user.tg_id)
  if (asked === 'contact' || (asked === 'telegram' && !isLinked)) return asked
}
