import { readStoredJson, writeStored } from '@/core/storage'
import { sameId } from '@/core/wire'
import type { Product } from '@/store/records'
import type { ShownProduct } from '../useProductDialog'

/** What a visitor has chosen of a product, kept in this tab for when they come back signed in. */
const KEY = 'tq_store_choice_v1'

type Choice = Omit<ShownProduct, 'product' | 'form' | 'typed'>

export function keepChoice({ product, form: _form, typed: _typed, ...choice }: ShownProduct): void {
  writeStored(KEY, { productId: product.id, choice }, 'session')
}

export function forgetChoice(): void {
  writeStored(KEY, null, 'session')
}

export function takeChoice({ id }: Product): Partial<Choice> {
  const kept = readStoredJson<{ productId: Product['id']; choice: Choice }>(KEY, 'session')
  forgetChoice()
  return kept && sameId(kept.productId, id) ? kept.choice : {}
}
