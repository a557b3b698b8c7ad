/*
 * Checks the text `refusalOf` gives for each kind of message, including one to pass over in
 * silence and a missing one. Where a message holds two numbers, the first counts: 120, not level
 * 3.
 */
import { expect, test } from 'vitest'
import { refusalOf } from './refusals'

test.each([
  ['Por favor espera un momento', undefined],
  ['All numbers have been called', '¡Todos los números han sido cantados!'],
  [
    'Faltan 120 de Experiencia (nivel 3)',
    'Todavía te faltan 120 puntos de experiencia para esta función',
  ],
  ['Sin experiencia', 'Todavía te falta experiencia para esta función'],
  ['Solo el host canta', 'Solo el host canta'],
  [undefined, 'Error en Bingo'],
])('the refusal "%s" reads "%s"', (message, text) => {
  // `?.` turns the null of a silent refusal into the undefined that the first row expects.
  expect(refusalOf(message)?.text).toBe(text)
})
