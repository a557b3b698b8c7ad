/*
 * Lays the products out as cards in one, two or three columns by the window's width, and gives
 * each card its count from the cart.
 */
import { CardsInSight } from '@/core/screens/CardsInSight'
import type { Product } from '@/store/records'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { ProductCard, type ProductCardProps } from './ProductCard'

export interface ProductGridProps extends Omit<ProductCardProps, 'product' | 'units'> {
  products: readonly Product[]
  /** How many of each product the cart holds, by its id. */
  unitsInCart: ReadonlyMap<string, number>
}

export function ProductGrid({ products, unitsInCart, ...card }: ProductGridProps) {
  const isTablet = useMediaQuery('(width >= 48rem)', { noSsr: true })
  const isDesktop = useMediaQuery('(width >= 64rem)', { noSsr: true })
  // The wider query is asked first, because a desktop matches both. With a rem of 16px, 1100px
  // gives 3 columns, 800px gives 2 and 500px gives 1.
  const columns = isDesktop ? 3 : isTablet ? 2 : 1
  return (
    <CardsInSight
      label="Productos"
      items={products}
      columns={columns}
      rowPx={180}
      keyOf={({ id }) => id}
    >
      {(product) => (
        <ProductCard product={product} units={unitsInCart.get(String(product.id)) ?? 0} {...card} />
      )}
    </CardsInSight>
  )
}
