/*
 * Serves a store's products to its staff and saves, copies and removes them. Changes follow one
 * path: managedStore or managedProduct finds the record and checks the right to manage it, the
 * record is changed in place, the answer goes out, and then the joint owners are told. Those
 * messages compare old and new, so the old state is copied before a save. A removed product that
 * was sold moves to the store's archive, where productIn and sellerOf don't look.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import type {
  BulkDeleteAnswer,
  DuplicateAnswer,
  ProductSavePayload,
  SavedGroup,
} from '@/catalogue/records'
import { countOf } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { hasInventoryManage } from '@/store/people/staffRights'
import type { Product, ProductModifier, TravelPlan } from '@/store/records'
import type { Backend, Family } from '../server/backend.ts'
import { keepPicture } from '../server/pictures.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredStore, World } from '../server/world.ts'
import { isPast } from '../store/onSale.ts'
import { linkedTo } from '../store/stock.ts'
import { tellFormerOwners, tellOfLowerPrice } from '../store/tellJointOwners.ts'

/** The store in a call's address. The caller must have the right to change its catalogue. */
export function managedStore(backend: Backend, req: Request, id: WireId): StoredStore {
  backend.staffOf(req, id, hasInventoryManage)
  return backend.storeOf(id)
}

/**
 * Searches this one store, so another store's product is refused like an unknown one.
 */
export const productIn = ({ products }: StoredStore, id: WireId | null | undefined): Product =>
  products.find((product) => sameId(product.id, id)) ?? refuse(404, 'Producto no encontrado')

export const sellerOf = ({ stores }: World, id: WireId): StoredStore =>
  stores.find(({ products }) => products.some((product) => sameId(product.id, id))) ??
  refuse(404, 'Producto no encontrado')

/** The same for an address that names only the product. */
export function managedProduct(backend: Backend, req: Request, id: WireId) {
  // The store is found through the product even when the address names one too, so the right is
  // checked where the product really is.
  const store = managedStore(backend, req, sellerOf(backend.world, id).id)
  return { store, product: productIn(store, id) }
}

/** A product as its store's staff see it, with defaults for fields that the seed leaves out. */
const recordOf = (store: StoredStore, product: Product): Product => ({
  product_type: 'product',
  is_menu_item: true,
  is_active: true,
  has_modifiers: Boolean(product.modifiers?.length),
  modifiers: [],
  ...product,
  is_available: product.is_active !== false,
  store_id: store.id,
  store_slug: store.slug,
})

/** The product's options as saved. A known option keeps its id, as carts and orders refer to that. */
const rowsOf = (groups: SavedGroup[], old: ProductModifier[]): ProductModifier[] =>
  groups.flatMap(({ groupName, maxSelection, tracks_stock, options }) =>
    options.map((option) => {
      // Options missing from the saved groups are dropped, as the list is built from the groups
      // alone. An id that matches no old option is replaced by a new one, and is_required comes
      // from the old row because the groups don't carry it.
      const known = old.find(({ id }) => id === option.id)
      return {
        id: known?.id ?? randomUUID(),
        is_required: known?.is_required ?? false,
        group_name: groupName,
        name: option.name,
        max_selection: maxSelection,
        tracks_stock,
        modifier_stock: toNumber(option.modifier_stock),
        linked_product_id: option.linked_product_id,
        linked_product_qty: option.linked_product_qty,
        linked_product_unit: option.linked_product_unit,
        price_adjustment_usdt: option.priceAdjustmentUsdt,
        price_adjustment_fires: option.priceAdjustmentFires,
      }
    }),
  )

/** Makes a picture the first one, which the shop shows. Purchases and imports name only that one. */
export function putFirst(product: Product, picture: string): void {
  const listed = Array.isArray(product.image_urls) ? product.image_urls : []
  // A picture that is already listed moves to the front and isn't doubled: a, b with b put first
  // gives b, a.
  const others = listed.filter((one) => one !== picture)
  // With no other picture the list stays as it is. The caller sets image_url itself. The list is
  // replaced and not altered, so a copy of the product made earlier keeps the old order.
  if (others.length > 0) product.image_urls = [picture, ...others]
}

