import type { Plugin } from 'vite'
import { plainScript } from './plainScript.ts'

/** The service workers by the names they are served under, at the site's root. */
const WORKERS: Record<string, string> = {
  'sw.js': 'src/core/push/worker.ts',
  'firebase-messaging-sw.js': 'src/core/push/messagingWorker.ts',
}

/** Adds the service workers to the build, and to what the development server serves. */
export const serviceWorkers = (): Plugin => ({
  name: 'service-workers',
  async generateBundle() {
    for (const [fileName, entry] of Object.entries(WORKERS)) {
      this.emitFile({ type: 'asset', fileName, source: await plainScript(entry) })
    }
  },
  configureServer(server) {
    server.middlewares.use((req, res, next) => {
      const entry = WORKERS[req.url?.slice(1) ?? '']
      if (!entry) return next()
      res.setHeader('content-type', 'text/javascript')
      plainScript(entry).then((code) => res.end(code), next)
    })
  },
})
