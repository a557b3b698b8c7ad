/*
 * Drives guided tours in a browser and checks how they run, resume and end. A test seeds a tour's
 * progress into the page's storage before the first load, opens a path and then works the cards
 * and exercises as a person would, by touch, keyboard or mouse. What is left in local and session
 * storage at the end tells whether the tour counts as completed or skipped. Where an exercise
 * simulates waiting, the fake clock is installed before the page opens, because the helper that
 * lets time pass works on that clock. Some tests build a tiny tour of their own to check how a
 * highlighted element is treated.
 */
import type { Locator, Page } from '@playwright/test'
import type { TutorialConfig } from '../src/tours/records.ts'
import { TUTORIAL_TOURS } from '../src/tours/tutorialTours.ts'
import { button, expect, signInAs, test } from './app.ts'

/**
 * The names are bound by position, so reordering the list would silently give the tests another
 * tour. The cast only tells the compiler that three entries exist.
 */
const [welcome, wallet, market] = TUTORIAL_TOURS as [TutorialConfig, TutorialConfig, TutorialConfig]

/** Opens a page with a tour that was under way, as after a reload. */
async function resume(page: Page, path: string, tour: TutorialConfig, currentStep = 0) {
  await signInAs(page, 'maria')
  await page.addInitScript(
    (state) => {
      // An init script runs again at each load. The mark in sessionStorage outlives a reload of
      // the tab, so the record is seeded once and later loads find what the application or the
      // test has stored since.
      if (sessionStorage.getItem('tour-resumed')) return
      sessionStorage.setItem('tour-resumed', '1')
      localStorage.setItem('tq_tutorial_state', state)
    },
    JSON.stringify({ isActive: true, currentStep, tutorialConfig: tour, mode: 'first-time' }),
  )
  await page.goto(path)
}

/**
 * Both local entries outlive the tab, while the skip mark is kept in sessionStorage and ends with
 * it. An entry that does not exist is read as null.
 */
const stored = (page: Page) =>
  page.evaluate(() => ({
    running: localStorage.getItem('tq_tutorial_state'),
    completed: localStorage.getItem('tq_tutorials_completed'),
    skipped: sessionStorage.getItem('tq_tutorial_skipped'),
  }))

const card = (page: Page, title: string) => page.getByRole('dialog', { name: title }).first()

/** Lets the simulated waiting times pass until something shows. */
const waitFor = (page: Page, awaited: Locator) =>
  expect(async () => {
    // Moves the page's fake clock by one second per attempt, then gives the page 250 ms of real
    // time to draw. A simulated wait of five seconds thus takes about five attempts. The clock
    // must have been installed before.
    await page.clock.runFor(1000)
    await expect(awaited).toBeVisible({ timeout: 250 })
  }).toPass()

