/*
 * Plays through a raffle's room in the browser, from picking and paying for numbers to the host's
 * decisions, the draw and the cancellation. The back end's state lives in the test's own process,
 * so a test acts for other people by calling the raffle functions directly, and then reads the
 * result from that state or from the page. Failures are ordered with `failNext` before the step
 * that meets them, and recorded calls show that nothing was sent twice. Time has two sides:
 * `page.clock` moves the page's clock, `keepTime` the back end's.
 */
import { readFile } from 'node:fs/promises'
import type { Page, Route } from '@playwright/test'
import { cancel, draw, keepTime } from '../backend/raffles/ending.ts'
import { purchase, reserve } from '../backend/raffles/sales.ts'
import { RAFFLE_CODES, seededRaffle, soldToCrowd } from '../backend/raffles/seed.ts'
import { raffleIn } from '../backend/raffles/state.ts'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import { userIn } from '../backend/server/users.ts'
import { comeBackTo, button, expect, passTimeUntil, putAway, signInAs, test } from './app.ts'

const { pot, moto, company, coins } = RAFFLE_CODES
const API = '/api/raffles/v2'

const cell = (page: Page, idx: number) => page.locator(`[data-idx="${idx}"]`)
const dialog = (page: Page) => page.getByRole('dialog')
const fires = ({ world }: Backend, name: PersonName) =>
  userIn(world, PEOPLE[name].id)!.fires_balance
/**
 * A free number has no ticket, so `undefined` means free in all the checks below.
 */
const stateOf = ({ world }: Backend, code: string, idx: number) =>
  raffleIn(world, code).tickets.get(idx)?.state

/**
 * Looks up the raffle and the user at each call, so every step works on the current state.
 */
const claim = (backend: Backend, name: PersonName, code: string, idx: number) => ({
  backend,
  raffle: raffleIn(backend.world, code),
  user: userIn(backend.world, PEOPLE[name].id)!,
  idx,
})
/**
 * Buys without the page or a request, as another person's purchase would appear to the room.
 */
function buyAs(...wish: Parameters<typeof claim>) {
  reserve(claim(...wish))
  purchase(claim(...wish), { paymentMethod: 'fires' })
}

/** Opens a room, and waits until the back end has confirmed it. */
async function enter(page: Page, name: PersonName, code: string) {
  await signInAs(page, name)
  // The listeners are attached before the page opens, as the confirming frame could otherwise
  // arrive unheard. A payload can also be a buffer, hence the `String`.
  const joined = new Promise<void>((resolve) =>
    page.on('websocket', (socket) =>
      socket.on('framereceived', ({ payload }) => {
        if (String(payload).includes('raffle:state_update')) resolve()
      }),
    ),
  )
  await page.goto(`/raffles/${code}`)
  await joined
  await expect(cell(page, 1)).toBeVisible()
}

/**
 * Clicks add to what is already picked, so numbers left from an earlier visit are reserved along
 * with these.
 */
async function reserveNumbers(page: Page, ...numbers: number[]) {
  for (const idx of numbers) await cell(page, idx).click()
  await button(page, 'Comprar').click()
}

