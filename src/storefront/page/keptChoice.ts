import { like, asNumber, or, readKept, record, asId } from '@/core/kept'
import { tabArea } from '@/core/session/privateDraft'
import { writeStored } from '@/core/storage'
import { sameId, type WireId } from '@/core/wire'
import type { Product } from '@/store/records'
import type { ShownProduct } from '../useProductDialog'

/** What a visitor has chosen of a product, kept in this tab until they come back signed in. */
const KEY = 'tq_store_choice_v1'
/** Kept for an hour: the next person there must not read the travellers' names and papers. */
const LASTS_MS = 3_600_000

type Choice = Omit<ShownProduct, 'product' | 'form' | 'typed'>

export const keptChoice = record<{ productId: WireId; choice: Partial<Choice>; keptAt: number }>({
  productId: asId,
  choice: like({}),
  keptAt: or(asNumber, 0),
})

export function keepChoice({ product, form: _form, typed: _typed, ...choice }: ShownProduct): void {
  writeStored(KEY, { productId: product.id, choice, keptAt: Date.now() }, tabArea())
}

export function forgetChoice(): void {
  writeStored(KEY, null, tabArea())
}

export function takeChoice({ id }: Product): Partial<Choice> {
  const kept = readKept(KEY, keptChoice, tabArea())
  forgetChoice()
  const isTheirs = kept && sameId(kept.productId, id) && Date.now() - kept.keptAt < LASTS_MS
  return isTheirs ? kept.choice : {}
}
