// Decides which modules share a file, and how much a visit may load. Modules that many screens
// share belong to a group: otherwise each screen would load one more file.
// `src/app/early/firstReads.ts` says what loads before a screen's code.

/** Every page loads these modules with all their imports, so none of them may import a library. */
export const LIGHT_PIECES = [
  'core/format',
  'core/links/media',
  'core/links/sitePaths',
  'core/money/fiat',
  'core/screens/MountOnOpen',
  'core/writes/useWrite',
  'ui/Avatar',
  'ui/Badge',
  'ui/Card',
  'ui/Chip',
  'ui/Dock',
  'ui/IconButton',
  'ui/Skeleton',
  'ui/fields/TextField',
  'ui/lists/List',
  'ui/overlays/unsavedWork',
  'ui/useTimeout',
]

/** The login shows only this one of the icons that many screens share. */
export const LIGHT_ICON = 'icons/arrow-right.'

/** Modules of a few lines that the frame and a store's page share with later screens. */
export const SMALL_PIECES = [
  'chat/messages/lines',
  'chat/unread/UnreadDot',
  'core/dates/countdown',
  'core/dates/venezuela',
  'core/links/ContactText',
  'core/net/noneYet',
  'core/net/readAhead',
  'core/net/refresher',
  'core/screens/dialogPile',
  'core/screens/lateDialogs',
  'core/screens/onceShown',
  'core/screens/useIsHere',
  'core/search',
  'core/typedNumbers',
  'games/rooms/openRooms',
  'raffles/raffleQueryGuard',
  'store/orders/salesKey',
  'store/orders/schedule',
  'store/people/staffMemberships',
  'store/products/lastOfferScan',
  'store/publicStores',
  'store/storeBySlug',
  'transport/activeRide',
  'transport/drivers',
  'transport/openMap',
  'transport/readRequests',
  'transport/riders',
  'transport/statuses',
  'ui/ChipRow',
  'ui/WorkHeader',
  'ui/fields/selectText',
  'ui/lists/Loaded',
  'ui/useMediaQuery',
]

/**
 * Modules that are used together: each group is one file, with its imports. The first group takes
 * what several need.
 */
