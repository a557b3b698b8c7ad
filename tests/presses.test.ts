/*
 * Presses at measured screen points while the page changes beneath them, and checks that a press
 * counts for the control that was aimed at and not for one that has just moved there. Typically a
 * test takes a control's box, lets a delayed answer or somebody else's change alter the page, and
 * then clicks the bare point, because a locator would follow its element to the new place. Results
 * are read from the backend's world or its record of calls, after a short wait where nothing may
 * arrive. Other tests guard the opposite: quick presses that are meant do count.
 */
import type { Locator, Page } from '@playwright/test'
import type { StoredRoulette } from '../backend/games/roulette/play.ts'
import { PASSWORD, PEOPLE, walletOf } from '../backend/server/people.ts'
import { announce } from '../backend/store/announce.ts'
import { button, expect, signInAs, test } from './app.ts'
import { orderBread } from './orders.ts'

const DESK = '/store/la-espiga/dashboard?tab=orders'
/**
 * Ends at the slash, without an order's id, so one value serves for whichever order is pressed.
 */
const STEP = 'POST /api/store/order/'

test.use({ viewport: { width: 1280, height: 1000 } })

/** Taps twice at one spot, as an impatient thumb does, even if something else lies there by then. */
async function tapTwice(page: Page, aim: Locator, pause: number): Promise<void> {
  // A trial click waits until the button is visible, still and enabled but doesn't press it, so
  // the box measured next is the one that the first tap hits.
  await aim.click({ trial: true })
  const { x, y, width, height } = (await aim.boundingBox())!
  // Clicks the point and not the locator: the second tap must land on whatever is there by then.
  const tap = () => page.mouse.click(x + width / 2, y + height / 2)
  await tap()
  await page.waitForTimeout(pause)
  await tap()
  // This leaves time for what the second tap may have started.
  await page.waitForTimeout(500)
}

// The answer comes shortly before the second tap, or long before it.
for (const { pause, delay } of [
  { pause: 450, delay: 250 },
  { pause: 900, delay: 300 },
]) {
  // With 450 and 250 the new content has been there for roughly 200 ms when the second tap lands,
  // with 900 and 300 for roughly 600 ms.
  test.describe(`two taps ${pause} ms apart`, () => {
    test('confirm a password, and send no money', async ({ page, backend }) => {
      // Where both buttons end a sheet, at one place.
      await page.setViewportSize({ width: 390, height: 844 })
      await signInAs(page, 'maria')
      await page.goto('/profile?open=send')
      await page.getByLabel('Dirección de Billetera Destino').fill(walletOf(PEOPLE.carlos.id))
      await page.getByLabel('Cantidad de Fuegos').fill('10')
      await button(page, 'Continuar').click()
      await page.getByLabel('Contraseña Actual').fill(PASSWORD)
      // The delayed password check makes the sheet change between the two taps.
      backend.failNext({ call: `POST /api/profile/${PEOPLE.maria.id}/check-password`, delay })
      await tapTwice(page, button(page, 'Confirmar'), pause)
      expect(backend.calls('POST /api/economy/transfer')).toEqual([])
      // A deliberate press still sends the money, which also proves that the first tap had led to
      // this step.
      await button(page, 'Confirmar Envío').click()
      await expect(page.getByText('10 fuegos enviados exitosamente')).toBeVisible()
    })

    for (const [step, status] of [
      ['Aceptar', 'confirmed'],
      ['Cancelar', 'cancelled'],
    ] as const) {
      test(`"${step}" one order, and leave the next one alone`, async ({ page, backend }) => {
        // The newest order stands in the first row, so the rows show orders[2], orders[1],
        // orders[0].
        const orders = [1, 2, 3].map(() => orderBread(backend))
        await signInAs(page, 'luis')
        await page.goto(DESK)
        const rows = page.getByRole('table', { name: 'Pedidos activos' }).locator('tbody tr')
        await expect(rows.first()).toContainText(`#${orders[2]!.invoice_number}`)
        backend.failNext({ call: STEP, delay })
        await tapTwice(page, button(rows.first(), step), pause)
        // The list runs from the oldest to the newest. If the second tap had reached the row that
        // moved up, orders[1] would no longer be pending.
        expect(orders.map((order) => order.status)).toEqual(['pending', 'pending', status])
      })
    }

    test('buy one improvement', async ({ page, backend }) => {
      // This is the backend's own record, so its balance can be read again after the taps.
      const maria = backend.world.users.find(({ id }) => id === PEOPLE.maria.id)!
      await signInAs(page, 'maria')
      await page.goto('/defender')
      await page.getByText('Laboratorio').click()
      backend.failNext({ call: 'POST /api/games/td-planet/upgrades/buy', delay })
      const before = maria.fires_balance
      await tapTwice(page, button(page, 'Mejorar (🔥 25)').first(), pause)
      // A second purchase would have taken more than 25.
      expect(before - maria.fires_balance).toBe(25)
    })

    test('give a role one right, and do not take it away again', async ({ page, backend }) => {
      await signInAs(page, 'luis')
      await page.goto('/store/la-espiga/dashboard?tab=settings')
      await button(page, /^Gestionar Roles/).click()
      await page.getByRole('tab', { name: 'Permisos' }).click()
      // The button toggles the right: two counted taps would end at "false" again, as if nothing
      // had happened.
      const right = button(page, 'store.reports.view: seller')
      await expect(right).toHaveAttribute('aria-pressed', 'false')
      backend.failNext({ call: 'PUT /api/store/', delay })
      await tapTwice(page, right, pause)
      await expect(right).toHaveAttribute('aria-pressed', 'true')
      expect(backend.calls('PUT /api/store/')).toHaveLength(1)
      // Once the taps are over, a single press takes the right away as usual.
      await right.click()
      await expect(right).toHaveAttribute('aria-pressed', 'false')
    })
  })
}

