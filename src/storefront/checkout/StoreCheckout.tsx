import { useEffect } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import type { CartLine, DocFormEntry } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import type { Store } from '@/store/records'
import { useCart } from '../CartProvider'

export interface StoreCheckoutProps {
  store: Store
  rates: CurrencySnapshot
  displayCurrencies: string[]
  isCartOpen: boolean
  onCloseCart: () => void
  onReopenDocument: (line: CartLine, entry: DocFormEntry) => void
  onOrdered: (invoiceNumber: number) => void
}

const Checkout = lazyPart(() => import('./Checkout').then((m) => m.Checkout))

/** The store's cart and everything between it and the order: delivery, payment, guest data. */
export function StoreCheckout(props: StoreCheckoutProps) {
  const hasLines = useCart().cart.length > 0
  useEffect(() => {
    // With something in the cart the code is loaded ahead, so that the first tap on it is answered at once.
    if (hasLines) Checkout.preload()
  }, [hasLines])
  return (
    <MountOnOpen isOpen={props.isCartOpen} onClose={props.onCloseCart}>
      <Checkout {...props} />
    </MountOnOpen>
  )
}
