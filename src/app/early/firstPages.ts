import { mediaUrl, mediaUrlVersioned } from '@/core/links/media'
import { cardCoverOf, isGarageSale } from '@/market/storeListing'
import type { LobbyOffer } from '@/shell/records'
import type { PublicStoreSummary } from '@/store/publicStores'
import type { StoreCatalogue } from '@/store/storeBySlug'

export interface FirstRead {
  /** Exactly as the screen's query asks for it. */
  path: string
  /** The large pictures that this answer puts at the top of the screen. */
  pictures?: (answer: never) => (string | null | undefined)[]
}

export interface FirstPage {
  path: string
  /** The modules it is drawn with; the build looks up their files. */
  code: `@/${string}`[]
  /** The large picture at its top, where that is always the same. */
  picture?: string
  /** Whether it shows nothing to a visitor without a session. */
  needsLogin?: boolean
  /** What it shows at the top; gets the path's parameters, still encoded. */
  reads?: (parameters: Record<string, string>, userId: string | undefined) => FirstRead[]
}

const FRAME = '@/shell/ProtectedLayout'
const RATES = { path: '/api/economy/fiat-context' }

/** The pages by which most people come in. What this file imports travels inside `index.html`. */
export const FIRST_PAGES: FirstPage[] = [
  { path: '/', code: ['@/public_site/LandingPage'], picture: '/pictures/street.svg' },
  { path: '/login', code: ['@/accounts/LoginPage'] },
  {
    path: '/lobby',
    code: [FRAME, '@/shell/MainLobby'],
    needsLogin: true,
    reads: (_, userId) => [
      {
        path: '/api/gran-tarvo-offers/lobby',
        pictures: ({ offers }: { offers?: LobbyOffer[] }) => [
          mediaUrl(offers?.[0]?.lobby_image_url),
        ],
      },
      { path: `/api/admin/store-staff/user/${userId}` },
      RATES,
    ],
  },
  {
    path: '/market',
    code: [FRAME, '@/market/MarketHome'],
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
    path: '/profile',
    code: [FRAME, '@/profile/ProfilePage'],
    needsLogin: true,
    reads: (_, userId) => [{ path: `/api/admin/store-staff/user/${userId}` }, RATES],
  },
  {
    path: '/raffles/public/:code',
    code: ['@/raffles/PublicRaffleLanding'],
    reads: ({ code }) => [{ path: `/api/raffles/v2/public/${code}` }],
  },
  {
    // Drivers' phones load it anew after a photo.
    path: '/transport',
    code: [FRAME, '@/transport/TransportPage'],
    needsLogin: true,
    reads: () => [
      { path: '/api/transport/requests' },
      { path: '/api/store/order/delivery/active' },
    ],
  },
  {
    path: '/store/:slug',
    code: [FRAME, '@/storefront/StorefrontPage'],
    reads: ({ slug }) => [
      {
        path: `/api/store/by-slug/${slug}`,
        pictures: ({ store }: StoreCatalogue) => [
          mediaUrlVersioned(store.cover_url, store.updated_at ?? store.id),
        ],
      },
      RATES,
    ],
  },
  {
    path: '/store/:slug/dashboard',
    code: [FRAME, '@/store_dashboard/StoreDashboardPage'],
    needsLogin: true,
    reads: ({ slug }) => [{ path: `/api/store/by-slug/${slug}` }, RATES],
  },
]
