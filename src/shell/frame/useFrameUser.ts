/*
 * Combines the session user with their staff record in the home store to work out what they may
 * open there.
 */
import { useAuth } from '@/core/session/session'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { hasPosAccess, opensDashboard } from '@/store/people/staffRights'
import type { StoreAccess } from '../greenButtonActions'

/** The user for whom the frame is drawn, and their rights in their home store. */
export function useFrameUser() {
  const { user, isAdmin } = useAuth()
  const homeSlug = user?.home_store_slug ?? ''
  const staff = useStoreStaff(homeSlug)
  const isPlatformStaff = isAdmin()
  // Both rights need a home store slug, even for platform staff: with '' both are false.
  const access: StoreAccess = {
    canUsePos: homeSlug !== '' && (isPlatformStaff || hasPosAccess(staff.data)),
    canUseDashboard: homeSlug !== '' && (isPlatformStaff || opensDashboard(staff.data)),
  }
  // An id without a slug makes hasHomeStore true while both rights stay false.
  return {
    user,
    homeSlug,
    access,
    isPlatformStaff,
    hasHomeStore: Boolean(user?.home_store_id || homeSlug),
  }
}

export type FrameUser = ReturnType<typeof useFrameUser>
