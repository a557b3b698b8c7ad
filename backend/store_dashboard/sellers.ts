/*
 * Keeps a store's client shops for its sellers, and serves the calls that list, add, edit and
 * remove them, take orders for them and sum up commissions. Every call goes through `bookOf`
 * first, which checks the caller and settles which clients they can reach. The clients live in
 * `world.offlineClients` and hold only the ids of their orders. The orders themselves are looked
 * up in the world for each answer, so totals follow an order's present status.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { hasEnded, isCancelled, isSale } from '@/store/orders/orderStatus'
import { hasSellerAccess } from '@/store/people/staffRights'
import type {
  OfflineClient,
  OfflineClientRequest,
  SellerCommissionSummary,
  SellerOrderRequest,
} from '@/store_dashboard/sellerRecords'
import type { Family } from '../server/backend.ts'
import { sumOf } from '../server/money.ts'
import { PEOPLE, STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { searchPeople } from '../server/searchPeople.ts'
import { employmentOf, ownersOf } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { placeOrder } from '../store/placeOrder.ts'
import { totalOf } from '../store/sales.ts'
import { sellerCommissionFires } from '../store/storeMoney.ts'
import { sellersCommissionOf } from '../store/trade.ts'

/**
 * An inactive client stays stored but no longer blocks their phone number for a new entry.
 */
interface StoredClient extends OfflineClientRequest {
  id: string
  store_id: string
  seller_id: string
  is_active: boolean
  order_ids: string[]
}

export interface SellersState {
  offlineClients: StoredClient[]
}

/**
 * This adds the field to the type only; its starting value comes from the function given as
 * `state` below.
 */
declare module '../server/world.ts' {
  interface World extends SellersState {}
}

/**
 * The places in each row are name, phone, contact, notes and whether the client is active. `as
 * const` keeps the rows as tuples, so each place has its own type when unpacked.
 */
const SHOPS = [
  ['Bodega Doña Carmen', '+584145550117', 'Carmen Rojas', 'Recibe de 7 a 10 de la mañana.', true],
  ['Café El Ávila', '+584245550163', 'Pedro Salas', '', true],
  ['Kiosco La Parada', '+584125550190', '', 'Cerrado por remodelación.', false],
] as const

/**
 * Builds new objects on each call, so two states never share an `order_ids` array. Ids count from
 * 1: the third row becomes `shop-3`, which is inactive.
 */
export const sellersState = (): SellersState => ({
  offlineClients: SHOPS.map(([store_name, phone, contact_name, notes, is_active], index) => ({
    id: `shop-${index + 1}`,
    store_id: STORES.espiga.id,
    seller_id: PEOPLE.luis.id,
    store_name,
    phone,
    contact_name,
    notes,
    is_active,
    location: {},
    photo_url: '',
    order_ids: [],
  })),
})

/** The orders for these clients, without cancelled ones, which earn nothing. */
const ordersFor = ({ orders }: World, clients: StoredClient[]) =>
  orders.filter(
    ({ id, status }) =>
      !isCancelled(status) && clients.some(({ order_ids }) => order_ids.includes(id)),
  )

/**
 * `order_ids` stays out of the answer. The count includes cancelled orders but the total does not:
 * of three orders with one cancelled, the count is 3 and the total covers two.
 */
function toListed(world: World, client: StoredClient) {
  const { order_ids, ...listed } = client
  return {
    ...listed,
    phone_normalized: client.phone,
    order_count: order_ids.length,
    total_orders_usdt: totalOf(ordersFor(world, [client])),
  } satisfies OfflineClient
}

/**
 * The written address wins over the map link; an empty result means that there is no place to
 * show.
 */
const placeOf = ({ location }: StoredClient) => location?.address || location?.maps_url || ''

/**
 * Copies only the named fields, so a body cannot set `id`, `seller_id` or `order_ids` when the
 * result is spread or assigned. An optional field missing from the body comes back as undefined
 * and so clears the stored one.
 */
function checked(body: OfflineClientRequest, others: StoredClient[]): OfflineClientRequest {
  const { phone, store_name, contact_name, location, notes, photo_url } = body
  if (!phone || !store_name) return refuse(400, 'Faltan el teléfono o el nombre de la tienda')
  if (others.some((one) => one.is_active && one.phone === phone)) {
    return refuse(409, 'Ya tienes un cliente con ese teléfono')
  }
  return { phone, store_name, contact_name, location, notes, photo_url }
}

/**
 * Each field seller's own clients, with the orders taken for them and the commissions. When a
 * seller leaves or sells the store, the clients are the owners'.
 */
