/*
 * Answers the staff of a store about its customers: the list with purchases, the tiers, a search,
 * and the adding of a customer by hand. Two kinds are kept apart in the shared world:
 * storeCustomers links an account in world.users to a store, while counterCustomers carry their
 * own details. The routes join both while answering, so names, tier names and totals are worked
 * out from other records on every request. Each route here calls backend.staffOf before it reads
 * or changes anything.
 */
import { randomUUID } from 'node:crypto'
import { searchIn } from '@/core/search'
import { sameId, type WireId } from '@/core/wire'
import type { Customer, CustomerTier, FoundCustomer, NewCustomer } from '@/store/customers'
import { isSale } from '@/store/orderStatus'
import type { Family } from './backend.ts'
import { PEOPLE, STORES } from './people.ts'
import { refuse } from './refusal.ts'
import { ordersOf, totalOf } from './sales.ts'
import type { StoredUser, World } from './world.ts'

/**
 * Holds the link alone; the person's name, phone and email are looked up in world.users through
 * user_id.
 */
export interface StoredCustomer {
  store_id: WireId
  user_id: string
  tier_id?: WireId
}

export interface CustomersState {
  /** By store id. */
  customerTiers: Record<string, CustomerTier[]>
  storeCustomers: StoredCustomer[]
  /** Those who have no account: somebody of the staff took down who they are. */
  counterCustomers: (FoundCustomer & { store_id: WireId })[]
}

export const customersState = (): CustomersState => ({
  customerTiers: {
    [STORES.espiga.id]: [
      { id: 'tier-frecuente', name: 'Frecuente', discount_percentage: 0 },
      { id: 'tier-mayorista', name: 'Mayorista', discount_percentage: 0 },
    ],
  },
  counterCustomers: [
    {
      store_id: STORES.espiga.id,
      id: 'cliente-pedro',
      full_name: 'Pedro Salas',
      ci_full: 'V-12987654',
      phone: '+584125550177',
      is_cai: true,
      is_store_customer: true,
    },
  ],
  storeCustomers: [
    { store_id: STORES.espiga.id, user_id: PEOPLE.maria.id, tier_id: 'tier-frecuente' },
    { store_id: STORES.espiga.id, user_id: PEOPLE.valeria.id, tier_id: 'tier-mayorista' },
  ],
})

/**
 * Without a user the right side is undefined, which equals no stored user_id, so the result is
 * undefined and not somebody else's record.
 */
const customerOf = ({ storeCustomers }: World, storeId: WireId, user?: StoredUser) =>
  storeCustomers.find(({ store_id, user_id }) => sameId(store_id, storeId) && user_id === user?.id)

/**
 * Undefined both for a person who isn't a customer of the store and for a customer without a tier.
 */
export const tierOf = (world: World, storeId: WireId, user?: StoredUser) =>
  customerOf(world, storeId, user)?.tier_id

export const counterCustomersOf = ({ counterCustomers }: World, storeId: WireId) =>
  counterCustomers.filter(({ store_id }) => sameId(store_id, storeId))

/**
 * Accounts are put into the search without ci_full, so an identity document finds counter
 * customers alone.
 */
const matching = searchIn<FoundCustomer>(({ full_name, username, ci_full, phone, email }) => [
  full_name,
  username,
  ci_full,
  phone,
  email,
])

export const customers: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/customers', (req, res) => {
      backend.staffOf(req, req.params.id)
      // Worked out once for the store, then shared by all the rows below. Orders that isSale turns
      // down count neither in orders_count nor in total_usdt.
      const sales = ordersOf(world, req.params.id).filter(isSale)
      const register = world.storeCustomers
        .filter(({ store_id }) => sameId(store_id, req.params.id))
        .map(({ user_id, tier_id }): Customer => {
          // A link whose user is gone still gives a row, with these fields undefined, where
          // destructuring undefined would throw.
          const { display_name, username, phone, email } =
            world.users.find(({ id }) => id === user_id) ?? {}
          // A store without tiers, or a customer without one, leaves tier undefined, and with it
          // the tier's name and discount.
          const tier = world.customerTiers[req.params.id]?.find(({ id }) => id === tier_id)
          const bought = sales.filter(({ customer_id }) => customer_id === user_id)
          return {
            id: `customer-${user_id}`,
            user_id,
            display_name,
            username,
            phone,
            email,
            tier_id,
            tier_name: tier?.name,
            discount_percentage: tier?.discount_percentage,
            orders_count: bought.length,
            total_usdt: totalOf(bought),
          }
        })
      // Counter customers have no account, so their own id stands in for user_id and full_name for
      // display_name. They get no tier, order count or total.
      const atTheCounter = counterCustomersOf(world, req.params.id).map((one) => ({
        ...one,
        user_id: one.id,
        display_name: one.full_name,
      }))
      res.json([...register, ...atTheCounter] satisfies Customer[])
    })

    router.get('/store/:id/customer-tiers', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(world.customerTiers[req.params.id] ?? [])
    })

    router.get('/store/:id/customers/search', (req, res) => {
      backend.staffOf(req, req.params.id)
      // Every account is offered, customer of this store or not; is_store_customer tells the two
      // apart.
      const people = world.users.map((user): FoundCustomer => ({
        id: user.id,
        full_name: user.display_name,
        display_name: user.display_name,
        username: user.username,
        phone: user.phone,
        email: user.email,
        is_store_customer: customerOf(world, req.params.id, user) !== undefined,
      }))
      // The query may be missing or repeated, which gives undefined or an array; either counts as
      // an empty search.
      const text = typeof req.query.q === 'string' ? req.query.q : ''
      const all = [...counterCustomersOf(world, req.params.id), ...people]
      // The limit comes after the filter, so it cuts matches and not candidates. Counter customers
      // stand first in the list: with 5 of them and 30 accounts matching, all 5 and 15 accounts
      // are returned.
      res.json(all.filter(matching(text)).slice(0, 20))
    })

    router.post('/store/:id/customers', (req, res) => {
      backend.staffOf(req, req.params.id)
      const { ci_prefix, ci_number, full_name, phone, email } = req.body as NewCustomer
      // Must be put together just as the stored values are, because the check below compares whole
      // strings: V and 12987654 give V-12987654, which the sample customer Pedro already has in
      // his store.
      const ci_full = `${ci_prefix}-${ci_number}`
      // Looks at this store's counter customers only, so the same document may be taken down again
      // in another store.
      if (counterCustomersOf(world, req.params.id).some((known) => known.ci_full === ci_full)) {
        return refuse(409, 'Ya existe un cliente con ese documento')
      }
      const customer = {
        id: randomUUID(),
        store_id: req.params.id,
        ci_full,
        full_name,
        phone,
        email,
        is_store_customer: true,
      }
      world.counterCustomers.push(customer)
      res.json(customer satisfies FoundCustomer)
    })
  },
}
