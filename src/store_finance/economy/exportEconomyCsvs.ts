/*
 * Turns the period that `useEconomy` holds into CSV files. The summary parts come from the query
 * result already in `economy`, while the expenses, top products and rates are read together first.
 * Since the downloads start after that wait, a read that rejects ends the function before the
 * first file.
 */
import type { QueryClient } from '@tanstack/react-query'
import { downloadCsvInTurn } from '@/core/files/csv'
import { bcvHistoryQuery } from '@/core/money/bcvHistory'
import { storeCsvPrefix } from '@/store/storeTraits'
import { economyQueries, readEveryExpense } from './queries'
import type { Economy } from './useEconomy'

/** Saves the period as eight files, with the wire's names as titles. If a read fails, none is saved. */
export async function exportEconomyCsvs(economy: Economy, queryClient: QueryClient): Promise<void> {
  const { store, range } = economy
  const { kpis, series, recent, interval } = economy.summary.data ?? {}
  const [expenses, topProducts, rates] = await Promise.all([
    readEveryExpense(store.id, range, kpis?.expenses_count),
    queryClient.ensureQueryData(economyQueries.topProducts(store.id, range)),
    queryClient.ensureQueryData(bcvHistoryQuery),
  ])
  // The interval that the summary answers with goes before the chosen one, and an open end is
  // written as null.
  const period = {
    interval: interval || economy.interval,
    from: range.from || null,
    to: range.to || null,
  }
  const files = {
    kpis: [{ store_id: store.id, store_slug: store.slug, ...period, ...kpis }],
    'series-ventas': series?.sales ?? [],
    'series-compras': series?.purchases ?? [],
    gastos: expenses,
    'top-productos': topProducts,
    'bcv-diario': rates,
    'ultimas-ventas': recent?.orders ?? [],
    'ultimas-compras': recent?.purchases ?? [],
  }
  // Each key becomes part of a file name, and each download is awaited before the next begins.
  for (const [name, rows] of Object.entries(files)) {
    await downloadCsvInTurn(rows, { fileName: `economia-${name}-${storeCsvPrefix(store)}.csv` })
  }
}
