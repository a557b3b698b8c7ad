import { isLinkedHere, telegramWebApp } from '@/core/session/telegram'
import type { User } from '@/core/session/user'

/** The tab of "Mis Datos" that an address asks for, such as one made by `paths.myContact`. */
export function askedTab(search: string, user: User): 'contact' | 'kyc' | 'telegram' | undefined {
  const asked = new URLSearchParams(search).get('open')
  const isLinked = telegramWebApp() ? isLinkedHere(user) : Boolean(user.tg_id)
  if (asked === 'contact' || asked === 'kyc' || (asked === 'telegram' && !isLinked)) return asked
}
