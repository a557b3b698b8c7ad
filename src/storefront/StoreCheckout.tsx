import type { Store, WireId } from '@/core/storeRecords'
import { UnbuiltDialog } from '@/ui/UnbuiltDialog'
import type { CurrencySnapshot } from './orderRecords'
import type { CartLine, DocFormEntry } from './records'

export interface StoreCheckoutProps {
  store: Store
  rates: CurrencySnapshot
  displayCurrencies: string[]
  isCartOpen: boolean
  onCloseCart: () => void
  /** The claim of an offer that was accepted on this page; sent with the order. */
  offerClaimId: WireId | null
  /** An order was placed: the claim is used up. */
  onOrdered: () => void
  onReopenDocument: (line: CartLine, entry: DocFormEntry) => void
}

/** The store's cart and everything between it and the order: delivery, payment, guest data. */
export const StoreCheckout = ({ isCartOpen, onCloseCart }: StoreCheckoutProps) => (
  <UnbuiltDialog isOpen={isCartOpen} onClose={onCloseCart} />
)
