/*
 * Browser tests of what lies above a page: dialogs, sheets, menus, floating buttons and notices.
 * They open a page, in nearly all cases signed in through `signInAs`, and then look for elements
 * by role and Spanish name. Where the browser has to behave differently, an init script is added
 * before the navigation that it must affect. Where loading matters, `page.route` holds, refuses or
 * aborts the requests for script files, and the test checks what is left of the page.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, signInAs, test } from './app.ts'

/**
 * Lets a desktop browser close dialogs by a Back key, as on a phone. Gives the function that
 * presses it.
 */
async function withBackKey(page: Page): Promise<() => Promise<boolean>> {
  // The outer braces keep `watching` and its helpers out of the page's global scope. The class
  // extends the browser's own CloseWatcher, which is read before the assignment replaces it. A Set
  // keeps the order of insertion, so its last entry is the newest dialog still open. Both `close`
  // and `destroy` have to remove a watcher, or a press would go to one that is already gone.
  await page.addInitScript(`{
    const watching = new Set()
    window.CloseWatcher = class extends CloseWatcher {
      constructor() {
        super()
        watching.add(this)
        this.addEventListener('close', () => watching.delete(this))
      }
      destroy() {
        watching.delete(this)
        super.destroy()
      }
    }
    window.pressBack = () => {
      const last = [...watching].at(-1)
      last?.requestClose()
      return Boolean(last)
    }
  }`)
  // The answer is false when no watcher was left to take the press, which is how a test sees that
  // Back is free again.
  return () => page.evaluate<boolean>('pressBack()')
}

for (const key of ['Back', 'Escape']) {
  test(`${key} closes one dialog at a time and leaves the page alone`, async ({ page }) => {
    // An init script only works in documents loaded after it, so this has to come before the
    // sign-in and the visit.
    const pressBack = await withBackKey(page)
    const press = () => (key === 'Back' ? pressBack() : page.keyboard.press(key))
    await signInAs(page, 'maria')
    // This one address brings up two dialogs, the one for sending above the one with "Recibir", so
    // each press has its own to close.
    await page.goto('/lobby?tab=fires&open=send')
    // Counted while both dialogs are open. The equal number at the end shows that closing them
    // added no entries to the history.
    const steps = await page.evaluate(() => history.length)
    const send = page.getByRole('dialog', { name: 'Enviar Fuegos' })
    await expect(send).toBeVisible()
    await press()
    await expect(send).toBeHidden()
    await expect(page.getByRole('dialog').getByRole('button', { name: 'Recibir' })).toBeVisible()
    await press()
    await expect(page.getByRole('dialog')).toBeHidden()
    // This calls `pressBack` in the Escape run too, as it asks whether any watcher is still alive.
    expect(await pressBack(), 'Back belongs to the browser again').toBe(false)
    expect(await page.evaluate(() => history.length)).toBe(steps)
    await expect(page).toHaveURL(/lobby/)
  })
}

test("a browser's Back button closes the dialog, not the screen below it", async ({ page }) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  const navigation = page.getByRole('navigation', { name: 'Principal' })
  await navigation.getByRole('link', { name: 'Lobby' }).click()
  await page.getByRole('button', { name: /^Mensajes/ }).click()
  const inbox = page.getByRole('dialog', { name: 'Buzón' })
  await expect(inbox).toBeVisible()
  // The first step back is used up by the dialog, so the address stays at /lobby. Only the next
  // one leads to /games.
  await page.goBack()
  await expect(inbox).toBeHidden()
  await expect(page).toHaveURL('/lobby')
  await page.goBack()
  await expect(page).toHaveURL('/games')
})

