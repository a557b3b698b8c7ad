import { formatDate } from '@/core/format'
import type { DocumentTemplateField } from './records'

/** An answer as it is shown and printed: a date as "26/12/2026", a choice by its name. */
export const answerText = (
  { field_type, options }: DocumentTemplateField,
  answer: string,
): string =>
  field_type === 'date'
    ? formatDate(answer) || answer
    : (options?.find(({ value }) => value === answer)?.label ?? answer)
