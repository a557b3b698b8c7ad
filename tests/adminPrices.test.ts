/*
 * Checks that the prices and delivery rules an administrator saves are the ones that customers pay
 * and drivers earn, and that saving never silently replaces a colleague's change. Most tests open
 * the administrator's page through `player`, edit the form, and compare the sent request with
 * `backend.world`. Two of them then follow the new price into the page of a passenger or a buyer.
 * Lost answers, failed reads and edits by others are set up through `backend` before the step they
 * affect. Expected amounts follow from the prices set in the test, so a changed number has to be
 * carried through to the later checks.
 */
import type { Page } from '@playwright/test'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { button } from './app.ts'
import { expect, test } from './players.ts'
import { confirmButton, payWith } from './shopping.ts'

const PRICING = '/api/admin/transport/pricing'
const DELIVERY = '/api/admin/ubicacion/config'

/**
 * `exact` keeps "Transporte (Personas)" from also matching "Simulador Transporte (Personas)".
 */
const group = (page: Page, name: string) => page.getByRole('group', { name, exact: true })
const units = (page: Page) => page.getByRole('region', { name: 'Unidades por tipo' })
const saveRides = (page: Page) => button(page, 'Guardar los precios de los viajes')
const price = (page: Page) => page.getByRole('region', { name: 'Cotización' })

/** Opens the ride form through the passenger's green button. */
async function askForRide(page: Page) {
  // The script runs in the browser before the page's own code, so the button's choice is already
  // stored when the page reads it. The key is passed as an argument because the function can't
  // reach variables of the test. It contains Maria's id, so this helper works for her page only.
  await page.addInitScript(
    (key) => localStorage.setItem(key, 'transport'),
    `green_button_action_${PEOPLE.maria.id}`,
  )
  await page.goto('/games')
  await page.getByTitle('Botón principal QOR').filter({ hasText: '🚗' }).click()
  await page.getByRole('combobox', { name: 'Origen', exact: true }).fill('10.4965, -66.8489')
  await page.getByRole('combobox', { name: 'Destino', exact: true }).fill('10.48, -66.86')
}

test('saved prices are what the next passenger pays and the next driver earns', async ({
  player,
  backend,
}) => {
  // Without older rides, the one Maria orders is the only one that can be offered to the driver at
  // the end.
  backend.world.rides.length = 0
  const { page } = await player('admin', '/admin/ubicacion')
  const maria = await player('maria')
  await askForRide(maria.page)
  await expect(price(maria.page)).toContainText('172,00')

  const rides = group(page, 'Transporte (Personas)')
  // The label occurs more than once in this group, for the general prices and for the vehicle
  // type. The first is the general one, as the request below shows.
  const base = rides.getByLabel('Base fee (USD)').first()
  await base.fill('')
  // Typed key by key, so the half-finished "2," has to survive in the field. The comma is the
  // decimal sign: 2.5 is sent.
  await base.pressSequentially('2,5')
  await rides.getByLabel('Comisión % (ej: 0.10 = 10%)').fill('0.125')
  // Zero is a price like any other and must be sent as 0, whereas the empty maximum fee is sent as
  // null.
  await units(page).getByLabel('Per km (USD)').fill('0')
  await units(page).getByLabel('Comisión máxima (USD)', { exact: true }).selectOption('Valor')
  await units(page).getByLabel('Comisión máxima (USD): valor').fill('0,3')
  // The panel shows one vehicle type at a time. The edits made to the first must not get lost on
  // switching: moto and van go out in the same request.
  await units(page).getByLabel('Tipo de vehículo').selectOption('Van')
  await units(page).getByText('Unidad activada').click()
  // The save is stored but its answer is lost, and the button is clicked twice besides. The page
  // must still report success, with a single request.
  backend.failNext({ call: `PATCH ${PRICING}`, losesAnswer: true })
  await saveRides(page).dblclick()
  await expect(page.getByText('Configuración de transporte (Personas) guardada')).toBeVisible()
  expect(backend.calls(`PATCH ${PRICING}`).map(({ body }) => body)).toMatchObject([
    {
      base_fee_usdt: 2.5,
      max_fee_usdt: null,
      platform_commission_rate: 0.125,
      vehicle_pricing: {
        moto: { enabled: true, per_km_usdt: 0, platform_commission_max_usdt: 0.3 },
        van: { enabled: false },
      },
    },
  ])

  // Her screen shows an older price: she sees the new one before she pays.
  await button(maria.page, 'Crear solicitud').click()
  await expect(maria.page.getByText('El precio cambió')).toBeVisible()
  // The price per km for a moto is now 0, so only the base fee of 2.5 USD counts. It is shown as
  // 250 Fires, that is 100 for each dollar.
  await expect(price(maria.page)).toContainText('250,00')
  await button(maria.page, 'Crear solicitud').click()
  await expect.poll(() => maria.balance('fires')).toBe(250)
  const driver = await player('carlos', '/transport')
  // 12.5% of 250 would be 31.25 Fires, but the maximum of 0.3 USD caps the commission at 30. The
  // driver keeps 250 - 30 = 220.
  await expect(driver.page.getByText('Tu ganancia: 220 🔥')).toBeVisible()
})

