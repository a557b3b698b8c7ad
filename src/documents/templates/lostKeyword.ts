import { parseColorTag } from '@/store/products/colorNames'
import type { Product } from '@/store/records'
import type { DocumentTemplate } from '../records'
import { CV_TRIGGER_KEYWORDS, templateOf, triggerKeywordOf } from '../triggers'

/** Whether a keyword is meant for a form. "Combo #1" isn't, and some keywords open something else. */
const isForm = (keyword: string) =>
  /[a-z]{3}/.test(keyword) && keyword !== 'calendario' && !CV_TRIGGER_KEYWORDS.includes(keyword)

/**
 * The keyword of an option that should open a form, but has no template: it was deleted, renamed or
 * mistyped. Buyers then pay for a letter that they can't write.
 */
export const lostKeywordOf = (
  { modifiers }: Product,
  templates: readonly DocumentTemplate[],
): string | undefined =>
  modifiers
    // Options that are counted in stock open no form.
    ?.filter(({ name, tracks_stock }) => !tracks_stock && parseColorTag(name).color === null)
    .flatMap(({ name }) => triggerKeywordOf(name) ?? [])
    .find((keyword) => isForm(keyword) && !templateOf(keyword, templates))
