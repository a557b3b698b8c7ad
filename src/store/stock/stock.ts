import { countOf, wordFor } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import { decimalOf } from '@/core/typedNumbers'
import { sameId, type WireId } from '@/core/wire'
import { freeSeats, tripOf } from '@/store/products/trips'
import type { Product, ProductModifier } from '@/store/records'
import { amountOfProduct, tidyQuantity } from './stockUnits'

/** An amount of a product with its options: a line of a cart, or an item of an order. */
interface Wanted {
  product_id: WireId
  quantity: number
  modifiers?: (Partial<ProductModifier> | null)[]
}

/** How much an order needs of something that is counted. */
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

/** How much a line's options use up of the products that they are linked to. */
export const usedByOptions = (
  products: readonly Product[],
  { quantity, modifiers }: Omit<Wanted, 'product_id'>,
) =>
  (modifiers ?? []).flatMap((option) => {
    const linked = products.find(({ id }) => sameId(id, option?.linked_product_id))
    if (!linked) return []
    const each = positive(decimalOf(String(option?.linked_product_qty))) ?? 1
    const used = amountOfProduct(each * quantity, option?.linked_product_unit, linked.unit)
    return { product_id: linked.id, quantity: tidyQuantity(used) }
  })

/**
 * What the lines take together: products, variants with a stock, seats on trips, and what their options are
 * linked to. Lines outside `own` only count for what their options are linked to.
 */
export function demandsOf(
  products: readonly Product[],
  lines: readonly Wanted[],
  own = lines,
): Demand[] {
  const wanted = [...own, ...lines.flatMap((line) => usedByOptions(products, line))]
  return products.flatMap((product) => {
    const ofIt = wanted.filter(({ product_id }) => sameId(product_id, product.id))
    return ofIt.length > 0 ? demandsOn(product, ofIt) : []
  })
}

const nameOf = ({ product: { name }, variant }: Demand) =>
  variant ? `${name} (${variant.name})` : name

/** Products that only these returned lines have put on sale again. Seats don't count: they can't break. */
export const backOnSale = (products: readonly Product[], lines: readonly Wanted[]): string[] =>
  demandsOf(products, lines)
    .filter(({ kind, units, left }) => kind !== 'seats' && left > 0 && left <= units)
    .map(nameOf)

const goneWord = ({ kind }: Demand) => (kind === 'seats' ? 'Sin cupos' : 'Agotado')

/** How much is left of a product, whatever its options; undefined for what isn't counted, such as a haircut. */
export const leftOfProduct = (product: Product): Demand | undefined => demandsOn(product, [])[0]

/** Says why a product can't be bought with any options; null while some of it is left. */
export function soldOutWord(product: Product): string | null {
  const rest = leftOfProduct(product)
  return rest && rest.left <= 0 ? goneWord(rest) : null
}

/** Names each thing that is short, in a sentence for the buyer. */
export const shortages = (demands: readonly Demand[]): string[] =>
  demands
    .filter(({ units, left }) => units > left)
    .map((demand) => {
      const { kind, left } = demand
      const name = nameOf(demand)
      if (left <= 0) return `${goneWord(demand)}: ${name}`
      const rest = kind === 'seats' ? countOf(left, 'cupo') : left.toLocaleString('es-VE')
      return `Solo ${wordFor(left, 'queda', 'quedan')} ${rest}: ${name}`
    })
