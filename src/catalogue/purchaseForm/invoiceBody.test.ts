/*
 * Builds small drafts and checks what would be sent for them, what the form shows and what blocks
 * the registration. The same draft goes through the totals, the items and the payments, because
 * these are worked out separately and have to agree. Unless a case changes it, the draft is ten
 * pieces at $10, so $100 or Bs 4000 at the rate of 40. The later tests follow the payments as
 * methods are switched on and off and the total moves.
 */
import { expect, test } from 'vitest'
import { lacksCost, offeredUnpricedAt, totalsOf, typedCost } from './costs'
import { blankDraft, type DraftPatch } from './draft'
import { creditOf, invoiceOf, objectionTo } from './invoiceBody'
import {
  countedByOptions,
  emptyGroup,
  emptyItem,
  emptyOption,
  goodsUnitOf,
  type LinePatch,
  NOT_BOUGHT,
} from './lines'
import { knownIngredient, suggestionsFor } from './links'
import {
  BY_CARD,
  draftsOf,
  type PaymentSplit,
  rateOf,
  togglePaymentMethod,
  updatePaymentDraft,
} from './payments'

const RATE = 40
const product = { id: 'p', name: 'Malta' }
const flour = { product: null, ingredient: { id: 'i', name: 'Harina', unit: 'kg' } }
/**
 * The line's fields are overridden first and the draft's last, so a case that passes its own lines
 * would lose the default one.
 */
const draftOf = (line: LinePatch, more?: DraftPatch) => ({
  ...blankDraft(),
  lines: [{ ...emptyItem(), product, quantity: '10', unitCost: '10', ...line }],
  ...more,
})
/**
 * The second method with nothing paid is there on purpose: a single payment would follow the
 * total, and the amount under test would not stay as typed.
 */
const paying = (method: string, amount: string) => ({
  split: {
    drafts: [
      { method, amount },
      { method: 'usdt_tron', amount: '0' },
    ],
  },
})

// Worked figures: 3 packages of 12 are 36 pieces, and 3 × 24 × 1.16 is 83.52. Under one VAT for
// all, the line's own 8% is ignored. Bs 91 / 40 is 2.275, so ten cost 22.75, where a unit cost
// rounded to 2.28 would give 22.80. Bought options replace the line's quantity of 10. In "1.000"
// the point groups thousands, so 1000 packages of 0.4 kg are 400 kg.
test.each<[string, LinePatch, DraftPatch, quantity: number, total: number]>([
  [
    'packages with VAT',
    { quantity: '3', unit: 'paquete', unitsPerPackage: '12', unitCost: '24', taxRate: '16' },
    {},
    36,
    83.52,
  ],
  ['one VAT for all', { taxRate: '8' }, { taxMode: 'global', globalTaxRate: '16' }, 10, 116],
  ['bolívars, unrounded', typedCost('ves', '91', RATE), {}, 10, 22.75],
  [
    'bolívares typed before the rate was known',
    { unitCost: '', ...typedCost('ves', '91', null) },
    {},
    10,
    22.75,
  ],
  [
    "an option at the line's cost",
    { selectedModifiers: { m: { ...NOT_BOUGHT, qty: '2' } } },
    {},
    2,
    20,
  ],
  [
    'an option at its own',
    { selectedModifiers: { m: { qty: '3', cost: '4', price: '' } } },
    {},
    3,
    12,
  ],
  [
    'grams of goods counted in kilograms',
    { ...flour, quantity: '500', unit: 'g', unitCost: '0.002' },
    {},
    0.5,
    1,
  ],
  [
    'packages of goods counted in kilograms',
    {
      product: { id: 'queso', name: 'Queso', unit: 'kg' },
      quantity: '1.000',
      unit: 'paquete',
      unitsPerPackage: '0,4',
    },
    {},
    400,
    10_000,
  ],
])('%s: the item sent agrees with the total shown', (_, line, more, quantity, total) => {
  const draft = draftOf(line, more)
  // The unit cost is per counted unit, not per package or gram, and includes the VAT.
  expect(invoiceOf(draft, RATE).items).toMatchObject([
    { quantity, total_cost_usdt: total, unit_cost_usdt: total / quantity },
  ])
  expect(totalsOf(draft, RATE).total.usd).toBeCloseTo(total)
  expect(totalsOf(draft, RATE).total.ves).toBeCloseTo(total * RATE)
  expect(objectionTo(draft, RATE)).toBeNull()
})

