/*
 * Checks how a RIF is read, stored, shown and matched with a supplier.
 */
import { expect, test } from 'vitest'
import { formatRifForDisplay, parseRif, storedRif, supplierWithRif } from './rif'

// "307" shows the difference between the two forms: storing assumes the letter J, while the
// display adds none. "abc" has no digits, so nothing is stored and the text itself is shown in
// capitals.
test.each([
  [' v-30.791.524-8', 'V307915248', 'V-30791524-8'],
  ['g-2000-1', 'G20001', 'G-2000-1'],
  ['J7', 'J7', 'J-7'],
  ['307', 'J307', '30-7'],
  ['abc', '', 'ABC'],
  [null, '', ''],
])('%s is stored as "%s" and shown as "%s"', (written, stored, shown) => {
  expect(storedRif(parseRif(written))).toBe(stored)
  expect(formatRifForDisplay(written)).toBe(shown)
})

test('a supplier is found with any dashes and case, and never by an empty RIF', () => {
  // The first supplier has an empty tax_id, which a search by an empty RIF must not take for a
  // match.
  const suppliers = [
    { id: 1, name: 'Sin RIF', tax_id: '' },
    { id: 2, name: 'Molinos', tax_id: 'j-9876-5' },
  ]
  expect(supplierWithRif(suppliers, { letter: 'J', digits: '98765' })?.id).toBe(2)
  expect(supplierWithRif(suppliers, { letter: 'V', digits: '98765' })).toBeUndefined()
  expect(supplierWithRif(suppliers, { letter: 'J', digits: '' })).toBeUndefined()
})
