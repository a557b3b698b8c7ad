import { useState } from 'react'
import type { DashboardTabProps } from '@/store/dashboard'
import { TabTitle } from '@/ui/TabTitle'
import { CertifiedDeliveryStaff } from './CertifiedDeliveryStaff'
import { DeliveryQuoteCard } from './DeliveryQuoteCard'
import { addressOfStore } from './fares'
import { PerKmPricingCard } from './PerKmPricingCard'
import { useRouteQuote } from './useRouteQuote'
import { WalletNotice } from './WalletNotice'

/** What a delivery costs, and who takes it. */
export function DeliveryTab({ dashboard }: DashboardTabProps) {
  const { store } = dashboard
  // The calculator falls back on the first card's destination and quote.
  const [typed, setTyped] = useState(addressOfStore(store))
  const destination = typed || addressOfStore(store)
  const quoting = useRouteQuote(store.id, 'No se pudo cotizar delivery')
  return (
    <>
      <TabTitle title="Delivery" />
      <WalletNotice {...dashboard} />
      <DeliveryQuoteCard {...{ store, quoting, destination, typed }} onType={setTyped} />
      <PerKmPricingCard {...{ store, destination }} destinationQuote={quoting.quote} />
      <CertifiedDeliveryStaff storeId={store.id} />
    </>
  )
}
