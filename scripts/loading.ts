// What loads when: which pieces travel together, and how much a visit may load. A piece that many screens
// share belongs to a group, or each screen brings a file more. What a screen asks for before its code is
// here, `src/app/early/firstReads.ts` says.

/** Every page loads these and all they import, so none may bring a library of its own. */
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

/** The login shows this one, and none of the other icons that many screens share. */
export const LIGHT_ICON = 'icons/arrow-right.'

/** A few lines each, which the frame and a store's page share with screens that come later. */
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

/** Each group is used together, so it travels in one file with all it imports. Earlier ones go first. */
export const TOGETHER = {
  // What shops and their goods are shown with. Most pages of the frame have none.
  showcase: [
    'core/money/PriceDisplay',
    'core/screens/StoreGone',
    'core/screens/useDragScroll',
    'store/products/trips',
    'ui/Photo',
  ],
  // Before dialogs, which share much with them: a page with tabs needs no dialog.
  tabs: ['ui/Tabs'],
  dialog: ['ui/overlays/Dialog'],
  rows: ['core/screens/CardsInSight'],
  // Apart from rows: only lists of more than twenty need it.
  rowWindow: ['core/screens/rows/rowWindow'],
  // How a list is ordered, and where that stands.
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
  // Before the frame, which has them too: an address that names one asks for it at once.
  linkedDialogs: ['shell/linkedDialogs'],
  frame: ['shell/ProtectedLayout'],
  rides: [
    'core/places/typedPlace',
    'transport/locations',
    'transport/mapLinks',
    'transport/operations',
    'transport/points',
  ],
  // Before goods and sales, which have it too: whoever reads an order is told what became of its money.
  orderMoney: ['store/money/rates', 'store/orders/orderMoney'],
  // A store's goods and what choosing them asks, for its page, the till and the market.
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
  // Apart from sales: the console has it without a till.
  lateSuggestions: ['core/screens/LateSuggestField'],
  // Apart from sales: it is asked on many screens that sell nothing.
  orderStatus: ['store/orders/orderStatus'],
  // How it is sold, at the till and in its dialogs.
  sales: [
    'pos/sale/cart',
    'store/money/tender',
    'store/orders/orderCreation',
    'store/orders/orderItems',
  ],
  // A profile's small parts; some screens of the console and of raffles have one of them.
  person: [
    'core/session/useFreshUser',
    'profile/lists/rowTexts',
    'store/people/jobs',
    'ui/lists/bothReads',
  ],
  // What hears that customers write. Whoever works for a store has it on every page.
  storeTalk: ['chat/unread/Workplace', 'chat/unread/news', 'chat/useStoreEvent'],
  // What a store's people read, at the dashboard, the till and the kitchen.
  storeWork: [
    'core/dates/dayRange',
    'store/money/storeWallet',
    'store/orders/liveOrders',
    'store/orders/orderQueries',
    'store/orders/questions',
    'store/products/productQueries',
    'store/storeQueries',
  ],
  // What a dashboard has whichever tab is open.
  dashboard: [
    'store_dashboard/frame/SharedDialogs',
    'store_dashboard/orders/queries',
    'ui/TabTitle',
  ],
  // The till's, and the order desk's.
  cashBox: ['store/money/useCashBox'],
}

/**
 * Compiled whole while they load, beside the page's own work. What draws a first view or opens a
 * dialog runs hundreds of functions for the first time, and each would else be compiled in between.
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

/** A page of the frame with a screen of its own. */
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
 * The most that a first visit may load, in kB of compressed script. One that turns red lists its files, the
 * heaviest first: look for what the page doesn't show yet, and load that by `lazyPart`. If a light file has
 * grown by a library, something imports it that needs only a constant or a type of it. Where all of it is
 * needed, raise the limit here, and say in the commit what people get for it.
 */
export const SCRIPT_LIMITS: Record<string, number> = {
  ...Object.fromEntries(WEIGHED.map((path) => [path, USUAL_LIMIT])),
  '/': 154,
  '/login': 143,
  '/lobby': 231,
  '/store/la-espiga/dashboard': 262,
}

/** Screens that need more before they can show anything. */
const HEAVIER: [path: RegExp, kB: number][] = [
  [/\/dashboard/, 245],
  [/\/pos$/, 217],
  [/^\/raffles\/\d/, 213],
  [/^\/(mercadeo|garage-sales)$/, 210],
]

/**
 * The most that the first picture of a page may wait for. What goes beyond it is mostly a dialog,
 * menu or chart that a screen imports although nobody has opened it yet: see `lateDialogs`.
 */
export const firstPictureLimit = (address: string): number =>
  HEAVIER.find(([path]) => path.test(address))?.[1] ?? 194
