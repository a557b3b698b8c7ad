import { searchIn } from '@/core/search'
import type { StoreGroup } from '@/market/records'
import type { Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'

const groupSearch = searchIn<StoreGroup>(({ name, slug }) => [name, slug])
const found = <Group extends StoreGroup>(groups: Group[], search: unknown) =>
  groups.filter(groupSearch(typeof search === 'string' ? search : ''))

/** What the console does with the market's places and franchises. */
export const adminMarket: Family = {
  routes(router, { world }) {
    router.get('/admin/places', ({ query }, res) => {
      res.json({ places: pageOf(found(world.places, query.search), query) })
    })
    router.get('/admin/franchises', ({ query }, res) => {
      res.json({ franchises: pageOf(found(world.franchises, query.search), query) })
    })
  },
}
