import { countOf, wordFor } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import { decimalOf } from '@/core/typedNumbers'
import { sameId, type WireId } from '@/core/wire'
import { freeSeats, tripOf } from '@/store/products/trips'
import type { Product, ProductModifier } from '@/store/records'
import { amountOfProduct, tidyQuantity } from './stockUnits'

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

/** What a line's options use up of the products that they are linked to. */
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
 * What some lines take together: of products, of variants with a stock, of a trip's seats, and of
 * what their options are linked to. Of a line that isn't among `own`, only that last part counts.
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

/** What would be sold out, had these lines not come back. Nobody breaks a seat on a trip. */
export const backOnSale = (products: readonly Product[], lines: readonly Wanted[]): string[] =>
  demandsOf(products, lines)
    .filter(({ kind, units, left }) => kind !== 'seats' && left > 0 && left <= units)
    .map(nameOf)

const goneWord = ({ kind }: Demand) => (kind === 'seats' ? 'Sin cupos' : 'Agotado')

/** What is left of a product, whatever its options; nothing for what isn't counted, as a letter or a haircut. */
export const leftOfProduct = (product: Product): Demand | undefined => demandsOn(product, [])[0]

/** Why nobody can buy a product, with whatever options; null while some of it is left. */
export function soldOutWord(product: Product): string | null {
  const rest = leftOfProduct(product)
  return rest && rest.left <= 0 ? goneWord(rest) : null
}

/** Each thing of which there is too little, as a sentence for the buyer. */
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
