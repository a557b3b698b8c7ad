/*
 * Lays out the market's front page: a product search, a row of tabs with their content, and side
 * blocks that stay the same on each tab. A tap sets the chosen tab, and a deferred copy of it
 * picks the content. The travel tab's data and code are fetched ahead, while the page already
 * shows another tab.
 */
import { usePrefetchQuery } from '@tanstack/react-query'
import { useDeferredValue, useEffect, useState } from 'react'
import { fiatQuery } from '@/core/money/fiat'
import { appQueryClient } from '@/core/net/queryClient'
import { readAhead } from '@/core/net/readAhead'
import { lazyPart } from '@/core/screens/lazyPart'
import { useDragScroll } from '@/core/screens/useDragScroll'
import { ChipRow } from '@/ui/ChipRow'
import { CommunityBanner } from './home/CommunityBanner'
import { StoreInvitation } from './home/StoreInvitation'
import { Franchises } from './places/Franchises'
import { marketQueries } from './queries'
import { ProductSearch } from './search/ProductSearch'
import { AllStores, GlobalStores } from './stores/StoreLists'

/**
 * Both come from one module, so preloading `Trips` also brings the code of `Places`.
 */
const Trips = lazyPart(() => import('./home/otherTabs').then((m) => m.Trips))
const Places = lazyPart(() => import('./home/otherTabs').then((m) => m.Places))

const TABS = [
  { value: 'all', label: '🌐 Todo' },
  { value: 'travel', label: '✈️ Viajes' },
  { value: 'global', label: '🏪 Global' },
  { value: 'mall', label: '🏢 Centros Comerciales' },
  { value: 'fair', label: '🎪 Ferias' },
  { value: 'event', label: '🎉 Eventos' },
] as const

/**
 * Derived from `TABS`, so a new tab needs its entry there and, unless it is a kind of place, a
 * branch in `TabContent`.
 */
type MarketTab = (typeof TABS)[number]['value']

/**
 * Works outside React, on the app's own query client, so it can run before the page renders. Both
 * reads start together instead of one after the other.
 */
export const readMarket = () =>
  Promise.all([appQueryClient.prefetchInfiniteQuery(marketQueries.stores), readAhead(fiatQuery)])

/** The public directory of everything that is sold on the platform. */
export function MarketHome() {
  const [chosenTab, setTab] = useState<MarketTab>('all')
  // Deferred, so that the tapped tab is marked at once and its cards follow.
  const tab = useDeferredValue(chosenTab)
  const dragScroll = useDragScroll()
  usePrefetchQuery(marketQueries.trips)
  // Runs once, after the first commit, so this download doesn't hold up the first render.
  useEffect(() => Trips.preload(), [])
  return (
    <div className="grid gap-x-6 gap-y-4 lg:grid-cols-[minmax(0,1fr)_min(20rem,32%)] lg:grid-rows-[auto_auto_1fr]">
      <h1 className="-mb-1 text-title lg:col-span-2">Mercado</h1>
      <div className="min-w-0 lg:col-start-2">
        <CommunityBanner />
      </div>
      <div className="grid min-w-0 grid-cols-1 content-start gap-3 lg:col-start-1 lg:row-span-2 lg:row-start-2">
        <ProductSearch />
        <div className="-mx-4 *:px-4 *:py-1 lg:-mx-1 lg:*:px-1 lg:*:*:px-3.5">
          <ChipRow
            ref={dragScroll}
            label="Secciones del mercado"
            options={TABS}
            value={chosenTab}
            onChange={(value) => setTab(value as MarketTab)}
          />
        </div>
        <TabContent key={tab} tab={tab} />
      </div>
      <div className="grid min-w-0 content-start gap-4">
        <Franchises />
        <StoreInvitation />
      </div>
    </div>
  )
}

/**
 * Its `key` mounts it anew for each tab. Otherwise a move from `mall` to `fair` would keep the
 * same `Places` and its state, since only `kind` changes.
 */
function TabContent({ tab }: { tab: MarketTab }) {
  if (tab === 'all') return <AllStores />
  if (tab === 'global') return <GlobalStores />
  if (tab === 'travel') return <Trips />
  return <Places kind={tab} />
}
