/*
 * Lays out store cards through CardsInSight and leaves the card itself to the caller's function.
 * For each store it also works out a text that tells it from others of the same name, looking only
 * at the stores it was given.
 */
import type { ReactNode } from 'react'
import { atName } from '@/core/format'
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
  /** `where` is given when several stores have the same name, and tells them apart. */
  children: (store: PublicStoreSummary, index: number, where?: string) => ReactNode
}) {
  const columns = useMediaQuery('(width >= 40rem)', { noSsr: true }) ? 2 : 1
  const whereIs = ({ name, slug, city }: PublicStoreSummary) => {
    const others = stores.filter((one) => one.name === name && one.slug !== slug)
    // A unique name needs no hint. Of two stores with one name in Caracas and Mérida, each gets
    // its city; if both are in Caracas, or the city is missing, each gets its slug.
    if (others.length === 0) return undefined
    return city && others.every((one) => one.city !== city) ? city : atName(slug)
  }
  // The 176 px are the h-44 of StoreCard at a 16 px root font, so both have to change together.
  return (
    <div className="*:animate-appear">
      <CardsInSight
        label="Tiendas"
        items={stores}
        columns={columns}
        rowPx={176}
        keyOf={({ slug }) => slug}
      >
        {(store, index) => cardOf(store, index, whereIs(store))}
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
