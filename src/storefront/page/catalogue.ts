import { toNumber } from '@/core/numbers'
import { plainText, searchedWords } from '@/core/search'
import { sameId } from '@/core/wire'
import type { Product } from '@/store/records'

/** The category that holds every product. */
export const EVERYTHING = 'todo'

/**
 * The texts that a search looks through. They are simplified in one call, because one for each takes long.
 */
const searchTexts = new WeakMap<readonly Product[], string[]>()
function searchTextsOf(products: readonly Product[]): string[] {
  const texts =
    searchTexts.get(products) ??
    plainText(
      products.map(({ name, description }) => `${name ?? ''}\n${description ?? ''}`).join('\0'),
    ).split('\0')
  searchTexts.set(products, texts)
  return texts
}

/** Services never run out, and neither do products without a count. */
const isAvailable = ({ product_type, stock }: Product) =>
  product_type === 'service' || toNumber(stock, 1) > 0

/** A search looks through the whole store, whatever the category. */
export function findProducts(
  products: readonly Product[],
  search: string,
  category: string,
): Product[] {
  const words = searchedWords(search)
  const texts = search ? searchTextsOf(products) : []
  const isWanted = (product: Product, index: number) =>
    search
      ? words.every((word) => texts[index]!.includes(word))
      : category === EVERYTHING || sameId(product.category_id, category)
  return products.filter((product, index) => isWanted(product, index) && isAvailable(product))
}
