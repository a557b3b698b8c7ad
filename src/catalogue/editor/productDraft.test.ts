/*
 * Checks a product's way from its stored record through draftOf into the editor, and back through
 * payloadOf or updateOf to what is sent. The later cases involve three states: the record as
 * opened, the draft edited from it, and the record as it stands at saving. updateOf merges them
 * field by field, and the cases fix which one wins. Some drafts are changed in place within a
 * case, so the order of steps matters there.
 */
import { expect, test } from 'vitest'
import type { Product, Store } from '@/store/records'
import { newGroup, newOption } from './modifierGroups'
import {
  draftErrors,
  draftOf,
  isStoredAs,
  payloadOf,
  type ProductDraft,
  updateOf,
} from './productDraft'

const SPA: Store = { id: 1, slug: 'spa', name: 'Spa', store_type: 'estetica' }
/**
 * Has both a stock and a calendar, so each row of the table shows which of the two its kind and
 * store let through.
 */
const CUT: Product = {
  id: 1,
  name: 'Corte',
  product_type: 'service',
  stock: 9,
  has_calendar: true,
  default_duration_minutes: 30,
}

test.each([
  [CUT, SPA, { stock: 0, has_calendar: true, default_duration_minutes: '30' }],
  [CUT, { ...SPA, store_type: 'otro' }, { has_calendar: false, default_duration_minutes: '' }],
  [{ ...CUT, product_type: 'product' }, SPA, { stock: 9, has_calendar: false }],
] as const)(
  'only a beauty service has a calendar, and no service a stock (%#)',
  (product, store, sent) => expect(payloadOf(draftOf(product), store)).toMatchObject(sent),
)

test('a record of an older release keeps its joint owner and main picture; mixed tiers mean "include"', () => {
  // The main picture moves to the front, and its repetition and the empty address are dropped. A
  // single 'include' decides the mode for both tiers.
  const draft = draftOf({
    conjunto_user_id: 'ana',
    image_url: '/b.png',
    image_urls: ['/a.png', '/b.png', ''],
    assigned_tiers: [
      { tier_id: 'a', mode: 'exclude' },
      { tier_id: 'b', mode: 'include' },
    ],
  })
  expect(payloadOf(draft, SPA)).toMatchObject({
    conjunto_user_ids: ['ana'],
    image_url: '/b.png',
    image_urls: ['/b.png', '/a.png'],
    tier_assignments: [
      { tier_id: 'a', mode: 'include' },
      { tier_id: 'b', mode: 'include' },
    ],
  })
  // The draft still holds both tier ids; the mode alone empties the list.
  expect(payloadOf({ ...draft, visibility: 'all' }, SPA).tier_assignments).toEqual([])
})

test('an option with a price but no name is an error, and not dropped', () => {
  const [named, priced, empty] = [newOption('a'), newOption('b'), newOption('c')]
  const options = [{ ...named, name: 'Con vacía' }, { ...priced, priceAdjustmentUsdt: '15' }, empty]
  const groups = [{ ...newGroup('g'), groupName: 'Bombona', options }]
  const draft = { ...draftOf({ name: 'Gas', has_modifiers: true }), groups }
  // Places count from 0, group first: this is the second option of the first group. The third is
  // blank, so dropping it loses nothing and it isn't refused.
  expect(refusedIn(draft)).toEqual(['groups.0.1'])
  expect(refusedIn({ ...draft, has_modifiers: false })).toEqual([])
})

test('an update leaves an untouched stock unrounded', () => {
  const cheese = { id: 1, name: 'Queso', stock: '2.500' }
  // The draft's '2.5' equals the stored '2.500' once both are read as numbers, so the field is
  // left out. Sent, it would be cut to a whole number, as 12.9 is below.
  expect(updateOf(draftOf(cheese), SPA, cheese)).not.toHaveProperty('stock')
  expect(updateOf({ ...draftOf(cheese), stock: '12.9' }, SPA, cheese).stock).toBe(12)
})

/**
 * Keeps the places whose check gave a text; a passed check gives false or an empty string. Tests
 * above may use this constant, because their callbacks run after the module has been evaluated.
 */
const refusedIn = (draft: ProductDraft) =>
  Object.entries(draftErrors(draft)).flatMap(([place, text]) => (text ? place : []))

test('a link that would run code is refused, an empty one is accepted', () => {
  const links = ['javascript:alert(1)', 'https://example.com', ''].map((url) => ({
    url,
  }))
  expect(refusedIn(draftOf({ name: 'X', links }))).toEqual(['links.0'])
})

test('a group with options needs a name, as they would be dropped without one', () => {
  const typed = { ...newGroup('a'), options: [{ ...newOption('b'), name: 'Grande' }] }
  const draft = { ...draftOf({ name: 'X' }), groups: [newGroup('c'), typed] }
  // The first group has no name either, but its only option is blank, so nothing typed would be
  // lost.
  expect(refusedIn({ ...draft, has_modifiers: true })).toEqual(['groups.1'])
  expect(refusedIn(draft)).toEqual([])
})

