import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useParams, useSearchParams } from 'react-router'
import { fiatQuery } from '@/core/money/fiat'
import { pollEvery } from '@/core/net/polling'
import { readAhead } from '@/core/net/readAhead'
import { useAuth } from '@/core/session/session'
import type { WireId } from '@/core/wire'
import { useRaffleQueryGuard } from '@/raffles/raffleQueryGuard'
import { dashboardAccessOf } from '@/store/dashboardAccess'
import { storeWalletQueries } from '@/store/money/storeWallet'
import { useStoreOrderLiveUpdates } from '@/store/orders/liveOrders'
import { readStoreStaff } from '@/store/people/staffPermissions'
import type { ProductCategory, Store } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { TAKES_NO_ORDERS } from '@/store/storeTraits'
import { Notice } from '@/ui/Badge'
import { EmptyState } from '@/ui/EmptyState'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'
import { DashboardHeader } from './frame/DashboardHeader'
import { SharedDialogs } from './frame/SharedDialogs'
import { TabBar } from './frame/TabBar'
import { TabContent } from './frame/TabContent'
import { DASHBOARD_TABS, tabsFor } from './frame/tabs'
import { useDashboard } from './frame/useDashboard'
import { TAB_CONTENTS } from './tabContents'

const tabOf = (search: URLSearchParams) => DASHBOARD_TABS.find(({ id }) => id === search.get('tab'))

/** Reads the store, the user's rights in it, and what the address's tab shows first. */
async function readStore(slug: string, search: URLSearchParams): Promise<void> {
  const id = (await readAhead(storeQueries.owner(slug)))?.store?.id
  const staff = await readStoreStaff(slug, id)
  // The session is still being checked, so roles of the platform don't count yet.
  if (id) await tabOf(search)?.readFirst?.(id, dashboardAccessOf([], staff))
}

export const readDashboard = (slug: string, search: URLSearchParams) =>
  Promise.all([readStore(slug, search), readAhead(fiatQuery)])

/** A store's back office: loads the store once, and shows one of its tabs at a time. */
export function StoreDashboardPage() {
  useRaffleQueryGuard()
  const { slug = '' } = useParams()
  // Read again regularly, as the page may stay open for days: otherwise it would miss a colleague's
  // changes, and undo them with the next save.
  const owned = useQuery({
    ...storeQueries.owner(slug),
    refetchOnWindowFocus: true,
    refetchInterval: pollEvery(5 * 60_000),
  })
  // The tab's code loads while the store is being read.
  const tab = tabOf(useSearchParams()[0])
  useEffect(() => TAB_CONTENTS[tab?.id ?? 'overview'].preload(), [tab])
  const { store, categories } = owned.data ?? {}
  const { user } = useAuth()
  const storeId = store?.id ?? (slug === user?.home_store_slug ? user.home_store_id : null)
  const byRoles = dashboardAccessOf(user?.roles ?? [], null)
  const readFirst = useEffectEvent((id: WireId) => tab?.readFirst?.(id, byRoles))
  useEffect(() => {
    if (storeId) readFirst(storeId)
  }, [tab, storeId])
  if (store)
    return (
      <StoreDashboard
        key={store.id}
        slug={slug}
        store={{ ...store, slug: store.slug ?? slug }}
        categories={categories ?? []}
      />
    )
  if (owned.data || hasFailed(owned)) {
    return <ReadFailure read={owned} failure="No se pudo cargar la información de la tienda." />
  }
  return <EmptyState icon={<Spinner className="size-8" />} title="Cargando panel de tienda..." />
}

function StoreDashboard(loaded: { slug: string; store: Store; categories: ProductCategory[] }) {
  const { dashboard, activeTab } = useDashboard(loaded)
  useStoreOrderLiveUpdates(dashboard.store.id)
  // Read on every tab, so that a due date isn't missed during a long day.
  const subscription = useQuery(storeWalletQueries.subscription(dashboard.store.id)).data
  const tabs = tabsFor(dashboard)
  const isAllowed = tabs.some(({ id }) => id === activeTab)
  return (
    <>
      <DashboardHeader dashboard={dashboard} />
      <div className="grid grid-cols-1 gap-4 lg:grid-cols-[auto_minmax(0,1fr)] lg:gap-6 print:block">
        <TabBar {...{ dashboard, tabs, activeTab }} />
        <div className="grid min-w-0 grid-cols-1 content-start gap-4 lg:pt-2">
          {dashboard.store.is_hidden && (
            <Notice tone="warning">
              La plataforma ocultó esta tienda: los clientes no la encuentran en el Market.
            </Notice>
          )}
          {/* Staff at the order desk may wait all day, and only "Resumen" would say why no orders come. */}
          {activeTab === 'orders' && subscription?.status === 'inactive' && (
            <Notice tone="warning">{TAKES_NO_ORDERS}</Notice>
          )}
          {isAllowed && <TabContent key={activeTab} tab={activeTab} dashboard={dashboard} />}
        </div>
      </div>
      <SharedDialogs dashboard={dashboard} />
    </>
  )
}
