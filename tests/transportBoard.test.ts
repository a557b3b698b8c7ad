/*
 * Follows rides and store deliveries through the browsers of passengers, drivers and stores,
 * against a back end that runs within the test's reach. A test first trims or edits the rides in
 * the back end's world, then opens pages for the people involved and checks that a step on one
 * side shows up on the other. Positions come from a replaced geolocation, which has to be set up
 * before the page loads. Many tests lose answers, fail reads or hold back the live connection, to
 * show that the pages catch up by themselves and that Fires are booked once.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { paths } from '@/core/links/paths'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import { personIn } from '../backend/server/users.ts'
import { AN_HOUR, deliver } from '../backend/shell/inbox.ts'
import { withdrawOffers } from '../backend/transport/callDrivers.ts'
import { deliveryOf, rideIn } from '../backend/transport/state.ts'
import { assignDriver } from '../backend/transport/trips.ts'
import { storedSession } from '../scripts/storedSession.ts'
import { newsLine, passTimeUntil, putAway, signInAs } from './app.ts'
import { expect, test } from './players.ts'

/**
 * Just the one method the helpers need, so that a whole page and a part of it, such as a dialog or
 * a card, both fit.
 */
type Within = Pick<Page, 'getByRole'>

/**
 * The start of the calls about this ride. Tests append a step, as in "/confirm", to choose the
 * call that fails.
 */
const RIDE = 'POST /api/transport/ride-valeria'
const PHOTO = 'backend/uploads/panjamon.webp'

/**
 * The name has to match in full. Otherwise "Aceptar" would also find "Aceptar Pedido".
 */
const button = (within: Within, name: string) => within.getByRole('button', { name, exact: true })
const card = (page: Page, text: string) =>
  page.getByRole('main').getByRole('listitem').filter({ hasText: text }).first()
/**
 * The view of a single ride, used by driver and passenger alike. The passenger's own panel, with
 * the offer and the form for a new ride, is the other dialog below.
 */
const tracking = (page: Page) => page.getByRole('dialog', { name: /^Seguimiento del/ })
const tracker = (page: Page) => page.getByRole('dialog', { name: /^Transporte/ })

const keepOnly = ({ world }: Backend, ...ids: string[]) => {
  // Puts a new list in place but keeps the ride objects, so a ride looked up earlier can still be
  // edited or pushed back. Without ids the list becomes empty.
  world.rides = world.rides.filter(({ id }) => ids.includes(id))
}

/** Lets the test set the device's position, and counts the running watches. */
async function steerPosition(page: Page) {
  // Takes effect at the next load, so call this before opening the page. Each load starts again
  // with no watches.
  await page.addInitScript(() => {
    const watches = new Map<number, PositionCallback>()
    let last = 0
    // The count is written to the html element, where the test can read it. The attribute is
    // missing until a watch has been started or cleared, so expecting "0" fails on a page that has
    // done neither.
    const count = () => (document.documentElement.dataset.watches = String(watches.size))
    navigator.geolocation.watchPosition = (heard) => {
      watches.set(++last, heard)
      count()
      return last
    }
    navigator.geolocation.clearWatch = (id) => void (watches.delete(id), count())
    // Hands the position to the watches that are running at that moment. A move without a watch is
    // lost, which is why tests wait for isWatched before they move.
    window.addEventListener('moved', (event) =>
      watches.forEach((heard) => heard({ coords: (event as CustomEvent).detail } as never)),
    )
  })
  return {
    moveTo: (latitude: number, longitude: number) =>
      page.evaluate((detail) => dispatchEvent(new CustomEvent('moved', { detail })), {
        latitude,
        longitude,
      }),
    isWatched: (expected = true) =>
      expect(page.locator('html')).toHaveAttribute('data-watches', expected ? '1' : '0'),
  }
}

async function takePhoto(page: Page, within: Within, label: string) {
  // The wait for the file chooser has to begin before the click, or the event could be missed.
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    button(within, label).click(),
  ])
  await chooser.setFiles(PHOTO)
}

