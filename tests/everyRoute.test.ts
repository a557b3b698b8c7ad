import AxeBuilder from '@axe-core/playwright'
import type { PersonName } from '../backend/people.ts'
import { framedRoutes, openRoutes } from '../src/app/routeTable.ts'
import { expect, signInAs, test } from './app.ts'

/** What stands in a path for its parameters. */
const SAMPLES: Record<string, string> = {
  slug: 'la-espiga',
  code: '482913',
  // A guest's: whoever has its link may read it.
  invoiceNumber: '3',
  qrSessionId: 'qr-espiga',
  sessionId: 'viaje-carlos',
  missionId: '1',
}
const fill = (path: string) =>
  path.replace(/:(\w+)/g, (_, name: string) => SAMPLES[name] ?? 'muestra').replace('/*', '')

const VIEWERS: [viewer: string, person: PersonName | null][] = [
  ['visitor', null],
  ['customer', 'maria'],
  ['store owner', 'luis'],
  ['administrator', 'admin'],
]

for (const [viewer, person] of VIEWERS) {
  for (const { path } of [...openRoutes, ...framedRoutes]) {
    test(`${path} opens cleanly for a ${viewer}`, async ({ page }) => {
      const complaints: string[] = []
      page.on('console', (message) => {
        const { url } = message.location()
        // "Not on this store's staff" is an answer, though browsers log it as an error.
        if (message.type() === 'error' && !url.includes('/staff/me')) {
          complaints.push(`${message.text()} ${url}`)
        }
      })
      if (person) await signInAs(page, person)
      for (const width of [390, 1280]) {
        await page.setViewportSize({ width, height: 844 })
        await page.goto(fill(path))
        await expect(page.getByRole('heading').first()).toBeVisible()
        const { contentWidth, pageWidth } = await page.evaluate(() => {
          const { scrollWidth, clientWidth } = document.documentElement
          return { contentWidth: scrollWidth, pageWidth: clientWidth }
        })
        expect(contentWidth, `sideways scrolling at ${width} px`).toBeLessThanOrEqual(pageWidth)
      }
      const { violations } = await new AxeBuilder({ page }).analyze()
      const serious = violations
        .filter(({ impact }) => impact === 'serious' || impact === 'critical')
        .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`)
      expect(serious).toEqual([])
      expect(complaints).toEqual([])
    })
  }
}
