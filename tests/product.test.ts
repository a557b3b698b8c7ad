/*
 * Opens products by their links, makes choices in the dialog and compares what it shows with what
 * lands in the cart. The cart is read from the browser's storage under Maria's key, so those
 * checks need her to be signed in. Tests that need other goods or calendars change the backend's
 * world before the page loads it. The group "a customer" signs in before each test; the tests
 * outside it start as a visitor, and two of them sign in midway to see what survives.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE } from '../backend/server/people.ts'
import type { CartLine } from '../src/store/orders/cartRecords.ts'
import type { Product } from '../src/store/records.ts'
import { expect, signInAs, test } from './app.ts'
import { signIn } from './signInSteps.ts'

/**
 * The address alone opens the dialog. Waiting for it keeps the next step from acting on the shop
 * page behind it.
 */
async function open(page: Page, store: 'la-espiga' | 'brisa-spa', product: string): Promise<void> {
  await page.goto(`/store/${store}?product=${product}`)
  await page.getByRole('dialog').waitFor()
}
/**
 * A string also matches a part of a name, regardless of case; a pattern with ^ is needed where the
 * beginning matters.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const add = (page: Page) => button(page, 'Agregar al carrito').click()

/**
 * The function runs in the browser and can't see this module's variables, so the key is passed in.
 * A cart that was never stored counts as empty.
 */
const cartOf = async (page: Page) =>
  page.evaluate(
    (key) => JSON.parse(localStorage.getItem(key) ?? '[]') as CartLine[],
    `tq_global_store_cart_v1:${PEOPLE.maria.id}`,
  )
/**
 * Shortens each line to its quantity, unit price and option names, such as [3, 1, 'Pollo']. The
 * order of the names counts in comparisons, too.
 */
const linesOf = async (page: Page) =>
  (await cartOf(page)).map(({ quantity, unitPrice, modifiers }) => [
    quantity,
    unitPrice,
    ...modifiers.map(({ name }) => name),
  ])

/** Changes a product before the page reads it. */
function change(backend: Backend, id: string, changes: Partial<Product>): void {
  // These are the backend's own objects, changed in place. A list such as `modifiers` is replaced
  // as a whole, and an unknown id makes Object.assign throw.
  const products = backend.world.stores.flatMap((store) => store.products)
  Object.assign(
    products.find((product) => product.id === id)!,
    changes,
  )
}

test('the link of a sold-out product says so, and sells none', async ({ page, backend }) => {
  // Must come before the page is opened, which reads the product only then.
  change(backend, 'espiga-canilla', { stock: 0 })
  await open(page, 'la-espiga', 'espiga-canilla')
  await expect(button(page, 'Agotado')).toBeDisabled()
  await expect(button(page, 'Agregar al carrito')).toHaveCount(0)
})

