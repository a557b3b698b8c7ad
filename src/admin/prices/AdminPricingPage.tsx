import { MapPin } from 'lucide-react'
import { SectionHead } from '../shared/SectionHead'
import { RidePrices } from './RidePrices'
import { StoreDeliveries } from './StoreDeliveries'

/** The prices of rides and deliveries, each with a simulator. */
export const AdminPricingPage = () => (
  <>
    <SectionHead
      title={
        <span className="flex items-center gap-2">
          <MapPin className="size-6 text-accent" />
          Ubicación / Delivery
        </span>
      }
    />
    <div className="grid gap-8">
      <RidePrices />
      <StoreDeliveries />
    </div>
  </>
)
