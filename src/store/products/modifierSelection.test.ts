/*
 * Pins how a product's options become groups, an opening selection, order lines and a price. A
 * selection maps each group's name either to a list of chosen ids or, for counted variants, to
 * quantities by id. Most tests build a small product, read its groups or default selection, press
 * or count an option, and compare the new selection. The last ones carry counted selections on
 * into lines, and from a line back to a selection.
 */
import { expect, test } from 'vitest'
import type { Product, ProductModifier } from '@/store/records'
import {
  chosenLines,
  countVariant,
  defaultModifierSelection,
  type SoldGroup,
  modifierGroups,
  type ModifierSelection,
  priceOfLines,
  selectionOfLine,
  toggleOption,
} from './modifierSelection'

/**
 * The id doubles as the name, so expected selections read like the menu; fields come last and can
 * replace the name.
 */
const option = (
  id: string,
  group_name: string | null,
  fields: Partial<ProductModifier> = {},
): ProductModifier => ({ id, name: id, group_name, ...fields })
/**
 * The base price of 10 matters to the price test at the end; tests of products without a price of
 * their own replace it with 0.
 */
const product = (...modifiers: ProductModifier[]): Product => ({
  id: 1,
  name: 'Franela',
  price_usdt: 10,
  modifiers,
})
/**
 * The stock is text here and a number in the counted fields below, so both forms are covered. The
 * maximum of 5 stays above the stocks of 2 and 4, which leaves stock as the tighter limit.
 */
const tracked = (stock: number): Partial<ProductModifier> => ({
  tracks_stock: true,
  modifier_stock: String(stock),
  max_selection: 5,
})

/**
 * With these fields an "Extras" group becomes "variants" at a base price of 5, but "price" at 0,
 * where its paid options have to supply the price.
 */
const counted = { tracks_stock: true, modifier_stock: 4 }

/** "Queso +1" is an option that costs a dollar. */
test.each<
  [
    price: number,
    group: string,
    options: string[],
    kind: SoldGroup['kind'],
    chosen: string[],
    fields?: Partial<ProductModifier>,
  ]
>([
  [5, 'Extras', ['Tocineta +2', 'Queso +1'], 'extras', []],
  [5, 'Adicionales del plato', ['Nata +1', 'Salsa'], 'extras', ['Salsa']],
  [5, 'TOPPINGS: helado', ['Maní +1', 'Oreo +1'], 'extras', []],
  [5, 'Extra', ['Cinta #rojo +1', 'Cinta #azul +1'], 'extras', []],
  [5, 'Extras', ['Carta #carta +1', 'Tarjeta +1'], 'choice', ['Carta #carta']],
  [5, 'Extras', ['Queso +1', 'Jamón +1'], 'choice', ['Queso', 'Jamón'], { is_required: true }],
  [5, 'Extras', ['Queso +1', 'Jamón +1'], 'variants', ['Queso'], counted],
  [5, 'Extracción', ['Simple +2', 'Doble +3'], 'choice', ['Simple']],
  [5, 'Con qué', ['Tocineta +2', 'Queso +1', 'Sin nada'], 'choice', ['Sin nada']],
  [5, 'Café', ['Sin azúcar', 'Con azúcar'], 'choice', ['Sin azúcar']],
  [5, 'Quitar', ['Sin cebolla', 'Sin tomate'], 'extras', []],
  [5, 'Acabado', ['Pulido +5'], 'extras', []],
  [5, 'Ingredientes', ['Queso +3', 'Tomate'], 'extras', ['Tomate'], { max_selection: 3 }],
  [0, 'Ingredientes', ['Tomate', 'Queso +3'], 'price', ['Queso', 'Tomate'], { max_selection: 3 }],
  [0, 'Tamaño', ['Pequeña +9', 'Familiar +17'], 'price', ['Pequeña']],
  [0, 'Peso', ['1 kg +2.3'], 'price', ['1 kg']],
  [0, 'Clase', ['Prueba', 'Mes +30'], 'price', ['Prueba']],
  [0, 'Extras', ['S +9', 'M +10'], 'price', ['S'], counted],
  [0, 'Extras', ['Limpieza +20'], 'extras', []],
  [0, 'Regalo', ['Café', 'Té'], 'choice', ['Café']],
])('at $%d, "%s" with %j is %s', (price_usdt, group, texts, kind, chosen, fields) => {
  const options = texts.map((text) => {
    // "Queso +1" gives the id "Queso" and the price 1; "Salsa" has no " +", so its price falls
    // back to 0.
    const [id = '', price = 0] = text.split(' +')
    return option(id, group, { price_adjustment_usdt: Number(price), ...fields })
  })
  const item = { ...product(...options), price_usdt }
  // An array in toMatchObject must also match in length, so this checks that the options form
  // exactly one group.
  expect(modifierGroups(item)).toMatchObject([{ kind }])
  expect(defaultModifierSelection(item)).toEqual({ [group]: chosen })
})

