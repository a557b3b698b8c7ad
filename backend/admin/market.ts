/*
 * Lists, creates and changes the market's places and franchises, and lists the requests for a
 * store. Places and franchises share `found` for searching and `save` for writing. Each route
 * passes its own list from the world, and `save` changes that list directly, so the next read
 * shows the result.
 */
import { randomUUID } from 'node:crypto'
import type { FranchisePayload, PlacePayload } from '@/admin/marketRecords'
import type { StoreLead } from '@/admin/storeRecords'
import { searchIn } from '@/core/search'
import { sameId, type WireId } from '@/core/wire'
import type { StoreGroup } from '@/market/records'
import type { Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'
import { keepPicture } from '../server/pictures.ts'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'

const groupSearch = searchIn<StoreGroup>(({ name, slug }) => [name, slug])
/**
 * Express gives a list when a parameter is repeated and undefined when it is absent, so only a
 * string is used as the search.
 */
const found = <Group extends StoreGroup>(groups: Group[], search: unknown) =>
  groups.filter(groupSearch(typeof search === 'string' ? search : ''))

type Payload = PlacePayload | FranchisePayload

/**
 * Saves a place or franchise, as a change to the stored one or as a new one. Each needs an address
 * of its own.
 */
function save<Group extends StoreGroup>(
  world: World,
  groups: Group[],
  sent: Payload,
  id?: WireId,
): { success: true } {
  // Without an id, this has to find nothing, because a match means that a stored record is
  // changed.
  const stored = groups.find((group) => sameId(group.id, id))
  if (id && !stored) return refuse(404, 'Ya no existe')
  // Checks the record as it will be after the change. A change that sends only a name passes with
  // the stored slug.
  const { name, slug } = { ...stored, ...sent }
  if (!name) return refuse(400, 'Escribe un nombre')
  if (!slug) return refuse(400, 'Escribe un slug')
  // The record itself is left out, so it can be saved again with its own slug. Only the given list
  // is searched, so a place and a franchise may share one.
  if (groups.some((group) => group !== stored && group.slug === slug)) {
    return refuse(409, `El slug "${slug}" ya está en uso`)
  }
  // Pictures are kept only after all checks, so a refused request stores none. `keepPicture` isn't
  // called for a picture that is null.
  const record = {
    ...sent,
    logo_url: sent.logo_url && keepPicture(world, sent.logo_url),
    cover_url: sent.cover_url && keepPicture(world, sent.cover_url),
  }
  if (stored) Object.assign(stored, record)
  else groups.push({ ...record, id: randomUUID() } as unknown as Group)
  return { success: true }
}

/** The market's places and franchises in the console, and the people who have asked for a store. */
export const adminMarket: Family = {
  routes(router, { world }) {
    router.get('/admin/places', ({ query }, res) => {
      res.json({ places: pageOf(found(world.places, query.search), query) })
    })
    router.post('/admin/places', (req, res) => {
      res.json(save(world, world.places, req.body as PlacePayload))
    })
    router.put('/admin/places/:id', (req, res) => {
      res.json(save(world, world.places, req.body as PlacePayload, req.params.id))
    })

    router.get('/admin/franchises', ({ query }, res) => {
      // The page is cut before the stores are counted, so the count runs only for the franchises
      // that are sent. It is worked out at each request and not stored.
      const franchises = pageOf(found(world.franchises, query.search), query).map((franchise) => ({
        ...franchise,
        store_count: world.stores.filter(({ franchise_id }) => sameId(franchise_id, franchise.id))
          .length,
      }))
      res.json({ franchises })
    })
    router.post('/admin/franchises', (req, res) => {
      res.json(save(world, world.franchises, req.body as FranchisePayload))
    })
    router.put('/admin/franchises/:id', (req, res) => {
      res.json(save(world, world.franchises, req.body as FranchisePayload, req.params.id))
    })

    router.get('/admin/store-interest-requests', (_req, res) => {
      res.json({ requests: world.storeLeads } satisfies { requests: StoreLead[] })
    })
  },
}
