import type { AdminUserRow } from '../userRecords'

export const nameOf = ({ display_name, username }: AdminUserRow) =>
  display_name || username || 'Usuario'
