/*
 * Lays out a template's questions under the headings of their groups. `Groups` does the grouping
 * and leaves each question to its caller, so the form can draw inputs and the storefront's review
 * can draw plain answers in the same order.
 */
import type { ReactNode } from 'react'
import type { DocumentTemplateField } from '../records'
import { groupQuestions } from './answers'
import { Question } from './Question'
import type { Answers } from './useAnswers'

export const Questions = ({ answers }: { answers: Answers }) => (
  <Groups fields={answers.fields}>
    {(field) => (
      <Question
        key={field.field_key}
        field={field}
        answer={answers.values[field.field_key] ?? ''}
        error={answers.errorOf(field.field_key) ?? null}
        onAnswer={answers.answer}
      />
    )}
  </Groups>
)

export const Groups = ({
  fields,
  children,
}: {
  fields: readonly DocumentTemplateField[]
  /**
   * The results are put into an array, so the returned element needs its own `key`.
   */
  children: (field: DocumentTemplateField) => ReactNode
}) => (
  <div className="grid gap-6">
    {groupQuestions(fields).map(({ title, fields: questions }) => (
      <section key={title ?? ''} className="grid gap-4">
        {title && <h3 className="text-note font-bold text-soft uppercase">{title}</h3>}
        {questions.map(children)}
      </section>
    ))}
  </div>
)
