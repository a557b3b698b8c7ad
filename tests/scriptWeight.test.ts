/*
 * Visits each path that has a limit and adds up the compressed size of the scripts under /assets/
 * that the browser requests. The listener is set before the sign-in and the visit, and a set
 * counts a file once, however often it is requested.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { compress } from '../scripts/compressFiles.ts'
import { SCRIPT_LIMITS } from '../scripts/scriptLimits.ts'
import { expect, signInAs, test } from './app.ts'

async function weigh(file: string) {
  const { length } = await compress(await readFile(join(process.env.SITE_FOLDER!, file)))
  return { file, kB: length / 1000 }
}

for (const [path, limit] of Object.entries(SCRIPT_LIMITS)) {
  test(`the first visit to ${path} loads at most ${limit} kB of script`, async ({ page }) => {
    const files = new Set<string>()
    page.on('request', (request) => {
      const { pathname } = new URL(request.url())
      if (/^\/assets\/.*\.js$/.test(pathname)) files.add(pathname)
    })
    if (/^\/(lobby|profile|games|bingo|caida|roulette|poker)/.test(path))
      await signInAs(page, 'maria')
    if (path.endsWith('/dashboard')) await signInAs(page, 'luis')
    await page.clock.install()
    await page.goto(path)
    await expect(page.getByRole('heading').first()).toBeVisible()
    // What loads by itself afterwards is paid for too.
    let known
    // Each round skips ten seconds of page time and gives requests half a real second to start.
    // The loop ends after a round without a new script, so one that loads another adds a round.
    do {
      known = files.size
      await page.clock.fastForward(10_000)
      await page.waitForTimeout(500)
    } while (files.size > known)

    const scripts = (await Promise.all([...files].map(weigh))).toSorted((a, b) => b.kB - a.kB)
    const total = scripts.reduce((sum, { kB }) => sum + kB, 0)
    expect(total, scripts.map(({ file, kB }) => `${file} ${kB}`).join('\n')).toBeLessThan(limit)
  })
}
