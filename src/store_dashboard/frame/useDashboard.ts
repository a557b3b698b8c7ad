/*
 * Puts together the one object that the dashboard's tabs share, and decides which tab is open. The
 * address, the session, the staff record and the fiat rates go in. The user's rights are worked
 * out before the final tab, as they can overrule the one that was asked for, and the open tab in
 * turn counts for `isTravelStore`. The address is followed for the tab and for links that open a
 * dialog, while the report type is taken from it only at the start.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { useListAddress } from '@/core/links/useListAddress'
import { bcvRateOf, fiatQuery } from '@/core/money/fiat'
import { positive } from '@/core/numbers'
import { useDialogPile } from '@/core/screens/dialogPile'
import { useAuth } from '@/core/session/session'
import type { Dashboard, DashboardDialogs, DashboardTabId } from '@/store/dashboard'
import { dashboardAccessOf } from '@/store/dashboardAccess'
import { REPORT_TYPES } from '@/store/orders/orderStatus'
import { useStoreStaff } from '@/store/people/staffPermissions'
import type { ProductCategory, Store } from '@/store/records'
import { isRestaurant, sellsTrips } from '@/store/storeTraits'
import { DASHBOARD_TABS, ownTabsOf } from './tabs'

/** The tab that the address names. A word that names none leaves the current tab open. */
function useActiveTab(isRestaurantMode: boolean): DashboardTabId {
  const asked = useSearchParams()[0].get('tab')
  const named = DASHBOARD_TABS.find(({ id }) => id === asked)?.id
  const [held, setHeld] = useState<DashboardTabId>('overview')
  // `kitchen` counts only in restaurant mode: in another store, `?tab=kitchen` leaves the held tab
  // open, which is `overview` at the start.
  const active = named && (named !== 'kitchen' || isRestaurantMode) ? named : held
  // Set while rendering, so React renders again at once with the new value. Without the condition
  // this would never end.
  if (active !== held) setHeld(active)
  return active
}

/** Opens a dialog if the address holds `name=1`, and removes that, so that a reload doesn't open it again. */
function useDialogLink(name: string, canOpen: boolean, open: () => void): void {
  const [params, setParams] = useSearchParams()
  // If the right to open it comes only with a later render, the parameter is still in the address
  // and is followed then.
  const isAsked = canOpen && params.get(name) === '1'
  const wasFollowed = useRef(false)
  const follow = useEffectEvent(() => {
    open()
    const rest = new URLSearchParams(params)
    rest.delete(name)
    setParams(rest, { replace: true })
  })
  useEffect(() => {
    if (isAsked && !wasFollowed.current) follow()
    // Becomes false once the parameter is gone, so that a later link with the same name opens the
    // dialog again.
    wasFollowed.current = isAsked
  }, [isAsked])
}

/** The type of order in reports. The address keeps it for a reload, this state for a change of tab. */
function useReportType(): Pick<Dashboard, 'reportType' | 'setReportType'> {
  const inAddress = useListAddress('reports', { filters: { type: '' } }).filter('type')
  // Only the first render looks at the address, and a word that is no known type counts as no
  // choice.
  const [reportType, hold] = useState(
    REPORT_TYPES.find(({ value }) => value === inAddress.value)?.value,
  )
  return {
    reportType,
    setReportType(type) {
      hold(type)
      inAddress.onChange(type ?? '')
    },
  }
}

export function useDashboard({
  slug,
  store,
  categories,
}: {
  slug: string
  store: Store
  categories: ProductCategory[]
}): { dashboard: Dashboard; activeTab: DashboardTabId } {
  const navigate = useNavigate()
  const { user } = useAuth()
  const { data: staff } = useStoreStaff(slug)
  const { data: fiat } = useQuery(fiatQuery)
  const dialogs = useDialogPile<DashboardDialogs>()
  const isRestaurantMode = isRestaurant(store)
  const access = dashboardAccessOf(user?.roles ?? [], staff)
  const chosenTab = useActiveTab(isRestaurantMode)
  const own = ownTabsOf(access)
  // Somebody limited to their own tabs lands on the first of them: with `accounting` and
  // `inventory`, a chosen `overview` becomes `accounting`. The address keeps its word.
  const activeTab = own && !own.includes(chosenTab) ? own[0]! : chosenTab
  const reportFilter = useReportType()
  // Links from the lobby and from messages open these dialogs directly.
  useDialogLink('openGiftLoss', true, () => dialogs.open('giftLoss'))
  useDialogLink('openWallet', access.canOpenStoreWallet, () => dialogs.open('storeWallet'))

  const dashboard: Dashboard = {
    store,
    categories,
    access,
    isRestaurantMode,
    isTravelStore: sellsTrips(store) || activeTab === 'travel-plans',
    vesPerUsdt: bcvRateOf(fiat),
    firesPerUsdt: positive(fiat?.config?.fires_per_usdt),
    ...reportFilter,
    // Replaces the entry in the history, so that the back button leaves the dashboard instead of
    // going through the tabs.
    goToTab: (tab) => {
      void navigate(paths.dashboard(slug, tab), { replace: true })
      window.scrollTo(0, 0)
    },
    dialogs,
  }
  return { dashboard, activeTab }
}
