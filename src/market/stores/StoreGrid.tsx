import type { ReactNode } from 'react'
import { CardsInSight } from '@/core/screens/CardsInSight'
import type { PublicStoreSummary } from '@/store/publicStores'
import { Skeleton } from '@/ui/Skeleton'
import { useMediaQuery } from '@/ui/useMediaQuery'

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
      <CardsInSight
        label="Tiendas"
        items={stores}
        columns={columns}
        rowPx={176}
        keyOf={({ slug }) => slug}
      >
        {cardOf}
      </CardsInSight>
    </div>
  )
}

export const StoreGridSkeleton = () => (
  <div className="grid gap-3 sm:grid-cols-2">
    {[1, 2, 3, 4].map((card) => (
      <Skeleton key={card} className="h-44 rounded-card!" />
    ))}
  </div>
)
