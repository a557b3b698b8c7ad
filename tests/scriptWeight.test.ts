import { basename } from 'node:path'
import { compress } from '../scripts/compressFiles.ts'
import { SCRIPT_LIMITS } from '../scripts/scriptLimits.ts'
import { expect, signInAs, test } from './app.ts'

for (const [path, limit] of Object.entries(SCRIPT_LIMITS)) {
  test(`the first visit to ${path} loads at most ${limit} kB of script`, async ({ page }) => {
    const weights: Promise<[name: string, kB: number]>[] = []
    page.on('response', (response) => {
      if (!/\/assets\/.*\.js$/.test(response.url())) return
      const compressed = response.body().then((code) => compress(code))
      weights.push(compressed.then(({ length }) => [basename(response.url()), length / 1000]))
    })
    if (path === '/lobby') await signInAs(page, 'maria')
    await page.goto(path)
    await expect(page.getByRole('heading').first()).toBeVisible()
    // What loads by itself afterwards is paid for too.
    await page.waitForLoadState('networkidle')

    const scripts = (await Promise.all(weights)).toSorted(([, a], [, b]) => b - a)
    const total = scripts.reduce((sum, [, kB]) => sum + kB, 0)
    expect(total, scripts.map(([name, kB]) => `${name} ${kB}`).join('\n')).toBeLessThan(limit)
  })
}