test.each<[string, Partial<ProductModifier>, string[]]>([
  ['one option where the group has no limit', { max_selection: 0 }, ['a']],
  ['as many options as may be chosen', { max_selection: 2 }, ['a', 'b']],
  ['one where any number may be chosen', { max_selection: -1 }, ['a']],
])('a product opens with %s', (_, fields, chosen) => {
  const options = ['a', 'b', 'c'].map((id) => option(id, 'Salsa', fields))
  // The option "d" has no group, and the expected selection has no entry for it.
  const item = product(...options, option('d', null))
  expect(defaultModifierSelection(item)).toEqual({ Salsa: chosen })
})

const paid = { price_adjustment_usdt: 0.5 }

// Being first doesn't help a paid option: "queso" and "grande" are passed over for the free
// options after them. "Extras" may hold two, yet only the free one is chosen.
test('paid extras wait to be chosen', () => {
  const item = product(
    option('queso', 'Extras', { ...paid, max_selection: 2 }),
    option('salsa', 'Extras', { max_selection: 2 }),
    option('grande', 'Tamaño', paid),
    option('pequeño', 'Tamaño'),
  )
  expect(defaultModifierSelection(item)).toEqual({ Extras: ['salsa'], Tamaño: ['pequeño'] })
})

// The base price is 0, so some option has to bring the price. The size at 9 does, while the two
// ungrouped extras at 2 stay out of the selection.
test('an arepa’s price comes from its size, not from paid extras without a group', () => {
  const costs = (price_adjustment_usdt: number) => ({ price_adjustment_usdt })
  const extras = [option('queso', null, costs(2)), option('jamón', null, costs(2))]
  const arepa = { ...product(option('única', 'Tamaño', costs(9)), ...extras), price_usdt: 0 }
  expect(defaultModifierSelection(arepa)).toEqual({ Tamaño: ['única'] })
})

test('what takes something away, as "Sin cebolla", is never chosen by itself', () => {
  const item = product(
    option('Sin cebolla', 'Extras', { max_selection: 3 }),
    option('Sin tomate', 'Quitar'),
    option('Sin salsa', 'Quitar'),
    option('Sin azúcar', 'Café'),
    option('Con azúcar', 'Café'),
  )
  // "Sin azúcar" is chosen because its group also offers "Con azúcar", which makes it one of two
  // answers rather than something to take away.
  const selection = defaultModifierSelection(item)
  expect(selection).toEqual({ Extras: [], Quitar: [], Café: ['Sin azúcar'] })
  // Groups come in the order in which the product first names them, so the second one is "Quitar".
  const [, without] = modifierGroups(item)
  const [tomato] = without!.options
  const chosen = toggleOption(selection, without!, tomato!)
  expect(chosen.Quitar).toEqual(['Sin tomate'])
  expect(toggleOption(chosen, without!, tomato!).Quitar).toEqual([])
})

test.each<[string, Partial<ProductModifier>, string[]]>([
  ['a paid extra', paid, []],
  ['a free option', {}, ['a']],
  ['a required option', { ...paid, is_required: true }, ['a']],
  ['an option that asks for a form', { ...paid, name: 'Llenar #carta' }, ['a']],
])('what is left after a press on the only option: %s', (_, fields, left) => {
  // The fields may replace the name but not the id, so the option is still "a" in the selection
  // when its name is "Llenar #carta".
  const item = product(option('a', 'Acabado', fields))
  expect(defaultModifierSelection(item)).toEqual({ Acabado: left })
  const [group] = modifierGroups(item)
  // The press starts from a chosen "a": a paid extra is let go, while the free, required and form
  // options stay chosen.
  expect(toggleOption({ Acabado: ['a'] }, group!, group!.options[0]!)).toEqual({ Acabado: left })
})

test('required options come first, and all of them', () => {
  const required = { is_required: true }
  // No maximum is given, yet both required options are expected, and "a" is left out although it
  // comes first.
  const item = product(
    option('a', 'Base'),
    option('b', 'Base', required),
    option('c', 'Base', required),
  )
  expect(defaultModifierSelection(item)).toEqual({ Base: ['b', 'c'] })
})