test('a passenger follows her driver until the arrival, and he is paid once', async ({
  player,
  backend,
}) => {
  keepOnly(backend, 'ride-valeria')
  const asked = rideIn(backend.world, 'ride-valeria')
  // The tags must appear as plain text on the driver's card, not as bold type.
  Object.assign(asked, { notes: 'Portón <b>azul</b>' })
  // "My current location" means something only to the passenger. The driver is to read whose
  // location it is, "Ubicación de Valeria Soto".
  asked.from_location!.label = asked.from_location!.address = 'Mi ubicación actual'
  const [valeria, carlos] = [await player('valeria'), await player('carlos')]
  // Both devices are prepared before their pages open, as the replacement works from the next load
  // on.
  const [hers, his] = [await steerPosition(valeria.page), await steerPosition(carlos.page)]
  await valeria.page.goto('/games')
  await button(valeria.page, 'Solicitud de transporte activa').click()
  await expect(tracker(valeria.page)).toContainText('Abierta')
  await carlos.page.goto('/transport')
  await expect(card(carlos.page, 'Valeria')).toContainText('Tu ganancia: 315 🔥')
  await expect(card(carlos.page, 'Valeria')).toContainText('Notas Portón <b>azul</b>')
  // The button on the card just opens the ride. The one in the dialog, two lines further, accepts
  // it.
  await button(card(carlos.page, 'Valeria'), 'Aceptar').click()
  await expect(tracking(carlos.page)).toContainText('Origen: Ubicación de Valeria Soto')
  await button(tracking(carlos.page), 'Aceptar').click()

  await expect(tracker(valeria.page)).toContainText('En camino', { timeout: 10_000 })
  const accepted = backend.world.inboxMessages.find(
    ({ title }) => title === 'Tu viaje fue aceptado',
  )
  // She sees the acceptance in her open panel, so the message about it counts as read without
  // being opened.
  await expect.poll(() => accepted?.is_read, 'she has it before her').toBe(true)
  await hers.isWatched()
  // Her own position is shown with five decimals, 10.4965 as 10.49650. It must not be taken for
  // the driver's, who has sent none yet.
  await hers.moveTo(10.4965, -66.8489)
  await expect(tracker(valeria.page)).toContainText('Tu ubicación10.49650, -66.84890')
  await expect(tracker(valeria.page)).toContainText('Sin ubicación en vivo todavía.')
  await expect(tracking(carlos.page).getByRole('radio', { name: 'Transportista' })).toHaveCount(0)

  await his.isWatched()
  const { from: door, to } = rideIn(backend.world, 'ride-valeria').route_snapshot!
  // 0.001 degrees of latitude are about 111 metres, close enough to count as near the place.
  await his.moveTo(Number(door!.lat) + 0.001, Number(door!.lon))
  await expect(valeria.page.getByText('Cerca del origen')).toBeVisible()
  const { lat, lon } = to!
  await his.moveTo(Number(lat) + 0.001, Number(lon))
  await expect(tracker(valeria.page)).toContainText(/hace \d+sCerca del destino/)
  await expect(valeria.page.getByRole('img', { name: 'Posición del transportista' })).toBeVisible()

  await button(tracking(carlos.page), 'Confirmar Llegada').click()
  await expect(tracking(carlos.page)).toContainText('ENTREGA PENDIENTE')
  // After the arrival his position is no longer watched, even before she has confirmed it.
  await his.isWatched(false)
  // With the connection dropped and the answer to her confirmation lost, the page can learn only
  // by reading again that the arrival was stored. It must not report a failure.
  backend.dropConnections(valeria.id)
  backend.failNext({ call: `${RIDE}/confirm`, losesAnswer: true })
  await button(valeria.page, 'Confirmo que llegó').click()
  await expect(tracker(valeria.page)).toContainText('Solicitar transporte')
  await expect(valeria.page.getByText('No se pudo confirmar')).toHaveCount(0)
  await hers.isWatched(false)
  // A single entry of 315, although the answer to the confirmation was lost: a repeated attempt
  // must not pay him twice.
  expect(carlos.history().map(([, amount]) => amount)).toEqual([315])

  await expect(tracking(carlos.page)).toContainText('Llegada confirmadaRecibiste 315,00 🔥')
})

test('ending a ride far from its destination asks first', async ({ page, backend }) => {
  keepOnly(backend, 'ride-patricia')
  const ride = rideIn(backend.world, 'ride-patricia')
  const { lat, lon } = ride.route_snapshot!.to!
  const asked: string[] = []
  page.on('dialog', (question) => {
    asked.push(question.message())
    // Answers the question with no. The handler stays in place, so a further question would be
    // declined and recorded too.
    void question.dismiss()
  })
  await page.context().grantPermissions(['geolocation'])
  const stand = (latitude: number) =>
    page.context().setGeolocation({ latitude, longitude: Number(lon) })
  // One degree of latitude is about 111.2 km, so 0.0225 degrees are the 2.5 km named in the
  // question.
  await stand(Number(lat) + 0.0225)
  await signInAs(page, 'carlos')
  await page.goto('/transport')
  await button(page, 'Marcar Llegada').click()
  await expect
    .poll(() => asked)
    .toEqual([expect.stringMatching(/^Estás a 2,5 km del destino. ¿Ya/)])
  // Declining leaves the ride as it was.
  expect(ride.status).toBe('accepted')

  await stand(Number(lat))
  // The page may still work with the old position and ask again, which is declined. The attempt is
  // then repeated until the arrival is stored.
  await expect(async () => {
    // The button disappears when a slow answer arrives.
    if (ride.status === 'accepted') await button(page, 'Marcar Llegada').click({ timeout: 1000 })
    await expect.poll(() => ride.status, { timeout: 1000 }).toBe('delivered_pending')
  }).toPass()
  // The passenger sees the position of the arrival, not an older one.
  await expect.poll(() => Number(ride.route_snapshot!.driver?.lat)).toBe(Number(lat))
})