test.describe('buying with Fires', () => {
  test('pays for the numbers that could be reserved, once', async ({ page, backend }) => {
    await page.clock.install()
    await enter(page, 'maria', pot)
    // Each number costs 50: four make 200. Luis takes 5 and the answer for 13 gets lost, so 3 and
    // 9 remain for 100.
    for (const idx of [3, 5, 9, 13]) await cell(page, idx).click()
    await expect(page.getByText('Total: 200 🔥')).toBeVisible()
    reserve(claim(backend, 'luis', pot, 5))
    backend.failNext({ call: `POST ${API}/${pot}/numbers/13/reserve`, losesAnswer: true })
    await button(page, 'Comprar').dblclick()
    await expect(page.getByText('No se pudieron reservar 2 números: 5, 13')).toBeVisible()
    await expect(dialog(page)).toContainText(/seleccionados:3, 9Cantidad.*Total a pagar:100 🔥/)
    // The page cannot know whether 13 was reserved. It counts it as failed, so it must also leave
    // it free at the back end.
    expect(stateOf(backend, pot, 13)).toBeUndefined()

    backend.failNext({ call: `POST ${API}/${pot}/numbers/3/purchase`, losesAnswer: true })
    await button(page, 'Confirmar Compra').dblclick()
    // This notice waits for those of the reservation.
    await expect(page.getByText('¡Compra realizada exitosamente!')).toBeVisible({ timeout: 20_000 })
    await expect(cell(page, 9)).toHaveAccessibleName('9, tuyo')
    // One call reserved the number and one paid for it. Neither the double click nor the lost
    // answer may cause a second payment. The balance agrees: 500 less 100 is 400.
    expect(backend.calls(`POST ${API}/${pot}/numbers/3/`)).toHaveLength(2)
    expect(fires(backend, 'maria')).toBe(400)

    // Nine numbers cost 450, and 400 are left, so 50 are missing.
    await reserveNumbers(page, 15, 19, 23, 25, 29, 33, 35, 39, 43)
    await expect(dialog(page)).toContainText('Necesitas 50,00 fuegos más')
    await expect(button(page, 'Confirmar Compra')).toBeDisabled()
    await button(page, 'Comprar Fuegos').click()
    const buying = page.getByRole('dialog', { name: 'Comprar Fuegos' })
    await buying.getByLabel('Cantidad de Fuegos').fill('700')
    await buying.getByLabel('Referencia Bancaria').fill('004512')
    // The phone drops the page while the transfer is made in the bank's application.
    await page.reload()
    const reservations = () => backend.calls(`POST ${API}/${pot}/numbers/15/reserve`).length
    // The second reservation comes from the reloaded page, which takes up its numbers again
    // without a click. The third follows as time passes.
    await expect.poll(reservations).toBe(2)
    await page.clock.fastForward('02:10')
    await expect.poll(reservations, 'they are kept for as long as it takes').toBe(3)
    await buying.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await expect(buying).toBeHidden()
    await expect(dialog(page), 'the numbers wait meanwhile').toContainText('15, 19, 23')
  })

  test('that stops halfway pays nothing twice and leaves no number blocked', async ({
    page,
    backend,
  }) => {
    await enter(page, 'maria', pot)
    await reserveNumbers(page, 3, 5, 9, 13)
    const call = `POST ${API}/${pot}/numbers`
    // The payment for 5 goes through, but its answer is lost and the network stays away until
    // `restoreNetwork`. So the page cannot find out at once.
    backend.failNext({ call: `${call}/5/purchase`, losesAnswer: true, thenAwayFor: Infinity })
    await button(page, 'Confirmar Compra').click()
    await expect(dialog(page)).toContainText('No llegó la respuesta')
    backend.restoreNetwork()

    const body = { message: 'Validation error', errors: ['Prueba más tarde'] }
    backend.failNext({ call: `${call}/9/purchase`, status: 400, body })
    await button(page, 'Confirmar Compra').click()
    await expect(page.getByText('Prueba más tarde')).toBeVisible()
    await expect(dialog(page)).toContainText(/registrados: 3, 5.*Total a pagar:100 🔥/)
    // After the return the page learned that 5 was paid, and went on with 9 without sending the
    // payment again.
    expect(backend.calls(`${call}/5/purchase`)).toHaveLength(1)

    // The failed release of 9 must not keep 13 from being released.
    backend.failNext({ call: `${call}/9/release`, status: 409 })
    await button(page, 'Cancelar').click()
    await expect.poll(() => stateOf(backend, pot, 13)).toBeUndefined()
    // Number 3 is paid for, so cancelling must not try to give it back.
    expect(backend.calls(`${call}/3/release`)).toEqual([])
    expect(fires(backend, 'maria')).toBe(400)
  })

  test('goes on without a number that was taken after its reservation expired', async ({
    page,
    backend,
  }) => {
    await enter(page, 'maria', pot)
    await reserveNumbers(page, 3, 5, 9)
    await expect(dialog(page)).toBeVisible()
    // The 400 seconds exceed the five minutes for which a number is reserved. Maria's reservations
    // have therefore lapsed at the back end, and Luis can take 3.
    keepTime(backend, Date.now() + 400_000)
    buyAs(backend, 'luis', pot, 3)
    await expect(dialog(page)).toContainText(/otra persona tomó: 3.*Total a pagar:100 🔥/)
    await button(page, 'Confirmar Compra').click()
    await expect(cell(page, 9)).toHaveAccessibleName('9, tuyo')
    // Only 5 and 9 were paid for: 500 less 100.
    expect(fires(backend, 'maria')).toBe(400)
  })

  test('frees its numbers if the page is left, but not during a payment', async ({
    page,
    backend,
  }) => {
    await enter(page, 'maria', pot)
    await cell(page, 3).click()
    await page.getByRole('navigation').getByRole('link', { name: 'Perfil' }).click()
    // The room has to be gone before the way back, or the next clicks could hit the old board.
    await expect(cell(page, 1)).toBeHidden()
    await page.goBack()
    await reserveNumbers(page, 5)
    await expect(dialog(page), 'what was picked before is still picked').toContainText('3, 5')
    await page.goForward()
    // Leaving by the browser's history has to free both numbers, and that takes requests of its
    // own, hence the poll.
    await expect
      .poll(() => [3, 5].map((idx) => stateOf(backend, pot, idx)))
      .toEqual([undefined, undefined])

    await page.goBack()
    await reserveNumbers(page, 9, 13)
    // The request for 9 is caught and left without an answer, so the payment is surely under way
    // when the page is left.
    const held = new Promise<Route>((resolve) => void page.route('**/9/purchase', resolve))
    await button(page, 'Confirmar Compra').click()
    const payment = await held
    await page.goForward()
    await expect(cell(page, 1)).toBeHidden()
    await payment.continue()
    // The payment goes on after the room has closed, up to its last number. Releasing 9 in between
    // could have given away a number that was being paid for.
    await expect.poll(() => stateOf(backend, pot, 13)).toBe('sold')
    expect(backend.calls(`POST ${API}/${pot}/numbers/9/release`)).toEqual([])
  })

  test('that is cancelled without signal frees its numbers once that is back', async ({
    page,
    backend,
  }) => {
    await enter(page, 'maria', pot)
    await reserveNumbers(page, 3, 5)
    await expect(dialog(page)).toBeVisible()
    await page.context().setOffline(true)
    backend.dropConnections(PEOPLE.maria.id)
    // Waits for the release of 5, the last one, to fail before the signal returns. Otherwise a
    // release could still succeed at the first attempt, and the repetition would go untested.
    const lastRelease = page.waitForEvent('requestfailed', (call) =>
      call.url().endsWith('/5/release'),
    )
    await button(page, 'Cancelar').click()
    await lastRelease
    await page.context().setOffline(false)
    await expect.poll(() => stateOf(backend, pot, 5), { timeout: 20_000 }).toBeUndefined()
    expect(stateOf(backend, pot, 3)).toBeUndefined()
  })
})

