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
  /** Without a template until the store's forms are read, as one of them may be meant. */
  | { first: 'answers'; template?: DocumentTemplate }
  | { first: 'cv'; option: ProductModifier }

/** The first thing that a choice still lacks before it can go into the cart; null if it is complete. */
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
  /** The options with which the product's dialog opens; `priceUsd` is the price of one unit with them. */
  options: ProductModifier[]
  priceUsd: number
  /** What must be chosen or given in the dialog first; null if one press adds the product. */
  asked: Missing['first'] | null
}

/** What one press on a product adds, on any screen: the same as the first press in its dialog. */
export function onePressOf(product: Product): OnePress {
  const lines = chosenLines(product, defaultModifierSelection(product), 1)
  const options = lines[0]?.modifiers ?? []
  const hasVariants = modifierGroups(product).some(({ isCounted }) => isCounted)
  // A free product with paid options opens its dialog, as few buyers want it without any.
  const isPaidByOption =
    unitPriceUsd(product) === 0 && product.modifiers?.some((one) => modifierPriceUsd(one) > 0)
  return {
    options,
    priceUsd: unitPriceUsd(product, options),
    asked:
      whatIsMissing(product, lines)?.first ?? (hasVariants || isPaidByOption ? 'choice' : null),
  }
}
