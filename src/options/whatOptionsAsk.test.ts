import { expect, test } from 'vitest'
import { askedBeforeAdding } from './whatOptionsAsk'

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
