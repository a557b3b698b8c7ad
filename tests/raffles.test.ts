/*
 * Drives the raffle pages in a browser and checks both what a person sees and what the backend
 * recorded. A test arranges its case by changing `backend.world` or by ordering a failure with
 * `failNext`, acts through the page, and then compares the page with `world` and `backend.calls`.
 * The first group runs signed in as Maria and covers the wizard, the lobby, cancelling and her own
 * raffles. The other tests open shared links as a visitor who has not signed in. A failure has to
 * be ordered before the click or visit that should meet it.
 */
import type { Page } from '@playwright/test'
import { draw } from '../backend/raffles/ending.ts'
import { RAFFLE_CODES, seededRaffle } from '../backend/raffles/seed.ts'
import { raffleIn } from '../backend/raffles/state.ts'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE } from '../backend/server/people.ts'
import { button, expect, passTimeUntil, signInAs, test } from './app.ts'
import { signIn } from './signInSteps.ts'

const RAFFLES = '/api/raffles/v2'
const CREATION = `POST ${RAFFLES}`

const cardOf = (page: Page, name: string) => page.getByRole('article').filter({ hasText: name })
/**
 * The result is the backend's own user, so writing to a field sets what the next request sees. It
 * is looked up anew at each call, which lets a balance be read again after a payment.
 */
const maria = ({ world }: Backend) => world.users.find(({ id }) => id === PEOPLE.maria.id)!

/**
 * Takes the steps the wizard should reach: `goOn(page, 3, 4)` starts on step 2 and clicks twice.
 * Waiting for the text of each step keeps the next click from landing on the step before.
 */
async function goOn(page: Page, ...steps: number[]) {
  for (const step of steps) {
    await button(page, 'Siguiente').click()
    await expect(page.getByText(`Paso ${step} de 5`)).toBeVisible()
  }
}

/**
 * A picture of noise, which can't be compressed: like a phone's photo it is above the limit of 5
 * MB.
 */
async function largePhoto(page: Page) {
  const dataUrl = await page.evaluate(() => {
    // 2000 × 1000 pixels of 4 bytes are 8,000,000 bytes of noise, against a limit of 5 × 2^20 =
    // 5,242,880.
    const canvas = Object.assign(document.createElement('canvas'), { width: 2000, height: 1000 })
    const pixels = new ImageData(canvas.width, canvas.height)
    // The array rounds and clamps what it is given, so even 255.9 is stored as 255.
    for (let at = 0; at < pixels.data.length; at++) pixels.data[at] = Math.random() * 256
    canvas.getContext('2d')!.putImageData(pixels, 0, 0)
    // The default format is PNG, which is lossless. A lossy one could shrink the noise below the
    // limit.
    return canvas.toDataURL()
  })
  const buffer = Buffer.from(dataUrl.split(',')[1]!, 'base64')
  // Stops here if the picture came out too small, as the upload would then pass without testing
  // the limit.
  expect(buffer.length).toBeGreaterThan(5 * 2 ** 20)
  return { name: 'moto.png', mimeType: 'image/png', buffer }
}

