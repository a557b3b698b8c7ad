import type { RoleName } from '@/core/session/user'
import type { WireId, WireNumber } from '@/core/wire'
import type { Job } from '@/store/people/jobs'

/** A user in the list of all users. */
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

/** The ways to sign in to an account. */
export type WayIn = 'email' | 'tg_id' | 'phone'

export interface ResetRequest {
  /** The only way to sign in that surely belongs to the owner. The others are removed from the account. */
  only?: WayIn
}

export interface CredentialsReset {
  success?: boolean
  /** Null for a user without e-mail and Telegram, who signs in by SMS and then chooses a password. */
  temporary_password?: string | null
}

/** A role that can be given to a user. */
export interface AvailableRole {
  id: WireId
  name: RoleName
  description?: string | null
}

export interface RolesUpdate {
  /** All roles that the user has from now on. */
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