// Null means that there is nothing to warn of, as a price is set. A cost below one cent still
// shows 0.01, and a product already created with the price 0 shows 0.
test.each<[string, LinePatch, price: number | null]>([
  ['a new product', { product: null }, 10],
  ['one that costs less than a cent', { product: null, unitCost: '0.003' }, 0.01],
  ['one that was created before its cost was typed', { product: { ...product, price_usdt: 0 } }, 0],
  ['one that has a price', { product: { ...product, price_usdt: 12 } }, null],
  ['one that gets a price', { product: null, salePriceUSD: '12' }, null],
])('%s: the line shows the price at which the shop would offer it', (_, line, price) => {
  const [typed] = draftOf({ searchTerm: 'Malta', ...line }).lines
  expect(offeredUnpricedAt(typed!, RATE)).toBe(price)
})

// Null covers both a line without options and options that add up to the line's own 10; a
// differing sum is returned, whether smaller or larger.
test.each([
  [[], null],
  [['4', '6'], null],
  [['0,1', '9,9'], null],
  [['4'], 4],
  [['10', '10'], 20],
])('of 10 with the options %j, the line says that %s are registered', (quantities, counted) => {
  const options = quantities.map((qty, id) => [id, { ...NOT_BOUGHT, qty }])
  const draft = draftOf({ selectedModifiers: Object.fromEntries(options) })
  expect(countedByOptions(draft.lines[0]!)).toBe(counted)
})

test.each<[string, LinePatch]>([
  ['bottles for free', { unitCost: '' }],
  [
    'a variant for free',
    { quantity: '', unitCost: '0', selectedModifiers: { m: { ...NOT_BOUGHT, qty: '2' } } },
  ],
])('%s: the line says that they stay out of the purchase', (_, free) => {
  // A paid line comes first because an invoice without items would be refused for that reason
  // alone.
  const paid = draftOf({}).lines[0]!
  const draft = { ...blankDraft(), lines: [paid, ...draftOf(free).lines] }
  expect(objectionTo(draft, RATE)).toBeNull()
  expect(invoiceOf(draft, RATE).items).toHaveLength(1)
  expect(draft.lines.map((line) => lacksCost(line, RATE))).toEqual([false, true])
})

test('"27/12/26" on an invoice means 2026', () => {
  // A two-digit year typed into a date field arrives as the year 26. A full year stays as it is,
  // and an empty date is sent as null.
  const dayOf = (invoiceDate: string) => invoiceOf(draftOf({}, { invoiceDate }), RATE).invoice_date
  expect(['0026-12-27', '2026-12-27', ''].map(dayOf)).toEqual(['2026-12-27', '2026-12-27', null])
})

// Weighed goods whose product has no unit, or counts pieces, move to kilograms; a product already
// kept in grams stays in grams and gets the full 500.
test.each([
  [undefined, 'kg', 0.5],
  ['unit', 'kg', 0.5],
  ['kg', 'kg', 0.5],
  ['g', 'g', 500],
])('500 g of a product with the unit %s leave it with "%s", and %s more', (unit, next, more) => {
  const draft = draftOf({ product: { ...product, unit }, quantity: '500', unit: 'g' })
  expect(goodsUnitOf(draft.lines[0]!)).toBe(next)
  expect(invoiceOf(draft, RATE).items).toMatchObject([{ quantity: more }])
})

// The line's unit survives if it is a package or converts to the goods' unit. Kilograms can't
// become pieces, so there the goods' unit wins, as it does when none was chosen.
test.each([
  [{ unit: 'paquete' }, 'kg', 'paquete'],
  [{ unit: 'g' }, 'kg', 'g'],
  [{ unit: 'kg' }, 'unit', 'unit'],
  [{ unit: '' }, 'kg', 'kg'],
])('a line with %j that is linked to goods counted in %s has the unit "%s"', (line, unit, kept) => {
  const [choice] = suggestionsFor(
    { ...emptyItem(), ...line, searchTerm: 'que' },
    [{ id: 'q', name: 'Queso', unit }],
    [],
  )
  expect(choice?.patch.unit).toBe(kept)
})

