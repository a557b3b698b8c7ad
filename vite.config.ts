import { existsSync } from 'node:fs'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'
import { earlyScript } from './scripts/earlyScript.ts'
import { firstViewStyles } from './scripts/firstViewStyles.ts'
import { madeFiles } from './scripts/madeFiles.ts'
import { alias } from './scripts/plainScript.ts'
import { securityHeaders } from './scripts/securityHeaders.ts'

/** Every page loads these and all they import, so none may bring a library of its own. */
const LIGHT_PIECES = [
  'core/format',
  'core/links/media',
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
]

/** A few lines each, which the frame and a store's page share with screens that come later. */
const SMALL_PIECES = [
  'chat/unread/UnreadDot',
  'core/dates/countdown',
  'core/dates/venezuela',
  'core/money/PriceDisplay',
  'core/net/readAhead',
  'core/screens/dialogPile',
  'core/screens/lateDialogs',
  'core/screens/useDragScroll',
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
  'transport/openMap',
  'transport/readRequests',
  'ui/ChipRow',
  'ui/Photo',
  'ui/WorkHeader',
  'ui/lists/Loaded',
  'ui/useMediaQuery',
]

/** Each group is used together, so it travels in one file with all it imports. Earlier ones go first. */
const TOGETHER = {
  // Before dialogs, which share much with them: a page with tabs needs no dialog.
  tabs: ['ui/Tabs'],
  dialog: ['ui/overlays/Dialog'],
  rows: ['core/screens/CardsInSight'],
  rowWindow: ['core/screens/rows/rowWindow'],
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
  rides: ['core/places/typedPlace', 'transport/operations', 'transport/points'],
  // A store's goods and what choosing them asks, for its page, the till and the market.
  goods: [
    'documents/triggers',
    'store/money/useRates',
    'store/products/colorNames',
    'store/products/modifierSelection',
    'store/products/productImages',
    'store/products/trips',
    'store/stock/stock',
  ],
  // Apart from sales: the console has it without a till.
  lateSuggestions: ['core/screens/LateSuggestField'],
  // Apart from sales: it is asked on many screens that sell nothing.
  orderStatus: ['store/orders/orderStatus'],
  // How it is sold, at the till and in its dialogs.
  sales: ['pos/sale/cart', 'store/money/tender', 'store/orders/orderCreation'],
  // What a store's people read, at the dashboard, the till and the kitchen.
  storeWork: [
    'core/dates/dayRange',
    'store/money/storeWallet',
    'store/orders/liveOrders',
    'store/orders/orderQueries',
    'store/products/productQueries',
    'store/storeQueries',
  ],
}

/**
 * Compiled whole while they load, beside the page's own work. What draws a first view or opens a
 * dialog runs hundreds of functions for the first time, and each would else be compiled in between.
 */
const COMPILED_AHEAD = [
  'tabs',
  'dialog',
  'PosPaymentDialog',
  'common',
  'pieces',
  'frame',
  'StorefrontPage',
]

/** A piece that has moved ends the build: unnoticed, it would only make first visits heavier. */
function isOneOf(pieces: string[]) {
  for (const piece of pieces)
    if (!['ts', 'tsx'].some((end) => existsSync(`${alias['@']}/${piece}.${end}`)))
      throw new Error(`vite.config.ts names src/${piece}, which doesn't exist`)
  return (id: string) => {
    const path = id.replaceAll('\\', '/')
    return pieces.some((piece) => path.includes(`/src/${piece}.`))
  }
}

const isLight = isOneOf(LIGHT_PIECES)

export default defineConfig({
  plugins: [
    react({ compiler: true }),
    tailwindcss(),
    madeFiles(),
    earlyScript(),
    firstViewStyles(),
    securityHeaders(),
  ],
  resolve: { alias },
  build: {
    target: 'es2022',
    // The map's renderer is one piece of this size; it loads when a map first shows.
    chunkSizeWarningLimit: 1200,
    rolldownOptions: {
      output: {
        // Every first visit loads the names of all files, and these compress best.
        hashCharacters: 'hex',
        postBanner: ({ name }) =>
          COMPILED_AHEAD.includes(name) ? '//# allFunctionsCalledOnLoad' : '',
        codeSplitting: {
          groups: [
            // What every page needs before it can draw, and nothing else.
            { name: 'start', tags: ['$initial'], priority: 1 },
            // Icons and light controls that many screens share travel together: on a phone's
            // network each file of its own costs more than its bytes. Fewer than four screens
            // don't burden every first visit with theirs.
            {
              name: 'common',
              test: (id: string) => isLight(id) || id.includes('lucide-react'),
              minShareCount: 4,
            },
            { name: 'pieces', test: isOneOf(SMALL_PIECES) },
            ...Object.entries(TOGETHER).map(([name, pieces]) => ({ name, test: isOneOf(pieces) })),
          ],
        },
      },
    },
  },
  // Some tests play a thousand games; none may depend on how busy the machine is.
  test: { include: ['src/**/*.test.ts', 'backend/**/*.test.ts'], testTimeout: 120_000 },
})
