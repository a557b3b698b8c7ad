/*
 * Exercises the form for ordering a ride, from choosing the places through the price to the order
 * and its payment. Most tests fill in the two places, wait for the price region, order, and then
 * compare the screen with the requests and the balance the backend recorded. Lost answers, late
 * positions, reloads and price changes are put between these steps, since an order must be paid
 * once and at the price shown. The position of the device comes either from the browser's
 * settings, from a replaced function, or from `holdPosition`, which lets a test decide when the
 * answer arrives.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE } from '../backend/server/people.ts'
import { personIn } from '../backend/server/users.ts'
import { openTrip } from '../backend/transport/trips.ts'
import { button, comeBackTo, expect, passTimeUntil, putAway, signInAs, test } from './app.ts'
import { ALTAMIRA, holdPosition } from './positions.ts'
import { signOut } from './signInSteps.ts'

const QUOTE = 'POST /api/transport/quote'
const CREATE = 'POST /api/transport/create'
const SHORT_LINK = 'https://maps.app.goo.gl/PlazaVenezuela'

const origin = (page: Page) => page.getByRole('combobox', { name: 'Origen', exact: true })
const destination = (page: Page) => page.getByRole('combobox', { name: 'Destino', exact: true })
/**
 * This region is there only while a price is valid, so the tests read its disappearance as "the
 * old price was dropped".
 */
const price = (page: Page) => page.getByRole('region', { name: 'Cotización' })
/**
 * The backend's own user: tests both set and read the balance through it.
 */
const maria = ({ world }: Backend) => personIn(world, PEOPLE.maria.id)

/** Opens the form through the passenger's green button. */
async function openForm(page: Page): Promise<void> {
  await signInAs(page, 'maria')
  // Stored before the page's own code runs, and again on every load, so the button still opens the
  // form after a reload.
  await page.addInitScript(
    (key) => localStorage.setItem(key, 'transport'),
    `green_button_action_${PEOPLE.maria.id}`,
  )
  await page.goto('/games')
  // The car shows that the button has taken on the stored action. Without the filter the click
  // could come too early.
  await page.getByTitle('Botón principal QOR').filter({ hasText: '🚗' }).click()
}

test.describe('on a clock in Berlin', () => {
  test.use({ timezoneId: 'Europe/Berlin' })

  test('a ride in Venezuela that is ordered from abroad names its local time', async ({ page }) => {
    await openForm(page)
    await page.getByText('Viajar en otro momento').click()
    await page.getByLabel('Fecha').fill('2099-01-02')
    await page.getByLabel('Hora', { exact: true }).fill('08:00')
    // 08:00 in Berlin is 07:00 UTC in January, and Venezuela is four hours behind UTC, which gives
    // 03:00.
    await expect(page.getByText('Serán las 03:00 en Venezuela')).toBeVisible()
    await expect(page.getByText('¿Viaja otra persona?')).toBeVisible()
  })
})

