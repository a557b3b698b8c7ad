/*
 * Checks a post's way through its draft: from a record to a draft, through added photos and
 * validation, to what is sent. Several cases change a few fields of one valid bicycle, so a
 * failure points at the changed field.
 */
import { expect, test } from 'vitest'
import { checkDraft, draftOf, payloadOf, type PostDraft, withPhoto } from './postDraft'

const bicycle = draftOf({ name: 'Bicicleta', price_usdt: '45.50' })

// In the second case the empty address goes before the cut to three. The other way round, only 'a'
// and 'b' would be left.
test.each([
  [{ image_url: 'a', image_urls: [] }, ['a']],
  [{ image_url: 'a', image_urls: ['a', '', 'b', 'c', 'd'] }, ['a', 'b', 'c']],
  [{}, []],
])('the post %j starts with the photos %j', (post, photos) => {
  expect(draftOf(post).photos).toEqual(photos)
})

test('a photo that is chosen twice is kept once, at the front', () => {
  expect(withPhoto(['a', 'b'], 'b')).toEqual(['b', 'a'])
})

test.each<[Partial<PostDraft>, string[]]>([
  [{ title: '  ', price: '' }, ['title', 'price']],
  [{ stock: '0' }, []],
  [{ stock: '-1' }, ['stock']],
  [{ stock: '1.5' }, ['stock']],
  [{ stock: '', price: '0' }, []],
  [{ stock: 'x', type: 'service' }, []],
])('%j is wrong in %j', (change, fields) => {
  // `checkDraft` returns an entry for each checked field, with false where nothing is wrong, so
  // those are dropped first.
  const errors = Object.entries(checkDraft({ ...bicycle, ...change })).filter(([, text]) => text)
  expect(errors.map(([field]) => field)).toEqual(fields)
})

// A service opens with a stock of '1' whatever its record says, while a product with 0 stays sold
// out.
test.each([
  ['product', 0],
  ['service', 1],
] as const)('what was a %s without stock has, as a product, %i', (product_type, stock) => {
  const opened = draftOf({ name: 'Bicicleta', price_usdt: 45, stock: 0, product_type })
  expect(payloadOf({ ...opened, type: 'product' })).toMatchObject({ stock })
})

test.each<[Partial<PostDraft>, object]>([
  [{}, { price_usdt: '45.50', stock: 1, location_id: null, image_url: '', image_urls: [] }],
  [{ stock: '' }, { stock: 0 }],
  [{ stock: '4', type: 'service' }, { stock: 0 }],
])('%j is sent as %j', (change, sent) => {
  expect(payloadOf({ ...bicycle, ...change })).toMatchObject(sent)
})
