import { useEffect } from 'react'
import { lazyPart } from '@/core/lazyPart'
import { MountOnOpen } from '@/core/MountOnOpen'
import type { Store } from '@/store/records'
import { useCart } from './CartProvider'
import type { CurrencySnapshot } from '@/store/orderRecords'
import type { CartLine, DocFormEntry } from '@/store/cartRecords'

export interface StoreCheckoutProps {
  store: Store
  rates: CurrencySnapshot
  displayCurrencies: string[]
  isCartOpen: boolean
  onCloseCart: () => void
  onReopenDocument: (line: CartLine, entry: DocFormEntry) => void
}

const Checkout = lazyPart(() => import('./checkout/Checkout').then((m) => m.Checkout))

/** The store's cart and everything between it and the order: delivery, payment, guest data. */
export function StoreCheckout(props: StoreCheckoutProps) {
  const hasLines = useCart().cart.length > 0
  useEffect(() => {
    // With something in the cart its code comes ahead, so that the first tap on it answers at once.
    if (hasLines) Checkout.preload()
  }, [hasLines])
  return (
    <MountOnOpen isOpen={props.isCartOpen} onClose={props.onCloseCart}>
      <Checkout {...props} />
    </MountOnOpen>
  )
}
