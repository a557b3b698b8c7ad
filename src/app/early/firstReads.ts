import { mediaUrl, mediaUrlVersioned } from '@/core/links/media'
import { cardCoverOf } from '@/market/storeListing'
import type { LobbyOffer } from '@/shell/records'
import { hasReportsView, type StaffPermissions } from '@/store/people/staffRights'
import type { PublicStoreSummary } from '@/store/publicStores'
import type { Store } from '@/store/records'
import type { StoreCatalogue } from '@/store/storeBySlug'
import { isGarageSale } from '@/store/storeTraits'

/** A path, exactly as the screen's own query has it. */
export type FirstRead =
  | string
  | {
      path: string
      /** The large pictures at the top of the screen that this answer names. */
      pictures?: (answer: never) => (string | null | undefined)[]
      /**
       * The code that draws the screen, to be loaded after a long answer, while the application
       * doesn't run yet. After a short one it would gain nothing.
       */
      code?: `@/${string}`[]
      /** The reads that need this answer. */
      next?: (answer: never) => FirstRead[]
    }

interface FirstReads {
  /** As in the route table. */
  path: string
  /** The large picture at the top of the screen, if it is always the same. */
  picture?: string
  /** Whether visitors without a session see it too. */
  isPublic?: boolean
  /** The reads for the top of the screen. They get the path's parameters, still encoded. */
  reads?: (parameters: Record<string, string>, userId: string) => FirstRead[]
}

const RATES = '/api/economy/fiat-context'
const jobsOf = (userId: string) => `/api/admin/store-staff/user/${userId}`
const bingoRoom = ({ code }: Record<string, string>) => [`/api/bingo/v2/rooms/${code}`]

const DESK = ['active', 'history?limit=25&offset=0']

/** The order desk's lists, for staff who may see them and follow the notice of a new order. */
function deskOf({ id }: Store) {
  if (new URLSearchParams(window.location.search).get('tab') !== 'orders') return undefined
  return (staff: StaffPermissions) =>
    hasReportsView(staff) ? DESK.map((list) => `/api/store/order/${id}/orders/${list}`) : []
}

const ownRights = ({ store }: { store?: Store }) =>
  store ? [{ path: `/api/store/${store.id}/staff/me`, next: deskOf(store) }] : []

/**
 * The reads that `index.html` begins while the application is still loading. The first row that
 * matches the path counts; other screens begin theirs when their code has loaded. This file's
 * imports become part of that page, so they have to stay small.
 */
export const FIRST_READS: FirstReads[] = [
  { path: '/', isPublic: true, picture: '/pictures/street.svg' },
  {
    path: '/lobby',
    reads: (_, userId) => [
      {
        path: '/api/gran-tarvo-offers/lobby',
        pictures: ({ offers }: { offers?: LobbyOffer[] }) => [
          mediaUrl(offers?.[0]?.lobby_image_url),
        ],
      },
      jobsOf(userId),
      RATES,
    ],
  },
  { path: '/profile', reads: (_, userId) => [jobsOf(userId), RATES] },
  {
    path: '/market',
    isPublic: true,
    reads: () => [
      {
        path: '/api/store/public-list?limit=200&offset=0',
        pictures: (stores: PublicStoreSummary[]) =>
          stores
            .filter((store) => !isGarageSale(store))
            .slice(0, 2)
            .map(cardCoverOf),
      },
      RATES,
    ],
  },
  {
    path: '/store/:slug',
    isPublic: true,
    reads: ({ slug }) => [
      {
        path: `/api/store/by-slug/${slug}`,
        code: ['@/storefront/StorefrontPage', '@/shell/ProtectedLayout'],
        pictures: ({ store }: StoreCatalogue) => [
          mediaUrlVersioned(store.cover_url, store.updated_at ?? store.id),
        ],
      },
      RATES,
    ],
  },
  {
    path: '/store/:slug/dashboard',
    reads: ({ slug }) => [{ path: `/api/store/owner/${slug}`, next: ownRights }, RATES],
  },
  {
    path: '/store/:slug/pos',
    reads: ({ slug }) => [{ path: `/api/store/by-slug/${slug}?pos=true`, next: ownRights }, RATES],
  },
  {
    path: '/store/:slug/kitchen',
    reads: ({ slug }) => [{ path: `/api/store/by-slug/${slug}`, next: ownRights }],
  },
  {
    // Drivers' phones reload this page after taking a photo.
    path: '/transport',
    reads: () => ['/api/transport/requests', '/api/store/order/delivery/active'],
  },
  {
    path: '/raffles/public/:code',
    isPublic: true,
    reads: ({ code }) => [`/api/raffles/v2/public/${code}`],
  },
  { path: '/raffles/my', reads: () => ['/api/raffles/v2/user/my-raffles'] },
  {
    path: '/raffles/:code',
    reads: ({ code }) => [`/api/raffles/v2/${code}`, `/api/raffles/v2/${code}/numbers`],
  },
  { path: '/cv-builder', reads: () => ['/api/cv-builder/my-cvs'] },
  { path: '/bingo', reads: () => ['/api/bingo/v2/rooms', '/api/bingo/v2/weekly-tournament'] },
  { path: '/bingo/v2/room/:code', reads: bingoRoom },
  { path: '/bingo/v2/play/:code', reads: bingoRoom },
  { path: '/caida/lobby', reads: () => ['/api/games/active'] },
  { path: '/caida/room/:code', reads: ({ code }) => [`/api/caida/room/${code}`] },
  { path: '/tictactoe/lobby', reads: () => ['/api/tictactoe/rooms/public'] },
  { path: '/tictactoe/room/:code', reads: ({ code }) => [`/api/tictactoe/room/${code}`] },
  { path: '/poker/lobby', reads: () => ['/api/poker/tables'] },
  { path: '/poker/table/:code', reads: ({ code }) => [`/api/poker/tables/${code}`] },
  { path: '/roulette/lobby', reads: () => ['/api/roulette/sessions/public'] },
  { path: '/roulette/room/:code', reads: ({ code }) => [`/api/roulette/session/${code}`] },
]
