/*
 * Runs `nextStepOf` over a table of products and situations. Each row states only how its input
 * differs from the defaults in the test body and how its result differs from `CART`, so an empty
 * last column expects the plain step of adding to the cart. The clock is a fixed number that is
 * passed in, so no timers are needed.
 */
import { expect, test } from 'vitest'
import { defaultModifierSelection } from '@/store/products/modifierSelection'
import type { Product, ProductModifier } from '@/store/records'
import { nextStepOf } from './nextStep'

/**
 * Taken from the function's own parameters, so the table follows its signature.
 */
type Choice = Parameters<typeof nextStepOf>[0]
type Around = Parameters<typeof nextStepOf>[1]

/**
 * The name serves as the id, too, so names must differ within a product. `fields` comes last and
 * can override anything.
 */
const option = (name: string, fields: Partial<ProductModifier> = {}): ProductModifier => ({
  id: name,
  name,
  group_name: 'Opciones',
  max_selection: 1,
  ...fields,
})
const bread: Product = { id: 'p', name: 'Pan', price_usdt: 2, stock: 5 }
/**
 * The calendar is on for all products with options, yet only the haircut expects the step "hour":
 * its option has to ask for one.
 */
const withOption = (...modifiers: ProductModifier[]): Product => ({
  ...bread,
  has_calendar: true,
  modifiers,
})
const haircut = withOption(option('Elegir horario #calendario'))
const letter = withOption(option('Llenar formulario #constancia'))
const soldOut = { ...bread, stock: 0 }
/**
 * The product itself costs nothing, so the price comes from the option alone. With nothing chosen
 * the total is zero, and the step is "price".
 */
const byWeight = {
  ...withOption(option('1 kg', { price_adjustment_usdt: 9, max_selection: 2 })),
  price_usdt: 0,
}
const shoes = withOption(option('38', { tracks_stock: true, modifier_stock: 4 }))

/**
 * Its keyword matches the command in the option of `letter`, which ties the two together.
 */
const template = { id: 't', metadata: { trigger_keyword: 'constancia' } }
const answer = {
  template_id: 't',
  template_name: '',
  trigger_keyword: 'constancia',
  field_values: {},
}
/**
 * The hold ends 60 seconds after `NOW`, and `late` is 120 seconds after it. That is still hours
 * before the appointment starts, so those rows test the end of the hold, not a start that has
 * passed.
 */
const NOW = Date.parse('2026-03-02T12:00:00Z')
const appointment = {
  staff_id: 's',
  hold_id: 'h',
  start_at: '2026-03-02T15:00:00Z',
  end_at: '2026-03-02T16:00:00Z',
  held_until: NOW + 60_000,
}
const late = NOW + 120_000
/**
 * The quantity is the only field set here; the cast covers the others. It caps `most` at 3
 * although the test asks for 9.
 */
const offer = { quantity: 3 } as Choice['offer']
const shirt = withOption(option('Camisa #rojo'), option('Camisa #azul'))
const SAVE = 'Guardar cambios'
/** The next step for plain bread. */
const CART = {
  step: null,
  label: 'Agregar al carrito',
  most: undefined,
  canAddAtOnce: false,
}

test.each<
  [what: string, Product, Partial<Choice & Around>, next: Partial<Record<string, unknown>>]
>([
  ['bread', bread, {}, { canAddAtOnce: true }],
  ['a shirt in two colours', shirt, {}, { canAddAtOnce: true }],
  ['a claimed offer', bread, { offer }, { most: 3 }],
  ['what is sold out', soldOut, {}, { step: 'stock', label: 'Agotado' }],
  ['the last one, which the cart has', soldOut, { isCorrection: true }, { label: SAVE }],
  ['shoes without a size', shoes, { modifiers: {} }, { step: 'choice' }],
  ['a sack without its weight', byWeight, { modifiers: {} }, { step: 'price' }],
  ['a haircut', haircut, {}, { step: 'hour', most: 1 }],
  ['a haircut that has its hour', haircut, { appointment }, { most: 1 }],
  ['an hour that ran out', haircut, { appointment, now: late }, { step: 'hour', most: 1 }],
  [
    'one in the cart',
    haircut,
    { appointment, now: late, isCorrection: true },
    { label: SAVE, most: 1 },
  ],
  [
    'a haircut in the market',
    haircut,
    { calendar: 'elsewhere' },
    { step: 'hour', label: 'Reservar en la tienda', most: 1 },
  ],
  ['a haircut where no hours are taken', haircut, { calendar: undefined }, {}],
  ['a letter', letter, {}, { step: 'answers' }],
  ['a letter whose form isn’t read', letter, { templates: undefined }, { step: 'answers' }],
  ['a letter that was written', letter, { documents: [answer], answers: [answer] }, {}],
  ['a neighbour’s letter', letter, { templates: null }, {}],
])('%s', (_, product, given, next) => {
  // `given` comes last and replaces defaults even with undefined: `templates: undefined` really
  // removes the list. The rows tell that apart from null, with which the letter needs no answers.
  const all = {
    product,
    modifiers: defaultModifierSelection(product),
    quantity: 9,
    appointment: null,
    documents: [],
    offer: null,
    calendar: 'here' as const,
    templates: [template],
    answers: [],
    isCorrection: false,
    now: NOW,
    ...given,
  }
  // The one object serves as both arguments. The step is cut down to its `first`, or null if
  // nothing is left to do, so that a row can name it in one word.
  const { step, label, most, canAddAtOnce } = nextStepOf(all, all)
  expect({ step: step?.first ?? null, label, most, canAddAtOnce }).toEqual({ ...CART, ...next })
})
