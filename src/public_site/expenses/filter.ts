import { plainText } from '@/core/search'
import { byAlphabet, distinct, type MarketingExpense, type MarketingExpenses } from './expenses'

export const FACETS = ['categoria', 'mes', 'ubicacion', 'tiendaId'] as const
export type Facet = (typeof FACETS)[number]

export interface ExpenseFilter {
  search: string
  /** An empty or missing choice lets every row pass. */
  choices: Partial<Record<Facet, string>>
}

export const NO_FILTER: ExpenseFilter = { search: '', choices: {} }

export const isFiltering = ({ search, choices }: ExpenseFilter): boolean =>
  search.trim() !== '' || Object.values(choices).some(Boolean)

function found(rows: MarketingExpense[], search: string): MarketingExpense[] {
  const wanted = plainText(search.trim())
  if (!wanted) return rows
  // Descriptions repeat between stores, so each text is compared only once.
  const texts = distinct(rows.map(({ descripcion }) => descripcion))
  const matching = new Set(texts.filter((text) => plainText(text).includes(wanted)))
  return rows.filter(({ descripcion }) => matching.has(descripcion))
}

const fits = (row: MarketingExpense, choices: ExpenseFilter['choices'], except?: Facet) =>
  FACETS.every((facet) => facet === except || !choices[facet] || row[facet] === choices[facet])

/**
 * The filter with a new search. If no row fits it together with the choices, all choices are
 * dropped.
 */
export function withSearch(
  rows: MarketingExpense[],
  { choices }: ExpenseFilter,
  search: string,
): ExpenseFilter {
  const areOnOffer = found(rows, search).some((row) => fits(row, choices))
  return { search, choices: areOnOffer ? choices : {} }
}

/**
 * The rows that pass the filter and, for each choice, the values that the search and the other
 * three choices leave.
 */
export function applyFilter(
  { gastos, categorias, meses }: MarketingExpenses,
  { search, choices }: ExpenseFilter,
) {
  const rows = found(gastos, search)
  const present = (facet: Facet) =>
    distinct(rows.filter((row) => fits(row, choices, facet)).map((row) => row[facet]))
  const inOrderOf = (list: string[], values: string[]) => list.filter((one) => values.includes(one))
  const options: Record<Facet, string[]> = {
    categoria: inOrderOf(categorias, present('categoria')),
    mes: inOrderOf(meses, present('mes')),
    ubicacion: present('ubicacion').toSorted(byAlphabet),
    tiendaId: present('tiendaId').toSorted(byAlphabet),
  }
  return { rows: rows.filter((row) => fits(row, choices)), options }
}
