import { useMediaQuery } from '@/ui/useMediaQuery'
import type { Product } from '@/store/records'
import { RowsInSight } from '@/ui/RowsInSight'
import { ProductCard, type ProductCardProps } from './ProductCard'

export interface ProductGridProps extends Omit<ProductCardProps, 'product' | 'units'> {
  products: readonly Product[]
  /** How many of each product the cart holds, by its id. */
  unitsInCart: ReadonlyMap<string, number>
}

export function ProductGrid({ products, unitsInCart, ...card }: ProductGridProps) {
  const isTablet = useMediaQuery('(width >= 48rem)', { noSsr: true })
  const isDesktop = useMediaQuery('(width >= 64rem)', { noSsr: true })
  const columns = isDesktop ? 3 : isTablet ? 2 : 1
  return (
    <RowsInSight
      label="Productos"
      count={Math.ceil(products.length / columns)}
      rowPx={180}
      rowKey={(row) => String(products[row * columns]?.id)}
      renderRow={(row) => (
        <div role="presentation" className="grid gap-3 md:grid-cols-2 lg:grid-cols-3">
          {products.slice(row * columns, (row + 1) * columns).map((product, column) => (
            <div
              key={product.id}
              role="listitem"
              aria-posinset={row * columns + column + 1}
              aria-setsize={products.length}
            >
              <ProductCard
                product={product}
                units={unitsInCart.get(String(product.id)) ?? 0}
                {...card}
              />
            </div>
          ))}
        </div>
      )}
    />
  )
}