test.describe('a customer', () => {
  test.beforeEach(({ page }) => signInAs(page, 'maria'))

  test('adds exactly what the dialog shows', async ({ page }) => {
    await open(page, 'la-espiga', 'espiga-desayuno')
    const dialog = page.getByRole('dialog', { name: 'Desayuno criollo' })
    // Two extras are allowed: a third one replaces the first.
    for (const option of [/Malta/, /Aguacate/, /Carne mechada/, /Nata/]) {
      await button(page, option).click()
    }
    await expect(button(page, /Aguacate/)).toHaveAttribute('aria-pressed', 'false')
    await button(page, 'Más: Cantidad').click()
    // Two units at 7,90 make 15,80.
    await expect(dialog).toContainText('$15,80 USD')
    await expect(dialog).toContainText('(7,90 USD c/u)')
    // The phone drops the page while the customer asks somebody which drink to take.
    await page.reload()
    await expect(dialog).toContainText('(7,90 USD c/u)')
    // The second click of the pair must not add the breakfast again.
    await button(page, 'Agregar al carrito').dblclick()
    await expect(page.getByText('Agregado: Desayuno criollo')).toBeVisible()
    await expect(dialog).toBeHidden()
    // One line with quantity 2; a counted second click would show here as more. Aguacate is gone,
    // and the options are in the dialog's choice of order.
    expect(await linesOf(page)).toEqual([[2, 7.9, 'Malta', 'Carne mechada', 'Nata']])
  })

  test('can unselect a colour, and buys nothing without one', async ({ page, backend }) => {
    const gold = { id: 'dorado', name: 'Dorado', group_name: 'Color', price_adjustment_usdt: 1 }
    // With the only colour at 1 above the price of 2, one canilla costs 3.
    change(backend, 'espiga-canilla', { price_usdt: 2, modifiers: [gold] })
    await open(page, 'la-espiga', 'espiga-canilla')
    await button(page, /Dorado/).click()
    await button(page, /Dorado/).click()
    await expect(button(page, /Dorado/)).toHaveAttribute('aria-pressed', 'false')
    // The first tap had already bought one at 2 + 1 = 3. The second neither buys another nor takes
    // that line away.
    expect(await linesOf(page)).toEqual([[1, 3, 'Dorado']])
  })

  test('types the quantity, here and in the cart, and "1,5" never becomes 15', async ({ page }) => {
    await open(page, 'la-espiga', 'espiga-canilla')
    const dialog = page.getByRole('dialog')
    const quantity = dialog.getByRole('textbox', { name: 'Cantidad' })
    await quantity.click()
    // Typing right after a click must give 50, without the old digits beside it: 50 × 0,80 =
    // 40,00.
    await page.keyboard.type('50')
    await expect(dialog).toContainText('$40,00 USD')
    await quantity.press('ControlOrMeta+A')
    // Typed key by key, since the comma has to be refused as it comes. The 5 after it must not
    // count either: the total stays at 0,80, where 15 pieces would cost 12,00.
    await page.keyboard.type('1,5')
    await expect(page.getByText('Solo cantidades enteras')).toHaveCount(1)
    await expect(dialog).toContainText('$0,80 USD')
    await quantity.fill('50')
    await add(page)
    await button(page, /^Abrir carrito/).click()
    // `dialog` is looked up anew at each use, so it now means the cart.
    const inCart = dialog.getByRole('textbox', { name: 'Pan canilla' })
    // An emptied field keeps the line, as another number may follow.
    await inCart.fill('')
    await inCart.press('Enter')
    await expect(inCart).toHaveValue('50')
    await inCart.fill('120')
    // Still a single line: the number typed in the cart replaces the 50 and isn't added to it.
    await expect.poll(() => linesOf(page)).toEqual([[120, 0.8]])
  })

  test('chooses variants up to their stock, and gets a line for each', async ({ page }) => {
    await open(page, 'la-espiga', 'espiga-empanada')
    const total = page.getByLabel('Total unidades')
    await expect(total).toHaveText('1')
    // The one unit at the start is a Carne, so this leaves nothing chosen and the next press has
    // nothing to add.
    await button(page, 'Menos: Carne').click()
    await add(page)
    await expect(page.getByText('Selecciona al menos una variante')).toBeVisible()

    // Three is the whole stock of Pollo, after which its button must refuse a fourth.
    for (let count = 0; count < 3; count++) await button(page, 'Más: Pollo').click()
    await expect(button(page, 'Más: Pollo')).toBeDisabled()
    // A variant without stock has no button at all, only the word "agotado".
    await expect(button(page, 'Más: Cazón')).toHaveCount(0)
    await expect(page.getByText('agotado')).toBeVisible()
    await button(page, 'Más: Pabellón').click()
    await expect(total).toHaveText('4')
    // 3 × 1,00 for Pollo and 1 × 1,50 for Pabellón.
    await expect(page.getByRole('dialog')).toContainText('$4,50 USD')
    await add(page)
    await expect(page.getByRole('dialog')).toBeHidden()
    expect(await linesOf(page)).toEqual([
      [3, 1, 'Pollo'],
      [1, 1.5, 'Pabellón'],
    ])
  })

  test('adds one unit with a tap on a colour', async ({ page }) => {
    await open(page, 'brisa-spa', 'brisa-franela')
    await button(page, 'Negro').click()
    await expect(page.getByText('Agregado: Franela Brisa')).toBeVisible()
    await expect(button(page, 'Negro')).toHaveAttribute('aria-pressed', 'true')
    // Here another tap on the selected colour buys one more, into the same line, while "Dorado"
    // above is unselected by it.
    await button(page, 'Negro').click()
    await expect.poll(() => linesOf(page)).toEqual([[2, 14, 'Negro']])
  })

  test('adds no shirt without its size by a tap on a colour', async ({ page, backend }) => {
    const shirt = backend.world.stores[1]!.products.find(({ id }) => id === 'brisa-franela')!
    // A second group beside the colour: a tap on a colour no longer says everything, so it may
    // only select.
    const sizes = ['S', 'M'].map((name) => ({ id: name, name, group_name: 'Talla' }))
    const counted = { tracks_stock: true, modifier_stock: 5 }
    // The counted stock gives each size its own "Más" button, which the test presses below.
    shirt.modifiers!.push(...sizes.map((size) => ({ ...size, ...counted })))
    await open(page, 'brisa-spa', 'brisa-franela')
    await button(page, 'Negro').click()
    await button(page, 'Más: M').click()
    await add(page)
    await expect(page.getByRole('dialog')).toBeHidden()
    // The tap on "Negro" alone has added nothing; there is one line, from the button, with both
    // choices.
    expect(await linesOf(page)).toEqual([[1, 14, 'M', 'Negro']])
  })

  test('answers the questions of a document, and can correct them later', async ({ page }) => {
    await page.goto('/store/brisa-spa')
    await button(page, 'Agregar Tarjeta de regalo').click()
    // The card can't be bought without its text.
    await add(page)
    const form = page.getByRole('dialog', { name: 'Dedicatoria de la tarjeta' })
    await form.getByLabel('Para quién es').fill('Valeria')
    // Escape closes the form, not the product, and what was typed must still be there when it is
    // opened again.
    await page.keyboard.press('Escape')
    await button(page, /Escribir dedicatoria/).click()
    await expect(form.getByLabel('Para quién es')).toHaveValue('Valeria')
    // The dedication is still empty, so the form stays and names the missing answer.
    await button(page, 'Continuar').click()
    await expect(form.getByRole('alert')).toHaveText('Dedicatoria es requerido')
    await form.getByRole('textbox', { name: 'Dedicatoria *' }).fill('Feliz cumpleaños')
    // A screenshot serves as a real image, so the form can read and show it.
    const photo = { name: 'foto.png', mimeType: 'image/png', buffer: await page.screenshot() }
    await form.getByLabel('Foto').setInputFiles(photo)
    await expect(form.getByAltText('Foto seleccionada')).toBeVisible()
    // This leads only to a summary. The document counts as done after the customer has agreed to
    // it.
    await button(page, 'Continuar').click()
    await expect(form).toContainText('¿Estás de acuerdo con los datos?')
    await button(page, 'Sí, están correctos').click()
    await expect(button(page, /Escribir dedicatoria.*listo/)).toBeVisible()

    // Editing starts from the given answers, and the corrected ones must be agreed to again.
    await button(page, 'Editar').click()
    await expect(form.getByLabel('Para quién es')).toHaveValue('Valeria')
    await form.getByLabel('Para quién es').fill('Valeria Soto')
    await button(page, 'Continuar').click()
    await button(page, 'Sí, están correctos').click()
    const onePdf = page.getByText('Un solo PDF para las 2 unidades')
    // With one unit there is nothing to explain; the note comes with the second.
    await expect(onePdf).toBeHidden()
    await button(page, 'Más: Cantidad').click()
    await expect(onePdf).toBeVisible()
    await add(page)
    await expect(page.getByText('Agregado: Tarjeta de regalo')).toBeVisible()
    // The corrected name is stored, an optional question left open stays as an empty text, and the
    // PNG has become a JPEG.
    expect((await cartOf(page))[0]!.doc_forms).toEqual([
      {
        template_id: 'tarjeta-de-regalo',
        template_name: 'Dedicatoria de la tarjeta',
        trigger_keyword: 'Regalo',
        field_values: {
          para: 'Valeria Soto',
          dedicatoria: 'Feliz cumpleaños',
          motivo: '',
          foto: expect.stringMatching(/^data:image\/jpeg/),
        },
      },
    ])
    // The cart names the recipient, which tells this card from others.
    await button(page, /Abrir carrito/).click()
    await expect(page.getByText('Valeria Soto · Feliz cumpleaños')).toBeVisible()
    // The same locator again, now for the note inside the cart.
    await expect(onePdf).toBeVisible()
  })

  test('books a time that nobody else can take', async ({ page, backend }) => {
    for (const calendar of backend.world.calendars) {
      // Allows bookings about 27 years ahead, so that the fixed days of 2036 can be chosen.
      calendar.max_days_ahead = 10_000
      // Long opening hours are needed for the slot at 20:00 that is looked for further below.
      for (const hours of calendar.schedules ?? []) hours.end_time = '22:00:00'
    }
    const cut = backend.world.stores[1]!.products.find(({ id }) => id === 'brisa-corte')!
    // Copies an existing option with all its other fields, so the service gets one more choice
    // beside it.
    cut.modifiers!.push({ ...cut.modifiers![0]!, id: 'sin-cita', name: 'Sin cita' })
    await open(page, 'brisa-spa', 'brisa-corte')
    // The default opener is the dialog's own button for the time; another button that leads to the
    // same list can be given.
    const showSlots = async (opener = button(page, /Elegir horario/)) => {
      await opener.click()
      await page.getByLabel('Profesional').selectOption('Patricia León')
      await page.getByRole('textbox', { name: 'Fecha' }).fill('2036-01-07')
    }
    // An appointment needs a time, and is for one person.
    await expect(button(page, 'Más: Cantidad')).toBeDisabled()
    // Adding without a time doesn't add anything but asks for the time.
    await showSlots(button(page, 'Agregar al carrito'))
    // Somebody else takes the time first.
    const [start_at, end_at] = ['2036-01-07T13:00:00.000Z', '2036-01-07T14:00:00.000Z']
    // Selected while still free, so the page learns only on reserving that the slot is gone.
    await button(page, '09:00 - 10:00').click()
    // Held for another minute, which is longer than the test needs it to block the slot.
    backend.world.appointments.push({
      id: 'otra',
      staff_id: 'patricia',
      service_product_id: 'brisa-corte',
      start_at,
      end_at,
      held_until: Date.now() + 60_000,
    })
    await button(page, 'Reservar horario').click()
    await expect(page.getByText('Ese horario ya no está disponible')).toBeVisible()
    // After the refusal the list is up to date and no longer offers the slot.
    await expect(button(page, '09:00 - 10:00')).toHaveCount(0)

    await button(page, '10:00 - 11:00').click()
    // The answer to the next reservation gets lost, yet the page must end up with the time
    // reserved.
    backend.failNext({ call: 'POST /api/store/', losesAnswer: true })
    await button(page, 'Reservar horario').click()
    const held = page.getByText('07/01/2036, 10:00')
    await expect(held).toBeVisible()
    // The time stays reserved over a reload.
    await page.reload()
    await expect(held).toBeVisible()
    // Without an appointment no time is reserved.
    await button(page, 'Sin cita').click()
    await expect(held).toBeHidden()
    // A customer who changes the time finds the old one selected, with its day and person.
    await button(page, /Elegir horario/).click()
    // The field's value is the person's id, although the option was chosen by name above.
    await expect(page.getByLabel('Profesional')).toHaveValue('patricia')
    await expect(button(page, '11:00 - 12:00')).toBeVisible()
    // The customer's own reservation must not hide the slot from them.
    await expect(button(page, '10:00 - 11:00')).toHaveAttribute('aria-pressed', 'true')
    // The list of a day may begin with the evening before, which names its date.
    await page.getByRole('textbox', { name: 'Fecha' }).fill('2036-01-08')
    // 20:00 on the 7th is 00:00Z on the 8th, so this slot belongs to the UTC day of the 8th.
    await expect(button(page, /07\/01\/2036.*20:00 - 21:00/)).toBeVisible()
    // Leaving the list without a new choice keeps the old reservation, which the cart then gets.
    await button(page, 'Cancelar').click()

    await add(page)
    await expect(page.getByText('Agregado: Corte de cabello')).toBeVisible()
    // The visit begins at 14:00Z, when the other customer's ends, which is 10:00 on the page. Its
    // hold_id is that of the newest appointment, so the cart points to the reservation that the
    // backend really has.
    expect((await cartOf(page))[0]!.appointment).toEqual({
      staff_id: 'patricia',
      staff_name: 'Patricia León',
      held_until: expect.any(Number),
      hold_id: backend.world.appointments.at(-1)!.id,
      start_at: end_at,
      end_at: '2036-01-07T15:00:00.000Z',
    })
    // After it was removed from the cart, the same time is free for the customer.
    await button(page, /^Abrir carrito/).click()
    // The quantity is one, so a single "Menos" removes the line.
    await button(page, 'Menos: Corte de cabello').click()
    await open(page, 'brisa-spa', 'brisa-corte')
    await button(page, /Elegir horario/).click()
    await expect(button(page, '10:00 - 11:00')).toHaveAttribute('aria-pressed', 'true')
    // It is free for another service, too, and then no longer for the first.
    await open(page, 'brisa-spa', 'brisa-manicure')
    // The manicure now takes over the slot that the haircut had.
    await showSlots()
    await button(page, '10:00 - 11:00').click()
    await button(page, 'Reservar horario').click()
    await expect(held).toBeVisible()
    await open(page, 'brisa-spa', 'brisa-corte')
    await expect(button(page, /Elegir horario/)).toBeVisible()
    // The haircut must forget its time, or one hour would be sold for two services.
    await expect(held).toBeHidden()
  })

  test('enters the names of all travellers', async ({ page }) => {
    await open(page, 'brisa-spa', 'brisa-losroques')
    await expect(page.getByRole('dialog')).toContainText('7 / 18')
    const travellers = page.getByLabel('Viajeros', { exact: true })
    // Each traveller has a field with the same label, so it is found through its numbered group.
    const passenger = (number: number) =>
      page.getByRole('group', { name: `Pasajero ${number}` }).getByLabel('Nombre completo')
    await travellers.fill('3')
    await expect(passenger(3), 'while the field still has its focus').toBeVisible()
    await passenger(1).fill('María Pérez')
    // The second traveller stays without a name on purpose; the cart has to keep that gap.
    await passenger(3).fill('Luis Gil')
    // The first digit of "12" does not delete the other travellers.
    await travellers.fill('')
    // Types one key after the other, so the field holds "1" for a moment. `fill` would skip that
    // state.
    await travellers.pressSequentially('12')
    await expect(passenger(3)).toHaveValue('Luis Gil')
    await travellers.fill('3')
    // The names are kept while the customer looks at another product or the phone drops the page.
    await page.keyboard.press('Escape')
    await open(page, 'brisa-spa', 'brisa-corte')
    await open(page, 'brisa-spa', 'brisa-losroques')
    await expect(passenger(3)).toHaveValue('Luis Gil')
    // Going from three to two drops the last traveller, unlike the half-typed number above.
    await button(page, 'Menos: Cantidad').click()
    await expect(passenger(3)).toHaveCount(0)
    // Two seats at 180,00 each.
    await expect(page.getByRole('dialog')).toContainText('$360,00 USD')
    await add(page)
    await expect(page.getByText('Agregado: Escapada a Los Roques')).toBeVisible()
    // Checks only the fields named here, but the list of passengers must have exactly two entries,
    // as many as there are seats.
    expect((await cartOf(page))[0]).toMatchObject({
      quantity: 2,
      extra: {
        travel_booking: {
          seats: 2,
          passengers: [
            { full_name: 'María Pérez', document_id: '' },
            { full_name: '', document_id: '' },
          ],
          metadata: { plan_id: 'plan-roques', destination: 'Los Roques' },
        },
      },
    })
    // The cart names the travellers who are left.
    await button(page, /^Abrir carrito/).click()
    await expect(page.getByRole('dialog')).toContainText('María Pérez')
  })

  test('looks at every picture, also in full size', async ({ page, backend }) => {
    // Two pictures are enough to see both ends of the row.
    change(backend, 'espiga-cafe', { image_urls: ['/uploads/cafe.webp', '/uploads/malta.webp'] })
    await open(page, 'la-espiga', 'espiga-cafe')
    const isShown = (name: string) =>
      expect(button(page, name)).toHaveAttribute('aria-current', 'true')
    // From the first picture, going back leads round to the last, and going on from there to the
    // first again.
    await button(page, 'Imagen anterior').click()
    await isShown('Ir a imagen 2')
    await button(page, 'Imagen siguiente').click()
    await isShown('Ir a imagen 1')
    await button(page, 'Ver imagen completa').first().click()
    await expect(page.getByText('Imagen 1 de 2')).toBeVisible()
    await page.keyboard.press('ArrowRight')
    await expect(page.getByText('Imagen 2 de 2')).toBeVisible()
    // Escape closes only the full-size picture; the product's dialog below stays open.
    await page.keyboard.press('Escape')
    await expect(page.getByText('Imagen 2 de 2')).toBeHidden()
    await expect(page.getByRole('dialog', { name: 'Café marrón' })).toBeVisible()
  })

  test('is led to the CV builder, and to safe links only', async ({ page, backend }) => {
    // Of the two links only the https one may appear. A javascript: address would run code in the
    // page when clicked.
    change(backend, 'espiga-malta', {
      modifiers: [{ id: 'm1', group_name: 'Plan', name: 'Mi #CV' }],
      links: [{ url: 'javascript:alert(1)' }, { url: 'https://malta.example.com' }],
    })
    await open(page, 'la-espiga', 'espiga-malta')
    await expect(page.getByRole('link', { name: 'Ver enlace' })).toHaveCount(1)
    await button(page, 'Mi #CV').click()
    // The address carries the product, the option with its group, and the store to return to. The
    // $ makes sure that nothing follows.
    await expect(page).toHaveURL(
      /cv-builder\?product_id=espiga-malta&modifier_id=m1&modifier_group=Plan&from_store=la-espiga$/,
    )
  })
})