export const TOGETHER = {
  // Shows stores and their products. Most pages in the frame have none.
  showcase: [
    'core/money/PriceDisplay',
    'core/screens/StoreGone',
    'core/screens/useDragScroll',
    'store/products/trips',
    'ui/Photo',
  ],
  // Before `dialog`, which shares much with it: a page with tabs needs no dialog.
  tabs: ['ui/Tabs'],
  dialog: ['ui/overlays/Dialog'],
  rows: ['core/screens/CardsInSight'],
  // Apart from `rows`: only lists of more than twenty rows need it.
  rowWindow: ['core/screens/rows/rowWindow'],
  // The order of a list, and its place in the address.
  listAddress: ['core/links/useListAddress', 'ui/lists/tableColumns'],
  files: ['ui/fields/FileButton', 'ui/fields/photosInstead'],
  writes: [
    'core/writes/OpenOutcome',
    'core/writes/byNewRow',
    'core/writes/orFoundInPlace',
    'core/writes/useCheckedWrite',
    'core/writes/useOpenWrites',
    'core/writes/useOperation',
  ],
  // Before `frame`, which contains it too: an address that names a dialog loads it at once.
  linkedDialogs: ['shell/linkedDialogs'],
  frame: ['shell/ProtectedLayout'],
  rides: [
    'core/places/typedPlace',
    'transport/locations',
    'transport/mapLinks',
    'transport/operations',
    'transport/points',
  ],
  // Before `goods` and `sales`, which contain it: an order's page says what became of its money.
  orderMoney: ['store/money/rates', 'store/orders/orderMoney'],
  // A store's products and their options, for its page, the till and the market.
  goods: [
    'core/device/isKeyboardUp',
    'documents/triggers',
    'options/OptionName',
    'options/answersInShort',
    'options/optionText',
    'options/whatOptionsAsk',
    'store/money/useRates',
    'store/products/colorNames',
    'store/products/modifierSelection',
    'store/products/productImages',
    'store/stock/stock',
  ],
  // Apart from `sales`: the console needs it too, and has no till.
  lateSuggestions: ['core/screens/LateSuggestField'],
  // Apart from `sales`: many screens that sell nothing need it.
  orderStatus: ['store/orders/orderStatus'],
  // What selling needs, at the till and in its dialogs.
  sales: [
    'pos/sale/cart',
    'store/money/tender',
    'store/orders/orderCreation',
    'store/orders/orderItems',
  ],
  // Small parts of a profile, which some screens of the console and of raffles share.
  person: [
    'core/session/useFreshUser',
    'profile/lists/rowTexts',
    'store/people/jobs',
    'ui/lists/bothReads',
  ],
  // Listens for customers' messages. A store's staff have it on every page.
  storeTalk: ['chat/unread/Workplace', 'chat/unread/catchUp', 'chat/useStoreEvent'],
  // The reads of a store's staff, for the dashboard, the till and the kitchen.
  storeWork: [
    'core/dates/dayRange',
    'store/money/storeWallet',
    'store/orders/liveOrders',
    'store/orders/orderQueries',
    'store/orders/questions',
    'store/products/productQueries',
    'store/storeQueries',
  ],
  // What every tab of a dashboard needs.
  dashboard: [
    'store_dashboard/frame/SharedDialogs',
    'store_dashboard/orders/queries',
    'ui/TabTitle',
  ],
  // Shared by the till and the order desk.
  cashBox: ['store/money/useCashBox'],
}

/**
 * Files that are compiled whole while they load. A first view, or the opening of a dialog, calls
 * hundreds of their functions for the first time: each would otherwise be compiled only then.
 */
export const COMPILED_AHEAD = [
  'tabs',
  'dialog',
  'PosPaymentDialog',
  'common',
  'pieces',
  'frame',
  'StorefrontPage',
]

/** The limit for a usual page in the frame. */
const USUAL_LIMIT = 245
const WEIGHED = [
  '/profile',
  '/market',
  '/admin',
  '/admin/ubicacion',
  '/games',
  '/bingo',
  '/bingo/v2/room/926054',
  '/bingo/v2/play/482913',
  '/poker/lobby',
  '/poker/table/759346',
  '/caida/lobby',
  '/caida/room/307518',
  '/defender',
  '/moba/play/731902',
  '/roulette/lobby',
  '/roulette/room/640271',
]

/**
 * The most that a first visit may load, in kB of compressed script. A test that fails here lists
 * the files, the largest first: look for code that the page doesn't show yet, and load it with
 * `lazyPart`. If a light file has grown by a library, one of its modules imports a constant or a
 * type of it. If everything is needed, raise the limit, and say in the commit what users get for
 * it.
 */
export const SCRIPT_LIMITS: Record<string, number> = {
  ...Object.fromEntries(WEIGHED.map((path) => [path, USUAL_LIMIT])),
  '/': 155,
  '/login': 143,
  '/lobby': 232,
  '/store/la-espiga/dashboard': 262,
}

/** Screens that need more code before they can show anything. */
const HEAVIER: [path: RegExp, kB: number][] = [
  [/\/dashboard/, 245],
  [/\/pos$/, 217],
  [/^\/raffles\/\d/, 213],
  [/^\/(mercadeo|garage-sales)$/, 210],
]

/**
 * The most that may load before a page's first paint, in kB. Beyond it there is mostly a dialog,
 * menu or chart that a screen imports before anybody opens it: see `lateDialogs`.
 */
export const firstPictureLimit = (address: string): number =>
  HEAVIER.find(([path]) => path.test(address))?.[1] ?? 194