test('a prize raffle is paid by bank, and its host decides beside the board', async ({
  page,
  browser,
  backend,
}) => {
  // With the clipboard refused, the page has to copy through a text field. The listener puts that
  // field's content on the body, where the test can read it.
  await page.addInitScript(() => {
    navigator.clipboard.writeText = () => Promise.reject(new Error('refused'))
    document.addEventListener('copy', ({ target }) => {
      document.body.dataset.copied = (target as HTMLTextAreaElement).value
    })
  })
  await enter(page, 'maria', company)
  await reserveNumbers(page, 3, 5)
  await page.getByLabel('Nombre Completo').fill('María Pérez')
  // Document, telephone and reference are typed untidily on purpose. The host later sees
  // +584141234567 for the telephone and AB123 for the reference.
  await page.getByLabel('Cédula').fill('v-12.345.678')
  await page.getByLabel('Teléfono').fill('0414-1234567')
  await button(page, 'Continuar').click()
  await expect(dialog(page), 'the next step is read from its start').toBeFocused()
  await expect(dialog(page)).toContainText(/Total a pagar:\$\s?0,90 · Bs/)
  await expect(page.getByLabel(/^Fuegos/)).toHaveAccessibleName(/90 🔥.*Tu saldo: 500,00 🔥/)
  // The balance falls behind the page's back, so the page still offers the payment and the back
  // end refuses it. The price is 90, so 30 are missing.
  userIn(backend.world, PEOPLE.maria.id)!.fires_balance = 60
  await page.getByLabel(/^Fuegos/).check()
  await button(page, 'Enviar Solicitud').click()
  await expect(page.getByText('No tienes suficiente saldo')).toBeVisible()
  await expect(dialog(page)).toContainText('Necesitas 30,00 fuegos más')
  await expect(button(page, 'Enviar Solicitud')).toBeDisabled()
  // A refused payment must leave the reservation in place, because the buyer goes on to pay by
  // bank.
  expect(stateOf(backend, company, 3)).toBe('reserved')
  await button(page, 'Copiar Cuenta').click()
  await expect(page.getByText('Cuenta copiada')).toBeVisible()
  await expect(page.locator('body')).toHaveAttribute('data-copied', '0134-0000-00-0000001234')
  await page.getByRole('radio', { name: 'Pago Móvil' }).check()
  // A different way of paying is not enough: the form stays closed until its payment data are
  // given.
  await expect(button(page, 'Enviar Solicitud')).toBeDisabled()
  await page.getByLabel('Número de Referencia').fill('ab 123')
  await dialog(page).locator('[type=file]').setInputFiles('backend/uploads/regalo.webp')

  // A new page from the browser has its own storage, so Luis is signed in beside Maria. At this
  // width the requests stand next to the board.
  const host = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  await enter(host, 'luis', company)
  await button(host, 'Participantes (2)').click()
  const requests = host.getByRole('complementary', { name: 'Solicitudes de Compra' })
  await expect(requests.getByRole('listitem')).toHaveCount(2)

  // The answer for the second of two numbers is lost. The host must still see one request with
  // both, and the buyer's dialog must close.
  backend.failNext({ call: `POST ${API}/${company}/numbers/5/purchase`, losesAnswer: true })
  await button(page, 'Enviar Solicitud').click()
  await expect(dialog(page)).toBeHidden()

  const marias = requests.getByRole('listitem').filter({ hasText: 'María' })
  await expect(marias).toContainText('Números: 3, 5Teléfono: +584141234567Referencia: AB123')
  await expect(marias).toContainText('· $0,90 · Cédula')
  await button(marias, 'Ver detalles').click()
  await expect(host.getByAltText('Comprobante de pago')).toBeVisible()
  await host.keyboard.press('Escape')
  await expect(button(host, 'Mensajes (1)')).toBeVisible()
  await button(marias, 'Aprobar').click()
  await expect(cell(page, 5)).toHaveAccessibleName('5, tuyo')
  // The count in the button's name has gone, as Maria's request was the one that waited.
  await expect(button(host, 'Mensajes'), 'nothing waits any more').toBeVisible()

  await button(requests, 'Rechazar').first().click()
  await button(dialog(host), 'Rechazar').click()
  await expect(requests.getByText('Rechazado')).toBeVisible()
  // Rejecting another buyer's request frees its number on Maria's board too, without a reload.
  await expect(cell(page, 18)).toHaveAttribute('data-look', 'free')
})