/** Saves the fields in a call's body, or refuses and changes nothing. */
function save(world: World, product: Product, body: Partial<ProductSavePayload>): Product {
  // These three arrive in the form's own shape and are turned into product fields below; spread
  // with the rest, they would be stored raw.
  const { modifierGroups, tier_assignments, conjunto_user_ids, ...fields } = body
  // All changes gather in this copy, and the product gets them in the last line. That is how a
  // refusal halfway leaves it untouched.
  const next: Product = { ...product, ...fields, updated_at: new Date().toISOString() }
  if (!next.name?.trim()) return refuse(400, 'El nombre del producto es obligatorio')
  for (const price of ['price_usdt', 'price_fires'] as const) next[price] = toNumber(next[price])
  if (fields.image_urls) next.image_urls = fields.image_urls.map((one) => keepPicture(world, one))
  if (fields.image_url) {
    // When the main picture is also in the list that was sent, its kept version is reused. With x
    // and y sent and y as the main one, the index is 1 and the second kept picture is taken. If it
    // isn't in the list, or no list came, the index is -1, which finds nothing, and the picture is
    // kept on its own.
    const kept = next.image_urls?.[fields.image_urls?.indexOf(fields.image_url) ?? -1]
    next.image_url = kept ?? keepPicture(world, fields.image_url)
    putFirst(next, next.image_url)
  }
  // Compares with the options of the unchanged product, so that known ones keep their ids.
  if (modifierGroups) next.modifiers = rowsOf(modifierGroups, product.modifiers ?? [])
  if (tier_assignments) next.assigned_tiers = tier_assignments
  if (conjunto_user_ids) {
    // The list replaces the old owners as a whole, and an empty one removes them all.
    next.conjunto_users = conjunto_user_ids.map((ownerId) => {
      const owner = world.users.find(({ id }) => sameId(id, ownerId))
      if (owner) return { id: owner.id, display_name: owner.display_name }
      // The search for owners also finds customers of the store who have no account, and get no messages.
      const guest = world.storeCustomers.find(({ user_id }) => sameId(user_id, ownerId))
      const name = guest?.full_name ?? 'Un dueño'
      return refuse(400, `${name} no tiene una cuenta: no recibiría la notificación de cada venta`)
    })
  }
  // Writes into the same object, as the store's list holds it and callers go on using it.
  return Object.assign(product, next)
}

/**
 * The ending of the name is the one mark of a new copy; there is no field for it.
 */
const COPIED = ' (copia)'

/** A copy that isn't renamed yet: its joint owners read nothing of changes to it. */
const isNewCopy = ({ name }: Product) => name.endsWith(COPIED)

/**
 * Spread over a copied plan, this gives the trip an id of its own and nobody booked.
 */
export const newTrip = (): TravelPlan => ({ id: randomUUID(), booked_count: 0 })

/** Refuses to remove a trip while people are booked on its next departure. */
export function checkNobodyTravels(name: string, plan?: TravelPlan | null): void {
  const sold = toNumber(plan?.booked_count)
  // A trip that has left no longer holds up a removal, however many were booked on it.
  if (sold === 0 || isPast(plan?.departure_at)) return
  const seats = countOf(sold, 'cupo vendido', 'cupos vendidos')
  refuse(409, `«${name}» tiene ${seats}. Para no vender más, quita «Plan activo para reservas».`)
}

