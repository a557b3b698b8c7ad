/*
 * Decides from the role alone which stores a user manages or sells in, and turns a requested
 * target into a path when one store fits.
 */
import { paths } from '@/core/links/paths'
import type { StoreStaffEntry } from '@/store/people/staffMemberships'

export const manages = ({ role }: StoreStaffEntry) => ['owner', 'admin', 'manager'].includes(role)
export const sells = (entry: StoreStaffEntry) => manages(entry) || entry.role === 'seller'

/** Where the green button leads, if there is only one store for it. */
export function shortcutOf(target: string | null, entries: StoreStaffEntry[]): string | null {
  if (target !== 'pos' && target !== 'store_dashboard') return null
  const [only, another] = entries.filter(target === 'pos' ? sells : manages)
  // Two matches are as useless as none, since the user has to choose; a store without a slug has
  // no path.
  if (!only?.store_slug || another) return null
  return target === 'pos' ? paths.pos(only.store_slug) : paths.dashboard(only.store_slug)
}
