import { isNativeShell } from '@/core/environment'
import { startEarlyRead } from '@/core/net/earlyReads'
import { readBody } from '@/core/net/readBody'
import type { UserRecord } from '@/core/session/user'
import { readStored, readStoredJson } from '@/core/storage'
import { FIRST_PAGES, type FirstRead } from './firstPages'
import { firstPath } from './firstPath'

/**
 * Runs inside `index.html`, while the application is still on its way. Left to itself, a first
 * visit would wait in a row: for the screen's code, the session, the data, and then their picture.
 */

/** Filled in by the build: the script files of each module that `FIRST_PAGES` names. */
declare const FILES_OF: Record<string, string[]>

const token = readStored('token')
const storedId = token ? readStoredJson<UserRecord>('user')?.id : undefined
const userId = storedId ? encodeURIComponent(storedId) : undefined

function parametersOf(path: string): Record<string, string> | undefined {
  const pattern = new RegExp(`^${path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}/?$`, 'i')
  const match = pattern.exec(firstPath())
  return match ? { ...match.groups } : undefined
}

function addLink(link: Partial<HTMLLinkElement>): void {
  document.head.append(Object.assign(document.createElement('link'), link))
}

async function read({ path, pictures }: FirstRead): Promise<void> {
  const response = await startEarlyRead(path, token)
  if (!response.ok) return
  const body = await readBody(response)
  for (const href of pictures?.(body as never) ?? []) {
    if (href) addLink({ rel: 'preload', as: 'image', href })
  }
}

function askEarly(): void {
  const reads: FirstRead[] = userId
    ? [`/api/roles/me`, `/api/profile/${userId}`].map((path) => ({
        path: `${path}?_ts=${Date.now()}`,
      }))
    : []
  const code: string[] = []
  for (const page of FIRST_PAGES) {
    const parameters = parametersOf(page.path)
    if (!parameters || (page.needsLogin && !userId)) continue
    if (page.picture) addLink({ rel: 'preload', as: 'image', href: page.picture })
    code.push(...page.code.flatMap((module) => FILES_OF[module]!))
    reads.push(...(page.reads?.(parameters, userId) ?? []))
  }
  // Whatever goes wrong here, the application meets it again and knows what to say.
  for (const first of reads) read(first).catch(() => undefined)
  // After the reads, whose pictures have still to follow them.
  for (const href of new Set(code)) addLink({ rel: 'modulepreload', crossOrigin: '', href })
}

// The Android shell has its code at hand, and its calls must name the installed version.
if (!isNativeShell) askEarly()

// A page's first amount loads the language's number rules, which is slow: now there is time for it.
setTimeout(() => (1).toLocaleString('es-VE'))