test('an update leaves a product uncounted that has no stock', () => {
  const coffee = { id: 1, name: 'Café', stock: null }
  // A stock of null reads as 0 on both sides of the comparison, so it counts as unedited, and no 0
  // is sent in its place.
  expect(updateOf(draftOf(coffee), SPA, coffee)).not.toHaveProperty('stock')
  expect(updateOf({ ...draftOf(coffee), stock: '5' }, SPA, coffee).stock).toBe(5)
})

test('editing variants keeps losses and sales made meanwhile; a typed count replaces them', () => {
  const shirt = (stock: number, ...sizes: number[]): Product => ({
    id: 1,
    name: 'Franela',
    stock,
    has_modifiers: true,
    modifiers: sizes.map((modifier_stock, place) => ({
      id: `size-${place}`,
      group_name: 'Talla',
      name: `${place}`,
      tracks_stock: true,
      modifier_stock,
    })),
  })
  // Two were lost before the editor opened, and one of the first size is sold while it is open.
  const draft = { ...draftOf(shirt(8, 6, 4)), isModifiersDirty: true }
  const sent = (first: string, second: string) => ({
    modifierGroups: [{ options: [{ modifier_stock: first }, { modifier_stock: second }] }],
  })
  // The first size wasn't edited, so it takes today's 5. The sum of 5 + 4 = 9 then equals today's
  // sum, and the product's own 7 stays, though it differs from 9.
  const update = () => updateOf(draft, SPA, shirt(7, 5, 4))
  expect(update()).toMatchObject(sent('5', '4'))
  expect(update()).not.toHaveProperty('stock')
  // Counts as an edit because `read` is a separate copy that still holds 4. The sum becomes 5 + 10
  // = 15, no longer today's 9, so it is sent as the product's stock.
  draft.groups[0]!.options[1]!.modifier_stock = '10'
  expect(update()).toMatchObject({ ...sent('5', '10'), stock: 15 })
  // Without options, the stock is typed directly again.
  Object.assign(draft, { has_modifiers: false, stock: '30' })
  expect(update().stock).toBe(30)
})

test('an update keeps what others have changed in fields that were not edited', () => {
  const sizes = (...rows: [id: string, name: string, price: number][]): Product => ({
    id: 1,
    name: 'Franela',
    modifiers: rows.map(([id, name, price_adjustment_usdt]) => ({
      id,
      name,
      price_adjustment_usdt,
      group_name: 'Talla',
    })),
  })
  const opened = sizes(['s', 'S', 1], ['m', 'M', 2], ['l', 'L', 3])
  const draft = { ...draftOf(opened), isModifiersDirty: true }
  draft.groups[0]!.options[0]!.name = 'Chica'
  // L was among the opened rows, so its absence from the draft means it was deleted, and today's
  // row doesn't bring it back. XL wasn't among them, so it was added since and stays.
  draft.groups[0]!.options.splice(2)
  const today = sizes(['s', 'S', 1.5], ['m', 'M', 2.5], ['l', 'L', 3], ['xl', 'XL', 4])
  // Without the opened record, today's rows would count as known, and XL would be taken for a
  // deleted option.
  const { modifierGroups } = updateOf(draft, SPA, today, opened)
  expect(
    modifierGroups![0]!.options.map(({ name, priceAdjustmentUsdt }) => [name, priceAdjustmentUsdt]),
  ).toEqual([
    ['Chica', 1.5],
    ['M', 2.5],
    ['XL', 4],
  ])
})

test('an option is stored once, even if the answer to its first saving got lost', () => {
  const size = (id: string, name: string, group_name: string) => ({
    id,
    name,
    group_name,
    tracks_stock: true,
    modifier_stock: 5,
  })
  const opened: Product = {
    id: 1,
    name: 'Franela',
    has_modifiers: true,
    modifiers: [size('s', 'S', 'Talla')],
  }
  const draft = { ...draftOf(opened), isModifiersDirty: true }
  // Has no `read` and another id than its stored row, so only the names of group and option can
  // show that both are the same.
  const typed = (name: string) => ({ ...newOption(name), name, modifier_stock: '5' })
  draft.groups[0]!.options.push(typed('XL'))
  const group = { ...newGroup('new'), groupName: 'Corte', tracks_stock: true }
  draft.groups.push({ ...group, options: [typed('Recto')] })
  // What the first saving stored before its answer got lost. With these rows the three options
  // hold 5 each, hence the stock of 15.
  const rows = [size('x', 'XL', 'Talla'), size('r', 'Recto', 'Corte')]
  const today = { ...opened, stock: 15, modifiers: [...opened.modifiers!, ...rows] }
  const { modifierGroups } = updateOf(draft, SPA, today, opened)
  // The stored group Corte has another id than the typed one. Its only option is recognised as
  // sent again, which leaves that group empty, so it isn't added a second time.
  expect(modifierGroups!.map(({ options }) => options.map(({ name }) => name))).toEqual([
    ['S', 'XL'],
    ['Recto'],
  ])
  const sent = { ...updateOf(draft, SPA, opened), price_usdt: '' }
  expect(isStoredAs(opened, sent, SPA)).toBe(false)
  // The ids differ between the two sides, and the price is 0 on one and empty on the other. plain
  // evens out both before comparing.
  expect(isStoredAs({ ...today, price_usdt: 0 }, sent, SPA)).toBe(true)
})
