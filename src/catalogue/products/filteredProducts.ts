import { toNumber } from '@/core/numbers'
import { searchIn } from '@/core/search'
import { sameId } from '@/core/wire'
import type { Product } from '@/store/records'
import { type Sort, sortRows } from '@/ui/lists/tableColumns'
import { jointOwnersOf } from '../editor/productDraft'

const SORT_VALUES = new Map<string, (product: Product) => string | number>([
  ['name', ({ name }) => name],
  ['price_usdt', ({ price_usdt }) => toNumber(price_usdt)],
  ['price_fires', ({ price_fires }) => toNumber(price_fires)],
  ['stock', ({ stock }) => toNumber(stock)],
])

const matching = searchIn<Product>((product) => [
  product.name,
  product.description,
  product.sku,
  // The store settles accounts with each joint owner, and finds their products by name.
  ...jointOwnersOf(product).map(({ display_name }) => display_name),
])

/** The products as the tab shows and exports them. An empty category stands for all. */
export function buildFilteredProducts(
  products: readonly Product[],
  { search, category, sort }: { search: string; category: string; sort: Sort },
): readonly Product[] {
  const kept = products
    .filter(({ category_id }) => !category || sameId(category_id, category))
    .filter(matching(search))
  return sortRows(kept, SORT_VALUES.get(sort.key), sort.isDescending)
}
