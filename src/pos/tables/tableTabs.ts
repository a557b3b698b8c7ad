import { queryOptions } from '@tanstack/react-query'
import { logFailure, statusOf, unlessGone } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { toNumber } from '@/core/numbers'
import { listOf, sameId, type WireId } from '@/core/wire'
import { readAllOrders, readOrderHistory } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { COUNTER } from '@/store/orders/orderStatus'
import { paymentIn } from '@/store/orders/paymentIn'
import type { Store } from '@/store/records'
import { isRestaurant, tablesCountOf } from '@/store/storeTraits'
import type { TableAccount } from '../sale/account'
import { type Cart, subtotalOf } from '../sale/cart'
import type { TableCartItem, TableSave, TableTab, TableTabSummary } from '../tillRecords'

/** The labels of a store's tables, with those beyond their number that still owe something. */
export function tableLabelsOf(store: Store, totals: Record<string, number> = {}): string[] {
  const length = isRestaurant(store) ? tablesCountOf(store.settings) : 0
  const labels = Array.from({ length }, (_, index) => `Mesa ${index + 1}`)
  const beyond = Object.keys(totals).filter(
    (label) => totals[label]! > 0 && !labels.includes(label),
  )
  return [...labels, ...beyond.toSorted((a, b) => a.localeCompare(b, 'es', { numeric: true }))]
}

export const firstTableOf = (store: Store): string => (isRestaurant(store) ? 'Mesa 1' : COUNTER)

/** Numbers may come as texts. */
const tableCartItem = ({
  id,
  name,
  price_usdt,
  accepts_fires,
  quantity,
  modifiers,
}: TableCartItem): TableCartItem => ({
  id,
  name,
  price_usdt: toNumber(price_usdt),
  accepts_fires,
  quantity: toNumber(quantity),
  modifiers,
})

/** Where a back end keeps no options, a line gets those that this device knows for its product and price. */
function withKnownOptions(items: readonly TableCartItem[], known: Cart): TableCartItem[] {
  const used = new Set<TableCartItem | undefined>()
  return items.map((item) => {
    const twin = known.find(
      (one) =>
        !used.has(one) && sameId(one.id, item.id) && one.price_usdt === toNumber(item.price_usdt),
    )
    used.add(twin)
    return { ...item, modifiers: item.modifiers ?? twin?.modifiers ?? [] }
  })
}

/** A till with a bad network may take a sale's lines off their table up to this much later. */
const RELEASED_WITHIN_MS = 3_600_000

/** The accounts of a store's tables at the back end. */
export interface TableTabs {
  /** `known` is the account as this device saw it last. */
  read: (label: string, known?: TableAccount) => Promise<TableAccount>
  /** Refused with 409 unless `version` is the table's current one. */
  write: (label: string, lines: Cart, version: number | null) => Promise<TableAccount>
  /**
   * Whether another till has charged a table since its account was `since`. True also if that can't be read.
   */
  wasCharged: (label: string, since: TableAccount) => Promise<boolean>
}

/** `onSeen` gets the total of every account that is read or written. */
export function tableTabsOf(
  storeId: WireId,
  onSeen: (label: string, total: number) => void,
): TableTabs {
  const pathOf = (label: string) => apiPath`/api/store/${storeId}/tables/${label}`
  const seen = (label: string, lines: Cart, version: unknown) => {
    onSeen(label, subtotalOf(lines))
    return { lines, version: toNumber(version, 1), readAt: Date.now() }
  }
  return {
    async read(label, known) {
      const tab = await http
        .get<Partial<TableTab> | undefined>(pathOf(label))
        .catch((error: unknown) => {
          if (statusOf(error) !== 404) throw error
        })
      const items = withKnownOptions(listOf(tab?.cart_items), known?.sent ?? known?.lines ?? [])
      return seen(label, items.map(tableCartItem), tab?.version)
    },
    async write(label, lines, version) {
      const cart_items = lines.map(tableCartItem)
      const tab = await http.put<Partial<TableTab> | undefined>(pathOf(label), {
        cart_items,
        total_usdt: subtotalOf(lines),
        previous_version: version,
      } satisfies TableSave)
      return seen(label, cart_items, tab?.version ?? version)
    },
    async wasCharged(label, { version, readAt = Date.now(), ownSales = [] }) {
      const isSince = (order: Order) =>
        !ownSales.includes(order.id) &&
        order.table_number === label &&
        toNumber(paymentIn(order)?.meta?.table_version, -1) >= toNumber(version)
      try {
        const [newest] = (await readOrderHistory(storeId, { limit: 1, offset: 0 })).rows
        if (!newest) return false
        // By the back end's clock: this device's may be wrong, but measures right how long ago
        // something was.
        const from = Date.parse(newest.created_at) - (Date.now() - readAt) - RELEASED_WITHIN_MS
        const sales = await readAllOrders(storeId, { from: new Date(from).toISOString() })
        return sales.some(isSince)
      } catch {
        return true
      }
    },
  }
}

/** What each table owes, in dollars, by its label. */
export const tableTotalsQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: ['pos-tables', storeId],
    staleTime: 0,
    // Waiters and a second till write the same tables.
    refetchInterval: pollEvery(15_000),
    queryFn: async ({ signal }): Promise<Record<string, number>> => {
      const tabs = await http
        .get<TableTabSummary[] | undefined>(apiPath`/api/store/${storeId}/tables`, {
          signal,
          __suppress403Toast: true,
        })
        .catch(unlessGone(signal, (error) => logFailure('Error fetching store tables', error)))
      return Object.fromEntries(
        listOf(tabs).map((tab) => [tab.table_label, toNumber(tab.total_usdt)]),
      )
    },
  })