test('a typed name finds the ingredient of that name, with its unit', () => {
  const fish = (id: string, unit: string) => ({ id, name: 'Pescado fresco', unit })
  const [kilos, pieces] = [fish('kilos', 'kg'), fish('pieces', 'unit')]
  const line = { ...emptyItem(), searchTerm: ' pescado  Fresco' }
  expect(knownIngredient(line, [kilos])).toMatchObject({ ingredient: kilos, unit: 'kg' })
  // Of two ingredients with the same name, the one whose unit can be converted from grams is
  // taken, though it comes second.
  expect(knownIngredient({ ...line, unit: 'g' }, [pieces, kilos])).toMatchObject({
    ingredient: kilos,
    unit: 'g',
  })
  // Part of a name is not enough for a match.
  expect(knownIngredient({ ...line, searchTerm: 'Pescado' }, [kilos])).toBeUndefined()
})

/**
 * An option that was typed but not yet created counts in the total, while no item can be sent for
 * it: 12 × 10 against 10 × 10 gives the difference of $20.
 */
const uncreated = [{ ...emptyGroup(), options: [{ ...emptyOption(), qty: '12' }] }]

// Without a rate, a cost typed in bolívares is worth nothing in dollars, so no item is left. Bs
// 4010 / 40 is $100.25 and too much, but two cents over the total pass as the same sum.
test.each<[LinePatch, DraftPatch, number | null, RegExp | null]>([
  [{ product: null }, {}, RATE, /^Selecciona o crea/],
  [{ unitCost: '', unitCostVES: '400' }, {}, null, /^Agrega al menos/],
  [{}, paying('bs_cash', '4000'), null, /^Falta tasa/],
  [
    {},
    paying('bs_cash', '4010'),
    RATE,
    /Total: \$100,00 \/ Pagado: \$100,25 \(diferencia: \$0,25\)$/,
  ],
  [{}, paying('cash_usdt', '100.02'), RATE, null],
  [{ newModifiersDraft: uncreated }, {}, RATE, /^Los ítems no coinciden.*diferencia: \$20,00/],
])('objection %#', (line, more, rate, objection) => {
  expect(objectionTo(draftOf(line, more), rate)).toEqual(
    objection && expect.stringMatching(objection),
  )
})

// Paying too little is allowed and becomes debt. Two cents short count as paid.
test.each([
  ['', 100],
  ['50', 50],
  ['99.98', 0],
])('of $100, a store that pays "%s" owes %s', (amount, credit) => {
  const draft = draftOf({}, paying('cash_usdt', amount))
  expect([objectionTo(draft, RATE), creditOf(draft, RATE)]).toEqual([null, credit])
})

test('the notes of a purchase name its VAT', () => {
  const notesOf = (taxRate: string, notes: string, rate: number | null) =>
    invoiceOf(draftOf({ taxRate }, { notes }), rate).notes
  // Ten pieces at $10 with 16% carry $16 of VAT; without a rate, the bolívares are left out.
  expect(notesOf('16', ' Con factura ', RATE)).toBe('Con factura\nIVA incluido: $16,00 (Bs 640,00)')
  expect(notesOf('16', '', null)).toBe('IVA incluido: $16,00')
  expect(notesOf('0', '', RATE)).toBeNull()
})

test('the notes of a purchase name a RIF that its supplier doesn’t tell', () => {
  const suppliers = [{ id: 1, name: 'Mayorista', tax_id: 'j-30791524-8' }]
  const notesOf = (digits: string, supplierId = '1') => {
    const rif = { letter: 'J', digits }
    const draft = draftOf({ taxRate: '16' }, { notes: 'Fiado', rif, supplierId })
    return invoiceOf(draft, RATE, suppliers).notes?.split('\n')
  }
  // The last of the three lines is the VAT. A RIF that the chosen supplier already has adds none,
  // but without a chosen supplier it is noted even if known.
  expect(notesOf('123456789')).toEqual(['Fiado', 'RIF: J-12345678-9', expect.any(String)])
  expect(notesOf('307915248')).toHaveLength(2)
  expect(notesOf('307915248', ''), 'typed before the suppliers were read').toHaveLength(3)
  expect(notesOf('')).toHaveLength(2)
})

