import { existsSync } from 'node:fs'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { earlyScript } from './scripts/earlyScript.ts'
import { firstViewStyles } from './scripts/firstViewStyles.ts'
import {
  COMPILED_AHEAD,
  LIGHT_ICON,
  LIGHT_PIECES,
  SMALL_PIECES,
  TOGETHER,
} from './scripts/loading.ts'
import { madeFiles } from './scripts/madeFiles.ts'
import { alias } from './scripts/plainScript.ts'
import { securityHeaders } from './scripts/securityHeaders.ts'

/** A piece that has moved ends the build: unnoticed, it would only make first visits heavier. */
function isOneOf(pieces: string[]) {
  for (const piece of pieces)
    if (!['ts', 'tsx'].some((end) => existsSync(`${alias['@']}/${piece}.${end}`)))
      throw new Error(`scripts/loading.ts names src/${piece}, which doesn't exist`)
  return (id: string) => {
    const path = id.replaceAll('\\', '/')
    return pieces.some((piece) => path.includes(`/src/${piece}.`))
  }
}

const isLight = isOneOf(LIGHT_PIECES)

/** The same for what has no file of its own here: made files, and an icon of a package. */
function namedFiles(): Plugin {
  return {
    name: 'named-files',
    generateBundle(_, files) {
      const made = Object.values(files).filter((file) => file.type === 'chunk')
      for (const name of COMPILED_AHEAD)
        if (!made.some((file) => file.name === name)) this.error(`No file ${name} is made`)
      const common = made.find(({ name }) => name === 'common')
      if (!common?.moduleIds.some((id) => id.includes(LIGHT_ICON)))
        this.error(`No ${LIGHT_ICON} is among the common pieces`)
    },
  }
}

export default defineConfig({
  plugins: [
    react({ compiler: true }),
    tailwindcss(),
    madeFiles(),
    earlyScript(),
    firstViewStyles(),
    securityHeaders(),
    namedFiles(),
  ],
  resolve: {
    alias: [
      ...Object.entries(alias).map(([find, replacement]) => ({ find, replacement })),
      // Every first visit would load a stand-in for what React itself has.
      { find: /^use-sync-external-store\/shim$/, replacement: 'react' },
    ],
  },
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
            // Light controls and icons that many screens share travel together: on a phone's network
            // each file of its own costs more than its bytes. Fewer than four screens don't burden
            // every first visit with theirs, and whoever signs in needs few of the icons.
            {
              name: 'common',
              test: (id: string) => isLight(id) || id.includes(LIGHT_ICON),
              minShareCount: 4,
            },
            {
              name: 'icons',
              test: (id: string) => id.includes('lucide-react'),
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