test('an order is delivered with two photos, and its store sees every step', async ({
  player,
  backend,
}) => {
  keepOnly(backend)
  const [store, carlos] = [
    await player('admin', '/store/brisa-spa/dashboard?tab=orders'),
    await player('carlos'),
  ]
  const { page } = carlos
  const device = await steerPosition(page)
  const desk = store.page.getByRole('main')
  const order = backend.world.orders.find(({ id }) => id === 'brisa-order-2')!
  // The store's orders must be on screen before the driver acts. The texts that change later then
  // show that an open page follows the delivery.
  await desk.getByText(/\d+ en proceso/).waitFor()
  await page.goto('/transport')
  // The acceptance is stored but its answer is lost. The driver still has to be told that it
  // succeeded.
  backend.failNext({ call: `POST /api/store/order/delivery/${order.id}`, losesAnswer: true })
  await button(card(page, 'Brisa'), 'Aceptar Pedido').click()
  await expect(page.getByText('Pedido aceptado exitosamente')).toBeVisible()
  await expect(desk).toContainText(/Delivery: en camino.*Transportista: carlos/)
  await device.isWatched()

  await button(page, 'Llegué a la tienda').click()
  await expect(desk).toContainText('Delivery: en tienda')
  const request_id = deliveryOf(backend.world, order.id)!.id
  const steps = `/api/transport/${request_id}`
  // The pickup is stored, but its answer and the check get lost. The next photo is still that of
  // the delivery.
  backend.failNext({ call: `POST ${steps}/pickup`, losesAnswer: true })
  backend.failNext({ call: 'GET /api/transport/requests/', status: 503 })
  await takePhoto(page, tracking(page), 'Recoger pedido (Foto)')
  await expect(desk).toContainText('Delivery: recogido')
  // The chooser opens but gets no file, as the page is reloaded while the driver is at the camera.
  const camera = page.waitForEvent('filechooser')
  await button(tracking(page), 'Entregado (Foto)').click()
  await camera

  // Many phones drop the page while the camera is open.
  await page.reload()
  await device.isWatched()
  // The call fails at the customer's door. The photo is kept, as it can't be taken again later.
  backend.failNext({ call: `POST ${steps}/deliver`, status: 503 })
  await takePhoto(page, page, 'Entregado (Foto)')
  await expect(page.getByText('No se pudo marcar como entregada')).toBeVisible()
  // Changes the address within the same document, without a load. pushState fires no popstate
  // event by itself, so one is sent to make the application notice.
  await page.evaluate(() => {
    history.pushState(null, '', '/market')
    dispatchEvent(new PopStateEvent('popstate'))
  })
  await expect(button(page, 'Entregado (Foto)')).toBeHidden()
  await page.goBack()
  // No file chooser is served this time: the press has to send the photo that was kept from the
  // failed call.
  await button(page, 'Entregado (Foto)').click()
  await expect(tracking(page).getByTitle(/^Foto de/)).toHaveCount(2)
  await expect(desk.getByRole('img', { name: 'Foto de la entrega' }).first()).toBeVisible()
  const delivery = deliveryOf(backend.world, order.id)!
  // The pickup was sent once despite its lost answer, and its photo holds the bytes of the file
  // unchanged.
  expect(
    backend.calls(`POST /api/transport/${delivery.id}/pickup`).map(({ body }) => body),
  ).toEqual([{ photo_base64: `data:image/webp;base64,${readFileSync(PHOTO, 'base64')}` }])

  const row = desk.getByRole('row').filter({ hasText: 'Transportista: carlos' })
  backend.failNext({ call: `POST ${steps}/confirm`, losesAnswer: true })
  await button(row, 'Verificar Entrega 🔥').click()
  await expect(store.page.getByText('Entrega confirmada y pago liberado')).toBeVisible()
  expect(delivery.status).toBe('completed')
  // The driver's history has one entry, the payout fixed in the delivery's price, although the
  // store's confirmation lost its answer.
  expect(carlos.history().map(([, amount]) => amount)).toEqual([
    delivery.pricing_snapshot.driver_payout_fires,
  ])
  await device.isWatched(false)
})

test('a driver whose ride is cancelled is told, and reports the position for the other one', async ({
  player,
  backend,
}) => {
  keepOnly(backend, 'ride-valeria', 'ride-patricia')
  backend.world.rides.reverse()
  const [valeria, { page }] = [await player('valeria', '/games'), await player('carlos')]
  const device = await steerPosition(page)
  await page.goto('/transport?requestId=ride-valeria')
  const { lat, lng } = rideIn(backend.world, 'ride-valeria').from_location!.coords!
  // The replaced geolocation covers watches alone, so a single request for the position is still
  // answered from this setting. 0.027 degrees of latitude are about 3 km.
  await page.context().setGeolocation({ latitude: Number(lat) - 0.027, longitude: Number(lng) })
  await page.context().grantPermissions(['geolocation'])
  await page.reload()
  await expect(tracking(page)).toContainText('El punto de partida está a 3 km de ti')
  await button(tracking(page), 'Aceptar').click()
  await expect(button(page, 'Detener tracking')).toBeVisible()
  await button(valeria.page, 'Solicitud de transporte activa').click()
  await button(valeria.page, 'Cancelar').click()
  await expect(tracking(page)).toContainText('Esta solicitud fue cancelada.')
  // The other accepted ride still needs the position, so the watch goes on after the first one was
  // cancelled.
  await device.isWatched()

  // If the event of its end got lost, the next report is refused and shows it.
  rideIn(backend.world, 'ride-patricia').status = 'cancelled'
  // The position is moved until one report has gone out. Since that report is refused and the
  // watch ends, further moves add none and the count stays at one.
  await expect(async () => {
    await device.moveTo(10.5, -66.9)
    expect(backend.calls('POST /api/transport/ride-patricia/location')).toHaveLength(1)
  }).toPass()
  await device.isWatched(false)
})

test('a passenger on another page is told that a driver comes, and confirms the arrival from there', async ({
  player,
  backend,
  request,
}) => {
  // Turns the ride back into an open one without a driver, so that it can be accepted here.
  Object.assign(rideIn(backend.world, 'ride-patricia'), { status: 'open', driver_user_id: null })
  const { page } = await player('patricia', '/games')
  await button(page, 'Solicitud de transporte activa').waitFor()
  // Carlos acts through the API alone, with the token of his stored session. No page of his is
  // open.
  const drive = (step: string) =>
    request.post(`/api/transport/ride-patricia/${step}`, {
      headers: { authorization: `Bearer ${storedSession('carlos').token}` },
    })
  // The reads fail just after the event, and no other event follows to repeat them.
  const loseThrice = (call: string) => backend.failNext({ call, losesAnswer: true, times: 3 })
  loseThrice('GET /api/messages/unread-count')
  loseThrice('GET /api/messages')
  loseThrice('GET /api/transport/requests/ride-patricia')
  await drive('accept')
  // The long limit leaves time for the reads that fail first and are then repeated.
  await expect(newsLine(page)).toHaveText('Tu viaje fue aceptado', { timeout: 40_000 })
  await drive('deliver')
  // The notice leads to the ride's dialog from the page she is on; she need not open the transport
  // page.
  await button(newsLine(page), 'Tu transportista marcó la llegada').click()
  await button(tracking(page), 'Confirmo que llegó').click()
  await expect.poll(() => rideIn(backend.world, 'ride-patricia').status).toBe('completed')
  // Once she has confirmed, the notice has nothing left to ask for and goes away.
  await expect(newsLine(page)).toHaveCount(0)
})

