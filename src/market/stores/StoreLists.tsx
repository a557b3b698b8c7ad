/*
 * Provides two paged store lists that share grid, failure text and skeleton. Each reads its own
 * infinite query and passes it to PagedList, which hands the loaded stores on to StoreGrid. The
 * first list adds the viewer's staff roles to its cards; the second uses the plain card without
 * actions.
 */
import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { useAuth } from '@/core/session/session'
import { staffMembershipsQuery } from '@/store/people/staffMemberships'
import { PagedList } from '../home/PagedList'
import { marketQueries } from '../queries'
import { MarketStoreCard } from './MarketStoreCard'
import { StoreCard } from './StoreCard'
import { StoreGrid, StoreGridSkeleton } from './StoreGrid'

const STORE_LIST = { failure: 'No pudimos cargar las tiendas', skeleton: <StoreGridSkeleton /> }

export function AllStores() {
  const { user } = useAuth()
  const read = useInfiniteQuery(marketQueries.stores)
  const memberships = useQuery(staffMembershipsQuery(user?.id)).data
  // Until the memberships arrive the map is empty, so the cards show at once as for a viewer who
  // isn't staff. A store without an entry gives undefined, which MarketStoreCard turns into an
  // empty role.
  const roles = new Map(memberships?.map(({ store_slug, role }) => [store_slug, role || '']))
  return (
    <PagedList title="Tiendas disponibles" read={read} {...STORE_LIST}>
      {(stores) => (
        <StoreGrid stores={stores}>
          {(store, index, where) => (
            <MarketStoreCard
              store={store}
              where={where}
              isFirst={index === 0}
              staffRole={roles.get(store.slug)}
            />
          )}
        </StoreGrid>
      )}
    </PagedList>
  )
}

export function GlobalStores() {
  const read = useInfiniteQuery(marketQueries.globalStores)
  return (
    <PagedList title="Tiendas Global" read={read} {...STORE_LIST}>
      {(stores) => (
        <StoreGrid stores={stores}>
          {(store, _, where) => <StoreCard store={store} note={where} />}
        </StoreGrid>
      )}
    </PagedList>
  )
}
