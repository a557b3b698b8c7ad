/*
 * Follows one confirmed and one changed form through the three helpers.
 */
import { expect, test } from 'vitest'
import { answersFor, confirmedOf, unansweredOf } from './whatOptionsAsk'

test('a line takes the answers to its own form, once they are confirmed as the form shows them', () => {
  const [work, bank] = ['Trabajo #trabajo', 'Banco #banco'].map((name, id) => ({ id, name }))
  const templates = [
    { id: 't', metadata: { trigger_keyword: 'Trabajo' } },
    { id: 'b', metadata: { trigger_keyword: 'banco' } },
  ]
  // Both forms are stored with the same answer, Ana.
  const documents = templates.map(({ id, metadata }) => ({
    template_id: id,
    template_name: '',
    ...metadata,
    field_values: { para: 'Ana' },
  }))
  expect(answersFor([work!], documents)).toEqual([documents[0]])
  const confirmed = confirmedOf({
    documents,
    typed: { t: { para: 'Ana', nota: '' }, b: { para: 'Eva' } },
  })
  // The first stays, as an empty nota equals a missing one; the second drops out, as Eva differs
  // from the stored Ana.
  expect(confirmed).toEqual([documents[0]])
  expect(unansweredOf([work!, bank!], templates, confirmed)).toMatchObject([{ option: bank }])
})
