import type { User } from '@/core/session/user'

/** The tab of "Mis Datos" that an address asks for: see `paths.myContact` and `paths.myTelegram`. */
export function askedTab(search: string, user: User): 'contact' | 'telegram' | undefined {
  const asked = new URLSearchParams(search).get('open')
  if (asked === 'contact' || (asked === 'telegram' && !user.tg_id)) return asked
}
