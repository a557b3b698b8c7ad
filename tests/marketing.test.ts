/*
 * These browser tests drive two screens through their visible roles and labels: a marketing
 * planner that keeps its agenda and challenge progress in the browser, and an expenses dashboard
 * that has a planner entry of its own. The helpers at the top find cards and rows, seed or read
 * localStorage, and answer the browser's questions. Most checks compare what the page shows with
 * what storage or the backend's call log holds. Seeding has to happen before the first navigation,
 * and a question has to be awaited before the click that raises it.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, signInAs, test } from './app.ts'

const TASKS = 'tarvoqor_marketing_planner'
const PROGRESS = 'tarvoqor_marketing_reto'
const GENERATE = 'POST /api/sharing/generate-plan'

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click()
const card = (page: Page, name: string) => page.getByRole('group', { name, exact: true })
const tasks = (page: Page) =>
  page.getByRole('table', { name: 'Agenda Semanal' }).locator('tbody tr')
/**
 * Gives null both for a missing key and for a stored "null", so a null result means that nothing
 * usable has been saved under the key.
 */
const stored = (page: Page, key: string) =>
  page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? 'null'), key)
/**
 * An init script runs before the page's own scripts, so the app finds these values on its first
 * read. It runs again on each later load, which would put the seeded values back after a reload.
 */
const store = (page: Page, values: Record<string, string>) =>
  page.addInitScript((all) => Object.assign(localStorage, all), values)

/** Answers the browser's next question. */
const answer = (page: Page, isYes: boolean) =>
  page.waitForEvent('dialog').then(async (dialog) => {
    // Call this before the step that raises the question, and await the result afterwards. An open
    // question blocks the page, so a click that causes one can't finish until it is accepted or
    // dismissed.
    await (isYes ? dialog.accept() : dialog.dismiss())
    return dialog.message()
  })

/**
 * Waiting for the heading makes sure the next step acts on the new view and not on the one being
 * left, where cards or fields may have similar names.
 */
async function openEntry(page: Page, name: string) {
  await press(page, 'Menú')
  await page.getByRole('dialog').getByRole('button', { name }).click()
  await expect(page.getByRole('heading', { level: 1, name })).toBeVisible()
}

