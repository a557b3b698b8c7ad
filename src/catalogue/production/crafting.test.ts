/*
 * Checks the arithmetic of crafting: how much the stock allows, how units are converted, and what
 * is short for a number of runs. The cases go through `materialsOf` first, so they cover the
 * adding up of rows as well as the limits derived from them.
 */
import { expect, test } from 'vitest'
import { materialsOf, mostRuns, outputOf, runsFromAmounts, shortfallOf } from './crafting'

type Use = [id: string, quantity: number, unit: string]

/**
 * Quantities come both as text and as numbers, and both must work. There is no salt here, which
 * the case of the unknown material relies on.
 */
const ON_HAND = [
  { id: 'flour', name: 'Harina', unit: 'kg', stock_quantity: '5' },
  { id: 'sugar', name: 'Azúcar', unit: 'kg', stock_quantity: 4 },
  { id: 'milk', name: 'Leche', unit: 'ml', stock_quantity: 300 },
]
const recipe = { id: 1, name: 'Masa', yields_quantity: 10 }
/**
 * The same lists serve as stock and as snapshot, so names, units and amounts on hand come from the
 * same rows.
 */
const materials = (...uses: Use[]) => {
  const items = uses.map(
    ([ingredient_id, quantity, unit]) =>
      ({ component_type: 'ingredient', ingredient_id, quantity, unit }) as const,
  )
  const lists = { ingredients: ON_HAND, products: [] }
  return materialsOf({ ...recipe, items }, lists, lists)
}

test.each<[string, Use[], number]>([
  [
    'the scarcest material decides',
    [
      ['flour', 2, 'kg'],
      ['sugar', 1, 'kg'],
    ],
    25,
  ],
  [
    'an unknown material counts as missing',
    [
      ['flour', 2, 'kg'],
      ['salt', 1, 'kg'],
    ],
    0,
  ],
  ['grams draw on kilograms', [['flour', 500, 'g']], 100],
  ['litres draw on millilitres', [['milk', 0.1, 'L']], 30],
  [
    'two rows share one stock',
    [
      ['flour', 2, 'kg'],
      ['flour', 500, 'g'],
    ],
    20,
  ],
  ['it is never rounded up', [['flour', 3, 'kg']], 16.6666],
])('the most that can be made: %s', (_, uses, most) => {
  // One run yields 10. In the first case flour allows 5 / 2 = 2.5 runs and sugar 4, so 25 can be
  // made; 5 / 3 runs give 16.6666, cut after four decimals.
  expect(outputOf(recipe, mostRuns(materials(...uses))!)).toBe(most)
})

test.each([
  ['product', 2000],
  ['ingredient', 2],
] as const)('of a %s without a unit, 2 are %d g', (component_type, available) => {
  // The row has no unit: as a product its 2 count as kilograms, while as an ingredient they are
  // taken as 2 of the unit asked for.
  const rows = [{ id: 'q', name: 'Queso', stock_quantity: 2 }]
  const lists = { ingredients: rows, products: rows }
  const item = { component_type, ingredient_id: 'q', product_id: 'q', quantity: 200, unit: 'g' }
  expect(materialsOf({ ...recipe, items: [item] }, lists, lists)).toMatchObject([{ available }])
})

test('an emptied amount sets no limit, and exactly enough is enough', () => {
  const dough = materials(['flour', 2, 'kg'], ['sugar', 1, 'kg'])
  // Flour allows 3 / 2 = 1.5 runs, and the emptied sugar is left out instead of allowing 0.
  expect(runsFromAmounts(dough, { ingredient_flour: '3', ingredient_sugar: '' })).toBe(1.5)
  expect(runsFromAmounts(dough, { ingredient_flour: '0', ingredient_sugar: '' })).toBeNull()
  expect(shortfallOf(dough[0]!, 3)).toBe(1)
  // Three runs need 0.3 L and 300 ml are there. In floating point 0.1 * 3 is slightly more than
  // 0.3, so this fails without the rounding in `shortfallOf`.
  expect(shortfallOf(materials(['milk', 0.1, 'L'])[0]!, 3)).toBe(0)
})
