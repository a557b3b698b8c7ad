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

/** The most that a first visit may load, in kB of compressed script. */
export const SCRIPT_LIMITS: Record<string, number> = {
  '/': 154,
  '/login': 143,
  '/lobby': 230,
  '/store/la-espiga/dashboard': 262,
  '/profile': 243,
  '/market': 231,
  '/admin': 234,
  '/admin/ubicacion': 238,
  '/games': 230,
  '/bingo': 230,
  '/bingo/v2/room/926054': 235,
  '/bingo/v2/play/482913': 230,
  '/poker/lobby': 230,
  '/poker/table/759346': 236,
  '/caida/lobby': 234,
  '/caida/room/307518': 234,
  '/defender': 230,
  '/moba/play/731902': 234,
  '/roulette/lobby': 234,
  '/roulette/room/640271': 230,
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