test.describe('signed in', () => {
  test.beforeEach(({ page }) => signInAs(page, 'maria'))

  test('a host sets up a prize raffle with a photo, and pays once although the answer got lost', async ({
    page,
    backend,
  }) => {
    // Making and redrawing the photo is heavy work.
    test.slow()
    maria(backend).fires_balance = 1000
    await page.goto('/raffles')
    await button(page, 'Crear Rifa').click()
    // The name is still empty, so this click must be refused and leave the wizard on its first
    // step.
    await button(page, 'Siguiente').click()
    await expect(page.getByText('Por favor ingresa un nombre válido')).toBeVisible()
    // She has a raffle of this name already.
    await page.getByLabel('Nombre de la Rifa').fill('Rifa de fin de año')
    await goOn(page, 2)
    await page.getByRole('dialog').getByText('🎁 Premio').click()
    await page.getByLabel('Descripción del Premio').fill('Una moto')
    await expect(page.getByText('no verán ningún precio')).toBeVisible()
    await page.getByLabel('Valor Estimado').fill('250')
    // Both amounts are rounded from the same exact price. At a rate of about 245 Bs, 6,13 is
    // $0,025, which shows as $0,03.
    await expect(page.getByText('Precio por número: $0,03 · Bs 6,13')).toBeVisible()
    await page.getByLabel('Seleccionar imagen del premio').setInputFiles(await largePhoto(page))
    await expect(page.getByText('✅ Imagen cargada')).toBeVisible()
    await page.getByLabel('Nombre del Titular').fill('María Pérez')
    await page.getByLabel('Banco *').selectOption('0134')
    await page.getByLabel('Número de Cuenta').fill('01340000000000001234')
    await page.getByLabel('Teléfono de Contacto').fill('0414-5550101')

    // The wizard is closed halfway. `goOn` below expects step 3 after one click, so it has to
    // reopen on step 2 with its fields still filled.
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toBeHidden()
    await button(page, 'Crear Rifa').click()
    await goOn(page, 3, 4)
    await page.getByRole('button', { name: 'Fecha Programada' }).click()
    await page.getByLabel('Fecha y Hora del Sorteo').fill('2099-12-31T20:00')
    await goOn(page, 5)
    await expect(page.getByText('se deducirán 300 fuegos de tu cuenta')).toBeVisible()

    // Limited to the dialog, because the page behind it has a button of the same name.
    const create = page.getByRole('dialog').getByRole('button', { name: 'Crear Rifa' })
    // The cost rises after the page has shown 300. The first click must charge nothing and show
    // 450; only the next one may pay.
    backend.world.raffleSettings.prizeModeCostFires = 450
    await create.click()
    await expect(page.getByText('El costo de creación cambió y no se cobró nada')).toBeVisible()
    await expect(page.getByText('se deducirán 450 fuegos de tu cuenta')).toBeVisible()

    // The backend carries out this creation, but the answer is lost and the network stays away
    // until `restoreNetwork`. The page can't know whether the host has paid.
    backend.failNext({ call: CREATION, losesAnswer: true, thenAwayFor: Infinity })
    await create.click()
    await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
    await expect(create).toBeDisabled()
    // While the outcome is open the host may look back, but not change the data that was already
    // sent.
    await button(page, 'Anterior').click()
    await expect(page.getByLabel('Fecha y Hora del Sorteo')).toBeDisabled()
    backend.restoreNetwork()
    // Tells the page at once that it is online, as a browser does when it reconnects.
    await page.evaluate(() => window.dispatchEvent(new Event('online')))

    // Only the answer was lost, so the raffle is in the world already and can be read before the
    // page has moved on.
    const created = backend.world.raffles.at(-1)!
    await expect(page).toHaveURL(`/raffles/${created.code}`)
    expect(backend.calls(CREATION)).toHaveLength(1)
    // 1000 − 450 = 550, which is one payment at the new cost.
    expect(maria(backend).fires_balance).toBe(550)
    // 20:00 was typed for a clock four hours behind UTC, so the stored time falls into the next
    // day and year. The bank was chosen by its code and is stored by name.
    expect(created).toMatchObject({
      scheduledDrawAt: '2100-01-01T00:00:00.000Z',
      prizeMeta: {
        prizeValue: 250,
        prizeImages: [expect.any(String)],
        bankingInfo: { bankName: 'Banesco Banco Universal' },
      },
    })
  })

  test('the wizard says what is missing or refused, and keeps the typed data', async ({
    page,
    backend,
  }) => {
    maria(backend).fires_balance = 300
    await page.goto('/raffles/my')
    await button(page, 'Nueva Rifa').click()
    await page.getByLabel('Nombre de la Rifa').fill('La gran rifa')
    // 5000 gets past this step in company mode, but it is above the 1000 allowed without that
    // mode. The second half of the test depends on this.
    await page.getByLabel('Cantidad de Números').fill('5000')
    await page.getByText('Modo Empresa').click()
    await page.getByLabel('Nombre de la Empresa').fill('Dulces María')
    await goOn(page, 2)
    await page.getByLabel('Descripción del Premio').fill('Una torta')
    // A relative path starts at the directory the tests are run from, not at this file.
    await page
      .getByLabel('Seleccionar imagen del premio')
      .setInputFiles('backend/uploads/panjamon.webp')
    // Typed before the promotion is switched on, so that it can be checked later that the number
    // was kept.
    await page.getByLabel('Número de Cuenta').fill('01340000000000001234')
    await page.getByText('Promoción (gratis)').click()
    await goOn(page, 3, 4, 5)
    await button(page, 'Crear Rifa').click()
    await expect(page.getByRole('dialog', { name: 'Fuegos insuficientes' })).toContainText('500,00')
    await button(page, 'Ahora no').click()
    expect(backend.calls(CREATION)).toHaveLength(0)

    // The host buys Fires, opens another page until they arrive, and the phone drops that one.
    await page.keyboard.press('Escape')
    await page.getByRole('link', { name: 'Lobby' }).click()
    await page.goBack()
    // The reload clears the page's memory, so the values below have to come from what was stored.
    await page.reload()
    await button(page, 'Nueva Rifa').click()
    await expect(page.getByLabel('Nombre de la Rifa')).toHaveValue('La gran rifa')
    await page.getByText('Modo Empresa').click()
    await expect(page.getByText('Máximo 1000 números')).toBeVisible()
    // A double click must count as one step, or the host would skip step 2 unseen.
    await button(page, 'Siguiente').dblclick()
    await expect(page.getByText('Paso 2 de 5')).toBeVisible()
    await expect(page.getByText('✅ Imagen cargada')).toBeVisible()
    // Switching the promotion off shows the bank fields again. It is switched back on afterwards,
    // as the holder and the bank were not filled in.
    await page.getByText('Promoción (gratis)').click()
    await expect(page.getByLabel('Número de Cuenta')).toHaveValue('01340000000000001234')
    await page.getByText('Promoción (gratis)').click()
    await goOn(page, 3, 4, 5)
    await button(page, 'Crear Rifa').click()
    // The 5000 from the first pass is refused at the end. The button stays enabled, so the host
    // can correct the number and try again.
    await expect(page.getByText('La cantidad de números debe estar entre 10 y 1000')).toBeVisible()
    await expect(button(page, 'Crear Rifa')).toBeEnabled()
  })

  test('the lobby pages, filters and searches, and its calendar opens a room', async ({
    page,
    backend,
  }) => {
    for (let n = 0; n < 30; n++) {
      backend.world.raffles.push(seededRaffle(String(100_000 + n), `Semanal ${n}`, 'luis', {}))
    }
    await page.goto('/raffles')
    await expect(page.getByRole('article').first()).toContainText('DESTACADA')
    await button(page, 'Siguiente').click()
    await expect(page.getByRole('article')).toHaveCount(10)
    // These fill only one page.
    await button(page, 'Filtros').click()
    // The lobby is on its second page at this moment. It has to return to the first, or the single
    // match would not show.
    await page.getByLabel('Modo').selectOption('coins')
    // A list given to `toHaveText` also fixes the number of cards, so one pattern means exactly
    // one card.
    await expect(page.getByRole('article')).toHaveText([/Rifa de fin de año/])

    await page.getByLabel('Modo').selectOption('')
    const search = page.getByPlaceholder('Buscar por nombre o código...')
    await search.fill('televisor')
    await expect(page.getByRole('article')).toHaveText([/Rifa del televisor/])
    // Added without the page knowing. Enter has to repeat the search although its text is
    // unchanged. The start is now, so the calendar shows this raffle without being turned to
    // another month.
    backend.world.raffles.push(
      seededRaffle('200000', 'Otro televisor', 'luis', { startsAt: new Date().toISOString() }),
    )
    await search.press('Enter')
    await expect(page.getByRole('article')).toHaveCount(2)

    // A private raffle must not turn up by its name, only by its full code.
    const hidden = seededRaffle('300000', 'Entre amigos', 'luis', { visibility: 'private' })
    backend.world.raffles.push(hidden)
    await search.fill('Entre amigos')
    await expect(page.getByText('No hay rifas disponibles')).toBeVisible()
    await search.fill('300000')
    await expect(page.getByRole('article')).toHaveText([/Entre amigos/])

    await search.fill('televisor')
    await button(page, 'Calendario').click()
    await page.getByRole('link', { name: 'Inicio: Otro televisor' }).click()
    await expect(page).toHaveURL('/raffles/200000')
    // Coming back from a room must restore the search text and its two matches.
    await page.goBack()
    await expect(search).toHaveValue('televisor')
    await expect(page.getByRole('article')).toHaveCount(2)
  })

  test('only the host can cancel from a card, after a question', async ({ page, backend }) => {
    await page.goto('/raffles')
    const own = cardOf(page, 'Rifa de fin de año')
    // Many cards are shown, but just the one for her own raffle has this button.
    await expect(button(page, 'Cancelar rifa')).toHaveCount(1)
    // The handler must be set before the click, because the question opens during it. `once` lets
    // each click get its own answer.
    page.once('dialog', (question) => question.dismiss())
    await own.getByTitle('Cancelar rifa').click()
    page.once('dialog', (question) => question.accept())
    await own.getByTitle('Cancelar rifa').click()
    await expect(page.getByText('Rifa cancelada y compradores reembolsados')).toBeVisible()
    await expect(own).toBeHidden()
    // Two clicks but one call: the declined question sent nothing.
    expect(backend.calls(`DELETE ${RAFFLES}`)).toHaveLength(1)

    await cardOf(page, 'Moto 0 km').click()
    await expect(page).toHaveURL(`/raffles/${RAFFLE_CODES.moto}`)
  })

  test('"Mis Rifas" can be read again after a failure, and sums up the raffles', async ({
    page,
    backend,
  }) => {
    // The page's clock is under control, so `passTimeUntil` can skip the pauses between attempts.
    await page.clock.install()
    const { tickets } = backend.world.raffles.find(({ code }) => code === RAFFLE_CODES.moto)!
    // Only the index and the payment are replaced in the copy, so number 999 keeps the buyer of
    // 417.
    const paidInFires = tickets.get(417)!
    // This number was paid in cash, so no Fires left her wallet for it.
    tickets.set(999, { ...paidInFires, idx: 999, paid: 0 })
    // More raffles than one page of the lobby holds.
    for (let n = 0; n < 24; n++) {
      const createdAt = new Date().toISOString()
      backend.world.raffles.push(seededRaffle(String(400_000 + n), 'Otra', 'luis', { createdAt }))
    }
    // After three failures the backend answers again, so the click on "Reintentar" can succeed.
    backend.failNext({ call: `GET ${RAFFLES}/user/my-raffles`, status: 500, times: 3 })
    await page.goto('/raffles/my')
    await passTimeUntil(page, page.getByText('Error al cargar rifas'))
    await button(page, 'Reintentar').click()
    await expect(page.getByRole('article')).toHaveText([/Moto 0 km/, /Rifa del televisor/])
    await expect(page.getByRole('definition')).toHaveText(['1', '1', '2', '3', '🔥 30,79', '🏆 0'])
    await page.getByRole('tab', { name: 'Creadas (1)' }).click()
    await button(page, 'Gestionar rifa').click()
    await expect(page).toHaveURL(`/raffles/${RAFFLE_CODES.coins}`)
  })
})

