import { searchIn } from '@/core/search'
import type { StoreGroup } from '@/market/records'
import type { Store } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'

const groupSearch = searchIn<StoreGroup>(({ name, slug }) => [name, slug])
const found = <Group extends StoreGroup>(groups: Group[], search: unknown) =>
  groups.filter(groupSearch(typeof search === 'string' ? search : ''))

/** What the console does with stores, their plans and leads, and the market's places and franchises. */
export const adminStores: Family = {
  routes(router, { world }) {
    router.get('/store/list', (_req, res) => {
      const stores = world.stores.map(
        ({ categories: _, products: __, archived: ___, ...store }): Store => store,
      )
      res.json(stores)
    })
    router.get('/admin/places', ({ query }, res) => {
      res.json({ places: pageOf(found(world.places, query.search), query) })
    })
    router.get('/admin/franchises', ({ query }, res) => {
      res.json({ franchises: pageOf(found(world.franchises, query.search), query) })
    })
  },
}
