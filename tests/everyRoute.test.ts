import AxeBuilder from '@axe-core/playwright'
import type { Page } from '@playwright/test'
import { firstPictureLimit, SCRIPT_LIMITS } from '../scripts/loading.ts'
import { expect, signInAs, test } from './app.ts'
import { watchFirstPicture, watchScripts } from './scriptWeight.ts'
import { sweptPages } from './sweptPages.ts'

/** How many pixels the page is wider than its window. */
const overhang = (page: Page) =>
  page.evaluate(async () => {
    // This makes content that is cut off at the edge count, too.
    document.querySelector('main')?.style.setProperty('overflow', 'visible')
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
    return document.documentElement.scrollWidth - document.documentElement.clientWidth
  })

/**
 * The elements that the chat button covers at the end of the page, where scrolling can't free them.
 */
const buriedAtTheEnd = (page: Page) =>
  page.evaluate(async () => {
    window.scrollTo(0, document.documentElement.scrollHeight)
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
    const chat = document.querySelector('button[title=Chat]')?.getBoundingClientRect()
    const isAtEnd = window.scrollY + window.innerHeight >= document.documentElement.scrollHeight - 1
    if (!chat || !isAtEnd) return []
    return document
      .elementsFromPoint(chat.x + chat.width / 2, chat.y + chat.height / 2)
      .filter((element) => element.matches('main :is(a, button, input, select, textarea, td, p)'))
      .map(({ outerHTML }) => outerHTML)
  })

async function seriousFindings(page: Page): Promise<string[]> {
  // The newer mode opens a second page for each check, for frames of other sites. There are none.
  const { violations } = await new AxeBuilder({ page })
    .setLegacyMode()
    .options({ resultTypes: ['violations'] })
    .analyze()
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`)
}

/** The limits that are left. Each holds for the first viewer of its address. */
const limits = new Map(Object.entries(SCRIPT_LIMITS))

for (const [address, viewer] of sweptPages) {
  const limit = limits.get(address)
  limits.delete(address)
  test(`${address} opens cleanly for ${viewer}`, async ({ page }) => {
    const complaints: string[] = []
    page.on('console', (message) => {
      const { url } = message.location()
      // "Not on this store's staff" is a normal answer, though browsers log it as an error.
      if (message.type() === 'error' && !url.includes('/staff/me')) {
        complaints.push(`${message.text()} ${url}`)
      }
    })
    if (viewer !== 'visitor') await signInAs(page, viewer)
    const scripts = limit && (await watchScripts(page))
    const checkFirstPicture = watchFirstPicture(page)
    await page.goto(address, { waitUntil: 'networkidle' })
    await expect(page.getByRole('heading').first()).toBeVisible()
    await expect(page, 'no guard sent the viewer away').not.toHaveURL(/\/login\?/)
    const untaken = await page.evaluate(() =>
      [...(window.__TQ_EARLY_READS__ ?? [])].flatMap(([path, read]) => (read ? path : [])),
    )
    expect(untaken, 'first reads that the screen never asked for').toEqual([])
    expect(await overhang(page), 'sideways scrolling on a phone').toBe(0)
    expect(await buriedAtTheEnd(page), 'under the chat button on a phone').toEqual([])
    await checkFirstPicture(firstPictureLimit(address))
    if (scripts) await scripts.check(limit)

    await page.setViewportSize({ width: 1280, height: 844 })
    expect(await overhang(page), 'sideways scrolling on a desktop').toBe(0)
    expect(await seriousFindings(page)).toEqual([])
    expect(await buriedAtTheEnd(page), 'under the chat button on a desktop').toEqual([])
    expect(complaints).toEqual([])
  })
}

test('every script limit belongs to a page that is tested', () => {
  expect([...limits.keys()]).toEqual([])
})
