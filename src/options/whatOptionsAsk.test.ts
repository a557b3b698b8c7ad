import { expect, test } from 'vitest'
import { answersFor, askedBeforeAdding, confirmedOf, unansweredOf } from './whatOptionsAsk'

test.each([
  ['Elegir horario #calendario', 'appointment'],
  ['Llenar formulario #constancia', 'answers'],
  ['Hacer mi currículum #nuevocur', 'answers'],
  ['Camisa #rojo', null],
  ['Grande', null],
])('what stands between one press and a product with %j', (name, asked) => {
  const modifiers = [{ id: 1, name, group_name: 'Opciones', max_selection: 1 }]
  const product = { id: 'p', name: 'Producto', price_usdt: 1, has_calendar: true, modifiers }
  expect(askedBeforeAdding(product)).toBe(asked)
  // Nobody is kept from buying what comes without the option.
  const optional = [{ ...modifiers[0]!, max_selection: 2, price_adjustment_usdt: 1 }]
  expect(askedBeforeAdding({ ...product, modifiers: optional })).toBeNull()
})

test('a line takes the letter that it pays for, once it is confirmed as its form shows it', () => {
  const [work, bank] = ['Trabajo #trabajo', 'Banco #banco'].map((name, id) => ({ id, name }))
  const templates = [
    { id: 't', metadata: { trigger_keyword: 'Trabajo' } },
    { id: 'b', metadata: { trigger_keyword: 'banco' } },
  ]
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
  expect(confirmed).toEqual([documents[0]])
  expect(unansweredOf([work!, bank!], templates, confirmed)).toMatchObject([{ option: bank }])
})