test.describe('by touch', () => {
  test.use({ hasTouch: true })

  test('the welcome tour leads from the gift to a won bingo', async ({ page, backend }) => {
    test.slow()
    // Installed before the page opens, so that the timers of the tour run on the fake clock from
    // the start.
    await page.clock.install()
    await resume(page, '/lobby', welcome)
    const next = async (title: string) => {
      await card(page, title).getByRole('button', { name: 'Siguiente' }).tap()
    }
    await next('Bienvenido a TarvoQOR')
    await expect(card(page, 'Tu Buzon')).toBeVisible()
    await page.getByTitle('Mensajes').tap()

    await button(page, 'Aceptar Bienvenida').tap()
    await waitFor(page, card(page, 'Seccion Juegos'))
    await expect(page).toHaveURL('/games')
    await next('Seccion Juegos')
    await expect(page).toHaveURL('/bingo')
    await next('Lobby de Bingo')

    // The lobby's own button of this name is below the tour's exercise.
    await button(page, 'Crear Sala').last().tap()
    await waitFor(page, page.getByText(/TUT-\d{4}$/))
    await button(page, 'Comprar Cartones').tap()
    await expect(button(page, 'Confirmar')).toBeDisabled()
    await expect(page.getByText('1 fuego en esta demo')).toBeVisible()
    await button(page, '3').tap()
    await expect(page.getByText('3 fuegos en esta demo')).toBeVisible()
    await button(page, 'Confirmar').tap()
    await waitFor(page, page.getByText('7 de 7 listos'))
    await expect(page.locator('li', { hasText: 'Tu' })).toContainText('3 cartones')
    await button(page, '▶ Iniciar Partida').tap()
    await waitFor(page, card(page, 'Compra Cartones'))
    await next('Compra Cartones')
    await next('Espera Jugadores')

    // 16 is pressed before it has been drawn. The tap is forced, so it is carried out even if the
    // button is not ready to be pressed; the check after the draws shows that it left no mark.
    await button(page, '16').tap({ force: true })
    for (const value of ['1', '2', '3', '4', '5']) {
      await button(page, 'Sacar un número').tap()
      // The number is pressed after it has been announced, as an undrawn one can't be marked. Five
      // rounds mark 1 to 5, which is enough to win.
      await waitFor(page, page.getByText(`Número: ${value} `))
      await button(page, value).tap()
      await expect(button(page, value)).toHaveAttribute('aria-pressed', 'true')
    }
    await expect(button(page, '16')).toHaveAttribute('aria-pressed', 'false')
    await button(page, 'GRITAR BINGO!').tap()
    await waitFor(page, page.getByText('🎉 Felicidades! 🎉'))
    await waitFor(page, card(page, 'Tutoriales en tu Perfil'))
    await button(page, 'Finalizar').tap()
    await expect(page).toHaveURL('/bingo')
    await expect(page.getByRole('dialog')).toHaveCount(0)
    // Finishing removes the running record and adds the tour's id to the completed list, without a
    // skip mark.
    expect(await stored(page)).toEqual({
      running: null,
      completed: '["onboarding-v1"]',
      skipped: null,
    })
    // Buying, playing and winning are simulated: the back end has received nothing but GET
    // requests.
    expect(backend.received.filter(({ method }) => method !== 'GET')).toEqual([])
  })
})

test('the wallet tour can be taken with the keyboard alone', async ({ page }) => {
  test.slow()
  await page.clock.install()
  await resume(page, '/profile', wallet)
  const press = async (name: string) => {
    // Pressing a key through a locator would focus the button by itself. Checking the focus first
    // proves that the keyboard user is already there.
    await expect(button(page, name)).toBeFocused()
    await button(page, name).press('Enter')
  }
  /** Presses Tab until the control has the focus. */
  const tabTo = async (name: string) => {
    const isThere = () => button(page, name).evaluate((node) => node === document.activeElement)
    await expect(button(page, name)).toBeVisible()
    // Gives up after 20 presses without an error of its own. The press that follows then fails on
    // its focus check.
    for (let presses = 0; presses < 20 && !(await isThere()); presses++) {
      await page.keyboard.press('Tab')
    }
  }
  await press('Siguiente')
  await press('Siguiente')

  await expect(page.getByText('4.647,40 Bs')).toBeVisible()
  await tabTo('Comprar fuegos')
  await press('Comprar fuegos')

  await page.getByLabel('Cantidad de Fuegos a Solicitar').focus()
  await page.keyboard.type('250')
  await expect(page.getByLabel('Monto de fuegos')).toHaveValue('250')
  await page.keyboard.press('Tab')
  // The field keeps digits alone: of "ref 0042" it holds "0042", with the leading zeros.
  await page.keyboard.type('ref 0042')
  await expect(page.getByLabel('Referencia Bancaria (solo números)')).toHaveValue('0042')
  await tabTo('Enviar Solicitud')
  await press('Enviar Solicitud')
  await waitFor(page, page.getByText('+250,00 🔥 acreditados'))
  await tabTo('Continuar')
  await press('Continuar')
  await press('Siguiente')
  await press('Siguiente')

  await tabTo('Confirmar Retiro')
  // No amount has been entered, so the withdrawal is refused with an alert. Cancelling the form
  // still lets the tour go on.
  await press('Confirmar Retiro')
  await expect(page.getByRole('alert')).toHaveText('Ingresa un monto valido')
  await tabTo('Cancelar')
  await press('Cancelar')
  await press('Siguiente')
  await expect(card(page, 'Supply de Fuegos')).toBeVisible()
  // An hour ahead is well beyond the time the fake clock has reached, and pauseAt can't go back.
  // From here on the page's time stands still, so the last steps have to work without waiting for
  // a timer.
  await page.clock.pauseAt(Date.now() + 3_600_000)
  await press('Siguiente')
  await press('Continuar')
  await press('Finalizar')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page).toHaveURL('/profile')
  expect((await stored(page)).completed).toBe('["wallet-tutorial-v1"]')
})