test('a time that a visitor has reserved is kept until they have signed in', async ({
  page,
  backend,
}) => {
  // Agrees to the browser's question about signing in. Without a listener Playwright would dismiss
  // it.
  page.on('dialog', (question) => question.accept())
  for (const calendar of backend.world.calendars) calendar.max_days_ahead = 10_000
  await open(page, 'brisa-spa', 'brisa-corte')
  // For lack of a time this opens the list of slots; the same press further below asks the visitor
  // to sign in.
  await add(page)
  await page.getByRole('textbox', { name: 'Fecha' }).fill('2036-01-07')
  await button(page, '10:00 - 11:00').click()
  await button(page, 'Reservar horario').click()
  await add(page)
  await signIn(page, 'maria')
  // The reservation was made before there was an account, and must now show up for Maria.
  await expect(page.getByText('07/01/2036, 10:00')).toBeVisible()
  await add(page)
  await expect(page.getByText('Agregado: Corte de cabello')).toBeVisible()
  // The next booking begins without a time.
  await open(page, 'brisa-spa', 'brisa-corte')
  await expect(page.getByText('Horario reservado temporalmente')).toBeHidden()
})

test('a visitor who signs in on the way to the CV builder buys everything chosen before', async ({
  page,
  backend,
}) => {
  change(backend, 'espiga-malta', {
    modifiers: [
      { id: 'cv', group_name: 'Plan', name: 'Mi #CV' },
      { id: 'paper', group_name: 'Extras', name: 'Impreso', price_adjustment_usdt: 1 },
    ],
  })
  await open(page, 'la-espiga', 'espiga-malta')
  // Chosen before the CV option, because that one leaves the page at once.
  await button(page, 'Impreso').click()
  await button(page, 'Mi #CV').click()
  await signIn(page, 'maria')
  // The login's own address names the CV builder, too.
  await expect(page).toHaveURL(({ pathname }) => pathname === '/cv-builder')
  // Stands for the way back from the builder. It names only the CV option, so "Impreso" must come
  // from what the page has kept.
  await page.goto(
    '/store/la-espiga?cv_callback=true&cv_id=cv9&product_id=espiga-malta&modifier_id=cv',
  )
  await expect(page.getByText('Currículum listo para compra')).toBeVisible()
  const [line] = await cartOf(page)
  // Both options are in one line, the kept one included.
  expect(line!.modifiers.map(({ id }) => id)).toEqual(['cv', 'paper'])
})

test('a visitor is asked to sign in once for all variants', async ({ page }) => {
  let questions = 0
  // Counts the questions and declines each, so the visitor stays on the page and signed out.
  page.on('dialog', (question) => {
    questions++
    void question.dismiss()
  })
  await open(page, 'la-espiga', 'espiga-empanada')
  // One Carne is selected from the start, so this makes two variants and thus two lines to add.
  await button(page, 'Más: Pabellón').click()
  await add(page)
  // After a "no" the dialog stays open, so the choice isn't lost.
  await expect(page.getByRole('dialog', { name: 'Empanada' })).toBeVisible()
  expect(questions).toBe(1)
})
