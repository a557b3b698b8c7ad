/*
 * Follows six raw rows through readExpenses and checks the stores, charts, latest rows and filter
 * results that come out of them. The tests share that one result, so none of them may change it.
 * Rows are identified by id, 1 to 6 in the order written below.
 */
import { expect, test } from 'vitest'
import { type MarketingExpense, readExpenses } from './expenses'
import { applyFilter, withSearch } from './filter'
import { chartsOf, latestOf } from './overview'

/**
 * It has 31 characters, so the chart's label is cut after 25.
 */
const LONG = 'CENTRO COMERCIAL DEL CERRO AZUL'
/**
 * Amounts come as numbers and as text: 'n/a' has to count as 0 and '50' as 50. The empty category
 * has to become OTROS.
 */
const expenses = readExpenses(
  [
    ['01', 'ENERO', 'VINILES', 'VINIL DE VITRINA', 'ZULIA', '', 0.1, 'maracaibo'],
    ['01', 'ENERO', 'CAMPAÑA', 'CUÑA DE RADIO', 'ZULIA', 'VARN', 0.2, 'maracaibo'],
    ['02', 'FEBRERO', '', 'GLOBOS', 'ÁVILA', 'VARN', 'n/a', ''],
    ['04', 'ABRIL', 'VINILES', 'VINIL DE PISO', LONG, 'VARN', '50', 'caracas'],
    ['04', 'ABRIL', 'CAMPAÑAS', 'VALLA', 'ZULIA', 'VARN KIDS', 5, 'maracaibo'],
    ['04', 'ABRIL', 'VINILES', 'VINIL DE PUERTA', 'ÁVILA', 'VARN', 5.3, 'caracas'],
  ].map(([month, mes, categoria, descripcion, tiendaId, marca, montoUSD, ubicacion], at) => {
    const row = { mes, categoria, descripcion, tiendaId, marca, montoUSD, ubicacion }
    return { ...row, id: at + 1, fecha: `2025-${month}-01` } as MarketingExpense
  }),
)
const ids = (rows: MarketingExpense[]) => rows.map(({ id }) => id)

// ZULIA's first row has no brand, so VARN comes from its second, before VARN KIDS is reached.
// ÁVILA gets caracas from row 6, as row 3 names no place.
test('a store takes the first brand and place that its rows name', () => {
  expect(
    expenses.tiendas.map(({ id, marca, ubicacion }) => `${id}, ${marca}, ${ubicacion}`),
  ).toEqual(['ÁVILA, VARN, caracas', `${LONG}, VARN, caracas`, 'ZULIA, VARN, maracaibo'])
})

test('the charts add up to the cent, each in its own order', () => {
  const statistics = expenses.getEstadisticas()
  const { categories, locations, months, stores } = chartsOf(statistics)
  expect(statistics.totalGastosUSD).toBe(60.6)
  expect(categories.join(' ')).toBe('VINILES,55.4 CAMPAÑA,0.2 OTROS,0 CAMPAÑAS,5')
  expect(locations.join(' ')).toBe('CARACAS,55.3 MARACAIBO,5.3 SIN UBICACION,0')
  // FEBRERO is left out because its only amount counts as 0.
  expect(months.join(' ')).toBe('ENERO,0.3 ABRIL,60.3')
  // ZULIA's 0.1 + 0.2 + 5 ties with ÁVILA's 0 + 5.3, and the tie keeps the order of first
  // appearance.
  expect(stores.join(' ')).toBe('CENTRO COMERCIAL DEL CERR...,50 ZULIA,5.3 ÁVILA,5.3')
  // Rows 1 and 2 share the oldest date, and only five rows fit, so row 2 drops out.
  expect(ids(latestOf(expenses.gastos))).toEqual([4, 5, 6, 3, 1])
})

test('each filter offers what the search and the other three filters leave', () => {
  const choices = { categoria: 'VINILES', mes: 'ABRIL' }
  const { rows, options } = applyFilter(expenses, { search: ' ', choices })
  expect(ids(rows)).toEqual([4, 6])
  // ENERO is offered although ABRIL is chosen, because a filter ignores its own choice: row 1 is a
  // VINILES row from ENERO.
  expect(options).toEqual({
    categoria: ['CAMPAÑAS', 'VINILES'],
    mes: ['ENERO', 'ABRIL'],
    ubicacion: ['caracas'],
    tiendaId: ['ÁVILA', LONG],
  })
})

test.each([
  [' piso ', { categoria: 'VINILES' }, [4]],
  ['cuna', {}, [2]],
  ['nada', {}, []],
])('a choice lasts as long as the search "%s" leaves it a row', (search, choices, rows) => {
  // 'piso' finds row 4, which is in VINILES, so the choice stays. 'cuna' finds only row 2, in
  // CAMPAÑA, so it is dropped.
  const before = { search: '', choices: { categoria: 'VINILES' } }
  const filter = withSearch(expenses.gastos, before, search)
  expect(filter.choices).toEqual(choices)
  expect(ids(applyFilter(expenses, filter).rows)).toEqual(rows)
})
