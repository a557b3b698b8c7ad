/*
 * Checks what visitors, crawlers and chat apps get from pages that need no sign-in. The first two
 * tests call the functions that build the crawler files and the content policy, with settings of
 * their own and without a browser. The others ask the running app: with plain requests where the
 * raw answer matters, and with a browser page where scripts, layout, scrolling or time matter.
 * Whatever a page must find when it loads, such as a fake clock or a motion preference, is set
 * before the call to goto.
 */
import type { Page } from '@playwright/test'
import { crawlerFiles } from '../scripts/crawlerFiles.ts'
import { contentPolicy } from '../scripts/securityHeaders.ts'
import { expect, test } from './app.ts'

test('the crawler files contain the configured address, and are left out without one', () => {
  const files = crawlerFiles({ VITE_PUBLIC_WEB_ORIGIN: 'https://tarvo.example/' })
  expect([...files.keys()]).toEqual(['robots.txt', 'sitemap.xml', 'llms.txt'])
  expect(files.get('robots.txt')).toContain('Sitemap: https://tarvo.example/sitemap.xml')
  expect(files.get('sitemap.xml')?.match(/<loc>https:\/\/tarvo\.example\/(?!\/)/g)).toHaveLength(12)
  expect(files.get('llms.txt')).not.toMatch(/Telegram|Store plan/)

  const bare = crawlerFiles({})
  expect([...bare.keys()]).toEqual(['robots.txt'])
  expect(bare.get('robots.txt')).not.toContain('Sitemap')
})

test('a page connects only to the hosts in the settings', () => {
  // Returns the hosts that follow the fixed sources of connect-src, up to the next semicolon. If
  // the directive starts differently, the result is undefined and the comparisons below fail.
  const hostsIn = (settings: Record<string, string>) =>
    /connect-src 'self' data: blob: ([^;]*)/.exec(contentPolicy(settings, []))?.[1]?.split(' ')
  // Without settings there must still be a first host. An empty list would split into one empty
  // string, which the next check refuses.
  const [usualMaps] = hostsIn({})!
  expect(usualMaps).toMatch(/^https:/)
  // The order counts, as arrays are compared. The web address also yields its wss twin, the style
  // address is cut down to its origin without path or key, and the comma-separated hosts lose
  // their spaces.
  expect(
    hostsIn({
      VITE_PUBLIC_WEB_ORIGIN: 'https://tarvo.example/',
      VITE_MAP_SERVICE_ORIGIN: 'https://maps.example',
      VITE_MAP_STYLE_URL: 'https://styles.example/calles.json?key={key}',
      VITE_MAP_TILE_HOSTS: 'https://a.tiles.example, https://b.tiles.example',
    }),
  ).toEqual([
    'https://tarvo.example',
    'wss://tarvo.example',
    'https://maps.example',
    'https://styles.example',
    'https://a.tiles.example',
    'https://b.tiles.example',
  ])
  expect(hostsIn({ VITE_FIREBASE_API_KEY: 'key' })?.join()).toContain('googleapis.com')
})

test("a script that got into a page can't read the session", async ({ page, pageErrors }) => {
  await page.goto('/faq')
  await page.evaluate(() => {
    const script = document.createElement('script')
    // A script element runs as soon as it is appended, unless the policy blocks it, so the title
    // shows whether it ran.
    script.textContent = 'document.title = "leído"'
    document.body.append(script)
  })
  // Reading with splice also empties the list, so the expected error does not stay behind in it.
  await expect.poll(() => pageErrors.splice(0)).toEqual([expect.stringContaining('inline script')])
  await expect(page).not.toHaveTitle('leído')
})

