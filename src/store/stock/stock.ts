import { countOf, wordFor } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { freeSeats, tripOf } from '@/store/products/trips'
import type { Product, ProductModifier, Store } from '@/store/records'

/** So many of a product with these options: a line of a cart, or an item of an order. */
interface Wanted {
  product_id: WireId
  quantity: number
  modifiers?: (Partial<ProductModifier> | null)[]
}

/** What an order needs of something that is counted. */
export interface Demand {
  kind: 'product' | 'variant' | 'seats'
  product: Product
  variant?: ProductModifier
  units: number
  left: number
}

const unitsOf = (lines: readonly Wanted[]) => lines.reduce((sum, line) => sum + line.quantity, 0)

function demandsOn(product: Product, lines: readonly Wanted[]): Demand[] {
  const demands: Demand[] = []
  const units = unitsOf(lines)
  const plan = tripOf(product)
  const stock = toNumber(product.stock, null)
  if (plan && toNumber(plan.total_capacity) > 0) {
    demands.push({ kind: 'seats', product, units, left: freeSeats(plan) })
  } else if (stock !== null && product.product_type !== 'service') {
    demands.push({ kind: 'product', product, units, left: stock })
  }
  for (const variant of product.modifiers ?? []) {
    const left = toNumber(variant.modifier_stock, null)
    const chosen = lines.filter((line) =>
      line.modifiers?.some((one) => sameId(one?.id, variant.id)),
    )
    if (variant.tracks_stock && left !== null && chosen.length > 0) {
      demands.push({ kind: 'variant', product, variant, units: unitsOf(chosen), left })
    }
  }
  return demands
}

/** What some lines take together: of products, of variants with a stock, and of a trip's seats. */
export const demandsOf = (products: readonly Product[], lines: readonly Wanted[]): Demand[] =>
  products.flatMap((product) => {
    const own = lines.filter(({ product_id }) => sameId(product_id, product.id))
    return own.length > 0 ? demandsOn(product, own) : []
  })

/** Each thing of which there is too little, as a sentence for the buyer. */
export const shortages = (demands: readonly Demand[]): string[] =>
  demands
    .filter(({ units, left }) => units > left)
    .map(({ kind, product, variant, left }) => {
      const name = variant ? `${product.name} (${variant.name})` : product.name
      if (left <= 0) return `${kind === 'seats' ? 'Sin cupos' : 'Agotado'}: ${name}`
      const rest = kind === 'seats' ? countOf(left, 'cupo') : left
      return `Solo ${wordFor(left, 'queda', 'quedan')} ${rest}: ${name}`
    })

export const TAKES_NO_ORDERS = 'Esta tienda está inactiva. No recibe órdenes.'
export const takesOrders = (store: Store): boolean => store.subscription_status !== 'inactive'