test('a ride is tried out as a passenger orders it, by the stored prices', async ({
  player,
  backend,
}) => {
  const { transportPricing } = backend.world
  Object.assign(transportPricing, { per_km_usdt: 0.5, platform_commission_rate: 0.2 })
  transportPricing.vehicle_pricing.van = { enabled: false }
  const { page } = await player('admin', '/admin/ubicacion')
  // Typed but not saved. The quotes below must ignore it and use the stored prices.
  await units(page).getByLabel('Base fee (USD)').fill('99')
  const simulator = group(page, 'Simulador Transporte (Personas)')
  await simulator.getByLabel('Origen (link o lat,lng)').fill('10.4965, -66.8489')
  // An address with two numbers and a comma must not be taken for coordinates: the request below
  // sends it as plain text, without `coords`.
  await simulator.getByLabel('Destino (link o lat,lng)').fill('Calle 5, 10')
  await simulator.getByLabel('Vehículo').selectOption('Van')
  // Choosing the van in the simulator has switched the price panel to the van too, so the reason
  // for the coming refusal is in view.
  await expect(units(page).getByText('Unidad desactivada')).toBeVisible()
  await button(simulator, 'Cotizar el viaje').click()
  await expect(page.getByText('Este tipo de vehículo no está disponible por ahora')).toBeVisible()
  await simulator.getByLabel('Vehículo').selectOption('Moto')
  await button(simulator, 'Cotizar el viaje').click()
  await expect(page.getByText('No encontramos el destino')).toBeVisible()
  expect(backend.calls('POST /api/transport/quote').at(-1)!.body).toEqual({
    kind: 'ride',
    from_location: {
      label: '10.4965, -66.8489',
      address: '10.4965, -66.8489',
      coords: { lat: 10.4965, lng: -66.8489 },
    },
    to_location: { label: 'Calle 5, 10', address: 'Calle 5, 10' },
    vehicle_type: 'moto',
    route_index: 0,
    max_alternatives: 3,
  })
  await simulator.getByLabel('Destino (link o lat,lng)').fill('10.48, -66.86')
  await simulator.getByLabel('Destino (link o lat,lng)').press('Enter')
  // The stored rate of 0.2 applied to 243 gives a commission of 48.60 and leaves 194.40 for the
  // driver. The pattern has no spaces between labels and numbers because the text of neighbouring
  // elements is joined directly.
  await expect(simulator).toContainText(
    /Total cliente \(🔥\)243,00Comisión \(🔥\)48,60Pago transportista \(🔥\)194,40/,
  )
  const second = simulator.getByRole('button', { name: /^Ruta 2/ })
  // The length is read from the button instead of being fixed here. The lookahead leaves " km" out
  // of the match.
  const length = /[\d,]+(?= km)/.exec(await second.innerText())![0]
  await second.click()
  await expect(simulator).toContainText(`Distancia (km)${length}`)
  await expect(simulator.getByRole('link', { name: 'Abrir ruta' })).toHaveAttribute(
    'href',
    /origin=10\.4965%2C-66\.8489&destination=10\.48%2C-66\.86&travelmode=driving/,
  )
})