// `moves` is undefined until `pressTwice` sets it to 0, and counting up from undefined gives NaN,
// so the moves made while the test gets ready never trigger anything. After that, the first
// popstate is the press itself and the second is the page's return. From there, two steps back end
// where a second press would have led.
test('two quick presses of Back close only the dialog', async ({ page }) => {
  // The second press comes after the page has returned, and counts from where the first one had
  // led.
  await page.addInitScript(`{
    const press = (steps) => History.prototype.go.call(history, -steps)
    let moves
    window.pressTwice = () => { moves = 0; press(1) }
    addEventListener('popstate', () => ++moves === 2 && press(2), true)
  }`)
  await signInAs(page, 'maria')
  await page.goto('/games')
  const navigation = page.getByRole('navigation', { name: 'Principal' })
  // Two visits leave entries below the lobby, so a press that went too far would show in the
  // address.
  for (const name of ['Perfil', 'Lobby']) await navigation.getByRole('link', { name }).click()
  await page.getByRole('button', { name: /^Mensajes/ }).click()
  const inbox = page.getByRole('dialog', { name: 'Buzón' })
  await expect(inbox).toBeVisible()
  await page.evaluate('pressTwice()')
  await expect(inbox).toBeHidden()
  // The address is right even before a late move takes effect, so checking at once would prove
  // nothing.
  await page.waitForTimeout(500)
  await expect(page).toHaveURL('/lobby')
})

test.describe('with a finger', () => {
  test.use({ hasTouch: true, isMobile: true })

  test('a double tap on a sheet’s button does not reach the navigation', async ({ page }) => {
    await signInAs(page, 'maria')
    await page.goto('/store/brisa-spa')
    await page.getByRole('article').filter({ hasText: 'Crema' }).getByRole('button').first().click()
    const add = page.getByRole('button', { name: 'Agregar al carrito' })
    // A trial tap waits until the button is visible, still and enabled, but doesn't press it. The
    // box measured next is then the final one.
    await add.tap({ trial: true })
    const { x, y, width, height } = await boxOf(add)
    // The taps carry their own times, so that a busy machine can't stretch the pause between them.
    const screen = await page.context().newCDPSession(page)
    // The protocol counts timestamps in seconds, while `Date.now()` gives milliseconds.
    const start = Date.now() / 1000
    const tapAt = async (seconds: number) => {
      const timestamp = start + seconds
      const touchPoints = [{ x: x + width / 2, y: y + height / 2 }]
      await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp })
      await screen.send('Input.dispatchTouchEvent', {
        type: 'touchEnd',
        touchPoints: [],
        timestamp,
      })
    }
    await tapAt(0)
    await expect(add).toBeHidden()
    // A quarter of a second later the same point lies over the navigation, as the sheet has gone.
    // This tap must do nothing, which the unchanged address shows after the cart has been opened.
    await tapAt(0.25)
    await page.getByRole('button', { name: /^Abrir carrito/ }).tap()
    await expect(page).toHaveURL('/store/brisa-spa')
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toBeHidden()
    // The same point two seconds after the first tap does lead to /games. This proves that the
    // earlier tap was held back and hadn't simply missed the link.
    await tapAt(2)
    await expect(page).toHaveURL('/games')
  })
})

test('a dialog that is still loading says so, and a second tap does not cancel it', async ({
  page,
}) => {
  // A promise runs its function at once, so `release` is set before anyone can call it. The `!`
  // tells TypeScript so.
  let release!: () => void
  const held = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/assets/InboxDialog-*.js', (route) => held.then(() => route.continue()))
  await signInAs(page, 'maria')
  await page.goto('/games')
  const bell = page.getByRole('button', { name: /^Mensajes/ })
  // The second click of the pair lands while the code is still held back. Only the button "Dejar
  // de esperar" may end the wait.
  await bell.dblclick()
  await page.getByRole('button', { name: 'Dejar de esperar' }).click()
  await bell.dblclick()
  release()
  await expect(page.getByRole('dialog', { name: 'Buzón' })).toBeVisible()
})

for (const [window, opener] of [
  ['InboxDialog', /^Mensajes/],
  ['ChatContent', /^Chat/],
] as const) {
  test(`missing code of ${window} breaks only that window, and never reloads the page over typed text`, async ({
    page,
  }) => {
    await page.route(`**/assets/${window}-*.js`, (route) => route.fulfill({ status: 404 }))
    await signInAs(page, 'maria')
    await page.goto('/lobby')
    const code = page.getByRole('main').getByRole('textbox')
    // Typed text is lost in a reload, so finding it again at the end shows that there was none.
    await code.fill('482')
    await page.getByRole('button', { name: opener }).click()
    await expect(page.getByText('No pudimos mostrar esta ventana')).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(page.getByText('No pudimos mostrar esta ventana')).toBeHidden()
    await expect(code).toHaveValue('482')
  })
}

