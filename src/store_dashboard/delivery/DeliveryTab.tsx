import { useState } from 'react'
import { A_VISIT_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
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
  const ownAddress = addressOfStore(store)
  // A customer's address and link are taken from a chat, which may cost the page.
  const workName = `delivery-quote:${store.id}`
  const before = useWorkFromBefore<{ typed: string; link: string }>(workName, A_VISIT_MS)
  // The calculator falls back on the first card's destination and quote.
  const [typed, setTyped] = useState(before?.typed ?? ownAddress)
  const destination = typed || ownAddress
  const [link, setLink] = useState(before?.link ?? '')
  useKeptWork(workName, destination === ownAddress && !link ? null : { typed, link })
  const quoting = useRouteQuote(store.id, 'No se pudo cotizar delivery')
  // The next customer would be told the fare of the last one.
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