test('prices that were never read, or that a colleague has changed, are not overwritten', async ({
  player,
  backend,
}) => {
  const { page } = await player('admin')
  // Three failures in a row, because the page tries again by itself before it gives up. That is
  // also why the message gets 15 seconds to appear.
  backend.failNext({ call: `GET ${PRICING}`, status: 500, times: 3 })
  await page.goto('/admin/ubicacion')
  await expect(page.getByText('No pudimos cargar los precios de los viajes')).toBeVisible({
    timeout: 15_000,
  })
  // Prices that were never loaded can't be saved, or the form's empty fields could replace the
  // real ones.
  await expect(saveRides(page)).toBeDisabled()
  await button(page, 'Reintentar').click()
  const base = page.getByLabel('Base fee (USD)').first()
  await expect(base).toHaveValue('1')
  await base.fill('9')
  await units(page).getByLabel('Tipo de vehículo').selectOption('Van')
  await units(page).getByLabel('Per km (USD)').fill('3')
  // Back to the moto, so that the edited price of the van is off screen when the conflict arises.
  await units(page).getByLabel('Tipo de vehículo').selectOption('Moto')
  await expect(page.getByText('Cotiza con los precios guardados')).toBeVisible()
  // The colleague changes the general price per km and both prices of the van. One of the latter
  // collides with the 3 typed here.
  backend.world.transportPricing = {
    ...backend.world.transportPricing,
    per_km_usdt: 0.75,
    vehicle_pricing: { van: { base_fee_usdt: 7, per_km_usdt: 4 } },
  }
  await saveRides(page).click()
  await expect(page.getByText('Otra persona cambió estos datos')).toBeVisible()
  expect(backend.calls(`PATCH ${PRICING}`)).toEqual([])
  // The untouched field takes the colleague's value, while the typed 9 below stays.
  await expect(page.getByLabel('Per km (USD)').first()).toHaveValue('0,75')
  await expect(base).toHaveValue('9')
  // A vehicle that is not on screen is protected in the same way.
  const vehicle = units(page).getByLabel('Tipo de vehículo')
  await expect(vehicle).toHaveAccessibleDescription(/los precios de Van/)
  await vehicle.selectOption('Van')
  await expect(units(page).getByLabel('Base fee (USD)')).toHaveValue('7')
  // The van's base fee was not edited and becomes 7. Its price per km was, so the 3 is kept and
  // the description names the colleague's 4.
  await expect(units(page).getByLabel('Per km (USD)')).toHaveAccessibleDescription(/puso «4»/)
  // The conflict has been shown, so this save goes through. It stores the typed values together
  // with those taken over: base 9, van 7 and 3.
  await saveRides(page).click()
  await expect
    .poll(() => backend.world.transportPricing)
    .toMatchObject({
      base_fee_usdt: 9,
      vehicle_pricing: { van: { base_fee_usdt: 7, per_km_usdt: 3 } },
    })

  // A change typed here during a save is not taken for a colleague's.
  await expect(saveRides(page)).toBeEnabled()
  let answer = () => {}
  // The promise runs its callback at once, so `answer` is the real resolver before the route can
  // use it.
  const answered = new Promise<void>((resolve) => (answer = resolve))
  await page.route(`**${PRICING}`, async (route) => {
    // Holds back only the save. Reads pass through, so the page can still compare its prices with
    // the stored ones.
    if (route.request().method() === 'PATCH') await answered
    await route.continue()
  })
  await base.fill('8')
  await saveRides(page).click()
  // Typed while the 8 is still on its way. The 8 must be stored first; then the 6 must save
  // without being reported as a conflict.
  await base.fill('6')
  answer()
  await expect.poll(() => backend.world.transportPricing.base_fee_usdt).toBe(8)
  await expect(saveRides(page)).toBeEnabled()
  await saveRides(page).click()
  await expect.poll(() => backend.world.transportPricing.base_fee_usdt).toBe(6)
})