test('a shared link leads a visitor through the login into its raffle', async ({
  page,
  backend,
}) => {
  const room = `/raffles/${RAFFLE_CODES.company}`
  await page.goto(`/raffles/public/${RAFFLE_CODES.company}`)
  await expect(page.getByText('RIF: J-401234567')).toBeVisible()
  // The visitor's page needs a single request for the raffle.
  expect(backend.calls(`GET ${RAFFLES}/public`)).toHaveLength(1)
  await button(page, 'Participantes').click()
  await expect(page.getByRole('dialog')).toContainText(PEOPLE.rosa.name)
  await page.keyboard.press('Escape')

  // Choosing a number offers an account first. The link carries the room in `next`, encoded so
  // that its slashes become `%2F`.
  await page.locator('[data-idx="3"]').click()
  await expect(page.getByRole('link', { name: 'Crear cuenta y participar' })).toHaveAttribute(
    'href',
    `/registerqor23?next=${encodeURIComponent(room)}`,
  )
  await page.getByRole('link', { name: 'Ya tengo cuenta' }).click()
  await signIn(page, 'maria')
  await expect(page).toHaveURL(room)

  // The same link again, now signed in: the button leads straight into the room without the login.
  await page.goto(`/raffles/public/${RAFFLE_CODES.company}`)
  await button(page, 'Participar en la Rifa').click()
  await expect(page).toHaveURL(room)
})