export const products: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/store/product/:pid', (req, res) => {
      const store = sellerOf(world, req.params.pid)
      backend.staffOf(req, store.id)
      res.json(recordOf(store, productIn(store, req.params.pid)))
    })
    router.get('/store/:id/products', (req, res) => {
      backend.staffOf(req, req.params.id)
      const store = backend.storeOf(req.params.id)
      // Without «include» in the query, these two are set to undefined, and JSON leaves such
      // fields out.
      const leftOut = req.query.include ? {} : { description: undefined, modifiers: undefined }
      res.json(store.products.map((product) => ({ ...recordOf(store, product), ...leftOut })))
    })

    router.post('/store/:id/product', (req, res) => {
      const store = managedStore(backend, req, req.params.id)
      // A new product goes through the same save as a changed one. It joins the store afterwards,
      // so a refused one, such as one without a name, leaves no blank behind.
      const blank = { id: randomUUID(), name: '', stock: 0 }
      const product = save(world, blank, req.body as ProductSavePayload)
      store.products.unshift(product)
      res.json(recordOf(store, product))
    })
    // The inventory dialog and the purchase form use addresses of their own.
    router.patch(
      ['/store/product/:pid', '/store/:id/product/:pid', '/store/:id/products/:pid'],
      (req, res) => {
        const { store, product } = managedProduct(backend, req, String(req.params.pid))
        // A shallow copy is enough, as save puts new lists in place of the old ones and doesn't
        // alter them.
        const before = { ...product }
        save(world, product, req.body as Partial<ProductSavePayload>)
        res.json(recordOf(store, product))
        // Looks at the name before the save, so the save that renames a copy is silent as well.
        // The next one is not.
        if (isNewCopy(before)) return
        const editor = backend.userOf(req)
        tellFormerOwners(backend, store, before, editor, product.conjunto_users)
        tellOfLowerPrice(backend, store, before, product, editor)
      },
    )
    router.post('/store/:id/products/:pid/modifiers', (req, res) => {
      const { product } = managedProduct(backend, req, req.params.pid)
      const body = req.body as ProductModifier
      const others = product.modifiers ?? []
      // Empty for a group that is new; then one option may be chosen and stock isn't tracked,
      // unless the body says otherwise.
      const group = others.filter(({ group_name }) => group_name === body.group_name)
      const row: ProductModifier = {
        // These two are settings of the whole group, stored with each option.
        max_selection: group[0]?.max_selection ?? 1,
        tracks_stock: group.some(({ tracks_stock }) => tracks_stock),
        ...body,
        id: randomUUID(),
      }
      product.modifiers = [...others, row]
      res.json(row)
    })

    router.post('/store/product/:pid/duplicate', (req, res) => {
      const { store, product } = managedProduct(backend, req, req.params.pid)
      const plan = product.travel_plan_details
      // Cloned in depth, so that a later change to a nested value of the copy can't reach the
      // original. The SKU is dropped because the import finds products by it, and two with the
      // same one would be confused.
      const copy: Product = {
        ...structuredClone(product),
        id: randomUUID(),
        name: product.name + COPIED,
        sku: null,
        travel_plan_details: plan && {
          ...plan,
          ...newTrip(),
          departure_at: null,
          return_at: null,
          booking_deadline: null,
          is_public_visible: false,
        },
        modifiers: product.modifiers?.map((row) => ({ ...row, id: randomUUID() })) ?? [],
      }
      store.products.unshift(copy)
      res.json({ product: recordOf(store, copy) } satisfies DuplicateAnswer)
    })

    router.post('/store/:id/products/bulk-delete', (req, res) => {
      const store = managedStore(backend, req, req.params.id)
      const wanted = new Set((req.body as { product_ids: string[] }).product_ids)
      // Products on a table's account count as sold, too.
      const sold = new Set([
        ...world.orders.flatMap(({ items }) =>
          (items ?? []).flatMap((item) => [
            item.product_id,
            ...linkedTo(store, item).map(({ product_id }) => product_id),
          ]),
        ),
        ...world.tableTabs.flatMap(({ cart_items }) => cart_items.map(({ id }) => id)),
      ])
      // The call sends ids as text while a product's id may be a number, hence String.
      const gone = store.products.filter(({ id }) => wanted.has(String(id)))
      // Checks all products before any is removed, so one booked trip refuses the whole call.
      for (const product of gone) checkNobodyTravels(product.name, product.travel_plan_details)
      store.products = store.products.filter(({ id }) => !wanted.has(String(id)))
      // Products that were never sold are dropped for good; the others are kept here for the
      // records that refer to them.
      store.archived = [...(store.archived ?? []), ...gone.filter(({ id }) => sold.has(id))]
      const ids = gone.map(({ id }) => id)
      // Each removed product is in one of the two lists: of a and b, where b was ordered, a is
      // deleted and b archived.
      res.json({
        deleted_ids: ids.filter((id) => !sold.has(id)),
        archived_ids: ids.filter((id) => sold.has(id)),
      } satisfies BulkDeleteAnswer)
      // The owners of an unrenamed copy were told nothing of it, so its removal is no news either.
      const known = gone.filter((product) => !isNewCopy(product))
      for (const product of known) tellFormerOwners(backend, store, product, backend.userOf(req))
    })
  },
}
