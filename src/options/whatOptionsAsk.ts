import { plainText } from '@/core/search'
import { sameId } from '@/core/wire'
import type { DocumentTemplate } from '@/documents/records'
import { CV_TRIGGER_KEYWORDS, templateOf, triggerKeywordOf } from '@/documents/triggers'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import { parseColorTag } from '@/store/products/colorNames'
import type { Product, ProductModifier } from '@/store/records'
import type { AnsweredProduct } from './StorefrontDocFormModal'

/** What the command in an option's name opens. */
export function askedBy({ name }: ProductModifier, templates: readonly DocumentTemplate[]) {
  const keyword = triggerKeywordOf(name)
  const template = templateOf(keyword, templates)
  return {
    template,
    // A store may take over "cv" with a form of its own.
    isCv: !template && keyword !== null && CV_TRIGGER_KEYWORDS.includes(keyword),
    isCalendar: keyword === 'calendario',
  }
}

/** The answers that stand as their forms show them: what was mended there is confirmed there. */
export const confirmedOf = ({
  documents,
  typed,
}: Pick<AnsweredProduct, 'documents' | 'typed'>): DocFormEntry[] =>
  documents.filter(({ template_id, field_values }) =>
    Object.entries(typed[template_id] ?? {}).every(
      ([key, text]) => text === (field_values[key] ?? ''),
    ),
  )

/** The answers that belong to some options. A line takes no other letter along: it pays for none. */
export const answersFor = (
  options: readonly ProductModifier[],
  documents: readonly DocFormEntry[],
): DocFormEntry[] => {
  const keywords = options.map(({ name }) => triggerKeywordOf(name))
  return documents.filter(({ trigger_keyword }) => keywords.includes(plainText(trigger_keyword)))
}

/** The options that nobody may pay for yet: their form has no answers, or their CV isn't made. */
export const unansweredOf = (
  options: readonly ProductModifier[],
  templates: readonly DocumentTemplate[],
  documents: readonly DocFormEntry[],
) =>
  options
    // Counted variants open nothing.
    .filter(({ tracks_stock }) => !tracks_stock)
    .map((option) => ({ option, ...askedBy(option, templates) }))
    .filter(({ template, isCv }) =>
      template
        ? !answersFor(options, documents).some(({ template_id }) =>
            sameId(template_id, template.id),
          )
        : isCv,
    )

export const asksForAppointment = (product: Product, options: readonly ProductModifier[]) =>
  Boolean(product.has_calendar) && options.some((option) => askedBy(option, []).isCalendar)

/** Whether options may open a form or the CV builder; only their store's templates tell for sure. */
export const mayAskForAnswers = (options: readonly ProductModifier[]) =>
  options.some(
    ({ name, tracks_stock }) =>
      !tracks_stock &&
      ![null, 'calendario'].includes(triggerKeywordOf(name)) &&
      parseColorTag(name).color === null,
  )
