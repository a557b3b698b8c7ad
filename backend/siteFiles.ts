/*
 * Adds the site's handlers to an Express app, and their order matters. Text files and pages are
 * answered with Brotli first; what that handler passes on goes to the static files, and what these
 * don't have ends in a 404 or the application's page.
 */
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'
import express, { type Express } from 'express'

const compress = promisify(brotliCompress)
const TEXTS = new Set(['.html', '.js', '.css', '.svg', '.json', '.txt', '.xml', '.webmanifest'])

const builtSite = fileURLToPath(new URL('../dist', import.meta.url))

/** Serves the built application the way a real web server would: compressed and cached. */
export function serveSite(app: Express, folder = builtSite): void {
  const compressed = new Map<string, Promise<Buffer>>()
  const compressedFile = (path: string) => {
    // The promise is stored, not its result, so requests that arrive during a compression wait for
    // the same one.
    const known =
      compressed.get(path) ?? readFile(join(folder, path)).then((file) => compress(file))
    compressed.set(path, known)
    return known
  }

  app.get('/app/download/android', (_req, res) => {
    res.type('text').send('Aquí se descarga la aplicación de Android.')
  })
  app.use(async (req, res, next) => {
    if (req.method !== 'GET') return next()
    const path = decodeURIComponent(req.path)
    const isPage = extname(path) === ''
    const file = isPage ? '/index.html' : path
    if (path.includes('..') || !TEXTS.has(extname(file)) || !req.acceptsEncodings('br')) {
      return next()
    }
    // A file that can't be read becomes null and is left to the handlers below.
    const body = await compressedFile(file).catch(() => null)
    if (!body) return next()
    const isForever = path.startsWith('/assets/')
    res.set({
      'content-encoding': 'br',
      'cache-control': isForever ? 'public, max-age=31536000, immutable' : 'no-cache',
      vary: 'accept-encoding',
    })
    res.type(extname(file)).send(body)
  })
  app.use(express.static(folder))
  // A path without an extension is taken for a page of the application, which finds its own route
  // once index.html is loaded. A missing image or script gets a 404 instead of HTML.
  app.use((req, res) => {
    if (extname(req.path)) res.status(404).end()
    else res.sendFile(join(folder, 'index.html'))
  })
}
