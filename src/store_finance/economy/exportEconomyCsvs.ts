import { downloadCsv } from '@/core/files/csv'
import { storeCsvPrefix } from '@/store/storeTraits'
import type { Economy } from './useEconomy'

/** Of files that come at once, Safari keeps the last. */
const PAUSE_MS = 300

/** Saves what the tab holds, under the wire's own names, as up to eight files. */
export async function exportEconomyCsvs(economy: Economy): Promise<void> {
  const { store, range } = economy
  const { kpis, series, recent, interval } = economy.summary.data ?? {}
  const period = {
    interval: interval || economy.interval,
    from: range.from || null,
    to: range.to || null,
  }
  const files = {
    kpis: kpis && [{ store_id: store.id, store_slug: store.slug, ...period, ...kpis }],
    'series-ventas': series?.sales ?? [],
    'series-compras': series?.purchases ?? [],
    gastos: economy.expenses.data,
    'top-productos': economy.topProducts.data,
    'bcv-diario': economy.bcvHistory.data,
    'ultimas-ventas': recent?.orders ?? [],
    'ultimas-compras': recent?.purchases ?? [],
  }
  for (const [name, rows] of Object.entries(files)) {
    if (!rows) continue
    downloadCsv(rows, { fileName: `economia-${name}-${storeCsvPrefix(store)}.csv` })
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS))
  }
}
