/*
 * Turns the supplied expense rows into the data that the tabs read. readExpenses cleans the rows
 * first, and the stores, categories and sums are all derived from the cleaned copies. The lists
 * are made once, while the statistics are added up anew at each getEstadisticas call.
 */
import { groupsOf } from '@/core/groups'
import { toCents, toNumber } from '@/core/numbers'

export interface MarketingExpense {
  id: number
  /** The first day of its month. */
  fecha: string
  mes: string
  anio: string
  categoria: string
  descripcion: string
  /** The store's name. */
  tiendaId: string
  marca: string
  persona: string
  montoUSD: number
  montoBs: number
  estado: string
  ubicacion: string
}

export interface MarketingStore {
  id: string
  nombre: string
  marca: string
  ubicacion: string
}

/** Dollars by name, in the order in which the names first appear. */
export type Sums = Map<string, number>

export interface ExpenseStatistics {
  totalGastosUSD: number
  gastosPorCategoria: Sums
  gastosPorUbicacion: Sums
  gastosPorMes: Sums
  gastosPorTienda: Sums
  totalTiendas: number
  totalGastos: number
}

export const MONTHS =
  'ENERO FEBRERO MARZO ABRIL MAYO JUNIO JULIO AGOSTO SEPTIEMBRE OCTUBRE NOVIEMBRE DICIEMBRE'.split(
    ' ',
  )

/**
 * Spanish order puts ÁVILA before CENTRO; plain string order would put it after ZULIA.
 */
export const byAlphabet = new Intl.Collator('es').compare

/**
 * The Set keeps the order of first appearance, and the filter drops empty and missing values.
 */
export const distinct = (values: string[]): string[] => [...new Set(values)].filter(Boolean)

/**
 * Adds in cents and divides once at the end, so 0.1 + 0.2 gives 30 / 100 = 0.3 and not
 * 0.30000000000000004. No rows give 0.
 */
export const totalOf = (rows: readonly MarketingExpense[]): number =>
  rows.reduce((cents, { montoUSD }) => cents + toCents(montoUSD), 0) / 100

function storesOf(rows: MarketingExpense[]): MarketingStore[] {
  // Rows without a store name stay among the expenses but make no store. Brand and place each come
  // from the first row that has one, so the order of the rows matters.
  return groupsOf(rows, ({ tiendaId }) => tiendaId?.trim())
    .filter(([id]) => id)
    .map(([id, own]) => ({
      id,
      nombre: id,
      marca: own.find(({ marca }) => marca)?.marca ?? '',
      ubicacion: own.find(({ ubicacion }) => ubicacion)?.ubicacion ?? '',
    }))
    .toSorted((a, b) => byAlphabet(a.nombre, b.nombre))
}

/** All data of the dashboard's tabs, from the rows as they were supplied. */
export function readExpenses(rows: MarketingExpense[]) {
  // Works on copies, so the supplied rows stay as they were. This has to come before the sums,
  // which need numeric amounts and a category in each row.
  const gastos = rows.map((row) => ({
    ...row,
    montoUSD: toNumber(row.montoUSD),
    categoria: row.categoria || 'OTROS',
  }))
  const tiendas = storesOf(gastos)
  const sumsBy = (nameOf: (row: MarketingExpense) => string): Sums =>
    new Map(groupsOf(gastos, nameOf).map(([name, own]) => [name, totalOf(own)]))
  return {
    gastos,
    tiendas,
    categorias: distinct(gastos.map(({ categoria }) => categoria)).toSorted(),
    meses: MONTHS,
    getEstadisticas: (): ExpenseStatistics => ({
      totalGastosUSD: totalOf(gastos),
      gastosPorCategoria: sumsBy(({ categoria }) => categoria),
      gastosPorUbicacion: sumsBy(({ ubicacion }) => ubicacion?.trim() || 'sin ubicacion'),
      gastosPorMes: sumsBy(({ mes }) => mes),
      gastosPorTienda: sumsBy(({ tiendaId }) => tiendaId),
      totalTiendas: tiendas.length,
      totalGastos: gastos.length,
    }),
  }
}
export type MarketingExpenses = ReturnType<typeof readExpenses>
