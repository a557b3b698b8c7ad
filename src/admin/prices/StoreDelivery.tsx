import type { Store } from '@/store/records'
import type { DeliveryPricing } from '../priceRecords'
import { DeliveryPrices } from './DeliveryPrices'
import { DeliverySimulator } from './DeliverySimulator'
import { PriceColumns } from './priceLayout'
import type { DeliveryTrial } from './useDeliveryTrial'

/** One store's rules, and beside them a delivery to try them on. */
export const StoreDelivery = ({
  store,
  pricing,
  trial,
}: {
  store: Store
  pricing: DeliveryPricing
  trial: DeliveryTrial
}) => (
  <PriceColumns>
    <DeliveryPrices key={store.id} store={store} pricing={pricing} />
    <DeliverySimulator trial={trial} />
  </PriceColumns>
)
