import { isNativeShell } from '@/core/environment'
import { startEarlyRead } from '@/core/net/earlyReads'
import { readBody } from '@/core/net/readBody'
import type { UserRecord } from '@/core/session/user'
import { readStored, readStoredJson } from '@/core/storage'
import { firstPath } from './firstPath'
import { FIRST_READS, type FirstRead } from './firstReads'

/**
 * Runs inside `index.html`, while the application is still on its way. Left to itself, a first
 * visit would wait in a row: for the screen's code, the session, the data, and then their picture.
 */

/** Filled in by the build: the files of each module that `FIRST_READS` names. */
declare const FILES_OF: Record<string, string[]>

const token = readStored('token')
const storedId = token ? (readStoredJson('user') as UserRecord | null)?.id : undefined
const userId = storedId ? encodeURIComponent(storedId) : undefined

function parametersOf(path: string): Record<string, string> | undefined {
  const pattern = new RegExp(`^${path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}/?$`, 'i')
  const match = pattern.exec(firstPath())
  return match ? { ...match.groups } : undefined
}

/** Resolves once it is here, or known to be missing. */
const askFor = (link: Partial<HTMLLinkElement>) =>
  new Promise((done) => {
    const ends = { onload: done, onerror: done }
    document.head.append(Object.assign(document.createElement('link'), link, ends))
  })

const askForPicture = (href: string) => askFor({ rel: 'preload', as: 'image', href })

async function askForCode(modules: string[]): Promise<unknown> {
  // Safari before 17 doesn't know such links, and would never say that one is here.
  if (!document.createElement('link').relList.supports('modulepreload')) return
  const files = new Set(modules.flatMap((name) => FILES_OF[name]!))
  return Promise.all(
    [...files].map((href) => askFor({ rel: 'modulepreload', crossOrigin: '', href })),
  )
}

async function read(first: FirstRead): Promise<void> {
  const { path, pictures, code, next } = typeof first === 'string' ? { path: first } : first
  const response = await startEarlyRead(path, token)
  if (!response?.ok) return
  const body = (await readBody(response)) as never
  readAll(next?.(body))
  // Pictures would share the line with the code, without which nothing shows them.
  if (code) await askForCode(code)
  for (const picture of pictures?.(body) ?? []) if (picture) void askForPicture(picture)
}

/** Whatever goes wrong here, the application meets it again and knows what to say. */
function readAll(reads: FirstRead[] = []): void {
  for (const first of reads) read(first).catch(() => undefined)
}

function askEarly(): void {
  if (userId)
    readAll([`/api/roles/me?_ts=${Date.now()}`, `/api/profile/${userId}?_ts=${Date.now()}`])
  const screen = FIRST_READS.find(({ path }) => parametersOf(path))
  if (!screen || !(screen.isPublic || userId)) return
  if (screen.picture) void askForPicture(screen.picture)
  readAll(screen.reads?.(parametersOf(screen.path)!, userId!))
}

// The Android shell has its code at hand, and its calls must name the installed version.
if (!isNativeShell) askEarly()

// A page's first amount and date load the language's rules, which is slow: now there is time for it.
setTimeout(() => {
  for (const value of [1, new Date()]) value.toLocaleString('es-VE')
})