test('a shared link says when the draw is and which numbers won, but no names', async ({
  page,
  backend,
}) => {
  // A locator is evaluated at each use, so this one serves all the pages visited below.
  const details = page.getByRole('main').locator('dl')
  await page.goto(`/raffles/public/${RAFFLE_CODES.pot}`)
  // Label and value are separate elements whose texts join without a space. The day reads "Hoy" or
  // a date, with or without its year, depending on when the test runs.
  await expect(details).toContainText(/Sorteo(Hoy|\d\d\/\d\d(\/\d{4})?), \d\d:\d\d/)
  await expect(details).not.toContainText('ganador')
  await page.goto(`/raffles/public/${RAFFLE_CODES.television}`)
  await expect(details).toContainText('Número ganador27')
  await expect(page.getByText('Finalizada - Sorteo completado')).toBeVisible()
  await expect(button(page, 'Participar en la Rifa')).toHaveCount(0)

  const company = raffleIn(backend.world, RAFFLE_CODES.company)
  company.requests = []
  // Draws directly in the backend's world, so the test need not wait for the raffle's own date.
  draw(backend, company)
  // The expected text is built from the winners just drawn, so it holds whichever numbers come
  // out. The place is the position in the list plus one.
  const numbers = company.winners.map(
    ({ winningNumber }, index) => `${index + 1}° lugar: ${winningNumber}`,
  )
  await page.goto(`/raffles/public/${RAFFLE_CODES.company}`)
  await expect(details).toContainText(`Números ganadores${numbers.join('')}`)
})

test('a shared link says "not found" only for an unknown code', async ({ page, backend }) => {
  await page.clock.install()
  await page.goto('/raffles/public/000000')
  await expect(page.getByRole('heading', { name: 'Rifa no encontrada' })).toBeVisible()

  backend.failNext({ call: `GET ${RAFFLES}/public`, status: 503, times: Infinity })
  await page.goto(`/raffles/public/${RAFFLE_CODES.pot}`)
  // The button may be there but disabled during an attempt, so the wait is for an enabled one.
  await passTimeUntil(page, page.getByRole('button', { name: 'Reintentar', disabled: false }))
  // The failure was ordered without end, so it has to be lifted before the click.
  backend.reset()
  await button(page, 'Reintentar').click()
  await expect(page.getByRole('heading', { name: 'Pote de Diciembre' })).toBeVisible()
})
