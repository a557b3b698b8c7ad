/*
 * Checks the rules for a single answer, the merging of given answers with suggestions, and the
 * grouping of questions.
 */
import { expect, test } from 'vitest'
import type { DocumentTemplateField } from '../records'
import { answerError, answersTo, groupQuestions } from './answers'

/**
 * An optional question without limits; each test adds just the properties it is about.
 */
const question = (fields: Partial<DocumentTemplateField>): DocumentTemplateField => ({
  id: 1,
  field_key: 'nombre',
  label: 'Nombre',
  ...fields,
})

// The rows also fix the order of the checks: "Al" breaks both the length and the pattern, and the
// pattern is reported. An empty optional answer skips every limit, a pattern that can't be
// compiled accepts anything, and chosen answers such as a date ignore patterns and lengths.
test.each<[Partial<DocumentTemplateField>, string, string | null]>([
  [{ is_required: true }, '   ', 'Nombre es requerido'],
  [{ min_length: 3, validation_regex: '^[0-9]{8}$' }, '', null],
  [{ min_length: 3 }, 'Al', 'Nombre debe tener al menos 3 caracteres'],
  [{ max_length: 3 }, 'Alba', 'Nombre no puede tener más de 3 caracteres'],
  [{ min_length: 3, validation_regex: '^\\d+$' }, 'Al', 'Nombre no tiene un formato válido'],
  [{ validation_regex: '\\d' }, 'Torre 5', null],
  [{ validation_regex: '(' }, 'Alba', null],
  [{ field_type: 'select', min_length: 3 }, 'm', null],
  [{ field_type: 'date', validation_regex: '^\\d\\d/' }, '1990-05-01', null],
])('with %j the answer "%s" gives %j', (fields, answer, error) => {
  expect(answerError(question(fields), answer)).toBe(error)
})

// An answer without a question, here "otra", is carried along and not dropped.
test('given answers replace the suggested ones', () => {
  const fields = [question({ default_value: 'Ana' }), question({ field_key: 'edad' })]
  expect(answersTo(fields, {})).toEqual({ nombre: 'Ana', edad: '' })
  expect(answersTo(fields, { nombre: 'Luz', otra: 'x' })).toEqual({
    nombre: 'Luz',
    edad: '',
    otra: 'x',
  })
})

// The third question joins the first one's group although another stands between them. The one
// without a group comes under no title.
test('questions are grouped, in the order of the groups', () => {
  const fields = [
    question({ field_group: 'datos_personales' }),
    question({}),
    question({ field_group: 'datos_personales' }),
  ]
  expect(groupQuestions(fields)).toMatchObject([
    { title: 'datos personales', fields: { length: 2 } },
    { title: undefined, fields: { length: 1 } },
  ])
})
