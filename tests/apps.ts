import type { Page } from '@playwright/test'
import type { PersonName } from '../backend/server/people.ts'
import { enterPlace, isPlaceNews, type Place, placeOptions } from '../scripts/try/apps.ts'
import { expect, signInAs, test as base } from './app.ts'

export { expect }
export { openBy, pressBack, startAnew } from '../scripts/try/apps.ts'

export interface Visit {
  page: Page
  /**
   * Addresses that opened outside the application, and calls that did nothing there, oldest first.
   */
  news: string[]
}

/**
 * `await visit('telegram', 'maria', '/profile')` opens a page as Telegram, the Android application
 * or Instagram do, where many functions fail silently.
 */
export const test = base.extend<{
  visit: (place: Place, name: PersonName, path?: string) => Promise<Visit>
}>({
  visit: async ({ browser, baseURL, backend, pageErrors }, provide) => {
    await provide(async (place, name, path = '/') => {
      const context = await browser.newContext({ baseURL, ...placeOptions(place) })
      const user = backend.world.users.find(({ username }) => username === name)
      await enterPlace(context, place, Number(user?.tg_id ?? 799_000))
      const page = await context.newPage()
      await signInAs(page, name)
      const news: string[] = []
      page.on('pageerror', (error) => pageErrors.push(String(error)))
      page.on('console', (message) => {
        if (isPlaceNews(message.text())) news.push(message.text())
      })
      page.on('dialog', (question) => void question.accept())
      await page.goto(path)
      return { page, news }
    })
  },
})
