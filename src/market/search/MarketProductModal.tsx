import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { copyLink } from '@/core/links/clipboard'
import { productShareUrl } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { DEFAULT_BS_PER_USD, fiatQuery, firesPerUsdOf, operationalRateOf } from '@/core/money/fiat'
import { useAuth } from '@/core/session/session'
import type { Product } from '@/store/records'
import { useCart } from '@/storefront/CartProvider'
import { ProductModal } from '@/storefront/ProductModal'
import { useProductDialog } from '@/storefront/useProductDialog'

/** A product that was opened in the market. For a trip, the seats have already been chosen. */
export interface OpenedProduct {
  product: Product
  seats?: number
}

/**
 * The product dialog outside a store's page. The product says which store it is from, and no
 * account is needed.
 */
export function MarketProductModal({
  opened,
  onClose,
}: {
  opened: OpenedProduct | null
  onClose: () => void
}) {
  const dialog = useProductDialog()
  const follow = useEffectEvent(() =>
    opened ? dialog.open(opened.product, opened.seats) : dialog.close(),
  )
  useEffect(() => follow(), [opened])
  const { user } = useAuth()
  const { addToCart } = useCart()
  const navigate = useNavigate()
  const fiat = useQuery(fiatQuery).data
  const { store_id: id = '', store_slug: slug = '' } = dialog.shown?.product ?? {}
  return (
    <ProductModal
      dialog={{ ...dialog, close: onClose }}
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
