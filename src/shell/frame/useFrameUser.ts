import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { hasDashboardAccess, hasPosAccess } from '@/store/people/staffRights'
import type { StoreAccess } from '../greenButtonActions'
import { frameQueries } from '../queries'

/** Who is looking at the frame: balances that stay current, and the rights in the home store. */
export function useFrameUser() {
  const { user, isAdmin, updateUser } = useAuth()
  const { data: balance } = useQuery(frameQueries.balance(user?.id))

  // Every screen reads the balances from the user, so a change must reach that record; writing
  // equal ones would render everything again for nothing.
  const adopt = useEffectEvent(() => {
    if (!user || !balance) return
    const { fires_balance, coins_balance } = balance
    const isCurrent =
      String(fires_balance) === String(user.fires_balance) &&
      String(coins_balance) === String(user.coins_balance)
    if (!isCurrent) updateUser({ ...user, fires_balance, coins_balance })
  })
  useEffect(() => adopt(), [balance])

  const homeSlug = user?.home_store_slug ?? ''
  const staff = useStoreStaff(homeSlug)
  const isPlatformStaff = isAdmin()
  const access: StoreAccess = {
    canUsePos: homeSlug !== '' && (isPlatformStaff || hasPosAccess(staff.data)),
    canUseDashboard: homeSlug !== '' && (isPlatformStaff || hasDashboardAccess(staff.data)),
  }
  return {
    user,
    homeSlug,
    access,
    isPlatformStaff,
    hasHomeStore: Boolean(user?.home_store_id || homeSlug),
    fires: toNumber(balance?.fires_balance, toNumber(user?.fires_balance)),
    coins: toNumber(balance?.coins_balance, toNumber(user?.coins_balance)),
  }
}

export type FrameUser = ReturnType<typeof useFrameUser>