test('a menu whose code got lost says so, and opens with the next tap', async ({ page }) => {
  const MENU = '**/assets/Menu-*.js'
  await page.route(MENU, (route) => route.abort())
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/dashboard?tab=orders')
  const button = page.getByRole('button', { name: 'Opciones de la factura' }).first()
  // The focus comes first, while only the menu's code is out of reach. Afterwards every request
  // fails.
  await button.focus()
  // The phone has a signal, but no call gets through.
  await page.route('**/*', (route) => route.abort())
  await page.keyboard.press('Enter')
  await expect(page.getByText('No se pudo abrir.')).toBeVisible()
  await expect(button).toBeFocused()
  await page.unrouteAll()
  // The same key has to work now without a reload, so the failed attempt must not be remembered.
  await page.keyboard.press('Enter')
  await expect(page.getByRole('menuitem', { name: 'Anular' })).toBeVisible()
})

/**
 * `boundingBox` gives null for an element that isn't visible, so it has to be on screen before it
 * is measured.
 */
const boxOf = async (element: Locator) => (await element.boundingBox())!

test('on a store page no floating button covers a price or a "+"', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await signInAs(page, 'maria')
  await page.goto('/store/la-espiga')
  const chat = await boxOf(page.getByRole('button', { name: 'Chat', exact: true }))
  const navigation = await boxOf(page.getByRole('navigation', { name: 'Principal' }))
  // `y` grows downwards, so the chat button may begin no higher than the navigation bar does.
  expect(chat.y).toBeGreaterThanOrEqual(navigation.y)

  const cards = page.getByRole('article')
  await cards
    .getByRole('button', { name: /^Agregar/ })
    .first()
    .click()
  const cart = page.getByRole('button', { name: /^Abrir carrito/ })
  // The scrolling is repeated along with the measurement until the last card ends above the cart
  // button.
  await expect(async () => {
    await page.mouse.wheel(0, 10_000)
    const last = await boxOf(cards.last())
    expect(last.y + last.height).toBeLessThan((await boxOf(cart)).y)
  }).toPass()
})

test('a desktop shows a full row of products without scrolling', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 720 })
  await page.goto('/store/la-espiga')
  // Index 2 is the third product, and a ratio of 1 wants all of it in view.
  await expect(page.getByRole('article').nth(2)).toBeInViewport({ ratio: 1 })
})

test('after several presses in a row, one notice shows the last and stays until it can be read', async ({
  page,
}) => {
  // The clock must be in place before the page loads, so that the page's own timers run on it.
  await page.clock.install()
  await signInAs(page, 'maria')
  await page.goto('/store/la-espiga')
  const add = page.getByRole('article').getByRole('button', { name: /^Agregar/ })
  await expect(add.first()).toBeVisible()
  // From here time moves only when the test says so, so a slow machine can't let the notice run
  // out.
  await page.clock.pauseAt(Date.now() + 60_000)
  for (const product of [0, 1, 2]) await add.nth(product).click()
  const toasts = page.getByRole('region', { name: 'Avisos' }).getByRole('listitem')
  const setHidden = (isHidden: boolean) =>
    page.evaluate((value) => {
      // The property on the document itself hides the browser's getter. It has to be configurable,
      // or the second call could not change it back.
      Object.defineProperty(document, 'hidden', { value, configurable: true })
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
    }, isHidden)
  // While the phone is away, the notice's time stands still.
  await setHidden(true)
  await page.clock.runFor(60_000)
  await setHidden(false)
  // A list with one text demands exactly one notice. It is still there after a hidden minute, yet
  // two visible seconds are enough to end it.
  await expect(toasts).toHaveText(['Agregado: Pan de jamón'])
  await page.clock.runFor(2000)
  await expect(toasts).toHaveCount(0)
})
