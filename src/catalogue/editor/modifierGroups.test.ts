/*
 * Checks how stored option rows become typed text and go back as saved values, and how an option
 * takes its price from a linked product. groupsOf leads into the editor's form and savedGroups out
 * of it; between them, linkedTo, withAmount and atNewPrice return changed copies. The cases share
 * only a constant product, so their order doesn't matter.
 */
import { expect, test } from 'vitest'
import {
  atNewPrice,
  groupsOf,
  linkedTo,
  mentionIn,
  type ModifierOption,
  newGroup,
  newOption,
  quantityOf,
  savedGroups,
  variantStock,
  withAmount,
} from './modifierGroups'

const MALTA = { id: 'malta', name: 'Malta', price_usdt: '2.50', price_fires: 25 }

test('stored rows come back from the editor unchanged; the first row of a group sets its rules', () => {
  // Both spellings of the group name are trimmed to one key, and row b is skipped for want of a
  // group. Row 7 asks for a maximum of 5, but the first row's 2 holds.
  const groups = groupsOf([
    {
      id: 'a',
      group_name: ' Talla',
      name: 'S',
      max_selection: 2,
      tracks_stock: true,
      modifier_stock: '2.5',
    },
    { id: 'b', name: 'Sin grupo' },
    {
      id: 7,
      group_name: 'Talla ',
      name: 'M',
      max_selection: 5,
      price_adjustment: 1.5,
      modifier_stock: 1,
    },
  ])
  // The second row counts too, as the first one switched counting on for the group: 2.5 + 1 = 3.5.
  expect(variantStock(groups)).toBe(3.5)
  expect(savedGroups(groups)).toMatchObject([
    {
      groupName: 'Talla',
      maxSelection: 2,
      tracks_stock: true,
      options: [
        { id: 'a', name: 'S', priceAdjustmentUsdt: 0, modifier_stock: '2.5' },
        { id: null, name: 'M', priceAdjustmentUsdt: 1.5, maxSelection: 2 },
      ],
    },
  ])
})

test('nameless options are dropped, and impossible numbers become the nearest valid ones', () => {
  const typed = {
    ...newOption('o'),
    name: ' X ',
    linked_product_qty: '4',
    priceAdjustmentUsdt: '-3',
    priceAdjustmentFires: '1,5',
  }
  // The first group has no name and the second only the blank option it starts with, so both go.
  // In the third, p is dropped and the maximum of 0 is raised to 1.
  const saved = savedGroups([
    { ...newGroup('nameless'), options: [typed] },
    { ...newGroup('empty'), groupName: 'Vacío' },
    { ...newGroup('g'), groupName: 'Extras', maxSelection: '0', options: [newOption('p'), typed] },
  ])
  expect(saved.flatMap(({ options }) => options)).toEqual([
    {
      id: 'o',
      name: 'X',
      linked_product_id: null,
      linked_product_qty: 1,
      linked_product_unit: null,
      priceAdjustmentUsdt: 0,
      priceAdjustmentFires: 1.5,
      maxSelection: 1,
      modifier_stock: '0',
    },
  ])
})

test("a linked option's price follows its amount until the owner types one", () => {
  const linked = linkedTo(newOption('o'), MALTA)
  expect(linked).toMatchObject({
    name: 'Malta',
    priceAdjustmentUsdt: '2.5',
    priceAdjustmentFires: '25',
  })
  const priceOf = (option: ModifierOption, linked_product_qty: string) =>
    withAmount(option, { linked_product_qty }, MALTA).priceAdjustmentUsdt
  // Pieces are rounded to whole ones.
  const three = withAmount(linked, { linked_product_qty: '2,5' }, MALTA)
  // The comma is read as a decimal one, 2.5 pieces round to 3, and 3 × 2.50 = 7.5.
  expect([quantityOf(three), three.priceAdjustmentUsdt]).toEqual([3, '7.5'])
  expect(priceOf(three, '4')).toBe('10')
  // Without the flag, 7.5 would pass for the proposal for three pieces and be replaced. The 6
  // below needs no flag, as it matches neither the unit price nor that proposal.
  expect(priceOf({ ...three, isPriceTyped: true }, '4')).toBe('7.5')
  // This price was set by hand and saved earlier.
  expect(priceOf({ ...three, priceAdjustmentUsdt: '6' }, '4')).toBe('6')
})

// The same text depends on its unit: '1.250' is 1250 in grams but 1.25 in kilograms, so both cost
// $10. A product without a unit is priced here as if by the kilogram.
test.each<[unit: string | null, qty: string, in_: string, price: string]>([
  ['kg', '50', 'g', '0.4'],
  ['g', '50', 'g', '400'],
  [null, '50', 'g', '0.4'],
  ['kg', '1.250', 'g', '10'],
  ['kg', '1.250', 'kg', '10'],
  ['unit', '2', 'unit', '16'],
])('of cheese at $8 for each %s, %s %s cost $%s', (unit, qty, in_, price) => {
  const cheese = { id: 'queso', name: 'Queso', price_usdt: 8, unit }
  const typed = withAmount(linkedTo(newOption('o'), cheese), { linked_product_qty: qty }, cheese)
  const chosen = withAmount(typed, { linked_product_unit: in_ }, cheese)
  expect(chosen.priceAdjustmentUsdt).toBe(price)
})

test.each([
  ['@', ''],
  ['Con @mal ta', 'mal ta'],
  ['ana@correo', null],
  ['@a b@c', null],
])('"%s" looks for %j', (name, query) => expect(mentionIn(name)).toBe(query))

test("portions of a product follow its new price, except those with a price of the owner's own", () => {
  const meat = { id: 'carne', name: 'Carne (kg)', price_usdt: 7.5 }
  const row = (name: string, linked_product_qty: number, price_adjustment_usdt: number) => ({
    id: name,
    name,
    group_name: 'Peso',
    linked_product_id: 'carne',
    linked_product_qty,
    linked_product_unit: 'kg',
    price_adjustment_usdt,
  })
  // Of the old price, 0.75 × 7.5 = 5.625 is an exact share, but 3 isn't 0.5 × 7.5 = 3.75. So only
  // the first follows, to 0.75 × 8 = 6.
  const groups = groupsOf([row('750 g', 0.75, 5.625), row('Oferta', 0.5, 3)])
  const prices = atNewPrice(groups, meat, 8)?.[0]!.options.map((one) => one.priceAdjustmentUsdt)
  expect(prices).toEqual(['6', '3'])
  expect(atNewPrice(groups, meat, 7.5)).toBeNull()
  expect(atNewPrice(groups.slice(1), meat, 8)).toBeNull()
  const free = groupsOf([row('Con carne', 0.1, 0)])
  expect(atNewPrice(free, { ...meat, price_usdt: 0 }, 8), 'it was free').toBeNull()
})
