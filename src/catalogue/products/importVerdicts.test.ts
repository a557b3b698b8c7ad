/*
 * Checks what an import would send for each row and which warnings it would count, by running
 * importOf on small files against small catalogues. Each test covers one decision: which stored
 * product a row means, whether its stock is sent, which prices drop, and which rows clash by name
 * or code. The inputs are plain objects, so reading the CSV plays no part. Sent products keep the
 * order of the rows, which the expected arrays rely on.
 */
import { expect, test } from 'vitest'
import type { Product } from '@/store/records'
import { importOf } from './importVerdicts'

test('an import names changed stocks, untouched variants, and new products without price or stock', () => {
  const variant = { id: 'v', name: 'Verde', tracks_stock: true }
  const products = [
    { id: 'a', name: 'Pan', stock: '5.00' },
    { id: 'b', name: 'Té', sku: '9', stock: null, modifiers: [variant] },
    { id: 'c', name: 'Cable', stock: 20 },
    { id: 'd', name: 'Corte' },
  ]
  // In order: an unchanged stock, a product found by code whose variants hold the stock, a recount
  // from 20 to 400, a new product without price, a new one without stock, and a product without a
  // stock of its own.
  const rows = [
    { id: 'a', name: 'Pan', stock: 5 },
    { sku: '9', name: 'Té', stock: 4 },
    { id: 'c', stock: 400, price_usdt: 2 },
    { name: 'Café', stock: 4 },
    { name: 'Malta', price_usdt: 1 },
    // Services are exported with a stock of 0.
    { id: 'd', stock: 0 },
  ]
  const imported = (keepsStock: boolean, strategy: 'update' | 'ignore' = 'update') =>
    importOf(rows, products, { strategy, keepsStock })
  expect(imported(false).effects).toEqual({
    merged: [],
    cheaper: [],
    recounted: 1,
    byVariants: 1,
    unpriced: 1,
    unstocked: 1,
    doubled: 0,
    namesakes: 0,
  })
  // With "ignore", stored products aren't updated, so a different stock is no recount.
  expect(imported(false, 'ignore').effects.recounted).toBe(0)
  const stocks = (keepsStock: boolean) => imported(keepsStock).products.map(({ stock }) => stock)
  // The 5 in the file is the exported stock, and no new count: bread may be sold meanwhile.
  expect(stocks(false)).toEqual([undefined, undefined, 400, 4, undefined, undefined])
  // keepsStock holds back only the 400 for a stored product; the 4 of the new Café is still sent,
  // as there is no earlier stock to keep.
  expect(stocks(true)).toEqual([undefined, undefined, undefined, 4, undefined, undefined])
})

// Each case gives the rows, the stored id expected for each, and the count of doubled. A name
// decides only if one product and one row bear it and the codes don't conflict: "Malta" with code
// 8 is new beside the stored code 7, while two plain "Malta" rows match nothing and both count as
// doubled.
test.each([
  ['a new phone case', [{ name: 'Forro' }], [undefined], 0],
  ['a name typed anew', [{ name: ' cafe MARRON' }], ['cafe'], 0],
  ["the other branch's id", [{ id: 'far', name: 'Café marrón' }], ['cafe'], 0],
  ['another code', [{ sku: '8', name: 'Malta' }], [undefined], 0],
  ['a code for one without', [{ sku: '8', name: 'Café marrón' }], ['cafe'], 0],
  ['a name that two bear', [{ name: 'Franela' }], [undefined], 1],
  ['two rows for one', [{ name: 'Malta' }, { name: 'Malta' }], [undefined, undefined], 2],
  ['one that another row means', [{ name: 'Malta' }, { sku: '7' }], [undefined, 'malta'], 1],
] as const)('a row finds its product, or none: %s', (_, rows, ids, doubled) => {
  const products = [
    { id: 'cafe', name: 'Café marrón' },
    { id: 'malta', name: 'Malta', sku: '7' },
    { id: 'azul', name: 'Franela' },
    { id: 'roja', name: 'Franela' },
  ]
  const sent = importOf(rows, products, { strategy: 'update', keepsStock: false })
  const known = new Set(products.map(({ id }) => id as unknown))
  expect(sent.products.map(({ id }) => (known.has(id) ? id : undefined))).toEqual(ids)
  expect(sent.effects.doubled).toBe(doubled)
})