test('a single payment follows the total, two do not, and one always stays', () => {
  const [total, later] = [
    { usd: 100, ves: 4000 },
    { usd: 50, ves: 2000 },
  ]
  const shown = (typed: typeof BY_CARD) =>
    [total, later].map((now) => draftsOf(typed, now)[0]!.amount)
  const typing = (amount: string, from = total) =>
    shown(updatePaymentDraft(BY_CARD, from, 'bs_pos', { amount }))
  // A typed amount stays when the total changes, even if it was emptied. One that equals the
  // total, like 4000, goes on following it.
  expect(typing('1')).toEqual(['1', '1'])
  expect(typing('')).toEqual(['', ''])
  expect(typing('4000')).toEqual(['4000', '2000.00'])
  expect(typing('50', { usd: 0, ves: 0 })).toEqual(['50', '50'])

  // Adding a method freezes the first amount at 4000.00, and the new one starts empty.
  const two = togglePaymentMethod(BY_CARD, total, 'cash_usdt')
  expect(draftsOf(two, later).map(({ amount }) => amount)).toEqual(['4000.00', ''])
  const cash = togglePaymentMethod(two, later, 'bs_pos')
  // Left alone, the untouched cash payment takes over the whole total; an amount typed before,
  // like the 50 below, is kept.
  expect(draftsOf(cash, later)).toEqual([{ method: 'cash_usdt', amount: '50.00' }])
  expect(togglePaymentMethod(cash, later, 'cash_usdt')).toEqual(BY_CARD)
  const half = updatePaymentDraft(two, total, 'cash_usdt', { amount: '50' })
  expect(draftsOf(togglePaymentMethod(half, total, 'bs_pos'), total)[0]?.amount).toBe('50')
})

test("the supplier's rate stays when the way of payment changes", () => {
  const total = { usd: 100, ves: 4100 }
  const press = (split: PaymentSplit, ...methods: string[]) =>
    methods.reduce((now, method) => togglePaymentMethod(now, total, method), split)
  const withRate = (split: PaymentSplit) =>
    updatePaymentDraft(split, total, 'bs_pos', { rate: '41' })
  const transfer = press(withRate(BY_CARD), 'bs_transfer', 'bs_pos')
  expect(rateOf(transfer, RATE)).toBe(41)
  // Pressing "bs_pos" twice removes and adds it again, so that both methods are chosen when the
  // rate is typed.
  const undecided = press(BY_CARD, 'bs_transfer', 'bs_pos', 'bs_pos')
  expect(rateOf(press(withRate(undecided), 'bs_pos'), RATE)).toBe(41)
  expect(rateOf(togglePaymentMethod(transfer, total, 'bs_transfer'), RATE)).toBe(41)
})

test.each([
  ['usd', '10', '4100.00', 100],
  ['ves', '400', '4000.00', 97.56],
] as const)(
  "who typed costs in %s and paid at another rate than the day's has paid all of them",
  (currency, cost, amount_original, total) => {
    // The cost is typed at the day's rate of 40 and then settled at 41. Dollars stay $100 and need
    // Bs 4100; bolívares stay Bs 4000 and are worth 4000 / 41, or $97.56.
    const draft = draftOf(typedCost(currency, cost, RATE))
    const split = updatePaymentDraft(BY_CARD, totalsOf(draft, RATE).total, 'bs_pos', { rate: '41' })
    // The rate has to come from the split, as the caller's rate would value costs and payment
    // differently.
    const [paid, rate] = [{ ...draft, split }, rateOf(split, RATE)]
    expect(invoiceOf(paid, rate).payments_draft).toMatchObject([
      { amount_original, exchange_rate: 41 },
    ])
    expect(totalsOf(paid, rate).total.usd).toBeCloseTo(total)
    expect([objectionTo(paid, rate), creditOf(paid, rate)]).toEqual([null, 0])
  },
)
