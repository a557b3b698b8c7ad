import type { Store } from '@/store/records'
import { DeliveryPrices } from './DeliveryPrices'
import { DeliverySimulator } from './DeliverySimulator'
import { PriceColumns } from './priceLayout'
import type { DeliveryTrial } from './useDeliveryTrial'

/** One store's rules, and beside them a delivery to try them on. */
export const StoreDelivery = ({ store, trial }: { store: Store; trial: DeliveryTrial }) => (
  <PriceColumns>
    <DeliveryPrices key={store.id} store={store} />
    <DeliverySimulator trial={trial} />
  </PriceColumns>
)