test('a request that the host has opened shows numbers that are still being added', async ({
  page,
  backend,
}) => {
  // Each number arrives as a purchase of its own. The same buyer and reference let the page join
  // them into one entry.
  const ask = (idx: number) => {
    reserve(claim(backend, 'maria', company, idx))
    purchase(claim(backend, 'maria', company, idx), {
      buyerName: 'María Pérez',
      buyerDocument: 'V12345678',
      buyerPhone: '04141234567',
      paymentMethod: 'mobile',
      paymentReference: '4711',
    })
  }
  ask(3)
  await page.clock.install()
  await enter(page, 'luis', company)
  // Two requests are there from the start, and Maria's is the third.
  await button(page, 'Participantes (3)').click()
  const request = dialog(page).getByRole('listitem').filter({ hasText: '4711' })
  await expect(request).toContainText('Números: 3')
  ask(5)
  await expect(request).toContainText('Números: 3, 5')
  // On a slow connection many numbers take minutes.
  await page.clock.setSystemTime(Date.now() + 120_000)
  ask(8)
  await expect(request).toContainText('Números: 3, 5, 8')
  // Sets the page's clock without running its timers. However far apart the purchases seem, 13
  // must join the entry that is already open.
  await page.clock.setSystemTime(Date.now() + 240_000)
  ask(13)
  await expect(request).toContainText('Números: 3, 5, 8, 13')

  const counts = () => backend.calls('GET /api/messages/unread-count').length
  const before = counts()
  await button(request, 'Aprobar').click()
  await page.keyboard.press('Escape')
  await expect(button(page, 'Mensajes')).toBeVisible()
  // Approving covers four numbers, each of which could set off a new reading of the count. At most
  // one may reach the back end.
  expect(counts() - before, 'reads for all its numbers').toBeLessThanOrEqual(1)
})

