/*
 * Reduces the roles of a user to lower-case names and answers what the user may do. The checks
 * build on each other: whoever passes `isMavo` passes `isAdmin`, and whoever passes `isAdmin`
 * passes `isTester`.
 */
import { DEVELOPMENT_TESTERS, OWNER_IDENTITIES } from '@/core/settings'
import type { User, WireRole } from '../user'

/**
 * A missing role or name becomes '', which `normalizeRoles` then drops.
 */
const roleName = (role: WireRole) => (typeof role === 'string' ? role : (role?.name ?? ''))

export const normalizeRoles = (roles: WireRole[]): string[] =>
  roles
    .map(roleName)
    .filter(Boolean)
    .map((name) => name.toLowerCase())

/**
 * Only the user's side is lowercased, so a name in `owners` must be lower case to match.
 */
export const isPlatformOwner = (user: User | null, owners = OWNER_IDENTITIES): boolean =>
  user !== null &&
  owners.some((owner) => owner === user.username.toLowerCase() || owner === String(user.tg_id))

/** What a user may do on the platform; a visitor has no role. */
export function roleChecks(user: User | null) {
  const hasRole = (name: string) => user?.roles.includes(name) ?? false
  const isMavo = () => hasRole('mavo') || isPlatformOwner(user)
  const isAdmin = () => hasRole('admin') || isMavo()
  const isTester = () =>
    isAdmin() ||
    hasRole('ruvo') ||
    (user !== null && DEVELOPMENT_TESTERS.includes(user.username.trim().toLowerCase()))
  return { hasRole, isMavo, isAdmin, isTester }
}