test.describe('with the position of the device', () => {
  test.use({ geolocation: ALTAMIRA, permissions: ['geolocation'] })

  test('three letters find the destination, and the shown price is paid once', async ({
    page,
    backend,
  }) => {
    await openForm(page)
    await expect(origin(page)).toHaveValue('Mi ubicación actual')
    await destination(page).fill('sam')
    // The first result is the mall in this town, not the one in Maracaibo.
    await page
      .getByRole('option', { name: /^Sambil/ })
      .first()
      .click()
    await expect(destination(page)).toHaveValue('Sambil, Av. Libertador, Caracas')
    // One price in three currencies: 133 Fires at 100 to the dollar are $1,33, and about 245 Bs to
    // the dollar make Bs 325,98. The last figure is the distance, with a decimal comma.
    await expect(price(page)).toContainText(/133,00 🔥.*\$1,33 USD \(BCV\).*Bs 325,98.*1,310 km/)
    // Clearing the field and choosing the same place from the recent ones must bring the price
    // back without a second quote, which is counted below.
    await destination(page).fill('')
    await page.getByLabel('Últimos destinos').selectOption({ index: 1 })
    await expect(price(page)).toContainText('133,00 🔥')
    await page.getByLabel('Notas').fill('Portón azul')

    await page.getByText('Viajar en otro momento').click()
    // No date has been chosen yet, so this click must not order anything.
    await button(page, 'Crear solicitud').click()
    await expect(page.getByText('Selecciona fecha y hora')).toBeVisible()
    expect(backend.calls(QUOTE)).toHaveLength(1)
    await page.getByLabel('Fecha').fill('2099-01-02')
    await page.getByLabel('Hora', { exact: true }).fill('08:30')
    // The ride is ordered, but its answer is lost. The network is not kept away here, so the form
    // can find out by itself and report success.
    backend.failNext({ call: CREATE, losesAnswer: true })
    await button(page, 'Crear solicitud').click()
    await expect(page.getByText('Solicitud creada')).toBeVisible()
    await expect(
      page.getByRole('button', { name: /^Programado: 02\/01\/2099, 08:30/ }),
    ).toBeVisible()
    await expect(destination(page)).toHaveValue('')

    // Matching a list also compares its length, so exactly one order was sent. 08:30 in Venezuela
    // is 12:30 UTC.
    expect(backend.calls(CREATE).map(({ body }) => body)).toMatchObject([
      {
        source: 'manual',
        from_location: { coords: { lat: 10.4965, lng: -66.8489 } },
        notes: 'Portón azul',
        route_index: 0,
        scheduled_at: '2099-01-02T12:30:00.000Z',
        quote_snapshot: { gross_fare_fires: 133 },
      },
    ])
    // 500 − 133 = 367: the ride was paid once.
    expect(maria(backend).fires_balance).toBe(367)
  })

  test('a passenger who comes back to the form at another place is picked up there', async ({
    page,
    backend,
  }) => {
    // Moves the device, lets ten minutes pass and brings the passenger back to the page. Without a
    // latitude the device reports that it has no position.
    const goTo = async (latitude?: number) => {
      await page.evaluate((there) => {
        const coords = { latitude: there, longitude: -66.9146 }
        // Replaces the function in the open page only; a reload would undo it. The failure carries
        // code 2, "position unavailable", and comes after 999 ms instead of at once.
        navigator.geolocation.getCurrentPosition = (found, fail) =>
          there
            ? found({ coords } as never)
            : void setTimeout(() => fail!({ code: 2 } as never), 999)
      }, latitude)
      await page.clock.fastForward('10:00')
      await comeBackTo(page)
    }
    // The clock has to be installed before the page loads, or `fastForward` in `goTo` would have
    // nothing to move.
    await page.clock.install()
    await openForm(page)
    await destination(page).fill('10.48, -66.86')
    await expect(price(page)).toBeVisible()
    await origin(page).click()
    await page.getByRole('option', { name: 'Mi ubicación actual' }).click()
    await goTo(10.4969)
    // First gone, then back: this proves that a new price was fetched for the new place, and that
    // the old one did not simply stay.
    await expect(price(page)).toBeHidden()
    await expect(price(page)).toBeVisible()
    // Indoors the device finds no position, and the last one holds until the next return.
    await goTo()
    await expect(price(page)).toBeHidden()
    await expect(price(page)).toBeVisible()
    // A ride for later keeps its starting point until it becomes one for now.
    await page.getByText('Viajar en otro momento').click()
    await goTo(10.5061)
    await expect(price(page)).toBeVisible()
    // Turning the ride into one for now makes the starting point follow the device, so the old
    // price is dropped.
    await page.getByText('Viajar ya').click()
    await expect(price(page)).toBeHidden()
    await button(page, 'Crear solicitud').click()
    await expect.poll(() => backend.calls(CREATE)).toHaveLength(1)
    // The order must carry the position of the last return, not one of the earlier ones.
    expect(backend.calls(CREATE)[0]!.body).toMatchObject({
      from_location: { coords: { lat: 10.5061, lng: -66.9146 } },
    })
  })

  test('a pickup at another place is kept after the phone has dropped the page', async ({
    page,
  }) => {
    await openForm(page)
    await origin(page).fill('10.47,-66.85')
    await expect(page.getByText('¿Viaja otra persona?')).toBeVisible()
    // This destination is stored as the last one, and must not replace the next text.
    await destination(page).fill('10.48, -66.86')
    await expect(price(page)).toBeVisible()
    await destination(page).fill('La casa verde de Chacao')
    await page.getByLabel('Notas').fill('Busca a mi abuela en la reja')
    // The reload stands for a phone that has dropped the page, so all fields must come from what
    // was stored.
    await page.reload()
    await page.getByTitle('Botón principal QOR').click()
    await expect(page.getByLabel('Notas')).toHaveValue('Busca a mi abuela en la reja')
    await expect(origin(page)).toHaveValue('10.47,-66.85')
    await expect(destination(page)).toHaveValue('La casa verde de Chacao')
    await expect(page.getByText('¿Viaja otra persona?')).toBeVisible()
    // Closing the form by hand discards its data.
    await button(page, 'Cerrar').first().click()
    await page.getByTitle('Botón principal QOR').click()
    await expect(origin(page)).not.toHaveValue('10.47,-66.85')
    await expect(page.getByLabel('Notas')).toHaveValue('')
  })

  test('a late answer about earlier places changes neither the screen nor the order', async ({
    page,
    backend,
  }) => {
    // Each entry lets one stopped request go on. Only the first two are stopped, so the price for
    // the third place arrives at once.
    const held: (() => Promise<void>)[] = []
    await page.route(/transport\/quote|normalize-map-link/, (route) =>
      held.length < 2 ? void held.push(() => route.continue()) : route.continue(),
    )
    await openForm(page)
    await destination(page).fill('10.6, -67')
    // Waiting here makes sure that this request is the first entry, before the next text causes
    // another.
    await expect.poll(() => held.length).toBe(1)
    await destination(page).fill(SHORT_LINK)
    await expect.poll(() => held.length).toBe(2)
    await button(page, 'Cotizar').click()
    // The link has no place yet, so asking for a price must say so instead of using the place
    // before it.
    await expect(page.getByText('Espera un momento mientras se resuelve')).toBeVisible()
    await destination(page).fill('10.48, -66.86')
    await expect(price(page)).toBeVisible()
    for (const release of held) {
      // The wait for the response has to start before the release, or a quick answer could be
      // missed.
      await Promise.all([
        page.waitForEvent('response', (r) => /quote|link/.test(r.url())),
        release(),
      ])
    }

    await expect(destination(page)).toHaveValue('10.48, -66.86')
    // The announced price is read after both late answers and compared at the end with what was
    // really paid.
    const shown = await page
      .getByRole('status')
      .getByText(/^Cotización: /)
      .textContent()
    maria(backend).fires_balance = 100
    await button(page, 'Crear solicitud').click()
    // The price is 172 and the wallet holds 100, so 72 are lacking.
    await expect(page.getByRole('dialog', { name: 'Fuegos insuficientes' })).toContainText('72,00')
    await button(page, 'Ahora no').click()
    maria(backend).fires_balance = 500
    await button(page, 'Crear solicitud').click()
    // 500 − 172 = 328, the price of the place on the screen and not of an earlier one.
    await expect.poll(() => maria(backend).fires_balance).toBe(328)
    expect(shown).toContain('172,00')
  })

  test('a ride for another day keeps its time while the passenger buys Fires', async ({
    page,
    backend,
  }) => {
    maria(backend).fires_balance = 100
    await openForm(page)
    await destination(page).fill('10.48, -66.86')
    await page.getByText('Viajar en otro momento').click()
    await page.getByLabel('Fecha').fill('2099-01-02')
    await page.getByLabel('Hora', { exact: true }).fill('08:30')
    await expect(price(page)).toContainText('172,00')
    await button(page, 'Crear solicitud').click()
    await button(page, 'Comprar Fuegos').click()
    // It also keeps it on the way back through the wallet.
    await button(page.getByRole('dialog', { name: 'Comprar Fuegos' }), 'Volver').click()
    await button(page.getByRole('dialog', { name: 'Historial de Wallet' }), 'Cerrar').click()
    await expect(page.getByLabel('Hora', { exact: true })).toHaveValue('08:30')
  })

  test('a changed price is shown before it is paid', async ({ page, backend }) => {
    await openForm(page)
    await destination(page).fill('10.48, -66.86')
    await expect(price(page)).toContainText('172,00')
    // Twice as many Fires to the dollar double the price from 172 to 344.
    backend.world.fiat.config!.fires_per_usdt = 200
    // A passenger who closes the form too early is told that no ride was ordered.
    backend.failNext({ call: QUOTE, delay: 2000 })
    await button(page, 'Crear solicitud').click()
    await button(page, 'Cerrar').first().click()
    await expect(page.getByText('No se pidió tu viaje')).toBeVisible()
    await button(page, 'Ver').click()
    // This click finds the new price and only shows it. The next click accepts it, and 500 − 344 =
    // 156 remain.
    await button(page, 'Crear solicitud').click()
    await expect(page.getByText('El precio cambió')).toBeVisible()
    await expect(price(page)).toContainText('344,00')
    expect(backend.calls(CREATE)).toEqual([])
    await button(page, 'Crear solicitud').click()
    await expect.poll(() => maria(backend).fires_balance).toBe(156)
  })

  test('a ride whose answer got lost with the page is confirmed, and the next form is empty', async ({
    page,
    backend,
  }) => {
    await openForm(page)
    await destination(page).fill('10.48, -66.86')
    await page.getByLabel('Notas').fill('Portón azul')
    // The backend takes the order, then stays out of reach, so the page is left without knowing
    // the result.
    backend.failNext({ call: CREATE, losesAnswer: true, thenAwayFor: Infinity })
    await button(page, 'Crear solicitud').click()
    await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
    backend.restoreNetwork()
    // Any page says that the ride was ordered, not only its form.
    await page.goto('/lobby')
    await expect(page.getByText('Solicitud creada')).toBeVisible()
    // Set before the click, as the question opens during it.
    page.once('dialog', (question) => void question.accept())
    await button(page, 'Cancelar').click()
    // The ride was ordered, so its notes must not return in a new form.
    await expect(page.getByLabel('Notas')).toHaveValue('')
    await destination(page).fill('10.48, -66.86')
    await expect(price(page)).toBeVisible()
  })

  test('a ride ordered after it was reported as failed shows before another one is ordered', async ({
    page,
    backend,
  }) => {
    await openForm(page)
    await destination(page).fill('10.48, -66.86')
    // This request never gets to the backend's world, so the report of a failure is true at this
    // moment.
    backend.failNext({ call: CREATE, neverArrives: true })
    await button(page, 'Crear solicitud').click()
    await expect(page.getByText(/^No se pudo crear la solicitud/)).toBeVisible()
    const { body } = backend.calls(CREATE)[0]!
    // Opens the ride from the recorded request, as if it had arrived late after all.
    openTrip(backend.world, maria(backend), body, {})
    await page.getByLabel('Notas').fill('Portón azul')
    // The passenger is already typing again. The ride has to show up by itself, before a second
    // one can be ordered.
    await expect(page.getByText('Solicitud creada')).toBeVisible()
    await expect(button(page, 'Aumentar oferta')).toBeVisible()
  })

  test('a ride cancelled while its passenger had no connection is not reported as ordered', async ({
    page,
    backend,
  }) => {
    await openForm(page)
    await destination(page).fill('10.48, -66.86')
    backend.failNext({ call: CREATE, losesAnswer: true, thenAwayFor: Infinity })
    await button(page, 'Crear solicitud').click()
    await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
    // The form is locked, as a correction would not reach the first ride.
    await expect(destination(page)).toBeDisabled()
    // The ride is cancelled on another phone, or by the driver.
    backend.world.rides[0]!.status = 'cancelled'
    // Once connected, the form asks what became of the order. A cancelled ride counts as not
    // carried out, and the typed places stay for another try.
    backend.restoreNetwork()
    await expect(page.getByText('La operación anterior no se realizó')).toBeVisible()
    await expect(destination(page)).toHaveValue('10.48, -66.86')
  })

  test('a place is saved by its pin, used, moved by a link and deleted', async ({
    page,
    backend,
  }) => {
    await openForm(page)
    const openSaved = () => button(page, 'Mis direcciones').last().click()
    const saved = page.getByRole('listitem').filter({ hasText: 'Trabajo' })
    await openSaved()
    await button(page, 'Nueva dirección').click()
    await page.getByLabel('Nombre').fill('Trabajo')
    await expect(button(page, 'Guardar')).toBeDisabled()
    // From here on a question for the position stays open until `answer` is called.
    const answer = await holdPosition(page)
    await button(page, 'Ubicación actual').click()
    // The pin is set while the position is still awaited. The late answer must not move it, which
    // the coordinates after "Usar" confirm.
    await page
      .getByRole('dialog', { name: 'Nueva dirección' })
      .getByRole('region', { name: 'Mapa' })
      .click()
    await expect(page.getByRole('img', { name: 'Punto elegido' })).toBeVisible()
    await answer('found')
    // On a slow connection the phone may be away before the answer arrives.
    await putAway(page)
    await button(page, 'Guardar').click()
    await expect(saved).toBeVisible()
    await putAway(page, false)
    // The form for the next place is empty.
    await button(page, 'Nueva dirección').click()
    await expect(page.getByLabel('Nombre')).toHaveValue('')
    await button(page, 'Cancelar').click()
    await saved.getByRole('button', { name: 'Usar' }).click()
    await expect(destination(page)).toHaveValue(/^10\.48\d*,-66\.90\d*$/)
    await expect(price(page)).toBeVisible()

    await openSaved()
    await saved.getByRole('button', { name: 'Editar' }).click()
    // A link without a place must be refused with a message, and the form stays open for the next
    // link.
    await page.getByLabel('Link de Google Maps').fill('https://maps.app.goo.gl/SinLugar')
    await button(page, 'Guardar').click()
    await expect(page.getByText('no se pudieron extraer coordenadas')).toBeVisible()
    await page.getByLabel('Link de Google Maps').fill(SHORT_LINK)
    await button(page, 'Guardar').click()
    await expect(saved).toContainText('10.49690, -66.88510')
    // The place is named after its link, so a new link changes both.
    await saved.getByRole('button', { name: 'Editar' }).click()
    // The label holds the link's text, where a plus sign stands for a space, so the pattern has to
    // escape it.
    await expect(page.getByLabel('Etiqueta')).toHaveValue(/Plaza\+Venezuela/)
    await page.getByLabel('Link de Google Maps').fill('https://maps.google.com/?q=10.5,-66.9')
    await button(page, 'Normalizar').click()
    await expect(page.getByText('Enlace OK. Ubicación detectada.')).toBeVisible()
    await button(page, 'Guardar').click()
    await expect(saved).toContainText('https://maps.google.com/?q=10.5,-66.9')
    page.once('dialog', (question) => void question.accept())
    await saved.getByRole('button', { name: 'Eliminar' }).click()
    await expect(saved).toHaveCount(0)
    // Only the place that was there from the start remains.
    expect(backend.world.savedLocations.map(({ name }) => name)).toEqual(['Casa'])
  })
})