test('one unit of the first variant in stock is proposed', () => {
  const item = product(
    option('s', 'Talla', tracked(0)),
    option('m', 'Talla', tracked(4)),
    option('azul', 'Color', tracked(4)),
  )
  // "s" has no stock, so "m" is proposed, and "Color" gets nothing once one variant stands. The
  // proposal is a list, ['m'], not a count, which is how it differs from what the buyer has
  // counted.
  const selection = defaultModifierSelection(item)
  expect(selection).toEqual({ Talla: ['m'] })
  expect(chosenLines(item, selection, 1)).toMatchObject([{ quantity: 1, modifiers: [{ id: 'm' }] }])
  // Without any variant chosen there is no line at all, rather than a line for the bare product.
  expect(chosenLines(item, {}, 1)).toEqual([])
  // Counting another variant drops the proposed one; counting the proposed one keeps it.
  const groups = modifierGroups(item)
  const [size, color] = groups
  // The fifth argument hands over all groups, so that counting in one can clear the proposal in
  // another. The defaults add one "m": the proposed unit counts as 1, and the result is 2.
  const count = (group = size!, n = 1, by = 1) =>
    countVariant(selection, group, group.options[n]!, by, groups)
  expect(count(color, 0)).toEqual({ Talla: {}, Color: { azul: 1 } })
  expect(count()).toEqual({ Talla: { m: 2 } })
  expect(count(size, 1, -1)).toEqual({ Talla: {} })
})

// With a maximum of 1 a press replaces the choice, and pressing the chosen option keeps it. With
// 2, the option chosen earliest makes room: a, b and then c leaves b, c. With -1 nothing is
// dropped.
test.each<[number, string[], string, string[]]>([
  [1, ['a'], 'b', ['b']],
  [1, ['a'], 'a', ['a']],
  [2, ['a', 'b'], 'c', ['b', 'c']],
  [2, ['b', 'c'], 'b', ['c']],
  [-1, ['a', 'b'], 'c', ['a', 'b', 'c']],
])('with a maximum of %d, %j and then "%s" gives %j', (max_selection, before, id, after) => {
  const [group] = modifierGroups(product(option(id, 'Salsa', { max_selection })))
  expect(toggleOption({ Salsa: before }, group!, group!.options[0]!)).toEqual({ Salsa: after })
})

test('a variant is counted within its stock', () => {
  const [group] = modifierGroups(product(option('s', 'Talla', tracked(2))))
  const size = group!.options[0]!
  const count = (selection: ModifierSelection, by: number) =>
    countVariant(selection, group!, size, by)
  // All 2 of "s" are already counted, so one more changes nothing.
  expect(count({ Talla: { s: 2, m: 1 } }, 1)).toEqual({ Talla: { s: 2, m: 1 } })
  // A count that falls to zero loses its key instead of staying as 0.
  expect(count({ Talla: { s: 1, m: 1 } }, -1)).toEqual({ Talla: { m: 1 } })
})

test('a variant without a stock of its own can be sold among counted ones', () => {
  const item = product(option('mechada', 'Relleno'), option('pollo', 'Relleno', tracked(2)))
  const [group] = modifierGroups(item)
  const selection = countVariant({}, group!, group!.options[0]!, 3)
  const [line] = chosenLines(item, selection, 1)
  expect(line).toMatchObject({ quantity: 3, modifiers: [{ id: 'mechada' }] })
  // The line has to lead back to the same counts, here 3 of "mechada", although that option tracks
  // no stock.
  expect(selectionOfLine(item, line!)).toEqual(selection)
})

test('each counted variant makes a line of its own, at its own price', () => {
  const item = product(
    option('s', 'Talla', tracked(9)),
    option('m', 'Talla', { ...tracked(9), price_adjustment_usdt: 1 }),
    option('x', 'Extras'),
    option('gorra', 'Accesorio', tracked(9)),
  )
  const selection = { Talla: { s: 2, m: 1 }, Extras: ['x'], Accesorio: { gorra: 1 } }
  // The 7 is a quantity for products without counted variants; here the counts 2, 1 and 1 decide.
  // "x" is not counted, so it goes into every line.
  const lines = chosenLines(item, selection, 7)
  expect(
    lines.map(({ quantity, modifiers }) => [quantity, ...modifiers.map(({ id }) => id)]),
  ).toEqual([
    [2, 's', 'x'],
    [1, 'm', 'x'],
    [1, 'gorra', 'x'],
  ])
  // Two at 10, one at 10 + 1 and one at 10 make 41; divided by 4 units, that is 10.25 each.
  expect(priceOfLines(item, lines)).toEqual({ units: 4, totalUsd: 41, unitUsd: 10.25 })
  // One line gives back only its own variant, so "m" is gone and the other counted group is left
  // as an empty object.
  expect(selectionOfLine(item, lines[0]!)).toEqual({
    Talla: { s: 2 },
    Extras: ['x'],
    Accesorio: {},
  })
})
