/*
 * Checks how drafts turn into request bodies and how keywords are judged. The body cases start
 * from templateDraft or fieldDraft, replace some entries as typing would, and look at what
 * templateBody or fieldBody makes of them. keywordError is called directly, with a small list of
 * other templates.
 */
import { expect, test } from 'vitest'
import { fieldBody, fieldDraft, keywordError, templateBody, templateDraft } from './drafts'

test.each([
  [' #RefFam ', 'RefFam'],
  ['reffam', 'reffam'],
  [' # ', null],
])('the keyword "%s" is saved as %j', (keyword, saved) => {
  const { metadata } = templateBody({ ...templateDraft(undefined), keyword }, undefined)
  expect(metadata.trigger_keyword).toBe(saved)
})

test.each([
  ['#Carta_2', 'null'],
  ['carta-de-residencia', 'Usa "carta_de_residencia".'],
  [' #Constancia de años ', 'Usa "Constancia_de_anos".'],
  ['¡!', 'números'],
  ['Constancia', 'Ya abre "Carta de trabajo". Usa "Constancia_2".'],
  ['#', 'null'],
])('the keyword "%s" is answered with %j', (typed, answer) => {
  // The second template has an empty keyword, so the case "#" shows that a blank keyword clashes
  // with nothing.
  const others = [
    { id: 1, name: 'Carta de trabajo', metadata: { trigger_keyword: 'constancia' } },
    { id: 2, metadata: { trigger_keyword: '' } },
  ]
  // String turns the null of an accepted keyword into 'null', so one table serves both outcomes.
  expect(String(keywordError(typed, others))).toContain(answer)
})

test('an edit keeps unknown metadata, and corrects impossible margins', () => {
  const metadata = { version: 3, pdf_layout: { margin_left_mm: 8 } }
  const template = { id: 1, metadata }
  const draft = { ...templateDraft(template), margin_top_mm: '', margin_bottom_mm: '-5' }
  // The right margin is neither stored nor typed, so its 15 is a default, while the stored 8
  // survives.
  expect(templateBody(draft, template).metadata).toMatchObject({
    version: 3,
    pdf_layout: { margin_top_mm: 0, margin_bottom_mm: 20, margin_left_mm: 8, margin_right_mm: 15 },
  })
})

test.each([
  ['select', ' m | Masculino |x\n\notro\nf|', ['m Masculino', 'otro otro', 'f f']],
  ['select', ' \n', null],
  ['text', 'm|Masculino', null],
] as const)('a question of type %s with the options %j', (field_type, options, saved) => {
  const draft = fieldDraft({ id: 1, field_key: 'sexo', label: 'Sexo', field_type })
  const body = fieldBody({ ...draft, options })
  // ' m | Masculino |x' loses its spaces and its third part, the blank line is skipped, and a
  // missing label, as in 'otro' and 'f|', takes the value.
  expect(body.options && body.options.map(({ value, label }) => `${value} ${label}`)).toEqual(saved)
  expect(body).toMatchObject({ is_required: true, min_length: null, placeholder: null })
})