test('a message about the way back opens that ride, not the one before it', async ({
  player,
  backend,
}) => {
  keepOnly(backend, 'ride-valeria', 'ride-patricia')
  const { page, id } = await player('valeria', '/games')
  for (const [rideId, minutes] of [
    ['ride-valeria', 20],
    ['ride-patricia', 50],
  ] as const) {
    // Both rides are hers and start within the hour, after 20 and after 50 minutes. The earlier
    // one would be the obvious choice, so the id in the message has to decide.
    const scheduled_at = new Date(Date.now() + minutes * 60_000).toISOString()
    Object.assign(rideIn(backend.world, rideId), { requester_user_id: id, scheduled_at })
  }
  deliver(backend, id, {
    title: 'Falta menos de una hora para tu viaje',
    content: 'Destino: Calle Madrid',
    metadata: { request_id: 'ride-patricia', kind: 'ride' },
    sayFor: AN_HOUR,
  })
  await button(newsLine(page), 'Falta menos de una hora para tu viaje').click()
  await expect(tracking(page)).toContainText('Calle Madrid')
  await expect(button(tracking(page), 'Confirmar Llegada'), 'a step of the driver').toHaveCount(0)
})

test("a store's till says that an order has lost its driver, until another one takes it", async ({
  player,
  request,
}) => {
  const { page } = await player('daniela', '/store/brisa-spa/pos')
  // Waits until the page is up before the driver takes the order and gives it back.
  await expect(page.getByTitle('Mensajes')).toBeVisible()
  const asCarlos = async (path: string) =>
    (
      await request.post(`/api/${path}`, {
        headers: { authorization: `Bearer ${storedSession('carlos').token}` },
        data: { photo_base64: 'data:image/png;base64,AAAA' },
      })
    ).json()
  const take = async (): Promise<string> =>
    (await asCarlos('store/order/delivery/brisa-order-2/accept-driver')).request.id
  // Taking an order yields the id of its request, which the cancellation needs. Arguments are
  // evaluated first, so the order is taken before it is given back.
  await asCarlos(`transport/${await take()}/cancel`)
  await expect(newsLine(page)).toHaveText(/^Pedido sin transportista: #\d+ de Brisa Spa y Viajes$/)
  // The same driver may take it again, and the till then drops its notice.
  await take()
  await expect(newsLine(page)).toHaveCount(0)
})

test('a ride cancelled by the other person is reported on every page, and the notice leads to it', async ({
  player,
  backend,
  request,
}) => {
  keepOnly(backend, 'ride-valeria', 'ride-patricia')
  // These are the rides in the world itself, so setting their fields changes what the back end
  // answers.
  const rides = ['ride-valeria', 'ride-patricia'].map((id) => rideIn(backend.world, id))
  const [valeria, carlos] = [await player('valeria', '/games'), await player('carlos', '/games')]
  for (const ride of rides) {
    Object.assign(ride, { status: 'accepted', driver_user_id: carlos.id })
  }
  const callOff = (id: string, who: PersonName) =>
    request.post(`/api/transport/${id}/cancel`, {
      headers: { authorization: `Bearer ${storedSession(who).token}` },
    })
  const said = ({ page }: typeof carlos) =>
    newsLine(page).getByRole('button', { name: /^Viaje cancelado/ })
  await button(valeria.page, 'Solicitud de transporte activa').waitFor()
  await expect(valeria.page.getByTitle('Botón principal QOR')).toHaveText(/2$/)

  // Another message comes just before: a burst of them is read only once.
  deliver(backend, valeria.id, { title: 'Rifa', content: 'Ganaste' })
  // Her phone is away, and drops the page.
  await putAway(valeria.page)
  await callOff('ride-valeria', 'carlos')
  await expect(said(valeria)).toBeVisible()
  // The notice has to survive the reload and still lead to the cancelled ride.
  await valeria.page.reload()
  await said(valeria).click()
  await expect(tracking(valeria.page)).toContainText('Esta solicitud fue cancelada.')
  // He cancelled the ride himself, so he gets no notice of it.
  await expect(said(carlos)).toHaveCount(0)

  // While his page is opening, it can't receive events yet.
  let connect!: () => void
  // Holds the live connection of his next page back until connect is called. The test thereby
  // decides what happens before the page can hear events.
  const isCalledOff = new Promise<void>((resolve) => (connect = resolve))
  await carlos.page.routeWebSocket(/socket\.io/, async (line) => {
    await isCalledOff
    line.connectToServer()
  })
  // The ride is cancelled after the page has read its messages, so that first read can't contain
  // the notice. The page has to read again once it is connected.
  const inbox = carlos.page.waitForResponse(/\/api\/messages$/)
  await carlos.page.goto('/store/la-espiga')
  await (await inbox).finished()
  await callOff('ride-patricia', 'patricia')
  connect()
  await said(carlos).click()
  await expect(tracking(carlos.page)).toContainText('Esta solicitud fue cancelada.')
  await expect(said(carlos)).toHaveCount(0)

  // The board reports it too, as the ride's card may be out of view.
  await button(tracking(carlos.page), 'Cerrar').last().click()
  // Reopened directly in the world, without an event, so that it can be cancelled a second time,
  // now by the passenger.
  rides[0]!.status = 'accepted'
  await callOff('ride-valeria', 'valeria')
  await expect(said(carlos)).toHaveText('Viaje cancelado: Valeria Soto')
})

test('a driver who has scrolled down the board stays there when new rides appear above', async ({
  player,
  backend,
}) => {
  const asked = rideIn(backend.world, 'ride-valeria')
  // Builds the rides numbered from newest to 21, where a lower number is more recent. Starting at
  // 3 gives 19 rides; going down to 1 and 0 adds newer ones on top, making 21 and 22.
  const ridesFrom = (newest: number) =>
    Array.from({ length: 22 - newest }, (_, index) => ({
      ...asked,
      id: `ride-${newest + index}`,
      notes: `Timbre ${newest + index}`,
      created_at: new Date(Date.now() - (newest + index) * 60_000).toISOString(),
    }))
  backend.world.rides = ridesFrom(3)
  const { page, id } = await player('carlos', '/transport')
  const read = page.getByText('Timbre 20')
  await read.scrollIntoViewIfNeeded()
  // The distance of the ride he is reading from the top of the window. It is undefined when the
  // ride is not drawn.
  const top = async () => (await read.boundingBox())?.y
  const before = await top()
  // The first time, the list becomes too long to be drawn in full.
  for (const newest of [1, 0]) {
    backend.world.rides = ridesFrom(newest)
    backend.emit([`user:${id}`], 'transport:new_request', {})
    // The size announced by the list shows that the new rides have arrived, 21 in the first round
    // and 22 in the second.
    await expect(page.locator(`[aria-setsize="${22 - newest}"]`).first()).toBeAttached()
    // A ride far above the one being read is not drawn, which shows that the list holds just the
    // part around the view.
    await expect(page.getByText('Timbre 4', { exact: true })).toHaveCount(0)
    // Both rounds are compared with the first position, so small shifts can't add up unnoticed.
    expect(Math.abs((await top())! - before!)).toBeLessThan(30)
  }
})

test('a ride for next week leaves room for one now, and the notice of its end names the refund', async ({
  player,
  backend,
}) => {
  keepOnly(backend, 'ride-valeria', 'ride-patricia')
  const [later, now] = ['ride-valeria', 'ride-patricia'].map((id) => rideIn(backend.world, id))
  // Seven days of 86,400,000 ms each.
  later!.scheduled_at = new Date(Date.now() + 7 * 86_400_000).toISOString()
  const [valeria, carlos] = [await player('valeria'), await player('carlos')]
  const [hers, his] = [await steerPosition(valeria.page), await steerPosition(carlos.page)]
  now!.status = 'completed'
  await carlos.page.goto('/transport?requestId=ride-valeria')
  await expect(tracking(carlos.page)).toContainText('Programado: ')
  await button(tracking(carlos.page), 'Aceptar').click()
  // Tracking is offered but has not started, as the ride is a week away. The passenger's side is
  // checked for the same below.
  await expect(button(carlos.page, 'Iniciar tracking')).toBeVisible()

  await valeria.page.goto('/games')
  await button(valeria.page, 'Solicitud de transporte activa').click()
  await expect(tracker(valeria.page)).toContainText(/Programado: .*Aceptada.*Solicitar transporte/)
  await valeria.page.getByRole('button', { name: /^Programado/ }).click()
  await expect(button(valeria.page, 'Activar mi tracking')).toBeVisible()
  await expect(tracker(valeria.page)).not.toContainText('En camino')
  await button(valeria.page, 'Volver').click()
  expect(backend.calls('POST /api/transport/ride-valeria/location')).toEqual([])

  // Changed without an event, so her panel finds the ride by reading again, hence the limit of ten
  // seconds. The ride under way is shown before the planned one.
  Object.assign(now!, { status: 'accepted', requester_user_id: valeria.id })
  await expect(tracker(valeria.page)).toContainText(/En camino.*Programado: /, { timeout: 10_000 })
  await hers.isWatched()
  await carlos.page.reload()
  await his.isWatched()
  await button(tracking(carlos.page), 'Cerrar').last().click()
  await button(card(carlos.page, 'Patricia'), 'Cancelar').click()
  // Drivers add up their day from these lines, so a cancelled ride names no Fires.
  await expect(card(carlos.page, 'Cancelada')).not.toContainText('🔥')
  await expect(tracker(valeria.page)).toContainText(
    'El transportista canceló tu viaje a Calle Madrid.Se devolvieron 180,00 🔥.',
  )
  await expect(tracker(valeria.page)).toContainText('Solicitar transporte')
  await hers.isWatched(false)
  await button(valeria.page, 'Cerrar').last().click()
  // The notice of the refund belongs to the moment. After a reload the panel shows the planned
  // ride that is left.
  await valeria.page.reload()
  await button(valeria.page, 'Solicitud de transporte activa').click()
  await expect(tracker(valeria.page)).toContainText('Programado: ')
  await expect(tracker(valeria.page)).not.toContainText('devolvieron')

  // The way back is due before the first ride has ended.
  later!.scheduled_at = new Date(Date.now() + 1_800_000).toISOString()
  now!.status = 'accepted'
  await expect(tracker(valeria.page)).toContainText(/En camino.*Programado: .*Aceptada/, {
    timeout: 10_000,
  })
})

test('an offer is raised once, corrected places stay on the device, and cancelling refunds', async ({
  player,
  backend,
}) => {
  const { page, history } = await player('valeria', '/games')
  await button(page, 'Solicitud de transporte activa').click()
  // The field is still empty, so the offer is refused with a hint.
  await button(page, 'Aumentar oferta').click()
  await expect(page.getByText('Solo se permiten números enteros')).toBeVisible()
  // The presses add up to 100. The letter typed afterwards must not spoil that number.
  await button(page, '+50').click()
  await button(page, '+50').click()
  await page.getByLabel('Fuegos adicionales').pressSequentially('x')
  // The raise is stored but its answer is lost. The page must show 100 once, for a total of 450,
  // and clear the field so that it is not sent again.
  backend.failNext({ call: `${RIDE}/boost`, losesAnswer: true })
  await button(page, 'Aumentar oferta').click()
  await expect(tracker(page)).toContainText(/Boost: 100,00 🔥450,00 🔥/)
  await expect(page.getByLabel('Fuegos adicionales')).toHaveValue('')

  await button(page, 'Editar').click()
  // An address with a comma and numbers is not a pair of coordinates. An empty origin is accepted,
  // as the next attempt shows.
  await page.getByLabel('Origen (link o lat,lng)').fill('Calle 5, 10')
  await page.getByLabel('Destino (link o lat,lng)').fill('10.5,-66.9')
  await button(page, 'Aplicar').click()
  await expect(page.getByText('No pude extraer coordenadas del Origen')).toBeVisible()
  await page.getByLabel('Origen (link o lat,lng)').fill('')
  await button(page, 'Aplicar').click()
  await expect(page.getByRole('link', { name: 'Abrir ruta' })).toHaveAttribute(
    'href',
    /destination=10.5%2C-66.9&/,
  )
  // The corrected destination changes the link to the route, while the places of the ride itself
  // stay as they were.
  await expect(tracker(page)).toContainText('Sabana Grande')

  // A driver has accepted meanwhile, so the offer need not be raised.
  const ride = backend.world.rides.find(({ id }) => id === 'ride-valeria')!
  // Set without an event, so the page still offers the raise. It is refused and costs nothing, as
  // the history at the end shows.
  ride.status = 'accepted'
  await button(page, '+50').click()
  await button(page, 'Aumentar oferta').click()
  await expect(page.getByText('no se aumentó la oferta')).toBeVisible()
  ride.status = 'open'

  // The reason given by the back end is shown in its own words, and the ride can be cancelled
  // again afterwards.
  backend.failNext({ call: `${RIDE}/cancel`, status: 400, body: { error: 'Espera un minuto' } })
  await button(page, 'Cancelar').click()
  await expect(page.getByText('Espera un minuto')).toBeVisible()
  await button(page, 'Cancelar').click()
  await expect(tracker(page)).toContainText('Solicitar transporte')
  // One charge of 100 for the raise, then the whole offer back: the first 350 plus the added 100.
  // The newest entry comes last.
  expect(history().map(([, amount]) => amount)).toEqual([-100, 450])
})

test('a driver reports at most every four seconds until he stops, and bills by a link', async ({
  page,
  backend,
}) => {
  keepOnly(backend, 'ride-patricia')
  const reports = () => backend.calls('POST /api/transport/ride-patricia/location')
  const device = await steerPosition(page)
  // Installed before the page opens, so that the pause between two reports runs on the fake clock.
  await page.clock.install()
  await signInAs(page, 'carlos')
  await page.goto('/transport?requestId=ride-patricia')
  await device.isWatched()
  // The first position goes out at once. The others fall into the pause of four seconds, and just
  // the last of them is sent when it ends, hence 1 and 3 but no 2.
  for (const step of [1, 2, 3]) await device.moveTo(step, -66)
  await passTimeUntil(page, () => reports().some(({ body }) => body.lat === 3))
  expect(reports().map(({ body }) => body.lat)).toEqual([1, 3])

  await button(page, 'Detener tracking').click()
  await button(tracking(page), 'Cerrar').last().click()
  await expect(page).toHaveURL('/transport')
  await device.isWatched(false)

  // An answer without a bill counts as a failure even though its status is 200. The next attempt
  // then gets a real bill.
  backend.failNext({ call: 'POST /api/transport/ride-patricia/payment', status: 200, body: {} })
  await button(page, 'Factura QR').click()
  await expect(page.getByText('No se pudo generar la factura')).toBeVisible()
  await button(page, 'Cerrar').click()
  await button(page, 'Factura QR').click()
  await expect(button(page, 'Ampliar QR')).toBeVisible()
  const bill = backend.world.rideBills.at(-1)!
  // The link is complete, with the origin of the page, since it is meant to be passed on.
  await expect(page.getByRole('link', { name: 'Abrir link' })).toHaveAttribute(
    'href',
    new URL(`/transport/pay/${bill.id}`, page.url()).href,
  )
  // Only this notice tells the driver that the passenger has paid.
  const headers = { authorization: `Bearer ${storedSession('patricia').token}` }
  await page.request.post(`/api/transport/payments/${bill.id}/pay`, { headers })
  await button(page, 'Cerrar').last().click()
  await expect(newsLine(page)).toHaveText('Patricia León pagó tu factura')
})

test('a tablet that a driver left at home does not report its position', async ({
  player,
  backend,
}) => {
  keepOnly(backend, 'ride-patricia')
  // The same person on two devices, each with its own page and its own steered position.
  const [phone, tablet] = [await player('carlos'), await player('carlos')]
  const [onTheWay, atHome] = [await steerPosition(phone.page), await steerPosition(tablet.page)]
  // The latitude tells the devices apart: the tablet stays at 10, while the phone starts at 10.2
  // and moves on by 0.01 each time.
  const reports = () =>
    backend.calls('POST /api/transport/ride-patricia/location').map(({ body }) => body.lat)
  for (const { page } of [phone, tablet]) {
    await page.clock.install()
    await page.goto('/transport')
  }
  await onTheWay.isWatched()
  await atHome.isWatched()
  let lat = 10.2
  const drive = async () => {
    lat += 0.01
    await onTheWay.moveTo(lat, -66)
    await passTimeUntil(phone.page, () => reports().includes(lat))
    await atHome.moveTo(10, -66)
    // After this pause the next position is sent at once.
    await tablet.page.clock.runFor(5000)
  }
  await drive()
  // At first the tablet does report, as it can't know yet that the phone is the one on the way.
  await expect.poll(reports).toContain(10)
  // The tablet learns of the phone as soon as it is connected.
  await expect(async () => {
    const before = reports().length
    // Each attempt looks just at the reports since its own start, three or more. If the tablet
    // still sent one of them, the next attempt begins afresh.
    while (reports().length < before + 3) await drive()
    expect(reports().slice(before)).not.toContain(10)
  }).toPass()
})

test('a driver on another page is told of a ride that has waited for a minute, until somebody takes it', async ({
  player,
  backend,
  request,
}) => {
  keepOnly(backend, 'ride-valeria')
  const { page } = await player('carlos', '/games')
  // The message he starts with is counted, so the page is ready before the offer is raised.
  await expect(page.getByTitle('Mensajes')).toHaveText('1')
  const raise = () =>
    request.post('/api/transport/ride-valeria/boost', {
      headers: { authorization: `Bearer ${storedSession('valeria').token}` },
      data: { add_fires: 1 },
    })
  await raise()
  const said = newsLine(page).getByRole('button', { name: /^Valeria Soto aumentó su oferta/ })
  // This is the back end's clock, not the page's. The message arrives at once, raising the count
  // to 2, but after 59 seconds the notice is still held back. One second more completes the
  // minute.
  backend.world.clock.pass(59_000)
  await expect(page.getByTitle('Mensajes')).toHaveText('2')
  await expect(said).toHaveCount(0)
  backend.world.clock.pass(1000)
  await expect(said).toBeVisible()
  // Once the offer is withdrawn, the notice must go, as there is nothing left to accept.
  withdrawOffers(backend, 'ride-valeria')
  await expect(said).toHaveCount(0)

  await raise()
  backend.world.clock.pass(60_000)
  await said.click()
  await expect(button(tracking(page), 'Aceptar')).toBeVisible()
})

test('a driver whose acceptance seemed to fail is told on any page that the passenger waits', async ({
  page,
  backend,
}) => {
  keepOnly(backend, 'ride-valeria')
  await signInAs(page, 'carlos')
  await page.goto(paths.transport)
  await button(card(page, 'Valeria Soto'), 'Aceptar').click()
  // The request does not reach the back end, so the page is right to report a failure at this
  // point.
  backend.failNext({ call: `${RIDE}/accept`, neverArrives: true })
  await button(tracking(page), 'Aceptar').click()
  await expect(page.getByText(/^No se pudo aceptar la solicitud/)).toBeVisible()
  // From here on reads fail until the network is restored, so the page can't find out how the ride
  // stands.
  backend.failNext({ call: 'GET', neverArrives: true, thenAwayFor: Infinity })
  // The back end stores the acceptance only after the page's first check.
  const { world } = backend
  assignDriver(backend, rideIn(world, 'ride-valeria'), personIn(world, PEOPLE.carlos.id))
  await button(tracking(page), 'Cerrar').first().click()
  // He leaves the board while a read is failing. The check must go on across pages and finish when
  // the network is back.
  const isDead = page.waitForEvent('requestfailed')
  await page.getByRole('link', { name: 'Mercado' }).click()
  await isDead
  backend.restoreNetwork()
  const notice = page
    .getByRole('listitem')
    .filter({ hasText: 'Sí aceptaste el viaje de Valeria Soto' })
  // This is how an open match makes the page ask before it is left.
  const setUnsaved = (isNow: boolean) =>
    page.evaluate((now) => document.body.toggleAttribute('data-unsaved', now), isNow)
  await setUnsaved(true)
  // He chooses to stay, so the address does not change and the notice has to remain for the second
  // press.
  page.once('dialog', (question) => void question.dismiss())
  await button(notice, 'Ver').click()
  await expect(page).toHaveURL(/market/)
  await setUnsaved(false)
  await button(notice, 'Ver').click()
  await expect(button(tracking(page), 'Confirmar Llegada')).toBeVisible()
  await expect(notice).toBeHidden()
})

test('a driver who accepts a store’s order too late is told who has it', async ({
  page,
  backend,
}) => {
  keepOnly(backend, 'delivery-espiga')
  await signInAs(page, 'sofia')
  await page.goto('/transport')
  await button(card(page, 'Residencias El Ávila'), 'Aceptar').click()
  const { world } = backend
  // Another driver gets the order after this one has opened it, so the button is still there but
  // comes too late.
  assignDriver(backend, rideIn(world, 'delivery-espiga'), personIn(world, PEOPLE.luis.id))
  await button(tracking(page), 'Aceptar').click()
  await expect(tracking(page)).toContainText('Ya lo lleva luis.')
})

test('the board hears of new requests, and says why one is gone', async ({ page, backend }) => {
  keepOnly(backend, 'ride-valeria')
  await signInAs(page, 'carlos')
  await page.goto('/transport')
  await button(card(page, 'Valeria'), 'Aceptar').click()
  // Another driver takes it only now: a board that reads it earlier has no button to press.
  await page.route('**/accept', (route) => {
    const taken = { status: 'accepted', driver_user_id: PEOPLE.admin.id } as const
    Object.assign(rideIn(backend.world, 'ride-valeria'), taken)
    return route.continue()
  })
  // The notice disappears by itself, so the wait for it begins before the press.
  await Promise.all([
    page.getByText('Esta solicitud ya no está disponible').waitFor(),
    button(tracking(page), 'Aceptar').click(),
  ])
  await expect(tracking(page)).toContainText('la tomó otro transportista')
  // The page knows it at once, without the repeated reads of a failure.
  expect(backend.calls('GET /api/transport/requests/ride-valeria').length).toBeLessThan(3)
  await expect(button(tracking(page), 'Aceptar')).toHaveCount(0)
  await button(tracking(page), 'Cerrar').last().click()
  await expect(page.getByText('Sin solicitudes de personas')).toBeVisible()
  // A driver who opens an older message is told, too.
  await page.goto('/transport?requestId=ride-valeria', { waitUntil: 'commit' })
  await page.getByText('la tomó otro transportista').waitFor()
  // The id has gone from the address, so the gone request would not be opened again by a reload.
  await expect(page).toHaveURL('/transport')

  rideIn(backend.world, 'ride-valeria').status = 'open'
  // After the load the page may not be connected yet, and an event sent too early is lost. It is
  // therefore repeated until its notice shows.
  await expect(async () => {
    backend.emit(`user:${PEOPLE.carlos.id}`, 'transport:new_request', { fare_usdt: 3.5 })
    await expect(page.getByText('📦 Nuevo pedido de Tienda ($3.5)')).toBeVisible({ timeout: 1000 })
  }).toPass()
  await expect(card(page, 'Valeria')).toBeVisible()
  rideIn(backend.world, 'ride-valeria').status = 'cancelled'
  // The ride's new status alone reaches nobody; this event makes the open board drop it.
  backend.emit(`user:${PEOPLE.carlos.id}`, 'transport:request_gone', { id: 'ride-valeria' })
  await expect(page.getByText('Sin solicitudes de personas')).toBeVisible()
})

test('a driver who comes back to the board sees new requests', async ({ page, backend }) => {
  // Looked up before the list is emptied, so that the same ride can be put back later.
  const asked = rideIn(backend.world, 'ride-valeria')
  keepOnly(backend)
  await signInAs(page, 'carlos')
  await page.goto('/transport')
  const none = page.getByText('Sin solicitudes de personas')
  await expect(none).toBeVisible()
  await page.getByRole('link', { name: 'Lobby' }).click()
  // The address changes before the board disappears.
  await expect(none).toBeHidden()
  // No event goes with the new ride, so the board has to read again when he returns.
  backend.world.rides.push(asked)
  await page.goBack()
  await expect(card(page, 'Valeria')).toBeVisible()
})

test('a request that came while the page was connecting is on the board', async ({
  page,
  backend,
}) => {
  const asked = rideIn(backend.world, 'ride-valeria')
  keepOnly(backend)
  let connect = () => {}
  const isTime = new Promise<void>((resolve) => (connect = resolve))
  // The page's live connection waits until connect is called, while its ordinary requests get
  // through. The board can thus load empty first.
  await page.routeWebSocket(/socket\.io/, async (line) => {
    await isTime
    line.connectToServer()
  })
  await signInAs(page, 'carlos')
  await page.goto('/transport')
  await expect(page.getByText('Sin solicitudes de personas')).toBeVisible()
  // The ride comes after the first read and without an event. Becoming connected has to be reason
  // enough for the board to read again.
  backend.world.rides.push(asked)
  connect()
  await expect(card(page, 'Valeria')).toBeVisible()
})

test('a board that failed recovers by itself, and does not look empty meanwhile', async ({
  page,
  backend,
}) => {
  keepOnly(backend)
  await page.clock.install()
  await signInAs(page, 'carlos')
  await page.goto('/transport')
  const none = page.getByText('Sin solicitudes de personas')
  await expect(none).toBeVisible()
  const tellOfRequest = () => backend.emit(`user:${PEOPLE.carlos.id}`, 'transport:new_request', {})
  // Repeating the event until its notice appears proves that the connection is open, so the later
  // event can't get lost.
  await expect(async () => {
    tellOfRequest()
    await expect(page.getByText('📦 Nuevo pedido de Tienda')).toBeVisible({ timeout: 1000 })
  }).toPass()
  // The live connection is open by now. Many reads have to fail, as both the event and the frame
  // repeat theirs.
  backend.failNext({ call: 'GET /api/transport/requests', status: 500, times: 12 })
  tellOfRequest()
  await passTimeUntil(page, page.getByText('Error al cargar datos.'))
  // While the error is shown, the board must not claim that there are no requests.
  await expect(none).toHaveCount(0)
  // Nothing but time passes here: the board repeats its reads until one succeeds, and then both
  // shows the empty list and drops the error.
  await passTimeUntil(page, none)
  await expect(page.getByText('Error al cargar datos.')).toHaveCount(0)
})

test('the board is refreshed on a slow connection, even while other rides come and go', async ({
  player,
  backend,
}) => {
  const { page } = await player('carlos', '/transport')
  await expect(card(page, 'Valeria')).toBeVisible()
  await page.route('**/api/transport/requests?*', async (route) => {
    // Holds each read of the list back for a second of real time.
    await new Promise((done) => setTimeout(done, 1000))
    await route.continue()
  })
  rideIn(backend.world, 'ride-valeria').notes = 'Portón azul'
  // The withdrawals come every 400 ms, while a read takes at least 1000 ms. A board that dropped
  // its running read at each of them would not finish one, and the changed note would not appear.
  const rush = setInterval(() => withdrawOffers(backend, 'taken'), 400)
  await expect(card(page, 'Valeria')).toContainText('Portón azul')
  clearInterval(rush)
})
