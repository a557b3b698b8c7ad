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

/** The tab that the address names. Any other word there, such as the wallet's, changes nothing. */
function useActiveTab(isRestaurantMode: boolean): DashboardTabId {
  const asked = useSearchParams()[0].get('tab')
  const named = DASHBOARD_TABS.find(({ id }) => id === asked)?.id
  const [held, setHeld] = useState<DashboardTabId>('overview')
  const active = named && (named !== 'kitchen' || isRestaurantMode) ? named : held
  if (active !== held) setHeld(active)
  return active
}

/** A link's `name=1` opens a dialog, once: a reload finds it closed. */
function useDialogLink(name: string, canOpen: boolean, open: () => void): void {
  const [params, setParams] = useSearchParams()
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
    wasFollowed.current = isAsked
  }, [isAsked])
}

/** It stands in the address for a reload, and is held here because another tab clears that. */
function useReportType(): Pick<Dashboard, 'reportType' | 'setReportType'> {
  const inAddress = useListAddress('reports', { filters: { type: '' } }).filter('type')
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
  const activeTab = own && !own.includes(chosenTab) ? own[0]! : chosenTab
  const reportFilter = useReportType()
  // The lobby's shortcut, and messages of the store's Fires: its wallet lies far below the figures.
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
    goToTab: (tab) => {
      void navigate(paths.dashboard(slug, tab), { replace: true })
      window.scrollTo(0, 0)
    },
    dialogs,
  }
  return { dashboard, activeTab }
}
