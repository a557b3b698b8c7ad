/*
 * Runs the back end and Vite on one HTTP server, which also carries the hot reload connection.
 */
import { createServer } from 'node:http'
import { createServer as createVite } from 'vite'
import { Backend } from './backend.ts'
import { PORT, sayWelcome } from './welcome.ts'

const backend = new Backend()
const server = createServer(backend.app)
const vite = await createVite({
  server: { middlewareMode: true, hmr: { server } },
  appType: 'spa',
})
// Added after the Backend is built, so routes it registered while being built answer first.
backend.app.use(vite.middlewares)
await backend.listen(PORT, server)
sayWelcome()
