import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { createServer as createVite } from 'vite'
import { Backend } from '../backend/backend.ts'
import { test as base } from './app.ts'

/** For shared pieces, tried at `/controles`, which only the development server knows. */
export const test = base.extend({
  site: [
    // oxlint-disable-next-line no-empty-pattern -- Playwright reads the names from the pattern
    async ({}, provide, { parallelIndex }) => {
      // The build before the tests has left the other value, and the gallery would be missing.
      process.env.NODE_ENV = 'development'
      const backend = new Backend()
      const server = createServer(backend.app)
      const vite = await createVite({
        logLevel: 'error',
        cacheDir: `node_modules/.vite/tests-${parallelIndex}`,
        server: { middlewareMode: true, hmr: { server }, watch: null },
      })
      backend.app.use(vite.middlewares)
      await backend.listen(0, server)
      await provide({
        backend,
        origin: `http://localhost:${(server.address() as AddressInfo).port}`,
      })
      await vite.close()
      await backend.close()
    },
    { scope: 'worker' },
  ],
})