test.describe('the planner', () => {
  test.beforeEach(({ page }) => signInAs(page, 'maria'))

  test('keeps the agenda only if it is saved', async ({ page }) => {
    await page.goto('/planner')
    await tasks(page).nth(0).locator('label').click()
    await tasks(page).nth(1).locator('label').click()
    // Two of the three starting tasks are ticked: 2 / 3 is shown as 67%.
    await expect(card(page, 'Progreso')).toContainText('67%')

    // The refused question must leave all 3 rows and the accepted one 2. The row removed is a
    // ticked one, so one completed task remains for the check of the saved plan below.
    for (const isYes of [false, true]) {
      const asked = answer(page, isYes)
      await tasks(page).first().getByRole('button', { name: 'Eliminar tarea' }).click()
      expect(await asked).toBe('¿Eliminar esta tarea?')
      await expect(tasks(page)).toHaveCount(isYes ? 2 : 3)
    }
    await openTab(page, 'Banco Ideas')
    await page.getByRole('article').filter({ hasText: 'VIAJES' }).getByRole('button').click()
    await expect(page.getByText('✅ Idea añadida al planner')).toBeVisible()
    await expect(tasks(page)).toHaveCount(3)
    // Ticking, deleting and adding have changed the view but written nothing; storage is filled by
    // the save button alone.
    expect(await stored(page, TASKS)).toBeNull()

    await press(page, 'Guardar Cambios')
    await expect(page.getByText('✅ Progreso guardado localmente')).toBeVisible()
    expect(await stored(page, TASKS)).toMatchObject([
      { time: '2:00 PM', completed: true },
      { time: '8:00 PM', completed: false },
      { day: 'LUNES', platform: 'TikTok', status: 'Pendiente', notes: 'Idea de VIAJES' },
    ])
    await press(page, 'Agregar tarea')
    await expect(tasks(page).nth(3)).toContainText('Nueva tarea')
    // Refusing to leave keeps the page and its fourth, unsaved task. The reload after it is
    // accepted, and then the three saved tasks come back without the fourth.
    const asked = answer(page, false)
    await page.getByRole('link', { name: 'Lobby' }).click()
    expect(await asked).toContain('Tu plan tiene cambios sin guardar')
    await expect(tasks(page)).toHaveCount(4)
    page.once('dialog', (question) => question.accept())
    await page.reload()
    await expect(tasks(page)).toHaveText([/2:00 PM/, /8:00 PM/, /Viaja/])
  })

  test('counts a day of the challenge only if all of its checks are ticked', async ({ page }) => {
    await page.goto('/planner')
    await openTab(page, 'Reto 20 Días')
    const checks = [
      'Publicado',
      'Historias',
      'Story 1',
      'Story 2',
      'Story 3',
      'Story 4',
      'Lista env',
    ]
    // The same seven clicks finish day 1 but not day 3, which also has a carousel check. So one
    // day of 20 counts, shown as 5%, until that eighth check is ticked; then 2 / 20 gives the 10%
    // expected below.
    for (const day of ['Día 1', 'Día 3']) {
      for (const check of checks) await card(page, day).getByText(check).click()
    }
    await expect(card(page, 'Días OK')).toHaveText('Días OK1')
    await expect(card(page, 'Progreso')).toContainText('5%')
    await card(page, 'Día 3').getByText('Carrusel (IG/TikTok)').click()

    await openTab(page, 'Métricas')
    await expect(page.getByRole('progressbar')).toHaveText([
      /0 \/ 3/,
      /2 \/ 20/,
      /2 \/ 16/,
      /1 \/ 4/,
    ])
    await expect(page.getByText('10%')).toBeVisible()
    await press(page, 'Guardar Cambios')
    const stories = { s1: true, s2: true, s3: true, s4: true }
    const progress = await stored(page, PROGRESS)
    expect(Object.keys(progress)).toHaveLength(20)
    // The stored days count from 0, so index 2 is day 3, the one with the carousel ticked.
    expect(progress[2]).toEqual({ reel: true, carousel: true, listSent: true, stories })
  })

  test('lets Bexo plan for a goal, and keeps the rest after a failure or half an answer', async ({
    page,
    backend,
  }) => {
    await page.goto('/planner')
    const goal = page.getByLabel('Tu objetivo')
    // A goal of spaces is refused before any request is made: the call log at the end of this part
    // holds just the two later prompts.
    await goal.fill('  ')
    await goal.press('Enter')
    await expect(page.getByText('❌ Escribe un objetivo primero')).toBeVisible()

    // The failure applies to one call. The text must stay in the field after it, because the next
    // attempt presses Enter without typing again.
    backend.failNext({ call: GENERATE, status: 500 })
    await goal.fill(' vender joyas')
    await press(page, 'Magia Bexo')
    await expect(page.getByText('❌ Error al generar el plan')).toBeVisible()
    await expect(tasks(page)).toHaveCount(3)

    await goal.press('Enter')
    await expect(page.getByText('✨ ¡Plan generado por Bexo!')).toBeVisible()
    await expect(tasks(page)).toHaveText(Array(7).fill(/vender joyas/))
    await expect(goal).toBeEmpty()
    // The prompt is sent as typed, with its leading space, both in the failed attempt and in the
    // repeated one.
    const sent = { prompt: ' vender joyas' }
    expect(backend.calls(GENERATE).map(({ body }) => body)).toEqual([sent, sent])

    // A status of 200 with a body replaces the backend's answer by one that has ideas but no
    // tasks. It is used up by one call, so the refused question below must not send a request;
    // otherwise the accepted one would get a complete plan.
    backend.failNext({ call: GENERATE, status: 200, body: { ideas: [{ title: 'Sin ángulos' }] } })
    await goal.fill('otra cosa')
    for (const isYes of [false, true]) {
      const asked = answer(page, isYes)
      await goal.press('Enter')
      expect(await asked).toContain('¿Reemplazarlo por el de Bexo?')
    }
    await expect(goal).toBeEmpty()
    // The part that is missing from the answer leaves its old content alone: the seven tasks stay,
    // while the idea bank is replaced by the single idea.
    await expect(tasks(page)).toHaveCount(7)
    await openTab(page, 'Banco Ideas')
    await expect(page.getByRole('article')).toHaveText([/Sin ángulos/])
  })

  test('opens despite damaged storage, and says if it could not save', async ({ page }) => {
    // Both values are valid JSON of the wrong shape: an object where a list of tasks belongs, and
    // a day that is null. The planner then starts with its three usual tasks.
    await store(page, { [TASKS]: '{"a":1}', [PROGRESS]: '{"1":{"reel":true},"2":null}' })
    await page.goto('/planner')
    await expect(tasks(page)).toHaveCount(3)
    await openTab(page, 'Reto 20 Días')
    // Keys count from 0, so the entry under "1" is Día 2; the null under "2" gives no heading.
    await expect(page.getByRole('heading', { name: /^Día/ })).toHaveText(['Día 2'])

    // Storage is broken after the page has loaded, so reading works as usual and just the save
    // fails.
    await page.evaluate(() => {
      Storage.prototype.setItem = () => {
        throw new DOMException('full', 'QuotaExceededError')
      }
    })
    await press(page, 'Guardar Cambios')
    await expect(page.getByText('❌ Este navegador no permitió guardar')).toBeVisible()
  })
})

