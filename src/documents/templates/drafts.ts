/*
 * Turns stored templates and their questions into drafts that a form can edit as text, and drafts
 * back into the bodies that are sent to the back end. Each pair of functions mirrors the other:
 * `templateDraft` with `templateBody`, and `fieldDraft` with `fieldBody`. A caller can therefore
 * merge a few changed values into a fresh draft and send the whole record. Keywords are cleaned
 * and checked here as well, against the matching rules in triggers.
 */
import { toNumber } from '@/core/numbers'
import { plainText } from '@/core/search'
import { DEFAULT_MARGINS, eachMargin, layoutOf, type Margin } from '../pageLayout'
import type {
  DocumentFieldBody,
  DocumentTemplate,
  DocumentTemplateBody,
  DocumentTemplateField,
  FieldType,
} from '../records'
import { templateOf } from '../triggers'

export const FIELD_TYPES: { value: FieldType; label: string }[] = [
  { value: 'text', label: 'Texto' },
  { value: 'textarea', label: 'Texto largo' },
  { value: 'number', label: 'Número' },
  { value: 'date', label: 'Fecha' },
  { value: 'email', label: 'Email' },
  { value: 'phone', label: 'Teléfono' },
  { value: 'select', label: 'Lista (select)' },
]

/** A keyword without its "#": the tags of options are compared without it too. */
export const bareKeyword = (typed: string | null | undefined) =>
  (typed ?? '').replace(/^[\s#]+/, '').trim()

/** Why no option can open the form with this keyword, and the nearest keyword that works. */
export function keywordError(
  typed: string,
  others: readonly DocumentTemplate[] = [],
): string | null {
  const keyword = bareKeyword(typed)
  // A blank keyword would match a template that has none, as both compare as empty text, so the
  // next line also asks for a keyword.
  const namesake = templateOf(plainText(keyword), others)
  if (keyword && namesake) return `Ya abre "${namesake.name}". Usa "${keyword}_2".`
  if (!/\W/.test(plainText(keyword))) return null
  // Builds the suggestion by splitting accents from their letters, dropping them and joining the
  // rest with "_": "¡Año nuevo!" becomes "Ano_nuevo". It is empty when no usable character is
  // left, as with "!!".
  const near = keyword
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/\W+/g, '_')
    .replace(/^_+|_+$/g, '')
  return `Ningún modificador abriría este formulario. ${
    near ? `Usa "${near}".` : 'Usa letras sin acento, números y "_".'
  }`
}

export function templateDraft(template: DocumentTemplate | undefined) {
  const layout = layoutOf(template)
  return {
    name: template?.name ?? '',
    description: template?.description ?? '',
    keyword: template?.metadata?.trigger_keyword ?? '',
    source_type: template?.source_type || 'google_docs',
    source_url: template?.source_url ?? '',
    price: String(toNumber(template?.price_usdt)),
    font_family: template?.metadata?.font_family || 'arial',
    page_format: layout.page_format,
    ...eachMargin((margin) => String(layout[margin])),
  }
}
export type TemplateDraft = ReturnType<typeof templateDraft>

export function templateBody(
  draft: TemplateDraft,
  template: DocumentTemplate | undefined,
): DocumentTemplateBody {
  const { name, description, source_type, source_url, font_family, page_format } = draft
  // Negative or unreadable margins, such as "-5" or "2 cm", fall back to the default, while "0" is
  // kept.
  const marginOf = (margin: Margin) => {
    const typed = Number(draft[margin])
    return Number.isFinite(typed) && typed >= 0 ? typed : DEFAULT_MARGINS[margin]
  }
  // The stored metadata is spread first, so keys that the form doesn't edit survive the save. A
  // keyword of just "#" is stored as null.
  return {
    name,
    description,
    source_type,
    source_url,
    price_usdt: toNumber(draft.price),
    metadata: {
      ...template?.metadata,
      font_family,
      trigger_keyword: bareKeyword(draft.keyword) || null,
      pdf_layout: { page_format, ...eachMargin(marginOf) },
    },
  }
}

/**
 * A question counts as required unless it says false. Options become one "value|label" line each,
 * the form that `optionsIn` reads.
 */
export const fieldDraft = (field: DocumentTemplateField) => ({
  label: field.label || '',
  placeholder: field.placeholder ?? '',
  field_type: field.field_type || 'text',
  is_required: field.is_required !== false,
  min_length: String(field.min_length ?? ''),
  max_length: String(field.max_length ?? ''),
  validation_regex: field.validation_regex ?? '',
  options: (field.options ?? []).map(({ value, label }) => `${value}|${label}`).join('\n'),
})

export type FieldDraft = ReturnType<typeof fieldDraft>

function optionsIn(text: string) {
  const options = text
    .split('\n')
    .filter((line) => line.trim())
    .map((line) => {
      // "s|Pequeña" gives the value "s" with its own label, and "Rojo" alone serves as both value
      // and label.
      const [value = '', label] = line.split('|').map((part) => part.trim())
      return { value, label: label || value }
    })
  return options.length > 0 ? options : null
}

/**
 * Blank text means no limit; a bare `Number('')` would turn it into 0.
 */
const lengthIn = (text: string) => (text.trim() ? Number(text) : null)

/**
 * Options are sent just for a select, so lines left from an earlier type are dropped.
 */
export const fieldBody = (draft: FieldDraft): DocumentFieldBody => ({
  ...draft,
  placeholder: draft.placeholder || null,
  min_length: lengthIn(draft.min_length),
  max_length: lengthIn(draft.max_length),
  validation_regex: draft.validation_regex || null,
  options: draft.field_type === 'select' ? optionsIn(draft.options) : null,
})
