import type { RoleName } from '@/core/session/user'
import type { WireId, WireNumber } from '@/core/wire'
import type { Job } from '@/store/people/jobs'

/** Somebody in the list of all users. */
export interface AdminUserRow {
  id: WireId
  username: string
  display_name?: string | null
  email?: string | null
  phone?: string | null
  tg_id?: WireId | null
  coins_balance?: WireNumber | null
  fires_balance?: WireNumber | null
  roles: string[]
}

export interface UsersAnswer {
  users?: AdminUserRow[]
  total?: WireNumber
}

/** What leads into an account. */
export type WayIn = 'email' | 'tg_id' | 'phone'

export interface ResetRequest {
  /** The one that is surely its owner's: the others are taken off the account. */
  only?: WayIn
}

export interface CredentialsReset {
  success?: boolean
  /** Null for who has neither e-mail nor Telegram: they come in by SMS, and choose one there. */
  temporary_password?: string | null
}

/** A role that may be given. */
export interface AvailableRole {
  id: WireId
  name: RoleName
  description?: string | null
}

export interface RolesUpdate {
  /** All that the user has from now on. */
  roles: string[]
  reason: string
}

export interface RolesUpdated {
  message?: string
  data?: AdminUserRow
}

export interface JobAssignment {
  user_id: WireId
  store_id: string
  role: Job
}