test('crawlers may read a store, but not its dashboard', async ({ request }) => {
  // Groups in robots.txt are separated by blank lines, and just the first one is judged here.
  const [forAll = ''] = (await (await request.get('/robots.txt')).text()).split('\n\n')
  // For crawlers the longest matching rule wins, wherever it stands in the file. Sorting by length
  // lets find() stop at the deciding one.
  const longestFirst = [...forAll.matchAll(/^(Allow|Disallow): (.+)$/gm)].toSorted(
    (a, b) => b[2]!.length - a[2]!.length,
  )
  const verdictOn = (path: string) =>
    longestFirst.find(([, , rule]) =>
      new RegExp(`^${rule!.replace('?', '\\?').replace('*', '.*')}`).test(path),
    )?.[1]
  expect(verdictOn('/store/la-espiga')).toBe('Allow')
  for (const room of ['dashboard', 'pos', 'kitchen']) {
    expect(verdictOn(`/store/la-espiga/${room}`), room).toBe('Disallow')
  }
})

test('a chat shows a text and a picture for a link', async ({ request }) => {
  for (const path of ['/store/la-espiga', '/home']) {
    const html = await (await request.get(path)).text()
    const [, picture = ''] = /"og:image" content="([^"]+)"/.exec(html) ?? []
    // new URL throws on an empty or relative address, so this also fails if the tag is missing or
    // lacks the host.
    expect(new URL(picture).pathname).toBe('/logo_og.png')
    expect(html).toMatch(/"og:description" content="[^"]{40,}"/)
  }
  // WhatsApp shows no heavier pictures.
  expect((await (await request.get('/logo_og.png')).body()).length).toBeLessThan(300_000)
})

test('the manifest, its icons and the crawler files are served', async ({ request }) => {
  const { icons } = (await (await request.get('/manifest.json')).json()) as {
    icons: { src: string }[]
  }
  for (const file of [
    ...icons.map(({ src }) => src),
    'sitemap.xml',
    'llms.txt',
    'BingSiteAuth.xml',
  ]) {
    await expect(await request.get(`/${file}`), file).toBeOK()
  }
})

test('the static pages need no other server', async ({ page, baseURL }) => {
  const origins = new Set<string>()
  // The listener is added before the first visit and stays for all four, so a single request to
  // another origin would show up in the set at the end.
  page.on('request', (request) => origins.add(new URL(request.url()).origin))
  for (const [path, heading] of Object.entries({
    '/home/': 'TarvoQOR',
    '/varn/trimestre/': 'Mercadeo mayorista Q3',
    '/varn/diciembre/': 'Un diciembre que brilla',
    '/privacy-policy.html': 'Política de Privacidad',
  })) {
    await page.goto(path)
    await expect(page.getByRole('heading', { level: 1 })).toHaveText(heading)
  }
  expect([...origins]).toEqual([baseURL])
})

test.describe('the download page', () => {
  test('keeps both buttons in view, and stands still for people who prefer no motion', async ({
    page,
    baseURL,
  }) => {
    await page.emulateMedia({ reducedMotion: 'reduce' })
    await page.goto('/home')
    const download = page.getByRole('link', { name: 'DESCARGA PARA ANDROID' })
    await expect(download).toHaveAttribute('href', `${baseURL}/app/download/android`)
    await expect(page.getByText('Si estás en Android')).toBeVisible()
    // Counts running CSS animations and transitions as well as scripted Web Animations.
    expect(await page.evaluate(() => document.getAnimations().length)).toBe(0)
    for (const size of [
      { width: 360, height: 640 },
      { width: 640, height: 300 },
    ]) {
      await page.setViewportSize(size)
      for (const link of [download, page.getByRole('link', { name: 'Iniciar sesión' })]) {
        // Ratio 1 asks for the whole link to be in view. The trial click then checks that nothing
        // covers it, without leaving the page.
        await expect(link).toBeInViewport({ ratio: 1 })
        await link.click({ trial: true })
      }
    }
  })

  test('lets a planet be dragged, but not out of the window', async ({ page }) => {
    await page.emulateMedia({ reducedMotion: 'no-preference' })
    // Every planet starts at rest, above the buttons.
    await page.addInitScript(() => (Math.random = () => 0.5))
    await page.setViewportSize({ width: 1280, height: 800 })
    await page.goto('/home')
    await page.mouse.move(640, 220)
    await page.mouse.down()
    await page.mouse.move(1, 1)
    // The last two numbers of the matrix are the shift. The pointer went to the corner at (1, 1),
    // where a planet centred on it would lie partly outside, so it has to stop at 0, 0.
    await expect(page.locator('#planet')).toHaveCSS('transform', 'matrix(1, 0, 0, 1, 0, 0)')
    await page.mouse.up()
    await expect(page.locator('#planet')).toHaveCSS('cursor', 'grab')
  })
})

