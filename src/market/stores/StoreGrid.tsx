import type { ReactNode } from 'react'
import type { PublicStoreSummary } from '@/store/publicStores'
import { RowsInSight } from '@/ui/RowsInSight'
import { Skeleton } from '@/ui/Skeleton'
import { useMediaQuery } from '@/ui/useMediaQuery'

const COLUMNS = 'grid grid-cols-1 gap-3 sm:grid-cols-2'

/** Any number of store cards, in one column or two. */
export function StoreGrid({
  stores,
  children: cardOf,
}: {
  stores: readonly PublicStoreSummary[]
  children: (store: PublicStoreSummary, index: number) => ReactNode
}) {
  const columns = useMediaQuery('(width >= 40rem)', { noSsr: true }) ? 2 : 1
  return (
    <div className="*:animate-appear">
      <RowsInSight
        label="Tiendas"
        count={Math.ceil(stores.length / columns)}
        rowPx={176}
        rowKey={(row) => String(stores[row * columns]?.slug)}
        renderRow={(row) => (
          <div role="presentation" className={COLUMNS}>
            {stores.slice(row * columns, (row + 1) * columns).map((store, column) => (
              <div
                key={store.slug}
                role="listitem"
                aria-posinset={row * columns + column + 1}
                aria-setsize={stores.length}
              >
                {cardOf(store, row * columns + column)}
              </div>
            ))}
          </div>
        )}
      />
    </div>
  )
}

export const StoreGridSkeleton = () => (
  <div className={COLUMNS}>
    {[1, 2, 3, 4].map((card) => (
      <Skeleton key={card} className="h-44 rounded-card!" />
    ))}
  </div>
)
