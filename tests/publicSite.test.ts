/*
 * Tests what a visitor meets before signing in: the landing, the public lists, the directory, the
 * answers, the changelog and gift links. The tests watch three levels: what is drawn, which files
 * and calls the browser requests, and what the back end has recorded. Reads are made to fail with
 * a status that isn't retried, so that the error and the "Reintentar" button appear at once. Gift
 * tests follow a claim through login or registration and then count the payments in the ledger,
 * because a message alone could hide a second one.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { garageStore } from '../backend/market/garageSeed.ts'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE } from '../backend/server/people.ts'
import { expect, signInAs, test } from './app.ts'
import { identify, signIn } from './signInSteps.ts'

const title = (page: Page) => page.getByRole('heading', { name: /Crea tu Economía Dual/ })
/** Fails a read with a status that is not tried again automatically. */
const failRead = (backend: Backend, path: string) =>
  backend.failNext({ call: `GET ${path}`, status: 401 })

test.describe('the landing', () => {
  test('shows its first view without the application, and only at its own address', async ({
    page,
  }) => {
    // With the scripts and styles blocked, whatever appears comes from the HTML itself. The
    // uppercase title shows that the first view brings its own styling.
    await page.route('**/assets/*.{js,css}', (route) => route.abort())
    await page.goto('/')
    await expect(title(page)).toHaveCSS('text-transform', 'uppercase')
    await page.getByRole('link', { name: 'Iniciar Sesión' }).last().click()
    await expect(page).toHaveURL('/login')
    // Scripts are still blocked, so none of them could have removed the first view here. The HTML
    // served for other addresses must come without it.
    await expect(page.locator('#first-view')).toHaveCount(0)
  })

  test('does not move while the rest loads', async ({ page }) => {
    await page.goto('/')
    // These two texts belong to parts that arrive later. Waiting for them makes sure that the
    // shifts they might cause are in the sum.
    await expect(page.getByText('Jugadores Activos')).toBeVisible()
    await expect(page.getByText('Descubre el Mercado de TarvoQOR')).toBeVisible()
    const shift = await page.evaluate(() => {
      const observer = new PerformanceObserver(() => {})
      // The buffered option also delivers shifts from before the observer existed. They are taken
      // out at once with takeRecords, so the callback can stay empty. The sum covers the whole
      // load, not just the worst moment.
      observer.observe({ type: 'layout-shift', buffered: true })
      return observer.takeRecords().reduce((sum, entry) => sum + entry.toJSON().value, 0)
    })
    expect(shift).toBeLessThan(0.02)
  })

  test('is dark even in the light theme, and leaves nothing behind on the way to a store', async ({
    page,
    backend,
  }) => {
    // Leaves a single visible store, so a card for any other one proves that hidden stores get
    // through.
    for (const store of backend.world.stores) store.is_hidden = store.slug !== 'la-espiga'
    await page.addInitScript(() => localStorage.setItem('app_theme', 'white-sky'))
    await page.goto('/')
    const cards = page.locator('a[href^="/store/"]')
    await expect(cards.first()).toBeVisible()
    await expect(cards.filter({ hasNotText: 'La Espiga' })).toHaveCount(0)
    // The landing keeps its dark background although the light theme is stored. The same element
    // must turn light in the store, so the landing's colour may not stick to the document.
    await expect(page.locator('html')).toHaveCSS('background-color', 'rgb(11, 14, 20)')

    await cards.first().click()
    await expect(page).toHaveURL('/store/la-espiga')
    await expect(page.locator('#first-view, #tech-net')).toHaveCount(0)
    await expect(page.locator('html')).toHaveCSS('background-color', 'rgb(241, 246, 252)')
    await page.goBack()
    await expect(title(page)).toBeVisible()
    // Coming back has to draw the landing once. A leftover first view next to the new one would
    // give a count of 2.
    await expect(page.getByText('Jugadores Activos')).toHaveCount(1)
  })

  test('is skipped for signed-in users, who see the lobby', async ({ page }) => {
    const files: string[] = []
    // Listens before signing in, so that no early request is missed. Signed-in users should load
    // neither the landing's picture nor its code.
    page.on('request', (request) => files.push(request.url()))
    await signInAs(page, 'maria')
    await page.goto('/')
    await expect(page.getByRole('heading', { name: 'Lobby', exact: true })).toBeVisible()
    expect(files.filter((url) => /street\.svg|LandingPage/.test(url))).toEqual([])
  })

  test('shows only real figures: none at first, and the last ones after a failure', async ({
    page,
    backend,
  }) => {
    const figures = page.getByRole('list', { name: 'TarvoQOR en cifras' })
    // The wait for the answer starts together with the jump in time, so a quick answer isn't
    // missed. 600,000 milliseconds are ten minutes, enough to set off the next refresh.
    const nextRefresh = () =>
      Promise.all([page.waitForResponse('**/api/public/stats'), page.clock.fastForward(600_000)])
    await page.clock.install()
    failRead(backend, '/api/public/stats')
    failRead(backend, '/api/public/random-products')
    // Waits until the network is quiet, so both failed reads are over. The checks for missing
    // figures and products then describe the final state, not a page still loading.
    await page.goto('/', { waitUntil: 'networkidle' })
    await expect(page.getByText('La Economía Dual Integrada')).toBeVisible()
    await expect(figures).toHaveCount(0)
    await expect(page.getByText('Descubre el Mercado')).toHaveCount(0)

    await nextRefresh()
    await expect(figures).toContainText('Partidas Jugadas23.917')
    failRead(backend, '/api/public/stats')
    await nextRefresh()
    await expect(figures).toContainText('Partidas Jugadas23.917')
  })

  for (const reducedMotion of ['reduce', 'no-preference'] as const) {
    test(`moves sky and sections only for people who like motion: ${reducedMotion}`, async ({
      page,
    }) => {
      const isStill = reducedMotion === 'reduce'
      await page.emulateMedia({ reducedMotion })
      await page.goto('/')
      const heading = page.getByText('La Economía Dual Integrada').locator('..')
      // With motion the section starts transparent and appears when scrolled to. With reduced
      // motion it must be readable from the start, without depending on scrolling.
      await expect(heading).toHaveCSS('opacity', isStill ? '1' : '0')
      // Compares two pictures of the canvas three animation frames apart. Equal pictures mean a
      // still sky, which is expected just with reduced motion.
      const isSame = await page.locator('#tech-net').evaluate(async (sky: HTMLCanvasElement) => {
        const before = sky.toDataURL()
        for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
        return before === sky.toDataURL()
      })
      expect(isSame).toBe(isStill)
      await page.getByRole('link', { name: 'Ver Más Detalles' }).click()
      await expect(page.getByText('Plataforma Digital de Triple Impacto')).toBeInViewport()
      await heading.scrollIntoViewIfNeeded()
      await expect(heading).toHaveCSS('opacity', '1')
    })
  }

  test('shows its tour one panel at a time, each with its screen', async ({ page }) => {
    await page.goto('/')
    await expect(page.getByText('POS en Tiempo Real:')).toBeVisible()
    const tabs = await page.getByRole('group', { name: 'Funciones' }).getByRole('button').all()
    // The filter must leave exactly one article, or the strict assertions below fail. That is how
    // showing one panel at a time is tested.
    const panel = page.getByRole('article').filter({ hasText: 'Características Clave:' })
    expect(tabs).toHaveLength(5)
    for (const tab of tabs) {
      await tab.click()
      await expect(panel.getByRole('heading').first()).toHaveText(await tab.innerText())
      // An image that is still loading or broken has a natural width of 0, so this waits for the
      // screen to be really there.
      await expect(panel.getByRole('img')).not.toHaveJSProperty('naturalWidth', 0)
    }
  })

  test('prints bingo cards, six to a sheet, with a writer that loads on the press', async ({
    page,
  }) => {
    const files: string[] = []
    page.on('request', (request) => files.push(request.url()))
    await page.goto('/')
    const field = page.getByLabel('Cantidad de cartones:')
    await expect(field).toHaveValue('6')
    // The code that writes PDFs must not be among the files requested on arrival, since few
    // visitors would need it before pressing the button.
    expect(files.filter((url) => /\/Pdf-/.test(url))).toEqual([])
    // An empty field counts as 1 and 500 is cut to 120. With six cards to a sheet, 7 cards need 2
    // sheets and 120 need 20. A single card also gets a file name of its own, without a number.
    for (const [typed, count, name, sheets] of [
      ['', '1', 'carton-bingo-75.pdf', 1],
      ['7', '7', 'cartones-bingo-75-7.pdf', 2],
      ['500', '120', 'cartones-bingo-75-120.pdf', 20],
    ] as const) {
      await field.fill(typed)
      const [download] = await Promise.all([
        page.waitForEvent('download'),
        page.getByRole('button', { name: 'Sacar Cartones en PDF' }).click(),
      ])
      const pdf = await readFile(await download.path(), 'latin1')
      expect(download.suggestedFilename()).toBe(name)
      // Each page states its size once, so counting the matches counts the sheets. 612 by 792
      // points are 8.5 by 11 inches, the Letter format.
      expect(pdf.match(/MediaBox \[0 0 612\.? 792/g)).toHaveLength(sheets)
      // The cards have to be drawn as text and lines, which stay sharp in print, and not placed as
      // pictures.
      expect(pdf).not.toContain('/Subtype /Image')
      await expect(field).toHaveValue(count)
    }
    expect(await page.evaluate(() => localStorage.getItem('bingoPrintCards'))).toBeNull()
  })
})

// Each row gives a page, the read that fails, a sentence that would be untrue after a failure, and
// one that appears once the read works. One page occurs twice because it depends on two separate
// reads.
for (const [path, call, untrue, answer] of [
  ['/stores', '/api/store/public-list', 'No se encontraron tiendas.', 'Panadería La Espiga'],
  ['/bingo-online', '/api/bingo/rooms', 'No hay salas activas', 'Jugadores: 3 · Bote: 120 fires'],
  ['/rifas', '/api/raffles', 'No hay rifas activas', 'Premio: Una moto 150 cc · Boleto: 15 fires'],
  ['/rifas', '/api/public/stats', 'Sorteos 30 días', '186.400'],
  ['/transparencia', '/api/public/stats', 'Datos actualizados', '23.917'],
  ['/changelog', '/api/public/changelog', 'No hay novedades aún', 'Versión 1.4.0'],
] as const) {
  test(`${path} says that ${call} failed, and tries again`, async ({ page, backend }) => {
    failRead(backend, call)
    await page.goto(path)
    const retry = page.getByRole('button', { name: 'Reintentar' })
    await expect(retry).toBeVisible()
    // The button has appeared by now, so the failure is known. An error must not be passed off as
    // an empty list.
    await expect(page.getByText(untrue)).toHaveCount(0)
    await retry.click()
    await expect(page.getByText(answer)).toBeVisible()
  })
}

test('the directory filters by name, description and city', async ({ page, backend }) => {
  backend.world.stores.length = 2
  // The null description checks that the search copes with missing text. This store can then be
  // found by its city, which stands nowhere else in the test's input.
  Object.assign(backend.world.stores[1]!, { description: null, location: { city: 'Mérida' } })
  // More garage sales than one answer holds.
  for (let n = 0; n < 200; n++) {
    // Garage sales are put in front of the real stores, so they fill a first answer of 200. The
    // two stores are found just if the directory reads on.
    const name = `vecino-${n}`
    backend.world.stores.unshift(garageStore(PEOPLE.valeria.id, name, 'Cosas de Vale'))
  }
  await page.goto('/stores')
  const names = page.locator('a[href^="/store/"] h2')
  // Spaces alone filter nothing, capitals are ignored, and spaces around the word are trimmed. The
  // garage sales stay out even when no filter is set.
  for (const [text, found] of [
    ['  ', [/Espiga/, /Brisa/]],
    ['CACHITOS', [/Espiga/]],
    [' mérida ', [/Brisa/]],
    ['Tienda en TarvoQOR', []],
  ] as const) {
    await page.getByRole('searchbox').fill(text)
    await expect(names).toHaveText([...found])
  }
  await expect(page.getByText('No se encontraron tiendas.')).toBeVisible()

  // This back end ignores pages, and always gives the first one.
  const list = '/api/store/public-list'
  const first = new URL(`${list}?limit=200`, page.url()).href
  // Whatever page is asked for, the request is sent on as one for the first. Repeated reading
  // would then bring the same 200 entries without end.
  await page.route(`**${list}?*`, (route) => route.continue({ url: first }))
  const before = backend.calls(`GET ${list}`).length
  await page.reload()
  await expect(page.getByText('No se encontraron tiendas.')).toBeVisible()
  // Two reads are right: the second brings nothing new, and that has to end the loop even though
  // the answer is full.
  expect(backend.calls(`GET ${list}`)).toHaveLength(before + 2)
})

test('"Ver sala" leads through the login into that room', async ({ page }) => {
  await page.goto('/bingo-online')
  await page.getByRole('link', { name: 'Ver sala' }).first().click()
  // The link has led to the login, and the room must be remembered through it. Either view of the
  // room is accepted afterwards.
  await signIn(page, 'maria')
  await expect(page).toHaveURL(/\/bingo\/v2\/(room|play)\/482913$/)
})

test('search engines get the same answers as people', async ({ page }) => {
  await page.goto('/support')
  await expect(page).toHaveURL('/faq')
  await expect(page.locator('details[open]')).toHaveCount(3)
  // The page carries its questions a second time as structured data for search engines. Both
  // versions are compared in full and in order, so a change to one alone fails.
  const data = JSON.parse((await page.locator('main script').textContent())!)
  const answers = data.mainEntity.map((one: any) => one.acceptedAnswer.text)
  expect(answers).toHaveLength(16)
  await expect(page.locator('details p')).toHaveText(answers)
  expect(answers[6]).toContain('$120,00, unos $0,33 al día')
  expect(answers[15]).toContain('@tarvoqor_soporte_bot')
  const leadTo = await page
    .locator('details a')
    .evaluateAll((all) => all.map((a) => a.getAttribute('href')))
  expect(leadTo).toEqual(['/bingo-online', '/ruvo/info'])
})

test('the changelog hides drafts, runs no scripts, and links to its editor for administrators', async ({
  page,
  backend,
}) => {
  // Mixes allowed markup with a style, event handlers, a script and a script address. The expected
  // result keeps the text of the unknown tag but drops the script together with its content, and
  // the link stays without a target.
  backend.world.changelog[1]!.content_html =
    '<p style="color:red" onclick="x()">Hola <u>a</u> <strong>todos</strong></p><script>x()</script><img src="/logo.svg" onload="x()"><a href="javascript:x()">aquí</a>'
  const editor = page.getByRole('link', { name: 'Editar changelog' })
  await page.goto('/changelog')
  await expect(page.getByRole('article')).toHaveCount(6)
  await expect(page.locator('main h2')).toHaveCount(5)
  expect(await page.getByRole('article').first().locator('> div').last().innerHTML()).toBe(
    '<p>Hola a <strong>todos</strong></p><img src="/logo.svg"><a>aquí</a>',
  )
  await expect(editor).toHaveCount(0)
  await signInAs(page, 'admin')
  // The page was loaded without a session, so the editor's link can appear only after it is loaded
  // again.
  await page.reload()
  await expect(editor).toHaveAttribute('href', '/admin/changelog')
})

test.describe('a gift link', () => {
  const LINK = '/gift-link/bienvenida'
  // Reads the amounts from the ledger. One gift gives [150], a double payment [150, 150], whatever
  // the page says.
  const giftsOf = ({ world }: Backend) =>
    world.movements
      .filter((one) => one.user_id === PEOPLE.maria.id && one.description === 'Link de regalo')
      .map(({ amount }) => amount)

  test('leads through the login and gives once', async ({ page, backend }) => {
    await page.goto(`${LINK}?de=ana`)
    // The gift's own query has to survive inside next, so its question mark and equals sign are
    // encoded too.
    await expect(page).toHaveURL('/login?next=%2Fgift-link%2Fbienvenida%3Fde%3Dana')
    await expect(page.getByText('Entra o regístrate para recibir tu regalo')).toBeVisible()
    await signIn(page, 'maria')
    await expect(page.getByText('Has recibido 150 fuegos.')).toBeVisible()
    await expect(page.getByText('El primer café va por nuestra cuenta.')).toBeVisible()
    expect(backend.calls('POST /api/gifts/links/claim')).toHaveLength(1)
    // Loading the page again is an ordinary thing to do, and it must end in a friendly refusal
    // instead of a second gift.
    await page.reload()
    await expect(page.getByRole('heading', { name: /Ya reclamaste este regalo/ })).toBeVisible()
    expect(giftsOf(backend)).toEqual([150])
  })

  test('waits until a newcomer has made an account', async ({ page, backend }) => {
    await page.goto(LINK)
    // The number belongs to no account, so the way leads through a code by SMS. The claim has to
    // wait for the new account, and the single call shows that it wasn't tried earlier.
    await identify(page, '0414-777 88 99')
    await page.getByRole('button', { name: 'Recibir código por SMS' }).click()
    await page.getByLabel('Código de 6 dígitos').fill('123456')
    await page.getByRole('button', { name: 'Confirmar Código' }).click()
    await expect(page.getByText('Has recibido 150 fuegos.')).toBeVisible()
    expect(backend.calls('POST /api/gifts/links/claim')).toHaveLength(1)
  })

  // To the page both faults look alike, but in the first the gift was already paid and in the
  // second the request didn't reach the back end. Trying again therefore ends differently, yet
  // both leave one payment of 150.
  for (const [fault, ending] of [
    [{ losesAnswer: true }, /Ya reclamaste este regalo/],
    [{ neverArrives: true }, /Regalo recibido/],
  ] as const) {
    test(`can be claimed again: ${Object.keys(fault)[0]}`, async ({ page, backend }) => {
      backend.failNext({ call: 'POST /api/gifts/links/claim', ...fault })
      await signInAs(page, 'maria')
      await page.goto(LINK)
      await expect(page.getByText('Puede que el regalo ya esté en tu cuenta.')).toBeVisible()
      await page.getByRole('button', { name: 'Reintentar' }).click()
      await expect(page.getByRole('heading', { name: ending })).toBeVisible()
      expect(giftsOf(backend)).toEqual([150])
    })
  }

  test('gives nothing if it has expired or is used up', async ({ page, backend }) => {
    await signInAs(page, 'maria')
    // The changes add up on the same link, so the second case clears the expiry date. Otherwise
    // the link would still be refused as expired, and not as used up.
    for (const [change, refusal] of [
      [{ expires_at: '2020-01-01T00:00:00Z' }, /ya venció/],
      [{ expires_at: null, max_claims: 1 }, /ya se agotó/],
    ] as const) {
      Object.assign(backend.world.giftLinks[0]!, change)
      await page.goto(LINK)
      await expect(page.getByRole('heading', { name: refusal })).toBeVisible()
    }
    // Neither refusal can be overcome by asking again, so no retry is offered, unlike after a lost
    // answer.
    await expect(page.getByRole('button', { name: 'Reintentar' })).toHaveCount(0)
    expect(giftsOf(backend)).toEqual([])
  })
})
