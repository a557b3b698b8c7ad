import type { Product, ProductModifier, StoreKind, WireId } from '@/core/storeRecords'
import { UnbuiltDialog } from '@/ui/Unbuilt'
import type { CurrencySnapshot } from './orderRecords'
import type { AppointmentHold, DocFormEntry, LineExtra } from './records'
import type { ProductDialog } from './useProductDialog'

/** Puts one line into the cart; false when it was refused, as for a visitor who must sign in. */
export type AddToCart = (
  product: Product,
  quantity?: number,
  modifiers?: ProductModifier[],
  docForms?: DocFormEntry[],
  appointment?: AppointmentHold | null,
  extra?: LineExtra | null,
) => boolean

export interface ProductModalProps {
  dialog: ProductDialog
  rates: CurrencySnapshot
  displayCurrencies?: string[]
  addToCart: AddToCart
  onShare?: (product: Product) => void
  /** The store whose page shows the product; without it there are no forms, bookings or CVs. */
  store?: { id: WireId; slug: string; type?: StoreKind }
}

export const ProductModal = ({ dialog }: ProductModalProps) => (
  <UnbuiltDialog isOpen={dialog.product !== null} onClose={dialog.close} />
)
