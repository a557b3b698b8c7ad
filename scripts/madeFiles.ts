/*
 * Maps the names of served files to functions that make their content, and uses this one map in
 * both modes of Vite. A build emits an asset for each entry, while the development server makes an
 * entry when a request names it. The map and `env` are filled when Vite has resolved its
 * configuration, which happens before the other hooks run.
 */
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { extname, join } from 'node:path'
import type { Plugin } from 'vite'
import { crawlerFiles, withLinkPreview } from './crawlerFiles.ts'
import { plainScript } from './plainScript.ts'

/** Service workers and scripts of static pages, by the names under which they are served. */
const SCRIPTS = {
  'sw.js': 'src/core/device/push/worker.ts',
  'firebase-messaging-sw.js': 'src/core/device/push/messagingWorker.ts',
  'home/script.js': 'src/public_site/static/downloadPage.ts',
  'varn/trimestre/script.js': 'src/public_site/static/quarterPlan.ts',
  'varn/diciembre/script.js': 'src/public_site/static/decemberPlan.ts',
}
/**
 * Found by module resolution, so it doesn't matter in which `node_modules` folder the package
 * lies.
 */
const FIGTREE = createRequire(import.meta.url).resolve(
  '@fontsource-variable/figtree/files/figtree-latin-wght-normal.woff2',
)
/**
 * Only the development server uses these. A made file with another extension needs an entry here,
 * or it is sent as plain bytes.
 */
const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.txt': 'text/plain; charset=utf-8',
  '.xml': 'application/xml',
  '.woff2': 'font/woff2',
}

/** Makes the files that can't lie ready in `public`, for the build and for development. */
export function madeFiles(): Plugin {
  // Holds functions rather than contents: nothing is made before it is needed, and in development
  // a changed script is built anew at its next request.
  const makers = new Map<string, () => Promise<string | Uint8Array>>()
  let env: Record<string, string>
  return {
    name: 'made-files',
    configResolved({ env: settings, publicDir }) {
      env = settings
      const downloadPage = 'home/index.html'
      makers.set(downloadPage, async () =>
        withLinkPreview(await readFile(join(publicDir, downloadPage), 'utf8'), env),
      )
      for (const [name, entry] of Object.entries(SCRIPTS))
        makers.set(name, () => plainScript(entry))
      for (const [name, text] of crawlerFiles(env)) makers.set(name, async () => text)
      makers.set('figtree.woff2', () => readFile(FIGTREE))
    },
    transformIndexHtml: (html) => withLinkPreview(html, env),
    async generateBundle() {
      for (const [fileName, make] of makers) {
        // With `fileName`, unlike `name`, the bundler adds no hash, so the address stays the same
        // from build to build.
        this.emitFile({ type: 'asset', fileName, source: await make() })
      }
    },
    configureServer(server) {
      server.middlewares.use((req, res, next) => {
        // Must equal a name in the map: `/sw.js` finds its maker, while `/home/` goes on to the
        // next handler.
        const name = req.url?.slice(1) ?? ''
        const make = makers.get(name)
        if (!make) return next()
        res.setHeader('content-type', TYPES[extname(name)] ?? 'application/octet-stream')
        // A maker that fails passes its error to `next`, so the request still ends with an answer.
        make().then((content) => res.end(content), next)
      })
    },
  }
}
