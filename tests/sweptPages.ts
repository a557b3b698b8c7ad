import type { PersonName } from '../backend/server/people.ts'
import { SECTION_CONTENTS } from '../src/admin/sectionContents.ts'
import { framedRoutes, openRoutes, type ScreenRoute } from '../src/app/routeTable.ts'
import { isPublicPath } from '../src/core/session/publicPaths.ts'
import { DASHBOARD_TABS } from '../src/store_dashboard/frame/tabs.ts'

export type Viewer = PersonName | 'visitor'
type SweptPage = [address: string, viewer: Viewer]

/** The values for the parameters of a path. */
const SAMPLES: Record<string, string> = {
  slug: 'la-espiga',
  code: '482913',
  // A guest's invoice, which opens for everybody with its link.
  invoiceNumber: '3',
  qrSessionId: 'qr-espiga',
  sessionId: 'viaje-carlos',
  missionId: 'm1',
  token: 'bienvenida',
}
/** Paths whose parameter means something else than in other paths. */
const OWN_SAMPLES: Record<string, string> = {
  '/store/:slug/dashboard/batch-close/:sessionId':
    '/store/la-espiga/dashboard/batch-close/espiga-cash-1',
  '/bingo/v2/room/:code': '/bingo/v2/room/926054',
  '/tictactoe/room/:code': '/tictactoe/room/115204',
  '/caida/room/:code': '/caida/room/307518',
  '/roulette/room/:code': '/roulette/room/640271',
  '/raffles/:code': '/raffles/841275',
  '/raffles/public/:code': '/raffles/public/841275',
  '/market/lugar/:slug': '/market/lugar/el-saman',
  '/market/franquicia/:slug': '/market/franquicia/dona-petra',
  '/poker/table/:code': '/poker/table/759346',
  '/moba/room/:code': '/moba/room/731902',
  '/moba/play/:code': '/moba/play/731902',
}
const fill = (path: string) =>
  OWN_SAMPLES[path] ??
  path.replace(/:(\w+)/g, (_, name: string) => SAMPLES[name] ?? 'muestra').replace('/*', '')

/** Everybody may open it, but a visitor has to sign in first. */
const GIFT_LINK = '/gift-link/:token'

/** Pages that show these people more than their usual viewers. */
const ALSO_SEEN_BY: Record<string, Viewer[]> = {
  '/lobby': ['luis', 'admin'],
  '/profile': ['luis', 'admin', 'rosa', 'mavo'],
  '/store/:slug': ['luis'],
  '/store/:slug/invoice/:invoiceNumber': ['luis'],
  '/admin/*': ['maria', 'mavo'],
  '/ruvo': ['rosa'],
  '/raffles/:code': ['luis'],
}

/** The pages of a screen's tabs or dialogs. Their names come from the screen's own table. */
const each = (names: readonly string[], addressStart: string, viewer: Viewer) =>
  names.map((name): SweptPage => [addressStart + name, viewer])

/** Pages that are not in the route table: tabs, dialogs with an address, static pages. */
const FURTHER_PAGES: SweptPage[] = [
  ...each(['send', 'receive', 'buy'], '/profile?open=', 'maria'),
  ...each(Object.keys(SECTION_CONTENTS).filter(Boolean), '/admin/', 'admin'),
]

// The salon and the spa have tabs that the bakery lacks.
const DASHBOARD_PAGES = DASHBOARD_TABS.map(({ id }): SweptPage =>
  id === 'appointments'
    ? [`/store/salon-aurora/dashboard?tab=${id}`, 'daniela']
    : id === 'travel-plans'
      ? [`/store/brisa-spa/dashboard?tab=${id}`, 'admin']
      : [`/store/la-espiga/dashboard?tab=${id}`, 'luis'],
)

function madeFor({ path, guard }: ScreenRoute): Viewer[] {
  if (guard) return [guard === 'development' ? 'admin' : 'luis']
  if (path === '/admin/*') return ['admin']
  return isPublicPath(fill(path)) ? ['visitor', 'maria'] : ['maria']
}

const pagesOf = ({ path }: ScreenRoute, viewers: Viewer[]) =>
  [...viewers, ...(ALSO_SEEN_BY[path] ?? [])].map((viewer): SweptPage => [fill(path), viewer])

/** Every page, with each viewer who sees it differently. */
export const sweptPages: SweptPage[] = [
  ...openRoutes.flatMap((route) =>
    pagesOf(route, [route.path === GIFT_LINK ? 'maria' : 'visitor']),
  ),
  ...framedRoutes.flatMap((route) => pagesOf(route, madeFor(route))),
  ...FURTHER_PAGES,
  ...DASHBOARD_PAGES,
  ...each(['home', 'privacy-policy.html', 'varn/trimestre', 'varn/diciembre'], '/', 'visitor'),
]
