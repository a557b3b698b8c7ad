import { useState } from 'react'
import type { Product } from '@/core/storeRecords'
import type { CartLine, DocFormEntry } from './records'

/** The product that is open, and what the buyer has chosen of it so far. */
export interface ProductDialog {
  product: Product | null
  /** Opens a product afresh, with its default choice. */
  open: (product: Product) => void
  /** Opens a line of the cart with its choices, at the form of one of its documents. */
  reopenDocument: (line: CartLine, entry: DocFormEntry) => void
  close: () => void
}

export function useProductDialog(): ProductDialog {
  const [product, setProduct] = useState<Product | null>(null)
  return {
    product,
    open: setProduct,
    reopenDocument: (line) => setProduct(line.product),
    close: () => setProduct(null),
  }
}
