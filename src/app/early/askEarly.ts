import { isNativeShell } from '@/core/environment'
import { startEarlyRead } from '@/core/net/earlyReads'
import { readBody } from '@/core/net/readBody'
import type { UserRecord } from '@/core/session/user'
import { readStored, readStoredJson } from '@/core/storage'
import { firstPath } from './firstPath'
import { FIRST_READS, type FirstRead } from './firstReads'

/**
 * Runs inside `index.html`, while the application is still loading. Without it, the screen's code,
 * the session, the data and their pictures would load one after the other.
 */

/** The files of each module that `FIRST_READS` names. The build fills this in. */
declare const FILES_OF: Record<string, string[]>

const token = readStored('token')
const storedId = token ? (readStoredJson('user') as UserRecord | null)?.id : undefined
const userId = storedId ? encodeURIComponent(storedId) : undefined

function parametersOf(path: string): Record<string, string> | undefined {
  const pattern = new RegExp(`^${path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}/?$`, 'i')
  const match = pattern.exec(firstPath())
  return match ? { ...match.groups } : undefined
}

/** Resolves once the file has loaded or failed. */
const askFor = (link: Partial<HTMLLinkElement>) =>
  new Promise((done) => {
    const ends = { onload: done, onerror: done }
    document.head.append(Object.assign(document.createElement('link'), link, ends))
  })

const askForPicture = (href: string) => askFor({ rel: 'preload', as: 'image', href })

async function askForCode(modules: string[]): Promise<unknown> {
  // Safari before 17 ignores `modulepreload`, and would never report such a link as loaded.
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
  // The code comes first: without it, nothing shows the pictures.
  if (code) await askForCode(code)
  for (const picture of pictures?.(body) ?? []) if (picture) void askForPicture(picture)
}

/** Failures are ignored: the application meets them again, and reports them. */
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

// The Android application has its code on the device, and its calls must name their version.
if (!isNativeShell) askEarly()

// The first formatted amount or date loads the language's rules: that is slow, and now is time.
setTimeout(() => {
  for (const value of [1, new Date()]) value.toLocaleString('es-VE')
})