test('a code that lost its leading zeros in a spreadsheet still finds its product, and is stored with them', () => {
  const products = ['007', '70', '07', '0070'].map((sku) => ({ id: `of ${sku}`, name: sku, sku }))
  const rows = ['70', '007', '7', '0'].map((sku) => ({ name: `Nuevo ${sku}`, sku }))
  const sent = (known: Product[]) =>
    importOf(rows, known, { strategy: 'update', keepsStock: false }).products
  // Exact codes win, so 70 and 007 are found at once. The 7 fits both 007 and 07 and so means
  // neither, and 0 keeps its only digit and finds nothing.
  expect(sent(products).map(({ id }) => id)).toEqual(['of 70', 'of 007', undefined, undefined])
  // With 007 gone, 7 fits only 07, and the stored code is sent in place of the file's.
  expect(sent(products.slice(2))[2]).toMatchObject({ id: 'of 07', sku: '07' })
})

test('an import names the prices that it would lower', () => {
  const products = [
    { id: 'malta', name: 'Malta', price_usdt: '1.50' },
    { id: 'pan', name: 'Pan', price_usdt: 1 },
  ]
  const rows = [
    { id: 'malta', price_usdt: 1.2 },
    { id: 'pan', price_usdt: 1 },
    { name: 'Queso', price_usdt: 0.5 },
  ]
  const cheaper = (strategy: 'update' | 'ignore') =>
    importOf(rows, products, { strategy, keepsStock: false }).effects.cheaper
  // Only Malta drops, from 150 to 120 cents; Pan keeps its price and Queso has no stored one.
  expect(cheaper('update')).toEqual(['Malta: $1,20 en vez de $1,50'])
  expect(cheaper('ignore')).toEqual([])
})

test('an import counts new products that differ from others only by their code', () => {
  const losartan = (sku: string) => ({ name: 'Losartán 50 mg', sku })
  const rows = [losartan('1'), losartan('2'), losartan('2'), { name: 'Enalapril', sku: '3' }]
  const namesakes = (products: Product[]) =>
    importOf(rows, products, { strategy: 'update', keepsStock: false }).effects.namesakes
  // The count is of rows, not products: codes 1 and 2 share a name, so all three Losartán rows
  // count, also the two with the same code.
  expect(namesakes([])).toBe(3)
  expect(namesakes([{ id: 'a', name: 'enalapril', sku: '9' }])).toBe(4)
})

test('an import names the lines that share a code and would become one product', () => {
  const box = { name: 'Amlodipina', sku: '1', stock: 19 }
  const rows = [
    box,
    { ...box, stock: 12 },
    { name: 'Loratadina', sku: '2' },
    { name: 'Bisoprolol', sku: '2' },
    { name: 'Pañal', sku: '3' },
    { name: 'Pañal', sku: '3' },
    { name: 'Peine' },
    { name: 'Lima' },
    { id: 'gasa', name: 'Gasa' },
    { name: 'Venda', sku: '4' },
  ]
  const products = [{ id: 'gasa', name: 'Gasa', sku: '4' }]
  // Identical rows, such as Pañal, lose nothing and aren't named, and rows without code or stored
  // product can't merge. Gasa and Venda merge because one finds the stored product by id and the
  // other by its code 4.
  expect(
    importOf(rows, products, { strategy: 'update', keepsStock: false }).effects.merged,
  ).toEqual([
    ['Amlodipina', 'Amlodipina'],
    ['Loratadina', 'Bisoprolol'],
    ['Gasa', 'Venda'],
  ])
})