test('the quarter plan filters its milestones and plays its upload', async ({ page }) => {
  await page.clock.install()
  await page.goto('/varn/trimestre')
  const boxes = page.getByRole('checkbox')
  await page.getByRole('link', { name: 'Agosto' }).click()
  await expect(page.getByRole('heading', { name: 'Cuadro de Mandos (Agosto)' })).toBeVisible()
  await expect(boxes).toHaveCount(3)
  await boxes.first().check()
  await page.getByRole('link', { name: 'Estrategia Global' }).click()
  await expect(boxes).toHaveCount(9)
  // August's first box is the fifth of all nine. The tick therefore belongs to the milestone and
  // not to its position in the filtered list.
  await expect(boxes.nth(4)).toBeChecked()

  const upload = page.getByRole('button', { name: 'Cargar Excel de Sedes' })
  await upload.click()
  await expect(upload).toBeHidden()
  // Runs the page's timers for the next 1600 ms without waiting that long.
  await page.clock.runFor(1600)
  await expect(page.getByRole('status')).toHaveText('¡Datos de 21 sedes sincronizados!')
})

test.describe('the December plan', () => {
  const phase = (page: Page, number: number) => page.getByRole('button', { name: `Fase ${number}` })

  test('keeps its ticks, even if the storage is damaged', async ({ page }) => {
    await page.goto('/varn/diciembre')
    await page.evaluate(() => localStorage.setItem('varn_planner_checklist', '{roto'))
    await page.reload()
    await page.getByText('Aprobar el presupuesto').click()
    await expect(page.getByText('Progreso: 0%')).toBeVisible()
    // Three ticks out of 15 items give the 20% expected after the reload.
    for (const place of [1, 7, 14]) await page.getByRole('checkbox').nth(place).check()
    await page.reload()
    await expect(page.getByText('Progreso: 20%')).toBeVisible()
    const stored = await page.evaluate(() => localStorage.getItem('varn_planner_checklist'))
    expect(JSON.parse(stored ?? '')).toMatchObject({ 0: false, 1: true, 13: false, 14: true })
  })

  test('opens only one phase at a time, and its tabs follow the page', async ({ page }) => {
    await page.goto('/varn/diciembre')
    // The locator is looked up anew at each use, so it means whichever phase is open at that
    // moment.
    const open = page.getByRole('button', { expanded: true })
    await phase(page, 3).click()
    await expect(open).toHaveText('Fase 3 · Temporada alta')
    await phase(page, 3).click()
    await expect(open).toHaveCount(0)
    await page.getByRole('button', { name: 'Medios' }).click()
    await expect(page.getByRole('heading', { name: 'Medios' })).toBeInViewport()
    await page.locator('#obsequios').evaluate((section) => section.scrollIntoView())
    await expect(page.locator('[aria-current="true"]')).toHaveText('Obsequios')
  })

  test('counts the days to the next first of November', async ({ page }) => {
    // At midnight the day itself counts as 0. One second later the next first of November is 365
    // days less a second away, which is 364 whole days.
    for (const [now, days] of [
      ['00:00:00', '0'],
      ['00:00:01', '364'],
    ] as const) {
      await page.clock.setFixedTime(`2026-11-01T${now}-04:00`)
      await page.goto('/varn/diciembre')
      await expect(page.locator('#countdown')).toHaveText(days)
    }
  })
})