test('a buyer at the bank keeps the numbers, and typed data outlast a lost number and a dropped page', async ({
  page,
  backend,
}) => {
  // The first call made the reservation, so the renewals are the calls after it.
  const renewals = () => backend.calls(`POST ${API}/${company}/numbers/5/reserve`).length - 1
  const minutesPromised = () =>
    dialog(page).evaluate(({ textContent }) => {
      // Runs in the page and so uses its moved clock. The added day covers midnight: at 23:58 with
      // a promise until 00:03 the sum is -1380 - 55 + 1440, which gives 5.
      const [hours, minutes] = /hasta las (\d+):(\d+)/.exec(textContent)!.slice(1).map(Number)
      const now = new Date()
      return ((hours! - now.getHours()) * 60 + minutes! - now.getMinutes() + 1440) % 1440
    })
  await page.clock.install()
  await enter(page, 'maria', company)
  await reserveNumbers(page, 3, 5)
  await page.getByLabel('Nombre Completo').fill('María Pérez')
  await page.getByLabel('Cédula').fill('12345678')
  await page.getByLabel('Teléfono').fill('0414-1234567')
  await button(page, 'Continuar').click()
  await dialog(page).locator('[type=file]').setInputFiles('backend/uploads/regalo.webp')
  expect(await minutesPromised()).toBeLessThanOrEqual(5)
  await page.clock.fastForward('02:10')
  // After a little over two minutes the page has renewed once, and the promised time is close to
  // five minutes again.
  await expect.poll(renewals).toBe(1)
  await expect.poll(minutesPromised).toBeGreaterThanOrEqual(4)

  // The back end's time passes the end of the reservations while the page's clock stays, so Rosa
  // can take 3 from a buyer whose form is open.
  keepTime(backend, Date.now() + 400_000)
  reserve(claim(backend, 'rosa', company, 3))
  await expect(dialog(page)).toContainText('otra persona tomó: 3')
  await button(page, 'Atrás').click()
  await button(page, 'Cancelar').click()
  await expect.poll(() => stateOf(backend, company, 5)).toBeUndefined()
  // The buyer cancelled and starts again with another number. The personal data and the picture
  // are still there, so one click leads to the payment.
  await reserveNumbers(page, 9)
  await button(page, 'Continuar').click()
  await expect(dialog(page)).toContainText('regalo.webp')
  await page.getByLabel('Número de Referencia').fill('4711')
  // A new account also shows to a buyer who never leaves the page, as the payment may be made on
  // another phone.
  raffleIn(backend.world, company).prizeMeta!.bankingInfo!.accountNumber = '0102'
  // The account was changed by a plain assignment, which tells the page nothing. Rosa's
  // reservation is the event that makes it look again.
  reserve(claim(backend, 'rosa', company, 13))
  // The old account must come before the new one. The flag `s` lets the dots cross line breaks.
  const change = /cambió estos datos.*0134-0000-00-0000001234.*0102/s
  await expect(dialog(page)).toContainText(change)
  raffleIn(backend.world, company).prizeMeta!.bankingInfo!.accountNumber = '0134-0000-00-0000001234'
  reserve(claim(backend, 'rosa', company, 15))
  // Changed back, the account is news once more, and the notice names the two in the opposite
  // order.
  await expect(dialog(page)).toContainText(/cambió estos datos.*0102.*0134-0000-00-0000001234/s)
  raffleIn(backend.world, company).prizeMeta!.bankingInfo!.accountNumber = '0102'

  await page.reload()
  // The reload drops everything in memory, so the values must have been stored while they were
  // typed.
  await expect(page.getByLabel('Nombre Completo')).toHaveValue('María Pérez')
  await button(page, 'Continuar').click()
  await expect(page.getByLabel('Número de Referencia')).toHaveValue('4711')
  await expect(dialog(page)).toContainText('seleccionados:9')

  // Renewing has an end: after half an hour away the page says that it no longer holds the
  // numbers.
  await page.clock.fastForward('31:00')
  await expect(dialog(page)).toContainText('Ya no apartamos tus números')
  keepTime(backend, Date.now() + 400_000)
  // However late the buyer comes back, the form is there: the payment may have been made.
  await page.clock.fastForward('10:00')
  await page.reload()
  await button(page, 'Continuar').click()
  await expect(dialog(page)).toContainText('seleccionados:9')
  // The notice has to survive the reload as well, since the buyer may have paid to the old
  // account.
  await expect(dialog(page)).toContainText(change)
  await page.getByRole('radio', { name: 'Pago Móvil' }).check()
  // Escape asks first, and the answer is no.
  await page.keyboard.press('Escape')
  await button(page, 'Enviar Solicitud').click()
  await expect.poll(() => stateOf(backend, company, 9)).toBe('requested')
  // The page has to hear the answer, too.
  await expect(dialog(page)).toBeHidden()
  await page.reload()
  await reserveNumbers(page, 5)
  // Once a request has been sent, the stored data are cleared and the next purchase starts with an
  // empty form.
  await expect(page.getByLabel('Nombre Completo')).toHaveValue('')

  // The payment's data are also cleared if the phone drops the page before the answer.
  await page.getByLabel('Nombre Completo').fill('María Pérez')
  await page.getByLabel('Cédula').fill('12345678')
  await page.getByLabel('Teléfono').fill('0414-1234567')
  await button(page, 'Continuar').click()
  await page.getByRole('radio', { name: 'Efectivo' }).check()
  backend.failNext({
    call: `POST ${API}/${company}/numbers/5/purchase`,
    losesAnswer: true,
    thenAwayFor: Infinity,
  })
  await button(page, 'Enviar Solicitud').click()
  await expect(dialog(page)).toContainText('No llegó la respuesta')
  backend.restoreNetwork()
  await page.reload()
  // The purchase reached the back end although its answer did not. The reloaded page finds the
  // waiting request and does not offer the form again.
  await expect(page.getByText('ya espera la aprobación')).toBeVisible()
  await reserveNumbers(page, 8)
  await expect(page.getByLabel('Nombre Completo')).toHaveValue('')
})

