/*
 * Serves a store's own record, its metrics and its loyalty settings to its staff, and lets some of
 * them change those settings. The state joins `World` by declaration merging, so the handlers read
 * and write it through `world`. Each handler checks the staff member before it answers; the route
 * by slug has to find the store first, because the check needs its id.
 */
import { toNumber } from '@/core/numbers'
import { hasDashboardAccess } from '@/store/people/staffRights'
import type { OwnedStore, StoreLoyaltyConfig, StoreMetrics } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { offersDelivery } from '../store/delivery.ts'
import { customersOf } from '../store/register.ts'

/** All by the store's id. */
export interface DashboardState {
  storeMetrics: Record<string, StoreMetrics>
  /** The people who looked at a store's page on each day, so that everybody counts once a day. */
  storeVisits: Record<string, Set<string>>
  loyalty: Record<string, StoreLoyaltyConfig>
}

declare module '../server/world.ts' {
  interface World extends DashboardState {}
}

export const dashboardState = (): DashboardState => ({
  storeMetrics: { [STORES.espiga.id]: { views_count: 3482 } },
  storeVisits: {},
  loyalty: {
    [STORES.espiga.id]: {
      loyalty_enabled: true,
      loyalty_type: 'per_order',
      loyalty_fires_reward: 5,
      loyalty_customers_count: 58,
      loyalty_fires_given: 2900,
    },
  },
})

/** What a store's dashboard reads about the store itself. */
export const dashboard: Family = {
  state: dashboardState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/owner/:slug', (req, res) => {
      const stored =
        world.stores.find(({ slug }) => slug === req.params.slug) ??
        refuse(404, 'Tienda no encontrada')
      backend.staffOf(req, stored.id)
      // Takes `products` out of the answer and sends `categories` beside the store. The rest is a
      // new object, so setting `can_do_delivery` below leaves the stored record as it is.
      const { categories, products: _, ...store } = stored
      store.can_do_delivery = offersDelivery(world, stored)
      res.json({ store, categories } satisfies OwnedStore)
    })

    router.get('/store/:id/metrics', (req, res) => {
      backend.staffOf(req, req.params.id)
      // `views_count` is taken out because `...metrics` comes last in the answer and would
      // overwrite the sum: 3482 stored views and 2 visits give 3484. A store without metrics
      // starts from 0.
      const { views_count, ...metrics } = world.storeMetrics[req.params.id] ?? {}
      res.json({
        views_count: toNumber(views_count) + (world.storeVisits[req.params.id]?.size ?? 0),
        customers_count: customersOf(world, req.params.id).length,
        ...metrics,
      })
    })

    router.get('/store/:id/loyalty', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(world.loyalty[req.params.id] ?? { loyalty_enabled: false })
    })

    router.put('/store/:id/loyalty', (req, res) => {
      // Changing the settings takes dashboard access, while reading them above takes no particular
      // right.
      backend.staffOf(req, req.params.id, hasDashboardAccess)
      // Fields missing from the body keep their stored values: sending only `loyalty_enabled:
      // false` leaves a reward of 5 in place.
      const config = { ...world.loyalty[req.params.id], ...(req.body as StoreLoyaltyConfig) }
      world.loyalty[req.params.id] = config
      res.json(config)
    })
  },
}
