/*
 * Maps addresses to the screens that answer them, without loading the code of those screens up
 * front. Each entry pairs a path pattern with functions that call `import()` when run, so a screen
 * is downloaded only once something calls its `screen`. `part` and `readFirst` get the path
 * parameters and the query, so a tab's code and the first data can be requested beside the
 * screen's code instead of after it has drawn. The entries are split by whether the frame goes
 * around them, and `near` cuts a list down to the routes that could match an address before the
 * router compares them.
 */
import type { ComponentType } from 'react'
import type { Params } from 'react-router'
import { TAB_CONTENTS, tabNamed } from '@/store_dashboard/tabContents'

/**
 * A route needs only `path` and `screen`; the other members are left out where there is nothing
 * more to load, read or check. The functions take the parameters and the query as arguments, not
 * from hooks, so they can run before the component exists.
 */
export interface ScreenRoute {
  /**
   * A React Router pattern: `:name` stands for one step and reaches the parameters under that
   * name, and a closing `*` takes the rest of the address. The first step must be literal text,
   * because `near` compares it as text and would drop a route such as `/:slug/info`.
   */
  path: string
  /** Loads the screen's code the first time its route shows. */
  screen: () => Promise<ComponentType>
  /** Loads the code of the tab or section that the address opens, if that is a file of its own. */
  part?: (parameters: Params, search: URLSearchParams) => Promise<unknown>
  /** Reads the data for the top of the first screen, so that it is drawn only once. */
  readFirst?: (parameters: Params, search: URLSearchParams) => Promise<unknown>
  /** A right in the store of the path, or `development` for testers only. */
  guard?: 'dashboard' | 'pos' | 'kitchen' | 'development'
}

/**
 * Shared by the addresses with and without a session, so that both routes open the same component.
 */
const batchClose = () => import('@/pos/BatchCloseReport').then((m) => m.BatchCloseReport)
/**
 * Both kinds of market address hand over only a `slug`, so the parameters alone don't tell which
 * of the two was opened.
 */
const marketDetail = () => import('@/market/MarketDetailPage').then((m) => m.MarketDetailPage)

/** The frame around the screens of `framedRoutes`. */
export const frame = () => import('@/shell/ProtectedLayout').then((m) => m.ProtectedLayout)

/** Loads the dialog that the address opens over a screen. Only such addresses load the list. */
export const loadLinkedDialog: ScreenRoute['part'] = async (_, search) =>
  search.has('open') && (await import('@/shell/linkedDialogs')).loadLinkedDialog(search)

/** Screens without the frame, open to everybody. */
export const openRoutes: ScreenRoute[] = [
  { path: '/', screen: () => import('@/public_site/LandingPage').then((m) => m.LandingPage) },
  { path: '/ruvo/info', screen: () => import('@/wallet/RuvoInfoPage').then((m) => m.RuvoInfoPage) },
  {
    path: '/raffles/public/:code',
    screen: () => import('@/raffles/PublicRaffleLanding').then((m) => m.PublicRaffleLanding),
    // `Params` types each value as possibly undefined. The `!` holds because the pattern above
    // contains `:code`; whoever renames the parameter in the path must rename it here too, as the
    // compiler doesn't connect the two.
    readFirst: ({ code }) =>
      import('@/raffles/PublicRaffleLanding').then((m) => m.readPublicRaffle(code!)),
  },
  {
    path: '/changelog',
    screen: () => import('@/public_site/ChangelogPage').then((m) => m.ChangelogPage),
  },
  {
    path: '/mercadeo',
    screen: () => import('@/public_site/MarketingDashboard').then((m) => m.MarketingDashboard),
  },
  {
    path: '/stores',
    screen: () => import('@/public_site/StoresDirectoryPage').then((m) => m.StoresDirectoryPage),
  },
  {
    path: '/bingo-online',
    screen: () => import('@/public_site/BingoOnlinePage').then((m) => m.BingoOnlinePage),
  },
  {
    path: '/rifas',
    screen: () => import('@/public_site/RafflesInfoPage').then((m) => m.RafflesInfoPage),
  },
  {
    path: '/transparencia',
    screen: () => import('@/public_site/TransparencyPage').then((m) => m.TransparencyPage),
  },
  { path: '/faq', screen: () => import('@/public_site/FaqPage').then((m) => m.FaqPage) },
  {
    path: '/gift-link/:token',
    screen: () => import('@/public_site/GiftLinkClaimPage').then((m) => m.GiftLinkClaimPage),
  },
  { path: '/login', screen: () => import('@/accounts/LoginPage').then((m) => m.LoginPage) },
  {
    path: '/registerqor23',
    screen: () => import('@/accounts/RegisterPage').then((m) => m.RegisterPage),
  },
  {
    path: '/reset-password',
    screen: () => import('@/accounts/ResetPasswordPage').then((m) => m.ResetPasswordPage),
  },
]

