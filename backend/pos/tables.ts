import type { Request } from 'express'
import { sameId, type WireId } from '@/core/wire'
import type { TableCartItem, TableSave, TableTab, TableTabSummary } from '@/pos/tillRecords'
import type { TravelBooking } from '@/store/orders/cartRecords'
import { partedByPrice, soldIn } from '@/store/orders/soldLines'
import { hasPosAccess } from '@/store/people/staffRights'
import { bookingOf, tripOf } from '@/store/products/trips'
import type { Product } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { keepStock, letGoOfStock, type Taken } from '../store/stock.ts'
import type { NewOrder, StoredOrder } from '../store/storedOrder.ts'

type KeptLine = TableCartItem & Pick<Taken, 'travel_booking'>

interface StoredTab extends TableTab, TableTabSummary {
  store_id: string
  version: number
  /** The lines of the account that were sold, until the till clears them. */
  charged?: (TableCartItem & { order_id: string })[]
  /** The unpaid lines whose stock is taken already. */
  kept?: KeptLine[]
}

export interface TablesState {
  tableTabs: StoredTab[]
}

declare module '../server/world.ts' {
  interface World extends TablesState {}
}

/** The first table is free, the second is having breakfast. */
export const tablesState = (): TablesState => ({
  tableTabs: [
    {
      store_id: STORES.espiga.id,
      table_label: 'Mesa 1',
      cart_items: [],
      total_usdt: 0,
      version: 2,
    },
    {
      store_id: STORES.espiga.id,
      table_label: 'Mesa 2',
      cart_items: [
        {
          id: 'espiga-golfeado',
          name: 'Golfeado',
          price_usdt: 1.2,
          accepts_fires: true,
          quantity: 2,
          modifiers: [],
        },
        {
          id: 'espiga-parchita',
          name: 'Jugo de parchita',
          price_usdt: 1.75,
          accepts_fires: true,
          quantity: 1,
          modifiers: [],
        },
      ],
      total_usdt: 4.15,
      version: 2,
    },
  ],
})

const tabAt = ({ tableTabs }: World, storeId: WireId, label?: string | null) =>
  tableTabs.find((tab) => sameId(tab.store_id, storeId) && tab.table_label === label)

/** All that a table's guests have ordered so far. */
export const orderedAtTable = (...table: Parameters<typeof tabAt>) =>
  tabAt(...table)?.cart_items ?? []

export const versionOfTable = (...table: Parameters<typeof tabAt>) => tabAt(...table)?.version

/** The units of these lines that remain without the other ones. */
const without = <Line extends TableCartItem>(
  lines: readonly Line[],
  gone: readonly TableCartItem[],
): Line[] =>
  partedByPrice(lines, [], gone).flatMap(({ line, price }) => (price === undefined ? line : []))

/** The units that both lists contain. */
const shared = <Line extends TableCartItem>(
  lines: readonly Line[],
  others: readonly TableCartItem[],
): Line[] =>
  partedByPrice(lines, [], others).flatMap(({ line, price }) => (price === undefined ? [] : line))

const owedAt = ({ cart_items, charged = [] }: StoredTab) => without(cart_items, charged)

/**
 * Takes stock for the seats and counted options that a table now owes, and gives back that of
 * removed ones.
 */
function keepWhatIsOwed(world: World, tab: StoredTab): void {
  const store = storeIn(world, tab.store_id)
  const { kept = [] } = tab
  const owed = owedAt(tab)
  const gone = without(kept, owed)
  const added = without(owed, kept).map((line): KeptLine => {
    const product = store.products.find(({ id }) => sameId(id, line.id))
    const trip = product && tripOf(product)
    return { ...line, travel_booking: trip ? bookingOf(trip, []) : null }
  })
  const taken = (line: KeptLine): Taken => ({ ...line, product_id: line.id })
  letGoOfStock(store, gone.map(taken))
  keepStock(store, added.map(taken))
  tab.kept = [...shared(kept, owed), ...added]
}

/** The trip for which a table's guests have seats. It may leave before they pay. */
export function tripAtTable(
  world: World,
  { storeId, table }: Pick<NewOrder, 'storeId' | 'table'>,
  product: Product,
): TravelBooking['metadata'] | undefined {
  const kept = tabAt(world, storeId, table)?.kept ?? []
  const trips = kept
    .filter(({ id }) => sameId(id, product.id))
    .map(({ travel_booking }) => travel_booking?.metadata)
  const isNext = trips.some((trip) => trip?.plan_id === tripOf(product)?.id)
  return isNext ? undefined : trips[0]
}

/** Marks lines of an account as sold: the order has taken their stock, and the till clears them later. */
export function chargeTable(world: World, order: StoredOrder, items: StoredOrder['items']): void {
  const tab = items.length > 0 && tabAt(world, order.store_id, order.invoice.table_number)
  if (!tab) return
  const sold = soldIn({ ...order, items }).map((line) => ({ ...line, order_id: order.id }))
  tab.charged = [...(tab.charged ?? []), ...shared(sold, owedAt(tab))]
  keepWhatIsOwed(world, tab)
}

/** Puts an order's lines back on its table's account, if it was cancelled before the till had cleared them. */
export function oweAgain(world: World, { id, store_id, invoice }: StoredOrder): void {
  const tab = tabAt(world, store_id, invoice.table_number)
  if (!tab?.charged?.some(({ order_id }) => order_id === id)) return
  tab.charged = tab.charged.filter(({ order_id }) => order_id !== id)
  keepWhatIsOwed(world, tab)
}

/** The open accounts of a restaurant's tables. If two devices change one at once, the second is refused. */
export const tables: Family = {
  state: tablesState,
  routes(router, backend) {
    const { world } = backend
    const tabsOf = (req: Request<{ id: string }>) => {
      backend.staffOf(req, req.params.id, hasPosAccess)
      return world.tableTabs.filter(({ store_id }) => store_id === req.params.id)
    }
    const askedTab = (req: Request<{ id: string; label: string }>) =>
      tabsOf(req).find(({ table_label }) => table_label === req.params.label)

    router.get('/store/:id/tables', (req, res) => {
      res.json(
        tabsOf(req).map(({ table_label, total_usdt, version }): TableTabSummary => ({
          table_label,
          total_usdt,
          version,
        })),
      )
    })

    router.get('/store/:id/tables/:label', (req, res) => {
      const tab = askedTab(req) ?? refuse(404, 'La mesa no tiene cuenta')
      const { cart_items, total_usdt, version } = tab
      res.json({ cart_items, total_usdt, version } satisfies TableTab)
    })

    router.put('/store/:id/tables/:label', (req, res) => {
      const { cart_items, total_usdt, previous_version } = req.body as TableSave
      const known = askedTab(req)
      const current = known?.version ?? 1
      if ((previous_version ?? 1) !== current) return refuse(409, 'La mesa cambió')
      const gone = without(known?.cart_items ?? [], cart_items)
      const tab: StoredTab = {
        store_id: req.params.id,
        table_label: req.params.label,
        cart_items,
        total_usdt,
        version: current + 1,
        charged: without(known?.charged ?? [], gone),
        kept: known?.kept,
      }
      keepWhatIsOwed(world, tab)
      world.tableTabs = [...world.tableTabs.filter((one) => one !== known), tab]
      res.json({ version: tab.version, total_usdt })
    })
  },
}