test('a buyer who is still paying when a raffle ends is told so, and whom to ask for the money', async ({
  page,
  backend,
}) => {
  const { world } = backend
  await enter(page, 'maria', pot)
  await reserveNumbers(page, 3, 5)
  await expect(dialog(page)).toBeVisible()
  // Draws while the buyer's dialog is open. A pot is paid in Fires here, so the dialog can say
  // that nothing was charged.
  draw(backend, raffleIn(world, pot))
  await expect(dialog(page)).toContainText(/terminó sin: 3, 5.*No se te cobró nada/)
  await expect(button(page, 'Confirmar Compra')).toBeDisabled()

  // Installed before the second room is opened, so that this page runs on the controlled clock
  // from its start.
  await page.clock.install()
  await page.goto(`/raffles/${moto}`)
  await reserveNumbers(page, 3)
  await expect(dialog(page)).toBeVisible()
  await putAway(page)
  cancel(backend, raffleIn(world, moto), 'El organizador la canceló.')
  const advice =
    'No pagues. Si ya pagaste fuera de la aplicación, pide la devolución a Luis Gil, 0414'
  await expect(dialog(page)).toContainText(advice)
  const call = { user_id: PEOPLE.maria.id, url: `/raffles/${moto}` }
  // The pushes are a list in the test's process and not on the page, so `toPass` repeats the
  // comparison until the entry is there.
  await expect(() => expect(world.pushes).toContainEqual(expect.objectContaining(call))).toPass()
  // Ten seconds later the advice must still stand: it concerns money and may not vanish like a
  // passing notice.
  await page.clock.runFor(10_000)
  await expect(dialog(page)).toContainText(advice)

  // The phone drops the page, and another buyer's number ends the raffle.
  await page.goto(`/raffles/${company}`)
  await reserveNumbers(page, 3, 5)
  await expect(dialog(page)).toBeVisible()
  // Leaves the room by loading another address, which drops the page as the phone would, with the
  // purchase unfinished.
  await page.goto('/faq')
  keepTime(backend, Date.now() + 400_000)
  reserve(claim(backend, 'rosa', company, 3))
  await page.goto(`/raffles/${company}`)
  await expect(dialog(page)).toContainText(/otra persona tomó: 3.*pide la devolución a/)
  // Meanwhile the host corrects the account's owner.
  await page.request.patch(`${API}/${company}`, {
    headers: { authorization: 'Bearer token-luis' },
    data: { prizeMeta: { bankingInfo: { accountHolder: 'Luisa Gil' } } },
  })
  await expect(dialog(page)).toContainText('pide la devolución a Luisa Gil')
  await page.goto('/faq')
  // Rosa's reservation becomes a sale and the open requests are emptied by hand, so that the draw
  // finds the raffle in a known state.
  const ended = raffleIn(world, company)
  ended.tickets.get(3)!.state = 'sold'
  ended.requests = []
  draw(backend, ended)
  await page.goto(`/raffles/${company}`)
  await expect(dialog(page)).toContainText(/terminó sin: 5, 3.*pide la devolución a/)
  // Cancelling makes the page forget the unfinished purchase. The board is awaited after the
  // reload, because a dialog is hidden on an empty page too.
  await button(page, 'Cancelar').click()
  await page.reload()
  await expect(cell(page, 3)).toBeVisible()
  await expect(dialog(page)).toBeHidden()
})

test('the room follows sales and the draw, and catches up after a lost connection', async ({
  page,
  backend,
}) => {
  await enter(page, 'maria', pot)
  await cell(page, 13).click()
  buyAs(backend, 'luis', pot, 3)
  await expect(page.getByText('Número 3 vendido')).toBeVisible()
  await expect(cell(page, 3)).toHaveAccessibleName('3, vendido')

  // A hidden page does not read the board again with each sale: thousands of numbers cost much
  // data.
  const show = (state: string) =>
    page.evaluate((value) => {
      // `configurable` lets the property be defined a second time, when the page becomes visible
      // again.
      Object.defineProperty(document, 'visibilityState', { value, configurable: true })
    }, state)
  const boards = () => backend.calls(`GET /api/raffles/v2/${pot}/numbers`).length
  await show('hidden')
  const before = boards()
  buyAs(backend, 'luis', pot, 4)
  // Nothing marks a request that does not happen, so the test gives it a second to appear and then
  // compares the counts.
  await page.waitForTimeout(1000)
  expect(boards()).toBe(before)
  await show('visible')
  await comeBackTo(page)
  await expect(cell(page, 4)).toHaveAccessibleName('4, vendido')

  backend.dropConnections(PEOPLE.maria.id)
  // This sale falls into the gap without a connection, so the page has to read the board anew
  // after connecting again.
  buyAs(backend, 'luis', pot, 5)
  await expect(cell(page, 5)).toHaveAccessibleName('5, vendido', { timeout: 15_000 })
  // Number 13, picked at the start, is still selected after all these updates.
  await expect(page.getByText('Total: 50 🔥')).toBeVisible()

  // Moves the back end three hours on, past the scheduled draw. The winner is already there when
  // the call returns.
  keepTime(backend, Date.now() + 3 * 3_600_000)
  const [winner] = raffleIn(backend.world, pot).winners
  // Down at the board only this notice names the winner, so it comes before all others.
  await expect(page.getByText(/^Ganador: |FELICIDADES/)).toBeVisible()
  // The short timeout matters: with a longer one the check could also pass after a notice had come
  // and gone.
  await expect(page.getByText('El sorteo programado está en curso')).toHaveCount(0, {
    timeout: 500,
  })
  await expect(page.getByText(`Número #${winner!.winningNumber}`)).toBeVisible()
  await expect(button(page, 'Comprar')).toBeHidden()
})

