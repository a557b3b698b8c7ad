import { searchIn } from '@/core/search'
import { sameId, type WireId } from '@/core/wire'
import type { CustomerTier, FoundCustomer } from '@/store/customers'
import type { Family } from './backend.ts'
import { PEOPLE, STORES } from './people.ts'
import type { StoredUser, World } from './world.ts'

export interface StoredCustomer {
  store_id: WireId
  user_id: string
  tier_id?: WireId
}

export interface CustomersState {
  /** By store id. */
  customerTiers: Record<string, CustomerTier[]>
  storeCustomers: StoredCustomer[]
}

export const customersState = (): CustomersState => ({
  customerTiers: {
    [STORES.espiga.id]: [
      { id: 'tier-frecuente', name: 'Frecuente', discount_percentage: 0 },
      { id: 'tier-mayorista', name: 'Mayorista', discount_percentage: 0 },
    ],
  },
  storeCustomers: [
    { store_id: STORES.espiga.id, user_id: PEOPLE.maria.id, tier_id: 'tier-frecuente' },
    { store_id: STORES.espiga.id, user_id: PEOPLE.valeria.id, tier_id: 'tier-mayorista' },
  ],
})

const customerOf = ({ storeCustomers }: World, storeId: WireId, user?: StoredUser) =>
  storeCustomers.find(({ store_id, user_id }) => sameId(store_id, storeId) && user_id === user?.id)

export const tierOf = (world: World, storeId: WireId, user?: StoredUser) =>
  customerOf(world, storeId, user)?.tier_id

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

    router.get('/store/:id/customer-tiers', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(world.customerTiers[req.params.id] ?? [])
    })

    router.get('/store/:id/customers/search', (req, res) => {
      backend.staffOf(req, req.params.id)
      const people = world.users.map((user): FoundCustomer => ({
        id: user.id,
        full_name: user.display_name,
        display_name: user.display_name,
        username: user.username,
        phone: user.phone,
        email: user.email,
        is_store_customer: customerOf(world, req.params.id, user) !== undefined,
      }))
      const text = typeof req.query.q === 'string' ? req.query.q : ''
      res.json(people.filter(matching(text)).slice(0, 20))
    })
  },
}