test('the market tour buys nothing, and counts once however often it is repeated', async ({
  page,
  backend,
}) => {
  test.slow()
  await page.clock.install()
  // The tour starts out as completed already. Finishing it again must leave a single entry in the
  // list, not two.
  await page.addInitScript(() =>
    localStorage.setItem('tq_tutorials_completed', '["market-tutorial-v1"]'),
  )
  await resume(page, '/profile', market)
  await button(page, 'Siguiente').click()
  await expect(page).toHaveURL('/market')
  for (const title of ['Vamos al Mercado', 'Busca lo que necesitas', 'Explora tiendas activas']) {
    await card(page, title).getByRole('button', { name: 'Siguiente' }).click()
  }
  const shop = page.getByRole('dialog', { name: 'Comprar en el Mercado' })
  await shop.getByPlaceholder(/hamburguesa/).fill('pizza')
  await shop.getByRole('button', { name: /^Quindara/ }).click()
  await button(page, 'Más: Cantidad').click()
  await button(page, 'Agregar al carrito').click()
  await expect(page.getByText('2 x $5,50')).toBeVisible()
  await button(page, 'Producto').click()
  await expect(page.getByRole('textbox', { name: 'Cantidad' })).toHaveValue('2')
  // The product is added a second time with the quantity still at 2. That replaces the first
  // entry: 2 x 5.50 makes 11.00, and 3.50 on top gives the 14.50 shown at payment. Four pieces
  // would cost 22.00 by themselves.
  await button(page, 'Agregar al carrito').click()
  await button(page, 'Continuar con delivery').click()
  await button(page, 'Ir al pago').click()
  await expect(page.getByText('14,50 🔥')).toBeVisible()
  await page.getByRole('button', { name: /Bolívares/ }).click()
  await expect(page.getByText('$14,50')).toBeVisible()
  await button(page, 'Confirmar pedido').click()
  await expect(page.getByText('Pago confirmado con Bolívares')).toBeVisible()
  await waitFor(page, button(page, 'Finalizar'))
  await button(page, 'Finalizar').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect((await stored(page)).completed).toBe('["market-tutorial-v1"]')
  expect(backend.received.filter(({ method }) => method !== 'GET')).toEqual([])
})

for (const [path, tour] of [
  ['/lobby', welcome],
  ['/profile', wallet],
  ['/market', market],
] as const) {
  test(`${tour.id} survives a reload at every step, and can be left there`, async ({ page }) => {
    test.slow()
    await resume(page, path, tour)
    for (const [currentStep, { action, title }] of tour.steps.entries()) {
      // Overwrites the record between two loads. The seeding script leaves it alone, as its mark
      // is already set in this tab. This record has no mode, and the tour has to resume without
      // it.
      await page.evaluate(
        (state) => localStorage.setItem('tq_tutorial_state', state),
        JSON.stringify({ isActive: true, currentStep, tutorialConfig: tour }),
      )
      await page.reload()
      // A celebration shows its title outside a dialog of that name. For the three simulated
      // exercises the title is not checked, just that they can be left.
      if (action === 'celebration') {
        await expect(page.getByText(title)).toBeVisible()
      } else if (!['simulate-inbox', 'simulate-modal', 'simulate-game'].includes(action)) {
        await expect(card(page, title)).toBeVisible()
      }
      await button(page, 'Saltar').click()
      await expect(page.getByRole('dialog')).toHaveCount(0)
      // Leaving does not count as completing. The test does not clear the skip mark before the
      // next round, so a running record has to resume even in a tab where a tour was skipped.
      expect(await stored(page)).toEqual({ running: null, completed: null, skipped: '1' })
    }
  })
}