test('without position and WebGL each problem is explained, and the form still leads to a price', async ({
  page,
}) => {
  // Without a canvas context no map can be drawn. Code 1 means that the permission was denied, and
  // it is reported at once.
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null
    navigator.geolocation.getCurrentPosition = (_, fail) => fail?.({ code: 1 } as never)
  })
  await openForm(page)
  await expect(page.getByText('No se pudo detectar tu ubicación actual.')).toBeVisible()
  // Three kinds of bad input, each with its own message: an address that looks like a pair of
  // numbers, a latitude beyond 90, and a link without a place. None of them may lead to a map.
  for (const [typed, said] of [
    ['Calle 5, 10', 'Sin resultados todavía.'],
    ['91, -66.9', 'Esas coordenadas no existen.'],
    ['https://maps.app.goo.gl/SinLugar', 'No encontramos un lugar en ese enlace.'],
  ] as const) {
    await origin(page).fill(typed)
    await expect(page.getByText(said)).toBeVisible()
    await expect(page.getByText(/^Mapa \//)).toHaveCount(0)
  }
  await origin(page).fill(SHORT_LINK)
  // The link is replaced by the name of the place it leads to.
  await expect(origin(page)).toHaveValue('Plaza Venezuela')

  await button(page, 'Seleccionar destino en mapa').click()
  const picker = page.getByRole('dialog', { name: 'Seleccionar Destino' })
  await expect(picker).toContainText('No pudimos mostrar el mapa')
  await picker.getByRole('textbox').fill('10.48,-66.86')
  // This link replaces the coordinates typed before it. It yields no place, so applying must fail
  // and not fall back on them.
  await picker.getByRole('textbox').fill('https://maps.app.goo.gl/SinLugar')
  await button(page, 'Aplicar').click()
  await expect(picker).toContainText('Pega un link de Google Maps (incluye @lat,lng)')
  await picker.getByRole('textbox').fill('10.48,-66.86')
  // A plain name typed after coordinates is taken as their label, so the position stays and a
  // price is possible.
  await picker.getByRole('textbox').fill('Sambil')
  await button(page, 'Aplicar').click()
  await expect(price(page)).toBeVisible()

  // Another name needs another position, but more words after the same name do not.
  await button(page, 'Seleccionar destino en mapa').click()
  await picker.getByRole('textbox').fill('Plaza Altamira')
  await button(page, 'Aplicar').click()
  await expect(picker).toContainText('Pega un link de Google Maps (incluye @lat,lng)')
  await picker.getByRole('textbox').fill('Sambil, puerta norte')
  await button(page, 'Aplicar').click()
  await expect(destination(page)).toHaveValue('Sambil, puerta norte')
  await expect(price(page)).toBeVisible()
})