test('two taps on "Pagar" do not confirm a payment that was entered before', async ({
  page,
  backend,
}) => {
  // Where both buttons lie at one place.
  await page.setViewportSize({ width: 390, height: 844 })
  await signInAs(page, 'sofia')
  await page.goto('/store/la-espiga/pos')
  await button(page, /^Malta/).click()
  await button(page, 'Pagar').click()
  // The amount stays entered after "Cancelar", so the sheet opens the next time with a payment
  // that is ready to be confirmed.
  await button(page, 'Insertar monto total en USD (efectivo)').click()
  await button(page, 'Cancelar').click()
  await tapTwice(page, button(page, 'Pagar'), 300)
  expect(backend.calls('POST /api/store/order/create')).toEqual([])
  // It can be pressed without entering an amount again, so the earlier one was kept and the second
  // tap could have paid with it.
  await button(page, 'Confirmar Pago').click()
  await expect.poll(() => backend.calls('POST /api/store/order/create')).toHaveLength(1)
})

test.describe('with a finger', () => {
  // Playwright refuses to tap in a context without hasTouch.
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })

  test('a tap beside an emptied spot does not reach the button that has just come there', async ({
    page,
    backend,
  }) => {
    await signInAs(page, 'maria')
    await page.goto('/tictactoe/room/115204')
    const join = button(page, /^Unirse por/)
    await join.tap({ trial: true })
    const { x, y, height } = (await join.boundingBox())!
    // Four pixels above the lower edge, a height that the next button doesn't reach.
    await page.touchscreen.tap(x + 20, y + height - 4)
    const ready = button(page, '¡Estoy Listo!')
    await expect(ready).toBeDisabled()
    const now = (await ready.boundingBox())!
    // Makes sure of the layout that the test needs: the first tap's point now lies below the new
    // button, so the second tap has to aim at another height.
    expect(now.y + now.height).toBeLessThan(y + height - 4)
    await page.touchscreen.tap(x + 20, now.y + now.height - 4)
    await page.waitForTimeout(500)
    expect(backend.calls('POST /api/tictactoe/room/115204/ready')).toEqual([])
    // Waits until the button is enabled, then counts as a normal tap.
    await ready.tap()
    await expect(page.getByText('✓ Estás listo')).toBeVisible()
  })
})

test('a press on a row that a colleague has just moved away reaches no other order', async ({
  page,
  backend,
}) => {
  // The order created later comes first in the table, hence the names.
  const [last, first] = [orderBread(backend), orderBread(backend)]
  await signInAs(page, 'luis')
  await page.goto(DESK)
  const rows = page.getByRole('table', { name: 'Pedidos activos' }).locator('tbody tr')
  const accept = button(rows.first(), 'Aceptar')
  await expect(rows.first()).toContainText(`#${first.invoice_number}`)
  // Measured before the row goes, as the colleague's change must come between aiming and pressing.
  const { x, y } = (await accept.boundingBox())!
  // The record is changed first and announced afterwards, so that the page is told of the new
  // status.
  first.status = 'cancelled'
  announce(backend, 'store:order-updated', first)
  await expect(rows.first()).toContainText(`#${last.invoice_number}`)
  await page.mouse.click(x + 10, y + 10)
  await page.waitForTimeout(500)
  expect(backend.calls(STEP)).toEqual([])
  // The same point works a moment later, now for the order that the user can see there.
  await page.mouse.click(x + 10, y + 10)
  await expect.poll(() => last.status).toBe('confirmed')
})

