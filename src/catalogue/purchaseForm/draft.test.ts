/*
 * Applies made-up invoice readings to drafts and checks the lines, notes and supplier that result.
 * Readings are laid over one another, since the outcome depends on what the draft remembers of the
 * last one: its photo and the very line objects it brought. Most cases share PHOTO as context and
 * override its mode, rate or photo.
 */
import { expect, test } from 'vitest'
import { totalsOf } from './costs'
import { applyInvoiceReading, blankDraft } from './draft'
import { emptyItem, patched } from './lines'

const malta = { id: 'p', name: 'Malta' }
const PHOTO = {
  photo: 'data:a',
  mode: 'preview',
  rate: 40,
  suppliers: [{ id: 7, name: 'Molinos', tax_id: 'v-9876-5' }],
  products: [malta],
  ingredients: [{ id: 'i', name: 'Harina', unit: 'kg' }],
} as const
const typed = { ...blankDraft(), lines: [{ ...emptyItem(), product: malta, quantity: '10' }] }
const paper = {
  notes: 'Leída',
  supplier_tax_id: 'v-98.765',
  items: [{ description: 'Sal', quantity: 'dos', unit: 'Kilogramos', unit_price_ves: 100 }],
}
const paperOf = (...items: [description: string, unit?: string][]) => ({
  items: items.map(([description, unit]) => ({ description, unit, quantity: 2 })),
})

test('a reading replaces the empty line, and finds the supplier', () => {
  // The word "dos" is no number and leaves the quantity empty, while 100 bolívares at 40 become
  // $2.50. The supplier is found although the RIF is punctuated differently.
  expect(applyInvoiceReading(blankDraft(), paper, { ...PHOTO, mode: 'extract' })).toMatchObject({
    supplierId: '7',
    lines: [
      { searchTerm: 'Sal', quantity: '', unit: 'kg', unitCost: '2.50', unitCostVES: '100.00' },
    ],
  })
})

test("a reading adds up to the paper's total, even with tiny costs", () => {
  // In dollars 3 / 245.1 is about 0.012; rounded to 0.01, a thousand bags would come to Bs 2451
  // instead of 3000.
  const bags = { items: [{ description: 'Malta', quantity: 1000, unit_price_ves: 3 }] }
  const read = applyInvoiceReading(blankDraft(), bags, { ...PHOTO, rate: 245.1 })
  expect(totalsOf(read, 245.1).total.ves).toBe(3000)
})

test('a reading keeps what was typed; a preview leaves the supplier alone', () => {
  const own = { ...typed, notes: 'Mía', invoiceNumber: '12' }
  const preview = { ...PHOTO, rate: null }
  const first = applyInvoiceReading(own, paper, preview)
  expect(applyInvoiceReading(first, paper, preview).notes).toBe('Mía\nLeída')
  expect(first).toMatchObject({
    supplierId: '',
    invoiceNumber: '12',
    notes: 'Mía\nLeída',
    lines: [{ product: malta }, { unitCost: '' }],
  })
})

test('a second reading replaces the lines of the first, except edited ones', () => {
  const first = applyInvoiceReading(typed, paperOf(['Sal'], ['Té'], ['Pan']), PHOTO)
  // Patching makes a new object with the same key, which is how an edited line is told from an
  // untouched one.
  const edited = { ...first, lines: patched(first.lines, first.lines[2]!.key, { quantity: '9' }) }
  // With three lines again, "Tè" is matched to "Té" by its place; with two, the match is by
  // description.
  const again = [paperOf(['Sal fina'], ['Tè'], ['Pan']), paperOf(['Pan'], ['Té'])]
  const texts = ({ lines }: typeof first) => lines.map((line) => line.searchTerm + line.quantity)
  const second = applyInvoiceReading(edited, again[0]!, PHOTO)
  expect(texts(second)).toEqual(['10', 'Té9', 'Sal fina2', 'Pan2'])
  expect(texts(applyInvoiceReading(second, again[1]!, PHOTO))).toEqual(['10', 'Té9', 'Pan2'])
  // Another photo replaces nothing: four lines and two new ones.
  const another = applyInvoiceReading(second, again[1]!, { ...PHOTO, photo: 'data:b' })
  expect(another.lines).toHaveLength(6)
  // The page was dropped, and the photo is uploaded and read again.
  const kept = structuredClone({ ...first, reading: { ...first.reading!, photo: '' } })
  // Cloning both lists together keeps their shared line objects, so the earlier lines are still
  // recognised and replaced.
  const found = applyInvoiceReading(kept, paperOf(['Sal'], ['Té'], ['Pan']), PHOTO)
  expect(texts(found)).toEqual(texts(first))
})

test('a reading links a line to the only product of its name, if the unit fits', () => {
  const items = paperOf(['harina ', 'g'], ['Harina'], ['Malta'])
  const linksWith = (...more: { id: string; name: string }[]) =>
    applyInvoiceReading(blankDraft(), items, { ...PHOTO, products: [malta, ...more] }).lines.map(
      (line) => (line.ingredient ?? line.product)?.id,
    )
  // Grams fit an ingredient kept in kg, but a line without a unit doesn't.
  expect(linksWith()).toEqual(['i', undefined, 'p'])
  expect(linksWith({ id: 'h', name: 'HARINA' })).toEqual([undefined, undefined, 'p'])
})
