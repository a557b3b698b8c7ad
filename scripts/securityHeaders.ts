import { createHash } from 'node:crypto'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Plugin } from 'vite'
import { parseUrl } from '../src/core/parseUrl.ts'
import { MAP_SERVICE_ORIGIN, OPENSTREETMAP_URL } from '../src/core/settings.ts'

type Settings = Record<string, string | undefined>

/** The usual values of these settings, for use outside a build. */
const USUAL: Settings = { MAP_SERVICE_ORIGIN, OPENSTREETMAP_URL }
const INLINE_SCRIPT = /<script(?![^>]*\ssrc=)[^>]*>([^]*?)<\/script>/g
/** The hosts with which Firebase registers a browser for its messages. */
const FIREBASE = [
  'https://firebaseinstallations.googleapis.com',
  'https://fcmregistrations.googleapis.com',
]

const hashOf = (script: string) =>
  `'sha256-${createHash('sha256').update(script).digest('base64')}'`

/** What the pages may load, run and call: their own files, and the hosts in the settings. */
export function contentPolicy(settings: Settings, pages: string[]): string {
  const originsOf = (...names: string[]) =>
    names
      .flatMap((name) => (settings[`VITE_${name}`]?.trim() || USUAL[name])?.split(',') ?? [])
      .flatMap((address) => parseUrl(address)?.origin ?? [])
  const backEnds = originsOf('PUBLIC_WEB_ORIGIN', 'API_BASE_URL', 'LOCAL_BACKEND_ORIGIN')
  const scripts = pages.flatMap((html) =>
    [...html.matchAll(INLINE_SCRIPT)].map(([, code]) => code!),
  )

  const allowed: Record<string, string[]> = {
    'default-src': ["'self'"],
    // The reader of QR codes is WebAssembly.
    'script-src': ["'self'", "'wasm-unsafe-eval'", 'https://telegram.org', ...scripts.map(hashOf)],
    'style-src': ["'self'", "'unsafe-inline'"],
    // Stores and playlists can name pictures and songs on any host.
    'img-src': ["'self'", 'data:', 'blob:', 'https:'],
    'media-src': ["'self'", 'blob:', 'https:'],
    'font-src': ["'self'", 'data:'],
    'connect-src': [
      "'self'",
      'data:',
      'blob:',
      ...backEnds,
      // Older iPhones don't count a page's own socket as 'self'.
      ...backEnds.map((origin) => origin.replace(/^http/, 'ws')),
      ...originsOf(
        'MAP_SERVICE_ORIGIN',
        'MAP_STYLE_URL',
        'MAP_KEYLESS_STYLE_URL',
        'MAP_TILE_HOSTS',
      ),
      ...(settings.VITE_FIREBASE_API_KEY ? FIREBASE : []),
    ],
    'worker-src': ["'self'", 'blob:'],
    'frame-src': ["'self'", ...originsOf('OPENSTREETMAP_URL')],
    'object-src': ["'none'"],
    'base-uri': ["'self'"],
    'form-action': ["'self'"],
    // Telegram's web client shows applications in a frame.
    'frame-ancestors': ["'self'", 'https://web.telegram.org'],
  }
  return Object.entries(allowed)
    .map(([use, sources]) => [use, ...new Set(sources)].join(' '))
    .join('; ')
}

/** Writes `headers.conf` into the built site, for nginx; the local site sends the same. */
export function securityHeaders(): Plugin {
  let settings: Settings
  return {
    name: 'security-headers',
    apply: 'build',
    configResolved({ env }) {
      settings = env
    },
    async writeBundle({ dir }) {
      const names = await readdir(dir!, { recursive: true })
      const pages = names.filter((name) => name.endsWith('.html'))
      const headers = {
        'Content-Security-Policy': contentPolicy(
          settings,
          await Promise.all(pages.map((name) => readFile(join(dir!, name), 'utf8'))),
        ),
        'X-Content-Type-Options': 'nosniff',
        // Map services check which site uses their key. They don't get the page's whole address,
        // which may contain a session; nor does the back end's log.
        'Referrer-Policy': 'strict-origin',
        'Strict-Transport-Security': 'max-age=31536000',
      }
      const lines = Object.entries(headers).map(
        ([name, value]) => `add_header ${name} "${value}" always;\n`,
      )
      await writeFile(join(dir!, 'headers.conf'), lines.join(''))
    },
  }
}