test('the winner of a pot is congratulated, whatever name the draw shows', async ({
  page,
  backend,
}) => {
  const raffle = raffleIn(backend.world, pot)
  // With all other tickets removed, Maria's number is certain to win.
  raffle.tickets.clear()
  buyAs(backend, 'maria', pot, 3)
  await enter(page, 'maria', pot)
  // The name changes after the page has loaded. The winner must therefore be recognised by
  // something other than the name that is shown.
  userIn(backend.world, PEOPLE.maria.id)!.display_name = 'La Morocha'
  draw(backend, raffle)
  await expect(page.getByText('¡Has ganado la rifa!').first()).toBeVisible()
})

test('the winner of a later place is congratulated, too', async ({ page, backend }) => {
  const raffle = raffleIn(backend.world, moto)
  // Every number wins, so hers is hardly ever the first.
  raffle.prizeMeta!.winnersCount = raffle.numbersRange
  await enter(page, 'maria', moto)
  draw(backend, raffle)
  await expect(page.getByText('¡FELICIDADES!')).toBeVisible()
})

test('a number sold by hand shows its owner to the host, before and after the draw', async ({
  page,
  backend,
}) => {
  const raffle = raffleIn(backend.world, moto)
  raffle.tickets.clear()
  // The host reserves and buys under his own account but enters the other person's name, which is
  // how a sale by hand looks in the data.
  reserve(claim(backend, 'luis', moto, 3))
  purchase(claim(backend, 'luis', moto, 3), {
    buyerName: 'Ana Sosa',
    buyerDocument: 'V12345678',
    buyerPhone: '04141234567',
    paymentMethod: 'cash',
  })
  await enter(page, 'luis', moto)
  await button(page, 'Participantes (1)').click()
  await expect(dialog(page).getByRole('listitem')).toContainText(/Luis Gil.*A nombre de Ana Sosa/)
  await button(dialog(page), 'Aprobar').click()
  await expect(dialog(page).getByText('Aprobado')).toBeVisible()
  await page.keyboard.press('Escape')
  draw(backend, raffle)
  await expect(page.getByText('Salió el número 3, de Ana S.').first()).toBeVisible()
  // The winning ticket belongs to the host's account, yet he did not win. The draw's notice was
  // seen first, so this check does not come too early.
  await expect(page.getByText('FELICIDADES')).toBeHidden()
})

test('a buyer who pays by bank shortly before the draw is warned', async ({ page, backend }) => {
  const raffle = raffleIn(backend.world, moto)
  // Sets the draw relative to the present by a direct change to the raffle, which the page sees
  // when it loads.
  const drawsIn = (minutes: number) => {
    raffle.scheduledDrawAt = new Date(Date.now() + minutes * 60_000).toISOString()
  }
  const warning = dialog(page).getByText(
    /^El sorteo es a las \d\d:\d\d: envía tu solicitud antes, o no participas\.$/,
  )
  drawsIn(40)
  await enter(page, 'maria', moto)
  await reserveNumbers(page, 3)
  await expect(dialog(page)).toContainText('Apartamos tus números hasta')
  await expect(warning).toBeHidden()
  // Three minutes are less than the five of a reservation. A promise to hold the numbers longer
  // than the raffle lasts would mislead, so the warning takes its place.
  drawsIn(3)
  await page.reload()
  await expect(warning).toBeVisible()
  await expect(dialog(page)).not.toContainText('Apartamos tus números hasta')
})

test('only a missing raffle is "no encontrada", and a failed refresh keeps the page', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  await signInAs(page, 'maria')
  await page.goto('/raffles/000000')
  await expect(page.getByText('Rifa no encontrada')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Volver a Perfil' })).toBeVisible()

  const numbers = { call: `GET ${API}/${pot}/numbers`, status: 500, times: Infinity }
  // Aborts the requests in the browser, which looks like a lost network. It must not be reported
  // as a missing raffle, unlike the unknown code above.
  await page.route(`**${API}/${pot}/numbers`, (route) => route.abort())
  await page.goto(`/raffles/${pot}`)
  await passTimeUntil(page, page.getByText('No pudimos cargar la rifa'))
  await page.unrouteAll()
  await button(page, 'Reintentar').click()
  await cell(page, 3).click()

  // Now the board's request fails with a status each time. The dropped connection makes the page
  // refresh, and the selection must outlast the failure.
  backend.failNext(numbers)
  backend.dropConnections(PEOPLE.maria.id)
  await passTimeUntil(page, page.getByText('No se pudo actualizar'))
  await expect(cell(page, 3)).toHaveAttribute('aria-selected', 'true')
})

