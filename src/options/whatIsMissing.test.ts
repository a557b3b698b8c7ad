/*
 * Checks what stands between a buyer and the cart. The first table runs products through
 * onePressOf and pins the price of the default choice and what the dialog must ask for. The second
 * gives whatIsMissing a growing set of answers, so that each row uncovers the next thing in its
 * fixed order: choice, answers, CV, hour.
 */
import { expect, test } from 'vitest'
import type { Product, ProductModifier } from '@/store/records'
import { onePressOf, whatIsMissing } from './whatIsMissing'

const option = (name: string, fields: Partial<ProductModifier> = {}): ProductModifier => ({
  id: name,
  name,
  group_name: 'Opciones',
  max_selection: 1,
  ...fields,
})
/**
 * An option that adds to the price. Options with the same group_name compete in one group.
 */
const costs = (name: string, price_adjustment_usdt: number, group_name = 'Opciones') =>
  option(name, { price_adjustment_usdt, group_name })
const counted = { tracks_stock: true, modifier_stock: 4 }

/**
 * has_calendar is always on, so whether an hour is asked for depends on the options alone.
 */
const productOf = (price_usdt: number, modifiers: ProductModifier[]): Product => ({
  id: 'p',
  name: 'Producto',
  price_usdt,
  has_calendar: true,
  modifiers,
})

// Columns: name, base price, options, what is asked, price of one unit. The drink that costs gives
// 5 + 2 = 7, as the first option is preselected although the second is cheaper; a lone paid extra
// is not, so its price stays 5.
test.each<[string, number, ProductModifier[], ReturnType<typeof onePressOf>['asked'], number]>([
  ['nothing to choose', 5, [], null, 5],
  ['a combo with its first drink', 5, [option('Malta'), option('Café')], null, 5],
  ['a drink that costs', 5, [costs('Grande', 2), costs('Mediano', 1)], null, 7],
  ['an extra that can be left out', 5, [costs('Queso', 1)], null, 5],
  ['a colour', 5, [option('Camisa #rojo')], null, 5],
  ['counted sizes', 20, [option('38', counted), option('39', counted)], 'choice', 20],
  ['sizes that are all sold', 20, [option('38', { ...counted, modifier_stock: 0 })], 'choice', 20],
  ['sizes that make the price', 0, [costs('Pequeña', 9), costs('Grande', 17)], 'choice', 9],
  ['one size that makes the price', 0, [costs('1 kg', 2.3)], 'choice', 2.3],
  [
    'one size, beside options that cost a little or nothing',
    0,
    [
      option('En grano', { group_name: 'Molienda' }),
      costs('Molido', 0.5, 'Molienda'),
      costs('1 kg', 9),
    ],
    'choice',
    9,
  ],
  ['a free trial before what costs', 0, [option('Prueba'), costs('Mes', 30)], 'choice', 0],
  ['a free check-up', 0, [costs('Limpieza', 20, 'Extras')], 'choice', 0],
  ['a gift', 0, [option('Café')], null, 0],
  ['an hour', 5, [option('Elegir horario #calendario')], 'hour', 5],
  [
    'an hour of one of two lengths',
    0,
    [
      option('Elegir horario #calendario'),
      costs('30 min', 10, 'Duración'),
      costs('1 h', 18, 'Duración'),
    ],
    'hour',
    10,
  ],
  ['a form', 5, [option('Llenar formulario #constancia')], 'answers', 5],
  ['a CV', 5, [option('Hacer mi currículum #nuevocur')], 'answers', 5],
])('one press on a product with %s', (_, price, modifiers, asked, priceUsd) => {
  // onePressOf passes no templates, so a form and a CV both show up as 'answers' here.
  expect(onePressOf(productOf(price, modifiers))).toMatchObject({ asked, priceUsd })
})

const templates = [{ id: 't', metadata: { trigger_keyword: 'constancia' } }]
/**
 * Empty field_values still count as answered, since the lookup compares keyword and template id
 * and not the fields.
 */
const answers = [
  { template_id: 't', template_name: '', trigger_keyword: 'constancia', field_values: {} },
]
/**
 * The arrow passes just the name; handing option itself to map would send the index as its fields.
 */
const [letter, cv, hour] = ['#constancia', '#cv', '#calendario'].map((name) => option(name))
const all = [letter!, cv!, hour!]

// In the second row answers are given, yet the result is 'answers' without a template, because
// unread templates are checked first.
test.each<[string, ProductModifier[] | null, Parameters<typeof whatIsMissing>[2], object | null]>([
  ['a variant', null, { templates }, { first: 'choice' }],
  ['the questions, while they are not read', all, { answers }, { first: 'answers' }],
  ['the answers', all, { templates }, { first: 'answers', template: templates[0] }],
  ['the CV', all, { templates, answers }, { first: 'cv', option: cv }],
  ['the hour', [letter!, hour!], { templates, answers }, { first: 'hour' }],
  ['nothing', [letter!, hour!], { templates, answers, hasHour: true }, null],
])('the first thing missing from a choice is %s', (_, modifiers, given, missing) => {
  // null stands for no chosen line, which ends the check before any option is looked at.
  const lines = modifiers ? [{ quantity: 1, modifiers }] : []
  expect(whatIsMissing(productOf(1, all), lines, given)).toEqual(missing)
})
