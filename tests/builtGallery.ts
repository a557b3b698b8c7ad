import type { AddressInfo } from 'node:net'
import { families } from '../backend/families.ts'
import { Backend } from '../backend/server/backend.ts'
import { serveSite } from '../backend/server/siteFiles.ts'
import { test as base } from './app.ts'

/**
 * Serves the build that has `/controles`, the page of all controls. It opens much faster than the
 * development server's hundreds of files.
 */
export const test = base.extend({
  site: [
    // oxlint-disable-next-line no-empty-pattern -- Playwright reads the names from the pattern
    async ({}, provide) => {
      const backend = new Backend(families)
      serveSite(backend.app, process.env.GALLERY_FOLDER)
      const { port } = (await backend.listen(0)).address() as AddressInfo
      await provide({ backend, origin: `http://localhost:${port}` })
      await backend.close()
    },
    { scope: 'worker', timeout: 120_000 },
  ],
})
