import { useQuery } from '@tanstack/react-query'
import { useNavigate } from 'react-router'
import { copyLink } from '@/core/links/clipboard'
import { productShareUrl } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { DEFAULT_BS_PER_USD, fiatQuery, firesPerUsdOf, operationalRateOf } from '@/core/money/fiat'
import { useAuth } from '@/core/session/session'
import { useCart } from '@/storefront/CartProvider'
import { ProductModal } from '@/storefront/ProductModal'
import type { ProductDialog } from '@/storefront/useProductDialog'

/** The product dialog for a hit of the search, which brings its own store and needs no account. */
export function MarketProductModal({ dialog }: { dialog: ProductDialog }) {
  const { user } = useAuth()
  const { addToCart } = useCart()
  const navigate = useNavigate()
  const fiat = useQuery(fiatQuery).data
  const { store_id: id = '', store_slug: slug = '' } = dialog.shown?.product ?? {}
  return (
    <ProductModal
      dialog={dialog}
      store={{ id, slug }}
      rates={{ bs: operationalRateOf(fiat) ?? DEFAULT_BS_PER_USD, fires: firesPerUsdOf(fiat) }}
      addToCart={(choice) => {
        addToCart(choice)
        return true
      }}
      onShare={(product) =>
        void copyLink(productShareUrl(slug, product.id, user?.my_referrer_code))
      }
      onBookElsewhere={(product) => void navigate(paths.storeProduct(slug, String(product.id)))}
    />
  )
}
