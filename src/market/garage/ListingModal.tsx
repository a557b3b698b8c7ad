import { copyLink } from '@/core/links/clipboard'
import { productShareUrl } from '@/core/links/links'
import { DEFAULT_BS_PER_USD, PLATFORM_FIRES_PER_USD } from '@/core/money/fiat'
import { useCart } from '@/storefront/CartProvider'
import { type AddToCart, ProductModal } from '@/storefront/ProductModal'
import type { ProductDialog } from '@/storefront/useProductDialog'

/** Required by the dialog, though neighbours' prices are shown in dollars only. */
const RATES = { bs: DEFAULT_BS_PER_USD, fires: PLATFORM_FIRES_PER_USD }

/** A listing in the product dialog. It stays open after an add, as it holds the seller's contact. */
export function ListingModal({ dialog }: { dialog: ProductDialog }) {
  const cart = useCart()
  const addToCart: AddToCart = (choice) => {
    cart.addToCart({ ...choice, notice: 'Agregado al carrito' })
    return true
  }
  return (
    <ProductModal
      {...{ dialog, addToCart }}
      rates={RATES}
      staysOpen
      onShare={({ id, store_slug = '' }) => void copyLink(productShareUrl(store_slug, id))}
    />
  )
}
