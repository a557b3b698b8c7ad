import { useState } from 'react'
import type { DashboardTabProps } from '@/store/dashboard'
import { TabTitle } from '@/ui/TabTitle'
import { CertifiedDeliveryStaff } from './CertifiedDeliveryStaff'
import { DeliveryQuoteCard } from './DeliveryQuoteCard'
import { addressOfStore } from './fares'
import { PerKmPricingCard } from './PerKmPricingCard'
import { useRouteQuote } from './useRouteQuote'
import { WalletNotice } from './WalletNotice'

/** What a delivery costs, and which drivers bring it. */
export function DeliveryTab({ dashboard }: DashboardTabProps) {
  const { store } = dashboard
  const ownAddress = addressOfStore(store)
  // The destination and quote of the first card, which the calculator uses too.
  const [typed, setTyped] = useState(ownAddress)
  const destination = typed || ownAddress
  const [link, setLink] = useState('')
  const quoting = useRouteQuote(store.id, 'No se pudo cotizar delivery')
  // A changed destination removes the last quote, which belonged to another customer.
  const anew = (set: (text: string) => void) => (text: string) => {
    quoting.clear()
    set(text)
  }
  return (
    <>
      <TabTitle title="Delivery" />
      <WalletNotice {...dashboard} />
      <DeliveryQuoteCard
        {...{ store, quoting, destination, typed, link }}
        onType={anew(setTyped)}
        onLink={anew(setLink)}
      />
      <PerKmPricingCard {...{ store, destination }} destinationQuote={quoting.quote} />
      <CertifiedDeliveryStaff storeId={store.id} />
    </>
  )
}
