/*
 * Serves shopping lists that staff fill together, and suggests how much of a product to buy and
 * from whom. Lists live in the shared world, newest first, and the routes change those stored
 * objects directly. Suggestions store nothing: each request works them out from the store's
 * purchases of the last given number of days.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import type {
  NewShoppingListItem,
  PurchaseSuggestion,
  ShoppingList,
  SupplierPrice,
} from '@/catalogue/shoppingRecords'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { hasInventoryManage, opensDashboard } from '@/store/people/staffRights'
import type { Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'
import { refuse } from '../server/refusal.ts'
import { DAY_MS } from '../server/storeDays.ts'
import { ofStore } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { purchasesOf } from './purchases.ts'
import { supplierIn } from './suppliers.ts'

export interface ShoppingListsState {
  /** Newest first. */
  shoppingLists: (Required<ShoppingList> & { store_id: WireId })[]
}

declare module '../server/world.ts' {
  interface World extends ShoppingListsState {}
}

export const shoppingListsState = (): ShoppingListsState => ({ shoppingLists: [] })

/** Each supplier's last price for a product, and the average quantity bought. */
function suggestionFor(world: World, storeId: WireId, productId: WireId, days: number) {
  // The period goes by when a purchase was entered, not by its invoice date. Filtering keeps the
  // newest-first order, on which the last price and the last purchase below depend.
  const bought = purchasesOf(world, storeId)
    .filter(({ created_at }) => Date.parse(created_at) > Date.now() - days * DAY_MS)
    .flatMap(({ items, supplier_id, invoice_date }) =>
      items
        .filter(({ product_id }) => sameId(product_id, productId))
        .map(({ quantity, unit_cost_usdt }) => ({
          supplier_id,
          invoice_date,
          quantity,
          unit_cost_usdt,
        })),
    )
  const prices = new Map<WireId, SupplierPrice>()
  for (const { supplier_id, unit_cost_usdt } of bought) {
    // The first line met for a supplier is its newest, so later ones are skipped and its latest
    // price stays. Lines with a null supplier give no price, but still count in the average
    // quantity.
    if (supplier_id === null || prices.has(supplier_id)) continue
    const supplier_name = supplierIn(world, storeId, supplier_id).name
    prices.set(supplier_id, { supplier_id, supplier_name, unit_cost_usdt })
  }
  const suppliers_prices = [...prices.values()]
  // The average is per line, rounded up. In the seeded data Malta was bought twice, 48 and 24
  // units, so a 30-day period suggests 72 / 2 = 36, with the 0.65 supplier ahead of the 0.75 one.
  // Without purchases the quantity is null, which also avoids dividing by zero.
  const total = bought.reduce((sum, { quantity }) => sum + toNumber(quantity), 0)
  return {
    suggested_quantity: bought.length > 0 ? Math.ceil(total / bought.length) : null,
    best_supplier: suppliers_prices.toSorted(
      (a, b) => toNumber(a.unit_cost_usdt) - toNumber(b.unit_cost_usdt),
    )[0],
    suppliers_prices,
    last_purchase: bought[0],
  } satisfies PurchaseSuggestion
}

/** A store's shopping lists, with suggestions from its purchases. */
export const shoppingLists: Family = {
  state: shoppingListsState,
  routes(router, backend) {
    const { world } = backend
    // All staff who see the stock can add to a list; only those who buy can close it.
    const listsOf = (req: Request<{ id: string }>) => {
      backend.staffOf(req, req.params.id, opensDashboard)
      return ofStore(world.shoppingLists, req.params.id)
    }
    // Looks only among the store's own lists, after the staff check in `listsOf`, so a list of
    // another store is answered with 404.
    const listOf = (req: Request<{ id: string; listId: string }>) =>
      listsOf(req).find(({ id }) => id === req.params.listId) ?? refuse(404, 'Lista no encontrada')

    router.get('/store/:id/shopping-lists', (req, res) => {
      // Without a status in the query each list is compared with its own status, so all of them
      // pass.
      const lists = listsOf(req).filter(({ status }) => status === (req.query.status ?? status))
      // The overview leaves out the items; the route for a single list returns them.
      res.json(pageOf(lists, req.query).map(({ items: _, ...list }) => list))
    })
    router.post('/store/:id/shopping-lists', (req, res) => {
      backend.staffOf(req, req.params.id, opensDashboard)
      world.shoppingLists.unshift({
        id: randomUUID(),
        store_id: req.params.id,
        status: 'draft',
        items: [],
      })
      res.json(world.shoppingLists[0])
    })
    router.get('/store/:id/shopping-lists/:listId', (req, res) => {
      res.json(listOf(req))
    })
    router.patch('/store/:id/shopping-lists/:listId', (req, res) => {
      // Closing needs this right as well as the one that `listOf` checks.
      backend.staffOf(req, req.params.id, hasInventoryManage)
      const list = listOf(req)
      // The status comes straight from the request, so it must be one of these three before it is
      // stored. Any of them may follow any other, so an archived list can be reopened.
      if (!['draft', 'saved', 'archived'].includes(req.body.status))
        return refuse(400, 'Estado inválido')
      list.status = req.body.status
      res.json({ status: list.status })
    })
    router.post('/store/:id/shopping-lists/:listId/items', (req, res) => {
      const { items } = listOf(req)
      const line = req.body as NewShoppingListItem
      const { suggested_supplier_id: supplierId } = line
      // Only null means that no supplier is suggested. Any other value must be one of this store's
      // suppliers, or the line is refused before it is added.
      const supplier = supplierId === null ? null : supplierIn(world, req.params.id, supplierId)
      // The supplier's name is copied, so a later rename doesn't change lines already on the list.
      items.push({ ...line, id: randomUUID(), suggested_supplier_name: supplier?.name })
      res.json(items.at(-1))
    })

    router.get('/store/:id/product-purchase-history/:productId', (req, res) => {
      backend.staffOf(req, req.params.id, opensDashboard)
      res.json(suggestionFor(world, req.params.id, req.params.productId, toNumber(req.query.days)))
    })
  },
}