/**
 * Stores the places of an earlier ride as `tq_transport_last_from_location` and
 * `tq_transport_last_to_location`. It runs on every load, so a reload finds them unchanged.
 */
const rememberLastRide = (page: Page) =>
  page.addInitScript(() => {
    for (const [end, lat] of Object.entries({ from: 10.34, to: 10.48 })) {
      const last = { label: `Ayer ${end}`, coords: { lat, lng: -66.86 } }
      localStorage.setItem(`tq_transport_last_${end}_location`, JSON.stringify(last))
    }
  })

test("a ride begins at the passenger's position, even after one for later", async ({
  page,
  backend,
}) => {
  const answer = await holdPosition(page)
  await rememberLastRide(page)
  const ride = backend.world.rides.find(({ id }) => id === 'ride-maria')!
  // Makes her existing ride an open one for a later day, so the form is opened beside it.
  Object.assign(ride, { status: 'open', scheduled_at: '2099-01-02T12:30:00.000Z' })
  await signInAs(page, 'maria')
  await page.goto('/games')
  await button(page, 'Solicitud de transporte activa').click()
  // The stored starting point must not show here, as the passenger may be elsewhere by now.
  await expect(origin(page)).toHaveValue('Ubicándote...')
  await answer('found')
  await expect(origin(page)).toHaveValue('Mi ubicación actual')
  // No destination was typed: the price relies on the one stored from the last ride.
  await expect(price(page)).toBeVisible()

  await page.getByText('Viajar en otro momento').click()
  await page.getByLabel('Fecha').fill('2099-01-03')
  await page.getByLabel('Hora', { exact: true }).fill('08:30')
  await origin(page).fill('10.49, -66.85')
  await destination(page).fill('10.5,-66.9')
  await expect(price(page)).toBeVisible()
  // A look at the other ride changes nothing in the form.
  await page.getByRole('button', { name: /^Programado/ }).click()
  await expect(page.getByText('Aumentar oferta')).toBeVisible()
  await expect(destination(page)).toBeHidden()
  await button(page, 'Volver').click()
  await expect(page.getByLabel('Fecha')).toHaveValue('2099-01-03')
  await expect(destination(page)).toHaveValue('10.5,-66.9')
  // On a screen this low the new ride could lie outside the view, which gives the check below its
  // meaning.
  await page.setViewportSize({ width: 360, height: 500 })
  await button(page, 'Crear solicitud').click()
  // The new ride is in view, as an empty form alone invites a second order.
  await expect(page.getByRole('button', { name: /^Programado: 03\/01\/2099/ })).toBeInViewport()
  // After the order the form starts over and asks for the position again, so a second answer is
  // needed.
  await expect(origin(page)).toHaveValue('Ubicándote...')
  await answer('found')
  await expect(origin(page)).toHaveValue('Mi ubicación actual')
  // Filling in the position must not open the list of suggestions.
  await expect(page.getByRole('option', { name: 'Mi ubicación actual' })).toBeHidden()

  // A ride for now can be ordered in addition.
  backend.world.users.find(({ username }) => username === 'maria')!.fires_balance = 1000
  await destination(page).fill('10.5,-66.9')
  await expect(price(page)).toBeVisible()
  await button(page, 'Crear solicitud').click()
  await expect(page.getByRole('heading', { name: 'Transporte Abierta' })).toBeVisible()
})

