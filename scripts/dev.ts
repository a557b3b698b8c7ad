/*
 * Serves the backend and the site in development from one HTTP server, whose port Vite's hot
 * reload shares. The local settings enter the environment before Vite starts and reads them.
 * Requests meet the handlers in the order in which they are added.
 */
import { createServer } from 'node:http'
import { createServer as createVite } from 'vite'
import { families } from '../backend/families.ts'
import { Backend } from '../backend/server/backend.ts'
import { serveStaticPages } from '../backend/server/siteFiles.ts'
import { applyLocalSettings } from './localBuild.ts'
import { PORT, sayPortIsTaken, sayWelcome } from './welcome.ts'

applyLocalSettings('development')
const backend = new Backend(families)
const server = createServer(backend.app)
await backend.listen(PORT, server).catch(sayPortIsTaken)
const vite = await createVite({
  server: { middlewareMode: true, hmr: { server } },
  appType: 'spa',
})
serveStaticPages(backend.app, vite.config.publicDir)
// Comes after the backend's own routes: in `spa` mode Vite answers unknown page addresses with
// `index.html`, and would hide handlers added after it.
backend.app.use(vite.middlewares)
sayWelcome()