/** Screens inside the frame. All but the public ones need a login. */
export const framedRoutes: ScreenRoute[] = [
  { path: '/games', screen: () => import('@/games/tables/GamesList').then((m) => m.GamesList) },
  { path: '/profile', screen: () => import('@/profile/ProfilePage').then((m) => m.ProfilePage) },
  {
    path: '/garage-sales',
    screen: () => import('@/market/GarageSaleDashboard').then((m) => m.GarageSaleDashboard),
  },
  {
    path: '/planner',
    screen: () => import('@/public_site/PlannerPage').then((m) => m.PlannerPage),
  },
  { path: '/ruvo', screen: () => import('@/wallet/RuvoPanel').then((m) => m.RuvoPanel) },
  {
    path: '/lobby',
    screen: () => import('@/shell/MainLobby').then((m) => m.MainLobby),
    // A module is evaluated once however often it is imported, so this shares one download with
    // `screen`, and the two may be called in either order.
    readFirst: () => import('@/shell/MainLobby').then((m) => m.readLobby()),
  },
  {
    path: '/community-lobby',
    screen: () => import('@/market/CommunityLobby').then((m) => m.CommunityLobby),
  },
  {
    path: '/market',
    screen: () => import('@/market/MarketHome').then((m) => m.MarketHome),
    readFirst: () => import('@/market/MarketHome').then((m) => m.readMarket()),
  },
  { path: '/market/lugar/:slug', screen: marketDetail },
  { path: '/market/franquicia/:slug', screen: marketDetail },
  {
    path: '/cv-builder',
    screen: () => import('@/documents/CvBuilderPage').then((m) => m.CvBuilderPage),
  },
  { path: '/bingo', screen: () => import('@/games/tables/BingoLobby').then((m) => m.BingoLobby) },
  {
    path: '/bingo/v2/room/:code',
    screen: () => import('@/games/tables/BingoWaitingRoom').then((m) => m.BingoWaitingRoom),
  },
  {
    path: '/bingo/v2/play/:code',
    screen: () => import('@/games/tables/BingoV2GameRoom').then((m) => m.BingoV2GameRoom),
  },
  {
    path: '/caida/lobby',
    screen: () => import('@/games/tables/CaidaLobby').then((m) => m.CaidaLobby),
  },
  {
    path: '/caida/room/:code',
    screen: () => import('@/games/tables/CaidaRoomPage').then((m) => m.CaidaRoomPage),
  },
  {
    path: '/tictactoe/lobby',
    screen: () => import('@/games/tables/TicTacToeLobby').then((m) => m.TicTacToeLobby),
  },
  {
    path: '/tictactoe/room/:code',
    screen: () => import('@/games/tables/TicTacToeRoomPage').then((m) => m.TicTacToeRoomPage),
  },
  {
    path: '/poker/lobby',
    screen: () => import('@/games/tables/PokerLobby').then((m) => m.PokerLobby),
  },
  {
    path: '/poker/table/:code',
    screen: () => import('@/games/tables/PokerTablePage').then((m) => m.PokerTablePage),
  },
  {
    path: '/roulette/lobby',
    screen: () => import('@/games/tables/RouletteLobby').then((m) => m.RouletteLobby),
  },
  {
    path: '/roulette/room/:code',
    screen: () => import('@/games/tables/RouletteRoom').then((m) => m.RouletteRoom),
  },
  {
    path: '/defender',
    screen: () => import('@/games/arena/DefenderScreen').then((m) => m.DefenderScreen),
  },
  {
    path: '/story',
    screen: () => import('@/games/arena/StoryModePage').then((m) => m.StoryModePage),
  },
  {
    path: '/story/mission/:missionId',
    // The pattern has to match the whole address, so `/story/mission/3/defense` goes to the next
    // route and not to this one.
    screen: () => import('@/games/arena/StoryMissionPage').then((m) => m.StoryMissionPage),
  },
  {
    path: '/story/mission/:missionId/defense',
    screen: () => import('@/games/arena/StoryDefenseMission').then((m) => m.StoryDefenseMission),
  },
  {
    path: '/inventory',
    screen: () => import('@/games/arena/InventoryPage').then((m) => m.InventoryPage),
  },
  {
    path: '/inventory/market',
    screen: () => import('@/games/arena/ItemMarket').then((m) => m.ItemMarket),
  },
  {
    path: '/moba/lobby',
    screen: () => import('@/games/arena/MobaLobby').then((m) => m.MobaLobby),
    guard: 'development',
  },
  {
    path: '/moba/room/:code',
    screen: () => import('@/games/arena/MobaRoom').then((m) => m.MobaRoom),
    guard: 'development',
  },
  {
    path: '/moba/play/:code',
    screen: () => import('@/games/arena/MobaPlay').then((m) => m.MobaPlay),
    guard: 'development',
  },
  {
    path: '/moba/ranking',
    screen: () => import('@/games/arena/MobaRanking').then((m) => m.MobaRanking),
    guard: 'development',
  },
  {
    path: '/transport',
    screen: () => import('@/transport/TransportPage').then((m) => m.TransportPage),
  },
  {
    path: '/transport/pay/:sessionId',
    screen: () => import('@/storefront/TransportPaymentPage').then((m) => m.TransportPaymentPage),
  },
  {
    path: '/store/:slug',
    screen: () => import('@/storefront/StorefrontPage').then((m) => m.StorefrontPage),
    readFirst: ({ slug }) => import('@/storefront/StorefrontPage').then((m) => m.readStore(slug!)),
  },
  {
    path: '/store/:slug/invoice/:invoiceNumber',
    screen: () => import('@/invoices/InvoicePage').then((m) => m.InvoicePage),
  },
  {
    path: '/store/:slug/qr',
    // Here the parameters hold no `qrSessionId`; the next route opens the same screen with one.
    screen: () => import('@/storefront/StoreQrPaymentPage').then((m) => m.StoreQrPaymentPage),
  },
  {
    path: '/store/:slug/qr/:qrSessionId',
    screen: () => import('@/storefront/StoreQrPaymentPage').then((m) => m.StoreQrPaymentPage),
  },
  {
    path: '/store/:slug/dashboard',
    screen: () => import('@/store_dashboard/StoreDashboardPage').then((m) => m.StoreDashboardPage),
    // Without a `tab` in the address `search.get` gives null, so `tabNamed` has to turn null as
    // well as a name into a key of `TAB_CONTENTS`. That table is imported together with this one,
    // so choosing the tab needs no extra download.
    part: (_, search) => TAB_CONTENTS[tabNamed(search.get('tab'))].whenLoaded(),
    // Passes on the query as well, unlike the other readers here, so what is read can depend on
    // it, for instance on the open tab.
    readFirst: ({ slug }, search) =>
      import('@/store_dashboard/StoreDashboardPage').then((m) => m.readDashboard(slug!, search)),
    guard: 'dashboard',
  },
  { path: '/store/:slug/dashboard/batch-close', screen: batchClose, guard: 'dashboard' },
  { path: '/store/:slug/dashboard/batch-close/:sessionId', screen: batchClose, guard: 'dashboard' },
  {
    path: '/store/:slug/pos',
    screen: () => import('@/pos/PosScreen').then((m) => m.PosScreen),
    readFirst: ({ slug }) => import('@/pos/PosScreen').then((m) => m.readTill(slug!)),
    guard: 'pos',
  },
  {
    path: '/store/:slug/kitchen',
    screen: () => import('@/pos/KitchenDisplay').then((m) => m.KitchenDisplay),
    guard: 'kitchen',
  },
  { path: '/raffles', screen: () => import('@/raffles/RafflesLobby').then((m) => m.RafflesLobby) },
  {
    path: '/raffles/my',
    // The address `/raffles/my` also fits `/raffles/:code` below. React Router ranks a literal
    // step above a parameter, so this route wins whatever the order of the list.
    screen: () => import('@/raffles/MyRafflesPage').then((m) => m.MyRafflesPage),
  },
  {
    path: '/raffles/:code',
    screen: () => import('@/raffles/RaffleRoom').then((m) => m.RaffleRoom),
    // `readRoom` has a module of its own, so the read can start without waiting for the room's
    // code. The readers that live in their screen's module have to wait for that module first.
    readFirst: ({ code }) => import('@/raffles/readRoom').then((m) => m.readRoom(code!)),
  },
  {
    path: '/admin/*',
    // The `*` matches the bare address as well as deeper ones: `/admin/users/7` gives the section
    // `users/7`, and `/admin` gives an empty one.
    screen: () => import('@/admin/AdminPanel').then((m) => m.AdminPanel),
    // The list of sections is long, so only visits to the console load it.
    part: ({ '*': section }) =>
      import('@/admin/sectionContents').then((m) => m.loadSection(section)),
  },
]

/**
 * Splitting leaves an empty string before the leading slash, so the first step is at index 1:
 * `/Store/abc/pos` gives `store`, `/` gives an empty string, and a path without a slash gives
 * undefined. React Router ignores case by default, so without the lower case `/Store/abc` would
 * lose its routes in `near`. Whole steps are compared, so `/stores` doesn't bring in the routes of
 * `/store`.
 */
const firstStep = (path: string) => path.split('/')[1]?.toLowerCase()

/** The routes with the same first step as a path: the router compares all that it gets. */
export const near = <Route extends ScreenRoute>(pathname: string, routes: Route[]) =>
  routes.filter(({ path }) => firstStep(path) === firstStep(pathname))
