/*
 * Checks the product CSV in both directions: that an exported file reads back as the same
 * products, and that files edited by hand or in a spreadsheet are either read correctly or have
 * their doubtful cells named. Export goes through productCsvRows and toCsv, import through
 * parseProductsCsv, which returns rows and unread cells side by side.
 */
import { expect, test } from 'vitest'
import { toCsv } from '@/core/files/csv'
import { productCsvRows } from './productsCsv'
import { parseProductsCsv } from './productsFile'

test('the exported file reads back the same, with quotes, line breaks and ids that are texts', () => {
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
  // The derived amounts are 10 × 36.5 = 365 Bs and 1000 / 100 = 10 USD; they don't come back as
  // fields.
  expect(file).toMatch(/;Horno;true;;false;0;;10;365;1000;10;$/)
  expect(parseProductsCsv(file).rows).toEqual([
    { ...pizza, price_usdt: 10, category_name: 'Horno', accepts_fires: false, stock: 0 },
  ])
})

test('a stock that is not counted is not read back as sold out', () => {
  const rows = productCsvRows({
    filteredProducts: [{ id: 1, name: 'Café', stock: null }],
    categories: [],
    vesPerUsdt: null,
    firesPerUsdt: null,
  })
  expect(parseProductsCsv(toCsv(rows)).rows[0]).not.toHaveProperty('stock')
})

// Blank lines and lines of bare separators give no product, and a header alone gives none either.
test.each([
  ['sep=|\n Nombre |activo\nPan|Sí', [{ name: 'Pan', is_active: true }]],
  [
    'id,en_menu,stock\n12,no\n\n,,\nabc,1,"12,5"',
    [
      { id: 12, is_menu_item: false },
      { id: 'abc', is_menu_item: true, stock: 12.5 },
    ],
  ],
  ['Categoría;otra\nA;B', []],
  ['nombre;sku', []],
  ['', []],
])('reads %j', (file, rows) => expect(parseProductsCsv(file).rows).toEqual(rows))

test.each([
  ['2,50', 2.5],
  ['12.5', 12.5],
  ['2.941,20', 2941.2],
  ['2,941.20', 2941.2],
  ['1.234.567', 1_234_567],
  ['0,500', 0.5],
])('a price or a stock of "%s" is read correctly', (cell, number) => {
  expect(parseProductsCsv(`nombre;stock;precio_usdt\nPan;${cell};${cell}`)).toEqual({
    rows: [{ name: 'Pan', stock: number, price_usdt: number }],
    unread: [],
  })
})

test('cells that are unclear or unreadable are named, and their lines left out', () => {
  const file = [
    'nombre;sku;activo;stock;precio_usdt',
    'Pan;1;VERDADERO;1.234;2,5',
    ';;;;',
    '',
    'Queso;2;;;2,500',
    'Nevera;3;;;1.299',
    'Té;4,56E+11;quizás;12-may;NaN',
    'Malta;5;;-3;-1',
    'Sal;7591310000000;;;1',
  ].join('\r\n')
  const { rows, unread } = parseProductsCsv(file)
  expect(rows[0]).toEqual({ name: 'Pan', sku: '1', is_active: true, stock: 1.234, price_usdt: 2.5 })
  expect(unread.map((cell) => Object.values(cell).join(' '))).toEqual([
    '5 Queso precio_usdt 2,500',
    '6 Nevera precio_usdt 1.299',
    '7 Té sku 4,56E+11',
    '7 Té activo quizás',
    '7 Té stock 12-may',
    '7 Té precio_usdt NaN',
    '8 Malta precio_usdt -1',
    '9 Sal sku 7591310000000',
  ])
  expect(parseProductsCsv('sep=;\nprecio_usdt\n1.299').rows).toEqual([{ price_usdt: 1.299 }])
})