test('a press on a room that has just moved up stakes nothing in it', async ({ page, backend }) => {
  // Creates rooms by request, since their owners have no page of their own in this test.
  const open = (token: string, bet_amount: number) =>
    page.request.post('/api/caida/create', {
      headers: { authorization: `Bearer token-${token}` },
      data: { mode: 'fires', bet_amount, visibility: 'public' },
    })
  await open('valeria', 10)
  await open('maria', 1)
  await signInAs(page, 'luis')
  await page.goto('/caida/lobby')
  const rooms = page.getByRole('list', { name: 'Salas de Caída' }).getByRole('listitem')
  const [first, second] = [await rooms.nth(0).innerText(), await rooms.nth(1).innerText()]
  const { x, y } = (await rooms.first().boundingBox())!
  const { world } = backend
  // Finds the room by its code in the text of the first row, so the test needn't know how the
  // lobby sorts. Nothing is announced here; the next line waits until the list has changed.
  world.rooms = world.rooms.filter(({ code }) => !first.includes(code))
  // Compares rendered text with rendered text, because `second` was read with innerText, too.
  await expect(rooms.first()).toHaveText(second, { useInnerText: true })
  await page.mouse.click(x + 90, y + 60)
  await page.waitForTimeout(500)
  expect(backend.calls('POST /api/caida/join')).toEqual([])
  await page.mouse.click(x + 90, y + 60)
  await expect.poll(() => backend.calls('POST /api/caida/join')).toHaveLength(1)
})

test('after one order was accepted, another one elsewhere can be accepted at once', async ({
  page,
  backend,
}) => {
  const orders = [1, 2, 3].map(() => orderBread(backend))
  await signInAs(page, 'luis')
  await page.goto(DESK)
  const rows = page.getByRole('table', { name: 'Pedidos activos' }).locator('tbody tr')
  await expect(rows.first()).toContainText(`#${orders[2]!.invoice_number}`)
  // The place of the second row, measured before the rows move. It shows orders[1] now, and
  // orders[0] once orders[2] has left the table.
  const { x, y } = (await button(rows.nth(1), 'Aceptar').boundingBox())!
  await page.waitForTimeout(3500)
  backend.failNext({ call: STEP, delay: 300 })
  await button(rows.first(), 'Aceptar').click()
  await expect(rows.first()).toContainText(`#${orders[1]!.invoice_number}`)
  await page.mouse.click(x + 10, y + 10)
  await expect.poll(() => orders[0]!.status).toBe('confirmed')
  // Confirms that the press went by what was visible at that place, not by the order that was
  // there when it was measured.
  expect(orders[1]!.status).toBe('pending')
})

test('quick presses of the same button count each time', async ({ page }) => {
  await signInAs(page, 'maria')
  await page.goto('/store/la-espiga')
  const add = button(page, 'Agregar Pan de jamón')
  await add.click({ trial: true })
  const { x, y } = (await add.boundingBox())!
  // The delay is the time between button down and up. Five quick presses must give exactly five
  // pieces.
  for (let press = 0; press < 5; press++) await page.mouse.click(x + 10, y + 10, { delay: 40 })
  await expect(button(page, 'Abrir carrito (5)')).toBeVisible()
})

test("an Enter that is held down opens a product's options, but does not add it", async ({
  page,
}) => {
  await signInAs(page, 'sofia')
  await page.goto('/store/la-espiga/pos')
  // The keys go to the page without a field being clicked, so typing must wait until the till has
  // loaded.
  await page.getByText(/^Caja (abierta|cerrada)/).waitFor()
  await page.keyboard.type('criollo')
  await page.keyboard.down('Enter')
  const add = button(page, 'Agregar al carrito')
  await expect(add).toBeFocused()
  // Another "down" without an "up" between them is sent as a repeated key, as from a keyboard
  // whose key is held.
  for (let repeat = 0; repeat < 5; repeat++) await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  await expect(add).toBeFocused()
  // Only a new press adds the product, which closes the dialog.
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('stakes on a roulette board count as quickly as they are placed', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/roulette/lobby')
  await button(page, /^Jugar Solo/).click()
  await button(page, '¡Jugar!').click()
  const field = page.getByRole('group', { name: 'Tablero' }).getByRole('button', { name: /^17/ })
  await field.click({ trial: true })
  const { x, y, width } = (await field.boundingBox())!
  // Three stakes on the same field and one on its right neighbour, a field's width away.
  for (const offset of [0, 0, 0, width]) {
    await page.mouse.click(x + width / 2 + offset, y + 10)
    await page.waitForTimeout(200)
  }
  const room = backend.world.rooms.at(-1) as StoredRoulette
  // A function, so that each poll counts the calls anew.
  const laid = () => backend.calls(`POST /api/roulette/session/${room.code}/bet`).length
  await expect.poll(laid).toBe(4)
})
