/*
 * Checks how a stored recipe becomes a draft and how the draft is turned back into what is sent.
 * The cases centre on the base input, which is either a measured figure or the sum of the
 * components, and on what saving keeps or drops.
 */
import { expect, test } from 'vitest'
import type { Recipe } from '@/store/stock/inventoryRecords'
import { bodyOf, checkRecipe, draftOf, technicalYieldOf } from './recipeDraft'

/**
 * The position of a component becomes its ingredient id. The first one is therefore 0, which must
 * still count as a chosen source.
 */
const recipeOf = (components: [number, string][], fields: Partial<Recipe> = {}): Recipe => ({
  id: 1,
  name: 'Salsa',
  yields_quantity: '18.00',
  yields_unit: 'L',
  items: components.map(([quantity, unit], ingredient_id) => ({
    component_type: 'ingredient',
    ingredient_id,
    quantity,
    unit,
  })),
  ...fields,
})

// In the second case 1 L counts as 1 kg, 500 g add 0.5 and the pieces add nothing, so 18 / 1.5 =
// 12. Liquids alone are summed in litres, and pieces alone give no weight and so no yield.
test.each<[[number, string][], string | null]>([
  [[[22, 'kg']], '18 L desde 22 kg (0,8182 L/kg)'],
  [
    [
      [1, 'L'],
      [500, 'g'],
      [3, 'unit'],
    ],
    '18 L desde 1,5 kg (12,0000 L/kg)',
  ],
  [
    [
      [12, 'L'],
      [6000, 'ml'],
    ],
    '18 L desde 18 L (1,0000 L/L)',
  ],
  [[[4, 'unit']], null],
])('the technical yield of %j', (components, text) => {
  expect(technicalYieldOf(draftOf(recipeOf(components)))).toBe(text)
})

test.each([
  ['follows the components while it is their sum', 22, 30],
  ['stays when it was measured', 25, 25],
])('a stored base input %s', (_, base_input_quantity, saved) => {
  const draft = draftOf(recipeOf([[22, 'kg']], { metadata: { base_input_quantity } }))
  // A stored 22 equals the sum of the components, so it moves to 30 with them. A stored 25 differs
  // from 22, is taken as measured and stays.
  draft.components[0]!.quantity = '30'
  expect(bodyOf(draft, {}).metadata?.base_input_quantity).toBe(saved)
})

test('saving keeps unknown metadata, and drops removed targets and unfinished rows', () => {
  const metadata = { oven: 220, target_products: [7, 8] }
  const draft = draftOf(
    recipeOf(
      [
        [4, 'unit'],
        [0, 'kg'],
      ],
      { metadata },
    ),
  )
  expect(draft.targets).toEqual(['7', '8'])
  const body = bodyOf({ ...draft, targets: [''] }, metadata)
  expect(body.target_product_id).toBeNull()
  expect(body.items).toHaveLength(1)
  // `toEqual` ignores keys that are undefined, which is how the removed `target_products` passes.
  // The base input is null because 4 pieces have no weight.
  expect(body.metadata).toEqual({
    oven: 220,
    base_input_quantity: null,
    base_input_unit: 'kg',
    yield_notes: null,
  })
  expect(checkRecipe(draftOf(recipeOf([[0, 'kg']]))).components).toBeTruthy()
})
