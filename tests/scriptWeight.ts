import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page, Request } from '@playwright/test'
import { compress } from '../scripts/compressFiles.ts'
import { expect } from './app.ts'

/** The compressed size of each script in kB. A file that many pages load is compressed once. */
const weights = new Map<string, Promise<number>>()

function weigh(file: string): Promise<number> {
  const known = weights.get(file)
  if (known) return known
  const weight = readFile(join(process.env.SITE_FOLDER!, file))
    .then(compress)
    .then(({ length }) => length / 1000)
  weights.set(file, weight)
  return weight
}

async function expectAtMost(limit: number, files: Set<string>, what: string): Promise<void> {
  const scripts = await Promise.all(
    [...files].map(async (file) => ({ file, kB: await weigh(file) })),
  )
  const total = scripts.reduce((sum, { kB }) => sum + kB, 0)
  const list = scripts.toSorted((a, b) => b.kB - a.kB).map(({ file, kB }) => `${file} ${kB}`)
  expect(total, `kB of script ${what}\n${list.join('\n')}`).toBeLessThan(limit)
}

const scriptOf = (request: Request) =>
  /^\/assets\/.*\.js$/.exec(new URL(request.url()).pathname)?.[0]

/**
 * Notes the scripts that a visit requests before the application runs: the first picture waits for
 * them.
 */
export function watchFirstPicture(page: Page) {
  const files = new Set<string>()
  const note = (request: Request) => {
    const script = scriptOf(request)
    if (script) files.add(script)
  }
  page.on('request', note)
  // The application's first line in the console shows that it runs.
  page.on('console', (message) => {
    if (message.text().startsWith('API:')) page.off('request', note)
  })
  return (limit: number) => expectAtMost(limit, files, 'before the first picture')
}

/** Notes the scripts that a visit loads from now on. `check` fails if they weigh too much. */
export async function watchScripts(page: Page) {
  const files = new Set<string>()
  page.on('request', (request) => {
    const script = scriptOf(request)
    if (script) files.add(script)
  })
  await page.clock.install()
  return {
    async check(limit: number): Promise<void> {
      // Scripts that load by themselves later count, too.
      let known
      do {
        known = files.size
        await page.clock.fastForward(10_000)
        await page.waitForTimeout(500)
      } while (files.size > known)
      await expectAtMost(limit, files, 'on a first visit')
    },
  }
}