export const sellers: Family = {
  state: sellersState,
  routes(router, backend) {
    const { world } = backend
    const bookOf = (req: Request<{ id: string }>) => {
      const seller = backend.staffOf(req, req.params.id, hasSellerAccess)
      const isOwner = ownersOf(world, req.params.id).includes(seller.id)
      // Holds only for owners: it finds clients whose seller has no job here, or a job without
      // seller access. If Ana is an owner, Beto has left and Caro still sells, Ana gets her own
      // clients and Beto's, but not Caro's.
      const isLeft = (by: string) => {
        const job = employmentOf(world, { id: by }, req.params.id)
        return isOwner && !(job && hasSellerAccess(job))
      }
      const clients = world.offlineClients.filter(
        ({ store_id, seller_id: by }) =>
          store_id === req.params.id && (by === seller.id || isLeft(by)),
      )
      // Searches only the caller's own book, so another seller's client gives the same 404 as an
      // unknown id.
      const clientWith = (id: unknown) =>
        clients.find((one) => one.id === id) ?? refuse(404, 'Cliente no encontrado')
      return { seller, clients, clientWith }
    }

    router.get('/store/:id/seller/clients', (req, res) => {
      const { search = '', status = 'active' } = req.query as Record<string, string | undefined>
      const matches = searchPeople((one: StoredClient) => [one.phone, one.store_name])
      const clients = bookOf(req)
        .clients.filter(({ is_active }) => status === 'all' || is_active === (status === 'active'))
        .filter(matches(search))
      res.json({ clients: clients.map((client) => toListed(world, client)) })
    })

    router.post('/store/:id/seller/clients', (req, res) => {
      const { seller, clients } = bookOf(req)
      const fields = checked(req.body, clients)
      // A client who was deleted comes back with their orders.
      const known = clients.find(({ phone }) => phone === fields.phone)
      // The order of the spreads matters. A known client's id, seller and orders replace the new
      // defaults, then the checked fields and `is_active` replace the old values. For a new client
      // `known` is undefined and adds nothing.
      const client = {
        id: randomUUID(),
        store_id: req.params.id,
        seller_id: seller.id,
        order_ids: [],
        ...known,
        ...fields,
        is_active: true,
      }
      world.offlineClients = [client, ...world.offlineClients.filter((one) => one !== known)]
      res.json({ client: toListed(world, client) })
    })

    router.put('/store/:id/seller/clients/:clientId', (req, res) => {
      const { clients, clientWith } = bookOf(req)
      const client = clientWith(req.params.clientId)
      // The client is left out here, or keeping their own phone number would be refused as a
      // duplicate.
      const others = clients.filter((one) => one !== client)
      // Must be read before `Object.assign`, which changes the stored client in place.
      const before = placeOf(client)
      // `checked` runs before the assignment, so a refused body leaves the client as they were.
      const { store_name: name, phone } = Object.assign(client, checked(req.body, others))
      // Their open orders are corrected as well: the mistake is often found after the first order.
      for (const order of ordersFor(world, [client])) {
        if (hasEnded(order.status)) continue
        order.invoice.customer = { ...order.invoice.customer, name, phone }
        // The person who brings the order finds the address in its notes.
        const place = placeOf(client)
        // Swaps the first match of the old place and keeps the rest of the notes. The replacement
        // is a function because `$` signs in a plain string would be read as patterns. Without an
        // old place there is nothing to search for, and without a new one the old stays.
        if (before && place) order.notes = order.notes?.replace(before, () => place)
      }
      res.json({ client: toListed(world, client) })
    })

    // A client with orders only becomes inactive, as orders and commissions stay.
    router.delete('/store/:id/seller/clients/:clientId', (req, res) => {
      const client = bookOf(req).clientWith(req.params.clientId)
      // Cancelled orders count here too, so a client whose only order was cancelled is kept.
      if (client.order_ids.length > 0) client.is_active = false
      else world.offlineClients = world.offlineClients.filter((one) => one !== client)
      res.json({ success: true })
    })

    router.get('/store/:id/seller/commissions', (req, res) => {
      const { seller, clients } = bookOf(req)
      // Narrower than the book: an owner who has taken over a client does not get the former
      // seller's orders in these totals.
      const orders = ordersFor(world, clients).filter(({ seller_id }) => seller_id === seller.id)
      const paid = orders.filter(isSale)
      // `total_orders` includes unpaid orders, while both commission sums use paid ones only. The
      // top clients are ranked by `toListed` totals, which also cover orders taken by other
      // sellers.
      res.json({
        total_commission_fires: sumOf(paid, sellerCommissionFires),
        total_commission_usdt: sellersCommissionOf(paid),
        total_orders: orders.length,
        paid_orders: paid.length,
        top_clients: clients
          .map((client) => toListed(world, client))
          .filter(({ order_count }) => order_count > 0)
          .toSorted((a, b) => b.total_orders_usdt - a.total_orders_usdt)
          .slice(0, 5)
          .map(({ id, store_name, order_count, total_orders_usdt: total_usdt }) => ({
            id,
            store_name,
            order_count,
            total_usdt,
          })),
      } satisfies SellerCommissionSummary)
    })

    router.post('/store/:id/seller/orders', (req, res) => {
      const { seller, clientWith } = bookOf(req)
      const { offline_client_id, items, type, notes } = req.body as SellerOrderRequest
      // Looked up before the order is placed, so an unknown client leaves no order behind.
      const client = clientWith(offline_client_id)
      const order = placeOrder(backend, {
        storeId: req.params.id,
        items: items.map((item) => ({
          ...item,
          modifiers: [],
          doc_forms: [],
          cv_builder_id: null,
        })),
        payment: { source: 'seller' },
        type,
        customer: undefined,
        seller,
        guest: { name: client.store_name, phone: client.phone, email: null },
      })
      order.notes = notes
      // This id is the only link from client to order: totals, commissions and later corrections
      // find the order through it.
      client.order_ids.push(order.id)
      res.json({ order })
    })
  },
}