test('the last ride’s starting point is priced only if the device gives no position', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  const answer = await holdPosition(page)
  await rememberLastRide(page)
  await signInAs(page, 'carlos')
  await page.goto('/transport')
  await expect(origin(page)).toHaveValue('Ayer from')
  // Three seconds pass with the stored point on the screen. No price may be fetched for it, as the
  // position can still arrive.
  await page.clock.runFor(3000)
  await answer('found')
  await expect(origin(page)).toHaveValue('Mi ubicación actual')
  await passTimeUntil(page, price(page))
  // A function, because the calls are read twice: before and after the reload.
  const places = () => backend.calls(QUOTE).map(({ body }) => body.from_location.label)
  expect(places()).toEqual(['Mi ubicación actual'])

  // The question for the position stays unanswered.
  await page.reload()
  await expect(origin(page)).toHaveValue('Ayer from')
  // With no answer the form gives up waiting after a while and then prices the stored starting
  // point.
  await passTimeUntil(page, price(page))
  await expect(page.getByText('No se pudo detectar tu ubicación actual.')).toBeVisible()
  expect(places()).toEqual(['Mi ubicación actual', 'Ayer from'])
})

test('a typed place wins over a late position; places and price outlast a reload, but not a sign-out', async ({
  page,
  backend,
}) => {
  const answer = await holdPosition(page)
  await signInAs(page, 'admin')
  await page.goto('/transport')
  const locating = page.getByText('Estamos detectando tu ubicación')
  await expect(locating).toBeVisible()
  // Typed while the device is still being located, so the answer that follows must not replace it.
  await origin(page).fill('10.5,-66.9')
  await answer('found')
  await expect(locating).toHaveCount(0)
  await expect(origin(page)).toHaveValue('10.5,-66.9')
  await destination(page).fill('10.48,-66.86')
  await expect(price(page)).toBeVisible()
  await page.getByText('Viajar en otro momento').click()
  // Only the hour is changed; the date stays as the form has set it.
  await page.getByLabel('Hora', { exact: true }).fill('06:30')

  await page.reload()
  // A ride for the next morning must not become one for now.
  await expect(page.getByLabel('Hora', { exact: true })).toHaveValue('06:30')
  await expect(price(page)).toBeVisible()
  await expect(locating).toHaveCount(0)
  await destination(page).fill('')
  await expect(price(page)).toHaveCount(0)
  await page.getByLabel('Últimos destinos').selectOption('10.48,-66.86')
  await expect(price(page)).toBeVisible()
  // A single quote serves the whole test: the reload and the choice from the recent places both
  // reuse its price.
  expect(backend.calls(QUOTE)).toHaveLength(1)

  // Reads the local storage of the whole browser context, limited to entries whose names mention
  // transport or delivery.
  const remembered = async () =>
    (await page.context().storageState()).origins
      .flatMap(({ localStorage }) => localStorage)
      .filter(({ name }) => /transport|delivery/.test(name))
  await page.evaluate(() => localStorage.setItem('tq_store_delivery_recent_v1', '["Mi casa"]'))
  // Proves that there is something to remove; without it the empty list after the sign-out would
  // say nothing.
  expect(await remembered()).toHaveLength(8)
  await signOut(page)
  await expect.poll(remembered).toEqual([])
})
