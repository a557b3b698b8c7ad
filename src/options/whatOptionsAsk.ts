import { plainText } from '@/core/search'
import { sameId } from '@/core/wire'
import type { DocumentTemplate } from '@/documents/records'
import { CV_TRIGGER_KEYWORDS, templateOf, triggerKeywordOf } from '@/documents/triggers'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import { parseColorTag } from '@/store/products/colorNames'
import type { Product, ProductModifier } from '@/store/records'
import type { AnsweredProduct } from './StorefrontDocFormModal'

/** What the "#" keyword in an option's name asks for: a form, a CV or an hour. */
export function askedBy({ name }: ProductModifier, templates: readonly DocumentTemplate[]) {
  const keyword = triggerKeywordOf(name)
  const template = templateOf(keyword, templates)
  return {
    template,
    // A store may have a form of its own under the keyword "cv".
    isCv: !template && keyword !== null && CV_TRIGGER_KEYWORDS.includes(keyword),
    isCalendar: keyword === 'calendario',
  }
}

/** The confirmed answers. Answers that were changed in the form afterwards have to be confirmed again. */
export const confirmedOf = ({
  documents,
  typed,
}: Pick<AnsweredProduct, 'documents' | 'typed'>): DocFormEntry[] =>
  documents.filter(({ template_id, field_values }) =>
    Object.entries(typed[template_id] ?? {}).every(
      ([key, text]) => text === (field_values[key] ?? ''),
    ),
  )

/** The answers to the forms of these options. A line carries no others, as it doesn't pay for them. */
export const answersFor = (
  options: readonly ProductModifier[],
  documents: readonly DocFormEntry[],
): DocFormEntry[] => {
  const keywords = options.map(({ name }) => triggerKeywordOf(name))
  return documents.filter(({ trigger_keyword }) => keywords.includes(plainText(trigger_keyword)))
}

/** The options that can't be paid for yet: answers to their form are missing, or their CV. */
export const unansweredOf = (
  options: readonly ProductModifier[],
  templates: readonly DocumentTemplate[],
  documents: readonly DocFormEntry[],
) =>
  options
    // Counted variants ask for nothing.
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

/** Whether options may open a form or the CV builder. Only the store's templates can tell for certain. */
export const mayAskForAnswers = (options: readonly ProductModifier[]) =>
  options.some(
    ({ name, tracks_stock }) =>
      !tracks_stock &&
      ![null, 'calendario'].includes(triggerKeywordOf(name)) &&
      parseColorTag(name).color === null,
  )
