/*
 * Picks, orders and shortens the statistics and rows for the overview, working on copies so that
 * the shared data keeps its order.
 */
import { type ExpenseStatistics, type MarketingExpense, MONTHS, type Sums } from './expenses'

export type Amounts = (readonly [name: string, usd: number])[]

/**
 * The sort is stable, so names with equal sums stay in the order in which they first appeared.
 */
const largestFirst = (sums: Sums): Amounts => [...sums].toSorted(([, a], [, b]) => b - a)
const shortName = (name: string) => (name.length > 25 ? `${name.slice(0, 25)}...` : name)

/** What each chart shows, in its order. */
export const chartsOf = (statistics: ExpenseStatistics) =>
  ({
    categories: [...statistics.gastosPorCategoria],
    locations: largestFirst(statistics.gastosPorUbicacion).map(([name, usd]) => [
      name.toUpperCase(),
      usd,
    ]),
    months: MONTHS.flatMap((month) => {
      // A month without rows gives undefined and one without spending gives 0; both are left out,
      // so the chart gets no point for them.
      const usd = statistics.gastosPorMes.get(month)
      return usd ? [[month, usd]] : []
    }),
    stores: largestFirst(statistics.gastosPorTienda)
      .slice(0, 10)
      .map(([name, usd]) => [shortName(name), usd]),
  }) satisfies Record<string, Amounts>

/** Rows of one date keep their order. */
export const latestOf = (rows: MarketingExpense[]): MarketingExpense[] =>
  rows.toSorted((a, b) => Date.parse(b.fecha) - Date.parse(a.fecha)).slice(0, 5)
