import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'
import { earlyScript } from './scripts/earlyScript.ts'
import { firstViewStyles } from './scripts/firstViewStyles.ts'
import { madeFiles } from './scripts/madeFiles.ts'
import { alias } from './scripts/plainScript.ts'

/** Every page loads these and all they import, so none may bring a library of its own. */
const LIGHT_PIECES = [
  /\/src\/ui\/(Avatar|Badge|Card|Chip|Dock|IconButton|List|Skeleton|TextField)\./,
  /\/src\/core\/(fiat|format|media|MountOnOpen|useWrite)\./,
  /\/lucide-react\//,
]

/** A few lines each, which the frame and a store's page share with screens that come later. */
const SMALL_PIECES = [
  /\/src\/ui\/(ChipRow|Photo|useMediaQuery|WorkHeader)\./,
  /\/src\/core\/(countdown|dialogPile|lastOfferScan|PriceDisplay|raffleQueryGuard|readAhead|search|useDragScroll)\./,
  /\/src\/store\/(productImages|publicStores|staffMemberships|stock|storeBySlug|trips)\./,
  /\/src\/transport\/(activeRide|openMap)\./,
]

const isOneOf = (pieces: RegExp[]) => (id: string) =>
  pieces.some((piece) => piece.test(id.replaceAll('\\', '/')))

export default defineConfig({
  plugins: [
    react({ compiler: true }),
    tailwindcss(),
    madeFiles(),
    earlyScript(),
    firstViewStyles(),
  ],
  resolve: { alias },
  build: {
    target: 'es2022',
    // The map's renderer is one piece of this size; it loads when a map first shows.
    chunkSizeWarningLimit: 1200,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            // What every page needs before it can draw, and nothing else.
            { name: 'start', tags: ['$initial'], priority: 1 },
            // Icons and light controls that many screens share travel together: on a phone's
            // network each file of its own costs more than its bytes.
            {
              name: 'common',
              test: isOneOf(LIGHT_PIECES),
              minShareCount: 3,
            },
            { name: 'pieces', test: isOneOf(SMALL_PIECES) },
            // A dialog and all it imports; apart, they are a dozen files that compress worse.
            { name: 'dialog', test: isOneOf([/\/src\/ui\/Dialog\./]) },
          ],
        },
      },
    },
  },
  // Some tests play a thousand games; none may depend on how busy the machine is.
  test: { include: ['src/**/*.test.ts', 'backend/**/*.test.ts'], testTimeout: 120_000 },
})