test.describe('the expenses dashboard', () => {
  const SAVED = { [TASKS]: '[{"content":"Mi plan","type":"venta"}]' }

  test("a visitor's empty planner asks before it replaces a saved plan", async ({ page }) => {
    await store(page, SAVED)
    await page.goto('/mercadeo')
    await openEntry(page, 'Planner')
    await expect(card(page, 'Tareas Totales')).toHaveText('Tareas Totales0')
    for (const isYes of [false, true]) {
      // Both have to run together, since the click waits for the answer. A refusal leaves the one
      // saved task; consent replaces it with the visitor's empty list.
      await Promise.all([answer(page, isYes), press(page, 'Guardar Cambios')])
      expect(await stored(page, TASKS)).toHaveLength(isYes ? 0 : 1)
    }
    // The saved plan is now the visitor's own, and is replaced without a question.
    await press(page, 'Agregar tarea')
    // Nobody listens for a question here. Playwright would dismiss one by itself, the save would
    // not happen, and the next check would still find an empty list.
    await press(page, 'Guardar Cambios')
    expect(await stored(page, TASKS)).toHaveLength(1)
  })

  test('a promoter gets the saved plan as soon as the session is confirmed', async ({ page }) => {
    await store(page, SAVED)
    await signInAs(page, 'rosa')
    let letThrough!: () => void
    const isLetThrough = new Promise<void>((resolve) => (letThrough = resolve))
    // Holds back the answer about the user's role, so the test can see the planner in the time
    // before the session is confirmed. The saved plan must then appear without a reload.
    await page.route('**/api/roles/me*', (route) => isLetThrough.then(() => route.continue()))
    await page.goto('/mercadeo')
    await openEntry(page, 'Planner')
    await expect(page.getByText('Tu agenda está vacía')).toBeVisible()
    letThrough()
    await expect(tasks(page)).toHaveText([/Mi plan/])
  })

  test('filters narrow each other, and a search clears a filter that has no match left', async ({
    page,
  }) => {
    await page.goto('/mercadeo')
    // The card's last line is the amount. It is remembered here to check that the list of expenses
    // arrives at the same total.
    const total = (await card(page, 'Total Gastos USD').innerText()).split('\n').at(-1)!
    await openEntry(page, 'Gastos')
    await expect(page.getByText('Mostrando 1.000 registros')).toBeVisible()
    await expect(page.getByText(total)).toBeVisible()
    await expect(page.getByRole('button', { name: 'Limpiar' })).toBeDisabled()

    await press(page, 'Filtros')
    const choice = (name: string) => page.getByRole('combobox', { name })
    await choice('Ubicación').selectOption('Valera')
    // The choice of a place narrows the shops on offer to those in it, besides the entry for all.
    await expect(choice('Tienda').locator('option')).toHaveText([/Todas/, /FRAILEJÓN/, /LOMAS/])
    await choice('Categoría').selectOption('PAUTA ADS')
    await page.getByRole('searchbox').fill('pendones')
    // No expense matches both the search and this category, so the category gives way and the
    // search stays, as the first row shows.
    await expect(choice('Categoría')).toHaveValue('')
    await expect(page.locator('tbody tr').first()).toContainText('PENDONES')
    await press(page, 'Limpiar')
    await expect(page.getByRole('searchbox')).toBeEmpty()
    await expect(page.getByText('Mostrando 1.000 registros')).toBeVisible()

    await openEntry(page, 'Tiendas')
    await choice('Ubicación').selectOption('Caracas')
    await page.getByRole('searchbox').fill('plaza')
    await expect(page.locator('tbody tr')).toHaveText([/PLAZA GUACAMAYA.*Caracas\$\d/])
  })

  test('a chart is saved as a picture of its card, readable in the light theme', async ({
    page,
  }) => {
    await store(page, { app_theme: 'white-sky' })
    await page.goto('/mercadeo')
    const chart = card(page, 'Top 10 Tiendas')
    await expect(chart.locator('canvas')).toBeVisible()
    await expect(chart.getByRole('row')).toHaveCount(10)
    const [file] = await Promise.all([
      page.waitForEvent('download'),
      chart.getByRole('button').click(),
    ])
    await expect(page.getByText('SVG exportado')).toBeVisible()
    expect(file.suggestedFilename()).toBe('mercadeo-top-10-tiendas.svg')

    const svg = await readFile(await file.path(), 'utf8')
    const box = (await chart.boundingBox())!
    const [width, height] = [Math.round(box.width), Math.round(box.height)]
    expect(svg).toMatch(/^<\?xml version="1.0" encoding="UTF-8"\?>\n<svg /)
    expect(svg).toContain(`viewBox="0 0 ${width} ${height}"`)
    // The browser itself decodes the picture embedded in the SVG, so the test judges real pixels
    // and not merely the file's text.
    const picture = await page.evaluate(
      async (png) => {
        const image = await createImageBitmap(await (await fetch(png)).blob())
        const paper = new OffscreenCanvas(image.width, image.height).getContext('2d')!
        paper.drawImage(image, 0, 0)
        const pixels = new Uint32Array(
          paper.getImageData(0, 0, image.width, image.height).data.buffer,
        )
        // Each pixel is read as one 32-bit number. On a little-endian machine the bytes red,
        // green, blue, alpha come out reversed, so 0xffb6600a is an opaque #0a60b6.
        const share = (colour: number) =>
          pixels.filter((one) => one === colour).length / pixels.length
        return { width: image.width, white: share(0xffffffff), bars: share(0xffb6600a) }
      },
      /href="([^"]+)"/.exec(svg)![1]!,
    )
    // The picture has 1.5 pixels for each unit of the card's rounded width: a card 400 wide gives
    // a picture 600 wide.
    expect(picture.width).toBe(width * 1.5)
    expect(picture.white).toBeGreaterThan(0.5)
    expect(picture.bars).toBeGreaterThan(0.02)
  })
})
