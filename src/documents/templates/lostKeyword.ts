import { parseColorTag } from '@/store/products/colorNames'
import type { Product } from '@/store/records'
import type { DocumentTemplate } from '../records'
import { CV_TRIGGER_KEYWORDS, templateOf, triggerKeywordOf } from '../triggers'

/** "Combo #1" asks for nothing, and these open something else. */
const isForm = (keyword: string) =>
  /[a-z]{3}/.test(keyword) && keyword !== 'calendario' && !CV_TRIGGER_KEYWORDS.includes(keyword)

/**
 * The command of an option that opens no form, since no template bears it: it was deleted, renamed or
 * mistyped, and the product's buyers pay for a letter that nobody can write.
 */
export const lostKeywordOf = (
  { modifiers }: Product,
  templates: readonly DocumentTemplate[],
): string | undefined =>
  modifiers
    // Counted variants open nothing.
    ?.filter(({ name, tracks_stock }) => !tracks_stock && parseColorTag(name).color === null)
    .flatMap(({ name }) => triggerKeywordOf(name) ?? [])
    .find((keyword) => isForm(keyword) && !templateOf(keyword, templates))
