/*
 * Tests how stored stores become form values, how these become a save, and how a save is
 * recognised in what is stored afterwards. The cases start from one sparse store and override what
 * they are about.
 */
import { expect, test } from 'vitest'
import type { Store } from '@/store/records'
import { checkStoredStore, isSaved, saveOf, valuesOf } from './storeValues'

/**
 * Has just an id, a slug and a name, so the other values in the tests come from the defaults of
 * `valuesOf`.
 */
const STORE: Store = { id: 1, slug: 'la-espiga', name: 'La Espiga' }

// The second case is JSON in a text: capitals are lowered, the unknown `eur` is dropped and the
// repeated code counts once. Where no known currency is left, or the text can't be read, the four
// known ones are ticked.
test.each<[Store['allowed_currencies'], string[]]>([
  [
    ['ves', 'usdt'],
    ['ves', 'usdt'],
  ],
  ['["COINS", "eur", "coins"]', ['coins']],
  [['eur'], ['coins', 'fires', 'usdt', 'ves']],
  ['no se lee', ['coins', 'fires', 'usdt', 'ves']],
  [null, ['coins', 'fires', 'usdt', 'ves']],
])('the currencies %j tick %j', (allowed_currencies, ticked) => {
  expect(valuesOf({ ...STORE, allowed_currencies }).currencies).toEqual(ticked)
})

test('an emptied text keeps the stored one; an emptied date or number is cleared', () => {
  const values = { ...valuesOf(STORE), name: ' ', city: ' Caracas ', due_date: '', grace_days: '' }
  const { settings } = saveOf(values, true)
  // The trip through JSON drops keys that are `undefined`, as a request body would. The blank name
  // is therefore absent, while the emptied date is an explicit null and the emptied number is 0.
  expect(JSON.parse(JSON.stringify(settings))).toEqual({
    store_type: 'papeleria',
    commission_percentage: 0,
    level: 3,
    is_hidden: false,
    allowed_currencies: ['coins', 'fires', 'usdt', 'ves'],
    location_patch: { city: 'Caracas' },
    subscription_status: 'active',
    subscription_next_due_date: null,
    subscription_grace_period_days: 0,
    subscription_notify_days_before: 7,
  })
  expect(saveOf(values, false).settings).not.toHaveProperty('subscription_status')
})

test('a subscription due on "15/01/27" is due in 2027', () => {
  const { settings } = saveOf({ ...valuesOf(STORE), due_date: '0027-01-15' }, true)
  expect(settings.subscription_next_due_date).toBe('2027-01-15')
})

// The limit of 100 is itself allowed, and an empty commission passes.
test.each([
  ['', false],
  ['100', false],
  ['2.5', true],
  ['-1', true],
  ['101', true],
])('a commission of "%s" is refused: %s', (commission, isRefused) => {
  expect(Boolean(checkStoredStore({ ...valuesOf(STORE), commission }).commission)).toBe(isRefused)
})

test('a save counts as done only when all of it is stored', () => {
  const sent = saveOf(
    {
      ...valuesOf(STORE),
      name: 'La Espiga Dorada',
      logo_url: 'data:image/png;base64,AA',
      places: { added: ['b'], removed: ['a'] },
    },
    false,
  )
  const stored = { ...STORE, name: 'La Espiga Dorada', logo_url: '/uploads/new.png' }
  const before = { logo_url: '/uploads/old.png' }
  // The logo was sent as image data but is stored under a path, so it counts as saved because the
  // path differs from the one before.
  expect(isSaved(sent, stored, ['b'], before)).toBe(true)
  expect(isSaved(sent, { ...stored, name: 'La Espiga' }, ['b'], before)).toBe(false)
  // With the old path still in place, the new logo hasn't been stored.
  expect(isSaved(sent, { ...stored, logo_url: before.logo_url }, ['b'], before)).toBe(false)
  // Place `b` was added, but `a`, which the save removes, is still there.
  expect(isSaved(sent, stored, ['a', 'b'], before)).toBe(false)
})
