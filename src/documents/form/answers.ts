import { countOf } from '@/core/format'
import { groupsOf } from '@/core/groups'
import type { DocumentTemplateField, FieldValues } from '../records'

/** The answers in a form: those that were given, otherwise each question's suggestion. */
export const answersTo = (
  fields: readonly DocumentTemplateField[],
  given: FieldValues,
): FieldValues => ({
  ...Object.fromEntries(fields.map((field) => [field.field_key, field.default_value ?? ''])),
  ...given,
})

function matches(pattern: string, answer: string): boolean {
  try {
    return new RegExp(pattern).test(answer)
  } catch {
    // A broken pattern refuses nothing: customers must be able to buy.
    return true
  }
}

/**
 * Limits of length and form don't apply to chosen answers. They may be left from when the question
 * was answered by typing.
 */
const isChosen = ({ field_type }: DocumentTemplateField) =>
  field_type === 'select' || field_type === 'date'

export function answerError(field: DocumentTemplateField, answer = ''): string | null {
  const { label, is_required, min_length, max_length, validation_regex } = field
  if (is_required && !answer.trim()) return `${label} es requerido`
  if (!answer || isChosen(field)) return null
  if (validation_regex && !matches(validation_regex, answer)) {
    return `${label} no tiene un formato válido`
  }
  if (max_length && answer.length > max_length) {
    return `${label} no puede tener más de ${countOf(max_length, 'carácter', 'caracteres')}`
  }
  if (min_length && answer.length < min_length) {
    return `${label} debe tener al menos ${countOf(min_length, 'carácter', 'caracteres')}`
  }
  return null
}

/** What is wrong with each answer, by the key of its question. */
export const validateDocumentAnswers = (
  fields: readonly DocumentTemplateField[],
  answers: FieldValues,
) =>
  Object.fromEntries(
    fields.map((field) => [field.field_key, answerError(field, answers[field.field_key])]),
  )

export interface QuestionGroup {
  /** Undefined for questions without a group. */
  title?: string
  fields: DocumentTemplateField[]
}

export const groupQuestions = (fields: readonly DocumentTemplateField[]): QuestionGroup[] =>
  groupsOf(fields, ({ field_group }) => field_group || 'general').map(([name, own]) => ({
    title: name === 'general' ? undefined : name.replaceAll('_', ' '),
    fields: own,
  }))
