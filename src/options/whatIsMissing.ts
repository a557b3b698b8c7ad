import type { DocumentTemplate } from '@/documents/records'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import {
  type ChosenLine,
  chosenLines,
  defaultModifierSelection,
  modifierGroups,
} from '@/store/products/modifierSelection'
import { modifierPriceUsd, unitPriceUsd } from '@/store/products/prices'
import type { Product, ProductModifier } from '@/store/records'
import { asksForAppointment, mayAskForAnswers, unansweredOf } from './whatOptionsAsk'

export type Missing =
  | { first: 'choice' }
  | { first: 'hour' }
  /** Without a template while the store's forms aren't read: one of them may be meant. */
  | { first: 'answers'; template?: DocumentTemplate }
  | { first: 'cv'; option: ProductModifier }

/** The first thing without which nobody may put a choice into the cart; null when it is complete. */
export function whatIsMissing(
  product: Product,
  lines: readonly ChosenLine[],
  given: {
    templates?: readonly DocumentTemplate[]
    answers?: readonly DocFormEntry[]
    hasHour?: boolean
  } = {},
): Missing | null {
  if (lines.length === 0) return { first: 'choice' }
  const options = lines.flatMap(({ modifiers }) => modifiers)
  if (!given.templates && mayAskForAnswers(options)) return { first: 'answers' }
  const [open] = unansweredOf(options, given.templates ?? [], given.answers ?? [])
  if (open?.template) return { first: 'answers', template: open.template }
  if (open) return { first: 'cv', option: open.option }
  return asksForAppointment(product, options) && !given.hasHour ? { first: 'hour' } : null
}

export interface OnePress {
  /** The options with which the product's dialog opens, and what one unit costs with them. */
  options: ProductModifier[]
  priceUsd: number
  /** What somebody must choose or give in the dialog first; null where a press adds the product. */
  asked: Missing['first'] | null
}

/** What one press on a product adds, wherever it stands: the same as the first press in its dialog. */
export function onePressOf(product: Product): OnePress {
  const lines = chosenLines(product, defaultModifierSelection(product), 1)
  const options = lines[0]?.modifiers ?? []
  const hasVariants = modifierGroups(product).some(({ isCounted }) => isCounted)
  // Also a free check-up, which few want without what may come with it.
  const isPaidByOption =
    unitPriceUsd(product) === 0 && product.modifiers?.some((one) => modifierPriceUsd(one) > 0)
  return {
    options,
    priceUsd: unitPriceUsd(product, options),
    asked:
      whatIsMissing(product, lines)?.first ?? (hasVariants || isPaidByOption ? 'choice' : null),
  }
}
