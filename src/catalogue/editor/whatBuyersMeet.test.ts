/*
 * Checks the sentence that describes a group to buyers, and the renamed group offered when
 * everyone would have to pay for a preselected option. Each row builds one group and reads both
 * results.
 */
import { expect, test } from 'vitest'
import { type ModifierGroup, newGroup, newOption } from './modifierGroups'
import { whatBuyersMeet } from './whatBuyersMeet'

/**
 * Keys become option names and values their typed prices, so names within a group can't repeat.
 */
const group = (groupName: string, options: Record<string, string>): ModifierGroup => ({
  ...newGroup(groupName),
  groupName,
  options: Object.entries(options).map(([name, priceAdjustmentUsdt]) => ({
    ...newOption(name),
    name,
    priceAdjustmentUsdt,
  })),
})

// Renaming wouldn't make the #carta group optional, so no new name is expected there.
test.each<[string, string, Record<string, string>, string | undefined, string | undefined]>([
  [
    '5',
    'Para la burger',
    { Tocineta: '2', Queso: '1' },
    'Cada cliente elige siempre uno. Viene elegido «Tocineta» (+$2,00).',
    'Extras: Para la burger',
  ],
  ['5', 'Extras', { Tocineta: '2' }, 'Opcional: nadie tiene que elegir.', undefined],
  [
    '5',
    'Carta',
    { 'Escribirla #carta': '2', Tarjeta: '1' },
    'Cada cliente elige siempre uno. Viene elegido «Escribirla» (+$2,00).',
    undefined,
  ],
  [
    '0',
    'Tamaño',
    { Grande: '9' },
    'De aquí sale el precio: cada cliente elige al menos uno.',
    undefined,
  ],
  ['5', 'Extras', { '': '2' }, undefined, undefined],
])('at $%s, "%s" with %j', (price, name, options, text, optional) => {
  // A null result and a null optional both read as undefined here.
  const meets = whatBuyersMeet([group(name, options)], 0, price)
  expect(meets?.text).toBe(text)
  expect(meets?.optional?.groupName).toBe(optional)
})
