import { fileURLToPath } from 'node:url'
import { build, type Plugin } from 'vite'

/** The service workers by the names they are served under, at the site's root. */
const WORKERS: Record<string, string> = {
  'sw.js': 'src/core/push/worker.ts',
  'firebase-messaging-sw.js': 'src/core/push/messagingWorker.ts',
}

/** One plain script with all it needs: not every browser takes modules as service workers. */
async function bundle(entry: string): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      target: 'es2022',
      write: false,
      lib: {
        entry: fileURLToPath(new URL(`../${entry}`, import.meta.url)),
        formats: ['iife'],
        name: 'worker',
      },
    },
  })
  const [bundled] = [result].flat()
  if (!bundled || !('output' in bundled)) throw new Error(`${entry} gave no script`)
  return bundled.output[0].code
}

/** Adds the service workers to the build, and to what the development server serves. */
export const serviceWorkers = (): Plugin => ({
  name: 'service-workers',
  async generateBundle() {
    for (const [fileName, entry] of Object.entries(WORKERS)) {
      this.emitFile({ type: 'asset', fileName, source: await bundle(entry) })
    }
  },
  configureServer(server) {
    server.middlewares.use((req, res, next) => {
      const entry = WORKERS[req.url?.slice(1) ?? '']
      if (!entry) return next()
      res.setHeader('content-type', 'text/javascript')
      bundle(entry).then((code) => res.end(code), next)
    })
  },
})
