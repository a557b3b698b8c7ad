import { expect, test } from 'vitest'
import { toCsv } from '@/core/files/csv'
import { parseProductsCsv, productCsvRows } from './productsCsv'

test('the exported file reads back: quotes, line breaks and ids that are no numbers', () => {
  const pizza = {
    id: '007',
    name: 'Pizza 12"',
    description: 'Queso; jamón\ny maíz',
    category_id: 3,
    price_usdt: '10.00',
    price_fires: 1000,
    is_menu_item: true,
  }
  const rows = productCsvRows({
    filteredProducts: [pizza],
    categories: [{ id: 3, name: 'Horno' }],
    vesPerUsdt: 36.5,
    firesPerUsdt: 100,
  })
  const file = toCsv(rows)
  expect(file).toMatch(/;Horno;true;;false;0;;10;365;1000;10;$/)
  expect(parseProductsCsv(file)).toMatchObject([
    {
      ...pizza,
      price_usdt: 10,
      category_name: 'Horno',
      is_active: undefined,
      min_stock_alert: null,
    },
  ])
})

test('a stock that is not counted does not come back as sold out', () => {
  const rows = productCsvRows({
    filteredProducts: [{ id: 1, name: 'Café', stock: null }],
    categories: [],
    vesPerUsdt: null,
    firesPerUsdt: null,
  })
  expect(parseProductsCsv(toCsv(rows))).toMatchObject([{ stock: null }])
})

test.each([
  ['sep=|\n Nombre |activo\nPan|Sí', [{ name: 'Pan', is_active: true }]],
  [
    'id,en_menu,stock\n12,no\n\nabc,1,"12,5"',
    [
      { id: 12, is_menu_item: false, stock: null },
      { id: 'abc', is_menu_item: true, stock: null },
    ],
  ],
  ['Categoría;otra\nA;B', []],
  ['nombre;sku', []],
  ['', []],
])('reads %j', (file, rows) => expect(parseProductsCsv(file)).toEqual(rows))
