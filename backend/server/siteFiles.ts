import { readdirSync, readFileSync } from 'node:fs'
import { extname, join } from 'node:path'
import express, { type Express } from 'express'

const filesIn = (folder: string) =>
  new Set(
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(
      (name) => `/${name.replaceAll('\\', '/')}`,
    ),
  )

/** Serves the Android download and the static pages, which take precedence over the application's own page. */
export function serveStaticPages(app: Express, folder: string): void {
  const files = filesIn(folder)
  app.get('/app/download/android', (_req, res) => {
    res.type('text').send('Aquí se descarga la aplicación de Android.')
  })
  app.use((req, _res, next) => {
    const page = `${req.path.replace(/\/$/, '')}/index.html`
    if (files.has(page)) req.url = page
    next()
  })
}

/** The headers that the build has written for the web server. */
const headersOf = (folder: string) =>
  new Map(
    [
      ...readFileSync(join(folder, 'headers.conf'), 'utf8').matchAll(/^add_header (\S+) "(.+)"/gm),
    ].map(([, name, value]) => [name!, value!]),
  )

/** Serves a built site as a real web server should: with its security headers, compressed and cached. */
export function serveSite(app: Express, folder = 'dist'): void {
  const files = filesIn(folder)
  const headers = headersOf(folder)
  app.use((_req, res, next) => {
    res.setHeaders(headers)
    next()
  })
  serveStaticPages(app, folder)
  app.use((req, res, next) => {
    const file = extname(req.path) ? req.path : '/index.html'
    if (!files.has(file)) return next()
    const isCompressed = files.has(`${file}.br`) && req.acceptsEncodings('br')
    // Their names contain a hash of their content, so they never change.
    const isForever = /^\/assets\/.+-[\w-]{8}\.\w+$/.test(file)
    res.type(extname(file)).set({
      'cache-control': isForever ? 'public, max-age=31536000, immutable' : 'no-cache',
      vary: 'accept-encoding',
      ...(isCompressed && { 'content-encoding': 'br' }),
    })
    req.url = isCompressed ? `${file}.br` : file
    next()
  })
  app.use(express.static(folder))
}
