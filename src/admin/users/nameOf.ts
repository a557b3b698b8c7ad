import { atName, withAside } from '@/core/format'
import type { AdminUserRow } from '../userRecords'

export const nameOf = ({ display_name, username }: AdminUserRow) =>
  display_name || username || 'Usuario'

/** Where somebody is given a right: a namesake may stand beside them in the list. */
export const fullNameOf = (user: AdminUserRow) =>
  user.display_name ? withAside(user.display_name, atName(user.username)) : nameOf(user)