test.describe('the host', () => {
  // Playwright dismisses the browser's questions when no listener is there, so drawing and
  // cancelling would be answered with no.
  test.beforeEach(({ page }) => void page.on('dialog', (question) => void question.accept()))

  test('draws although the answer got lost, and can reach the winner', async ({
    page,
    backend,
  }) => {
    reserve(claim(backend, 'rosa', coins, 3))
    await enter(page, 'maria', coins)
    backend.failNext({ call: `POST ${API}/${coins}/draw-winner`, losesAnswer: true })
    // Waits from before the click, as the question appears during it. The listener above accepts
    // it, and its text can still be read afterwards.
    const question = page.waitForEvent('dialog')
    await button(page, 'Elegir Ganador').click()
    expect((await question).message()).toContain('pagando ahora: 1 número')
    // The draw took place although its answer was lost, so the page has to find that out and
    // report success, not an error.
    await expect(page.getByText('¡Ganador elegido exitosamente! 🎉')).toBeVisible()
    await page.getByTitle('Ver datos de contacto').click()
    const [winner] = raffleIn(backend.world, coins).winners
    await expect(dialog(page)).toContainText(`${winner!.username}@example.com`)
  })

  test('keeps typed payment data during a sale, then cancels with refunds', async ({
    page,
    backend,
  }) => {
    await enter(page, 'luis', moto)
    await button(page, 'Datos de pago del anfitrión').click()
    await page.getByLabel('Nombre del titular').fill(' Luisa Gil ')
    await page.getByLabel('Banco').selectOption('0156')
    reserve(claim(backend, 'rosa', moto, 3))
    // Proves that the sale has reached this page while the form is open. Without this wait the
    // form might be saved before the update that could overwrite it.
    await expect(cell(page, 3)).toHaveAttribute('data-look', 'reserved')
    await button(page, 'Guardar cambios').click()
    await expect(dialog(page)).toBeHidden()
    // The spaces around the typed name are gone, and the bank chosen by its code is stored by its
    // name.
    expect(raffleIn(backend.world, moto).prizeMeta?.bankingInfo).toMatchObject({
      accountHolder: 'Luisa Gil',
      bankName: '100% Banco',
    })

    await button(page, 'Cancelar Rifa').click()
    await expect(page.getByText('Los Fuegos pagados aquí fueron devueltos')).toBeVisible()
    await expect(page).toHaveURL('/raffles', { timeout: 15_000 })
    // Maria had 500 and gets back the 15 that she had paid in this raffle.
    expect(fires(backend, 'maria')).toBe(515)
  })
})

test('a board of 10,000 numbers is one stop for the keyboard, and fits into a picture', async ({
  page,
  backend,
}) => {
  const tickets = new Map(soldToCrowd(10_000, 1))
  const fields = { numbersRange: 10_000, entryPriceFire: 1, tickets }
  backend.world.raffles.push(seededRaffle('100000', 'Gran Rifa', 'luis', fields))
  await enter(page, 'maria', '100000')
  await button(page, 'Descargar tablero JPG').focus()
  // One Tab leads from the button to the board, End to number 10,000, the arrow to 9999, and Enter
  // picks it. If each number were a stop of its own, the keys would end elsewhere.
  for (const key of ['Tab', 'End', 'ArrowLeft', 'Enter']) await page.keyboard.press(key)
  await expect(cell(page, 9999)).toBeInViewport()
  await expect(cell(page, 9999)).toHaveAttribute('aria-selected', 'true')
  // The board holds 10,000 numbers but may keep just a part of them in the document, those around
  // the visible area.
  expect(await page.getByRole('option').count()).toBeLessThan(400)

  // Listens before the click, so that a quick download is not missed.
  const saving = page.waitForEvent('download')
  await button(page, 'Descargar tablero JPG').click()
  const file = await saving
  expect(file.suggestedFilename()).toBe('gran-rifa-tablero.jpg')
  const sides = await page.evaluate(
    async (base64) => {
      // The picture is decoded in the page, because the browser can tell its size. Base64 carries
      // the file there, as arguments must be serialisable.
      const image = Object.assign(new Image(), { src: `data:image/jpeg;base64,${base64}` })
      await image.decode()
      return [image.width, image.height]
    },
    await readFile(await file.path(), 'base64'),
  )
  // Neither side may exceed 4000 pixels, and both must exceed 3000, so the picture is neither too
  // large nor shrunk beyond use.
  expect(Math.max(...sides)).toBeLessThanOrEqual(4000)
  expect(Math.min(...sides)).toBeGreaterThan(3000)
})