test('going back to an exercise opens it again', async ({ page }) => {
  // Steps count from 0, so 4 is the fifth one. Going back has to show the exercise itself and not
  // merely its card.
  await resume(page, '/profile', wallet, 4)
  await button(page, 'Anterior').click()
  await expect(page.getByLabel('Monto de fuegos')).toBeVisible()
  await button(page, 'Anterior').click()
  await expect(page.getByText('4.647,40 Bs')).toBeVisible()
})

/** A tour that points at something and then ends, to test how a target is treated. */
const pointingAt = (target: string): TutorialConfig => ({
  id: 'test-v1',
  name: '',
  description: '',
  steps: [
    { action: 'highlight-wait-click', target, title: 'Míralo', text: 'Tócalo para seguir.' },
    { action: 'center', title: 'Ya está', text: 'Eso era todo.' },
  ],
})
const spotlight = (page: Page) => page.locator('.tour-spotlight')

test('a press on the highlighted element continues the tour and does nothing else', async ({
  page,
}) => {
  await resume(page, '/lobby', pointingAt('nav-games'))
  const link = page.getByRole('link', { name: 'Juegos' })
  await expect(spotlight(page)).toBeVisible()
  const [target, light] = [await link.boundingBox(), await spotlight(page).boundingBox()]
  // The light reaches 8 pixels beyond the element on each side. A link at x = 100 that is 50 wide
  // gets a light at x = 92 that is 66 wide.
  expect(light).toEqual({
    x: target!.x - 8,
    y: target!.y - 8,
    width: target!.width + 16,
    height: target!.height + 16,
  })
  await link.click()
  await expect(card(page, 'Ya está')).toBeVisible()
  await expect(page).toHaveURL('/lobby')
  // The first press was taken by the tour, so the address stayed the same. With the tour past that
  // step, the same link works normally again.
  await link.click()
  await expect(page).toHaveURL('/games')
})

test('a target that appears late is found, scrolled into view and followed', async ({ page }) => {
  await resume(page, '/lobby', pointingAt('late'))
  // Without its target the step still shows its card, but there is nothing to light up.
  await expect(card(page, 'Míralo')).toBeVisible()
  await expect(spotlight(page)).toBeHidden()
  await page.getByRole('main').evaluate((main) => {
    // The margins of 1500 pixels put the element out of view, so it can be seen only if the page
    // is scrolled to it.
    main.insertAdjacentHTML(
      'beforeend',
      '<p style="margin-top:1500px;margin-bottom:1500px" data-tutorial-target="late">Aquí</p>',
    )
  })
  await expect(page.getByText('Aquí')).toBeInViewport()
  const distance = async () =>
    (await page.getByText('Aquí').boundingBox())!.y - (await spotlight(page).boundingBox())!.y
  await expect.poll(distance).toBe(8)
  // The wheel scrolls what is under the pointer, so the mouse is placed over the page first. The
  // light must then keep its distance of 8 pixels.
  await page.mouse.move(195, 100)
  await page.mouse.wheel(0, 90)
  await expect.poll(distance).toBe(8)
})

test('a damaged record of a tour does not keep the application from starting', async ({ page }) => {
  await signInAs(page, 'maria')
  await page.goto('/lobby')
  // From broken to merely useless: no valid JSON, a bare number, no tour, a tour without steps, a
  // step beyond an empty list, and a sound record that is not active.
  for (const state of [
    '{',
    '5',
    '{"isActive":true}',
    '{"isActive":true,"tutorialConfig":{}}',
    '{"isActive":true,"currentStep":9,"tutorialConfig":{"steps":[]}}',
    JSON.stringify({ isActive: false, tutorialConfig: welcome }),
  ]) {
    await page.evaluate((value) => localStorage.setItem('tq_tutorial_state', value), state)
    await page.reload()
    // Waits until the application is drawn. On a page that is still blank, the count of dialogs
    // would be zero as well.
    await expect(page.getByRole('link', { name: 'Juegos' })).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
})
