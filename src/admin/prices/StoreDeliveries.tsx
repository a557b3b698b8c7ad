/*
 * Lets an administrator pick a store and then loads that store's delivery prices. The chosen id
 * drives everything: it finds the store in the list, selects the pricing query, and through the
 * store reaches the trial. The card above reports the store's origin or its absence, and the price
 * editor appears only once both the store and its pricing are there.
 */
import { useQuery } from '@tanstack/react-query'
import { Suspense, useState } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { sameId } from '@/core/wire'
import { formatPoint, toPoint } from '@/transport/points'
import { Notice } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { Loaded } from '@/ui/lists/Loaded'
import { ListSkeleton } from '@/ui/Skeleton'
import { consoleLists } from '../queries'
import { StoreSelect } from '../shared/StoreSelect'
import { deliveryPricingQuery } from './queries'
import { useDeliveryTrial } from './useDeliveryTrial'

/**
 * Fetched only when a store is chosen and its pricing has loaded, with a skeleton shown meanwhile.
 */
const DeliveryPrices = lazyPart(() => import('./DeliveryPrices').then((m) => m.DeliveryPrices))

/** The delivery prices of one chosen store. */
export function StoreDeliveries() {
  const stores = useQuery(consoleLists.stores)
  // Empty until a store is chosen, which is also what shows the hint to select one.
  const [storeId, setStoreId] = useState('')
  // Undefined with no choice or before the stores have loaded, and the editor isn't rendered then.
  // The editor is keyed by the store's id, so another store starts it afresh instead of inheriting
  // typed values.
  const store = stores.data?.find(({ id }) => sameId(id, storeId))
  const pricing = useQuery(deliveryPricingQuery(storeId))
  // Empty both while the pricing loads and when the store has no usable coordinates. The warning
  // therefore also checks that the data has arrived, or it would flash up on each load.
  const origin = toPoint(pricing.data?.store_location)
  // Kept here, so that the same delivery can be tried for another store.
  const trial = useDeliveryTrial(store)

  return (
    <div className="grid gap-4">
      <Card className="grid gap-3">
        <Loaded read={stores} failure="No pudimos cargar las tiendas">
          {(all) => (
            <StoreSelect
              label="Tienda"
              placeholder="Selecciona una tienda"
              stores={all}
              value={storeId}
              onChange={setStoreId}
              className="max-w-xl"
            />
          )}
        </Loaded>
        {!storeId && (
          <p className="text-soft">Selecciona una tienda para configurar el delivery.</p>
        )}
        {origin && (
          <p className="text-note text-soft">
            Origen (store.location): <span className="font-mono">{formatPoint(origin, 6)}</span>
          </p>
        )}
        {pricing.data && !origin && (
          <Notice tone="warning">
            Esta tienda no tiene coordenadas en <code>store.location</code>. Configúrala primero.
          </Notice>
        )}
      </Card>
      {store && (
        <Loaded read={pricing} failure={`No pudimos cargar las reglas de ${store.name}`}>
          {() => (
            <Suspense fallback={<ListSkeleton />}>
              <DeliveryPrices key={store.id} store={store} trial={trial} />
            </Suspense>
          )}
        </Loaded>
      )}
    </div>
  )
}
