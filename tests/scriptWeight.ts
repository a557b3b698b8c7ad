import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { compress } from '../scripts/compressFiles.ts'
import { expect } from './app.ts'

async function weigh(file: string) {
  const { length } = await compress(await readFile(join(process.env.SITE_FOLDER!, file)))
  return { file, kB: length / 1000 }
}

/** Notes which scripts a visit loads from now on. `check` says whether they weigh too much. */
export async function watchScripts(page: Page) {
  const files = new Set<string>()
  page.on('request', (request) => {
    const { pathname } = new URL(request.url())
    if (/^\/assets\/.*\.js$/.test(pathname)) files.add(pathname)
  })
  await page.clock.install()
  return {
    async check(limit: number): Promise<void> {
      // What loads by itself afterwards is paid for too.
      let known
      do {
        known = files.size
        await page.clock.fastForward(10_000)
        await page.waitForTimeout(500)
      } while (files.size > known)
      const scripts = (await Promise.all([...files].map(weigh))).toSorted((a, b) => b.kB - a.kB)
      const total = scripts.reduce((sum, { kB }) => sum + kB, 0)
      const list = scripts.map(({ file, kB }) => `${file} ${kB}`).join('\n')
      expect(total, `kB of script on a first visit\n${list}`).toBeLessThan(limit)
    },
  }
}