test("a store's own rules price its next delivery, and no other store's", async ({
  player,
  backend,
}) => {
  const { page } = await player('admin', '/admin/ubicacion')
  await expect(page.getByText('Selecciona una tienda para configurar el delivery.')).toBeVisible()
  const store = page.getByLabel('Tienda', { exact: true })
  // The option's label contains the store's short name, which is looked up in the backend's state
  // by the store's name.
  const choose = ({ name }: { name: string }) =>
    store.selectOption({
      label: `${name} (@${backend.world.stores.find((one) => one.name === name)!.slug})`,
    })
  await choose(STORES.espiga)
  await expect(page.getByText('Origen (store.location): 10.492500, -66.856200')).toBeVisible()
  const rules = group(page, 'Reglas de delivery')
  await rules.getByLabel('Modo').selectOption('Bandas')
  await rules.getByLabel('Fee, banda 1').fill('1,25')
  // The new band arrives filled in: the request below has it as up to 5 km for 2 USD.
  await button(rules, '+ Banda').click()
  await rules.getByLabel('Free delivery desde (USD)').fill('20')
  const saveRules = button(rules, `Guardar las reglas de ${STORES.espiga.name}`)
  await saveRules.click()
  await expect(page.getByText('Configuración de delivery guardada')).toBeVisible()
  // The whole set of rules is sent, including the fees of modes that are not in use, so switching
  // the mode does not lose them.
  expect(backend.calls(`PATCH ${DELIVERY}`).at(-1)!.body).toEqual({
    store_id: STORES.espiga.id,
    config_patch: {
      enabled: true,
      mode: 'bands',
      flat_fee_usdt: 2,
      base_fee_usdt: 1.5,
      per_km_usdt: 0.35,
      max_fee_usdt: null,
      free_delivery_from_usdt: 20,
      fallback_fee_usdt: 0,
      max_delivery_distance_km: null,
      bands: [
        { max_km: 3, fee_usdt: 1.25 },
        { max_km: 5, fee_usdt: 2 },
      ],
    },
  })

  const simulator = group(page, 'Simulador (Valhalla)')
  const destination = simulator.getByLabel('Destino (texto / URL / Link Maps)')
  await destination.fill('Pla')
  await destination.fill('Plaza Alt')
  const found = page.getByRole('option', { name: 'Plaza Altamira' })
  await expect(found).toBeVisible()
  // The two quick entries above lead to one lookup, not one each.
  expect(backend.calls('GET /api/ubicacion/geocode')).toHaveLength(1)
  await found.click()
  await expect(destination).toHaveValue('10.496500,-66.848900')
  await button(simulator, 'Cotizar el delivery').click()
  await expect(simulator).toContainText(/Fee \(USD\)1,25/)

  const maria = await player('maria', '/store/la-espiga')
  const cart = maria.page
  await button(cart, 'Agregar Pan de jamón').click()
  await cart.getByRole('button', { name: /Abrir carrito/ }).click()
  await button(cart, 'Agregar ubicación de envío').click()
  await cart.getByLabel('Dirección de entrega').fill('10.4965,-66.8489')
  await cart.getByRole('button', { name: 'AGREGAR ($1,25 DELIVERY)' }).click()
  await payWith(cart, 'Efectivo (USD)')
  // 12 USD of goods and 1.25 for delivery.
  await expect(cart.getByLabel('Monto en USD')).toHaveValue('13,25')

  // The rules change during her payment: she reads what is missing, and nothing is ordered.
  await rules.getByLabel('Fee, banda 1').fill('2')
  await saveRules.click()
  // Confirming before the new rules have been sent could still meet the old fee.
  await expect.poll(() => backend.calls(`PATCH ${DELIVERY}`)).toHaveLength(2)
  await confirmButton(cart).click()
  // The fee rose from 1.25 to 2, so the amount already entered is 0.75 short. The full sum is then
  // 12 + 2 = 14.
  await expect(cart.getByText('Falta por pagar$0,75')).toBeVisible()
  await button(cart, 'Insertar monto total').click()
  await confirmButton(cart).click()
  await expect
    .poll(() => backend.world.orders.at(-1))
    .toMatchObject({ total_usdt: 14, invoice: { delivery_fee_usdt: 2 } })

  // A store whose rules can't be read shows none, and certainly not another store's.
  backend.failNext({ call: `GET ${DELIVERY}`, status: 500, times: 3 })
  await choose(STORES.brisa)
  await expect(page.getByText(`No pudimos cargar las reglas de ${STORES.brisa.name}`)).toBeVisible({
    timeout: 15_000,
  })
  await expect(rules).toBeHidden()
  await button(page, 'Reintentar').click()
  // This store's own mode, not the bands that were just saved for the other one.
  await expect(rules.getByLabel('Modo')).toHaveValue('per_km')
  await expect(page.getByText('Esta tienda no tiene coordenadas en')).toBeVisible()
})

test('a store is found among thousands by a few letters', async ({ player, backend }) => {
  const { stores } = backend.world
  const [espiga] = stores
  // Each copy gets its own id, short name and name; the rest is shared with the first store.
  for (let n = 1; n <= 2000; n++) {
    stores.push({ ...espiga!, id: `branch-${n}`, slug: `cafe-${n}`, name: `Café Ávila ${n}` })
  }
  const { page } = await player('admin', '/admin/ubicacion')
  const store = page.getByLabel('Tienda', { exact: true })
  // Written without the accent and without "Café", it must still find "Café Ávila 1999" and leave
  // out the other numbers.
  await page.getByLabel('Buscar tienda').fill('avila 1999')
  await expect(store.getByRole('option')).toHaveText([
    'Selecciona una tienda',
    'Café Ávila 1999 (@cafe-1999)',
  ])
  await store.selectOption('branch-1999')
  await page.getByLabel('Buscar tienda').fill('espiga')
  // The placeholder, the store that matches, and the chosen branch, which stays in the list
  // although it does not match. Without it the selection would be lost.
  await expect(store.getByRole('option')).toHaveCount(3)
  await expect(store).toHaveValue('branch-1999')
})
