/*
 * Checks the tags in the document head as pages change without a reload, when tags of the previous
 * page could stay behind. headOf turns them into sorted strings, and namesOf reduces these to
 * names, so that repeats and leftovers show up by comparing lists.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './app.ts'

/** Every tag that describes the page, as "name: content". */
const headOf = (page: Page) =>
  page.evaluate(() =>
    [...document.head.querySelectorAll('title, meta, link[rel=canonical], script[type*=json]')]
      .map((tag) => {
        // A title or script has none of these attributes and goes by its element name.
        const name =
          tag.getAttribute('name') ?? tag.getAttribute('property') ?? tag.getAttribute('rel')
        const text = tag.getAttribute('content') ?? tag.getAttribute('href') ?? tag.textContent
        return `${name ?? tag.localName}: ${text}`
      })
      .toSorted(),
  )

/**
 * Cuts at the first colon followed by a space, so "og:url: http…" gives "og:url".
 */
const namesOf = (tags: string[]) => tags.map((tag) => tag.slice(0, tag.indexOf(': ')))

test('each page has its own tags, once, even after moving on inside the application', async ({
  page,
  baseURL,
}) => {
  await page.goto('/ruvo/info?from=friend')
  await expect(page).toHaveTitle('Ruvo - Delivery en Venezuela | TARVOQOR')
  const publicPage = await headOf(page)
  expect(namesOf(publicPage)).toEqual([...new Set(namesOf(publicPage))])
  expect(publicPage).toContain(`canonical: ${baseURL}/ruvo/info`)
  expect(publicPage).toContain(`og:url: ${baseURL}/ruvo/info?from=friend`)
  expect(namesOf(publicPage)).not.toContain('robots')
  expect(publicPage.find((tag) => tag.startsWith('script'))).toContain(
    '"@type":"WebSite","name":"Ruvo - Delivery en Venezuela | TARVOQOR"',
  )

  // A page that needs an account leads to the login without loading the document again.
  await page.evaluate(() => history.pushState(null, '', '/profile'))
  await page.evaluate(() => dispatchEvent(new PopStateEvent('popstate')))
  await expect(page).toHaveTitle('Iniciar Sesión | TARVOQOR')
  const login = await headOf(page)
  expect(namesOf(login)).toEqual([...new Set(namesOf(login))])
  expect(login).toContain('robots: noindex, nofollow')
  expect(login).toContain('og:title: Iniciar Sesión | TARVOQOR')

  await page.goBack()
  await expect(page).toHaveTitle('Ruvo - Delivery en Venezuela | TARVOQOR')
  // Equal lists mean the login's robots tag is gone again.
  expect(await headOf(page)).toEqual(publicPage)
})

test("a title with the product's name in mixed case still gets the usual ending", async ({
  page,
}) => {
  await page.goto('/bingo-online')
  await expect(page).toHaveTitle('Bingo Online Venezuela — TarvoQOR | TARVOQOR')
})
