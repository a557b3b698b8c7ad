import { atName, withAside } from '@/core/format'
import type { AdminUserRow } from '../userRecords'

export const nameOf = ({ display_name, username }: AdminUserRow) =>
  display_name || username || 'Usuario'

/** The name with the username, where rights are given: two users may have the same name. */
export const fullNameOf = (user: AdminUserRow) =>
  user.display_name ? withAside(user.display_name, atName(user.username)) : nameOf(user)
