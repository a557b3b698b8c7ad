/*
 * Opens the page of a single invoice as its buyer, as a guest and as the store, and checks the
 * figures, the printout, the links and the messages about the order. The tests change the order
 * directly in the backend's world, then reload, let the page's clock run or deliver a message, and
 * expect the page to follow. Where time has to pass, the clock is installed before the page opens,
 * because its timers must already belong to the replaced clock.
 */
import type { Page } from '@playwright/test'
import { PEOPLE } from '../backend/server/people.ts'
import { deliver } from '../backend/shell/inbox.ts'
import { expect, passTimeUntil, signInAs, test } from './app.ts'

const INVOICE = '/store/la-espiga/invoice/1'
const row = (page: Page, name: string) => page.getByRole('row', { name })

test('shows what was bought, in dollars and bolívares', async ({ page, backend }) => {
  // With a rate of zero here, the page has to fall back on the operational rate of 40.
  backend.world.fiat.bcvRate = { rate: '0' }
  backend.world.fiat.operationalRate = { rate: '40' }
  const order = backend.world.orders.find(({ invoice_number }) => invoice_number === 1)!
  // Old orders have no total in bolívares.
  order.total_bsv = null
  await signInAs(page, 'maria')
  await page.goto(`${INVOICE}?from=orders`)
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(
    'Panadería La Espiga – Factura #0000001',
  )
  await expect(row(page, 'Desayuno criollo')).toContainText('Bebida:Jugo de parchita (+0,75)')
  await expect(row(page, 'Desayuno criollo').getByRole('cell').last()).toHaveText('17,10')
  const figures = page.locator('dl > div')
  // An array checks the number and order of the lines too. In each one the label and the figure
  // run together. 30,40 plus 2,48 is 32,88, and times 40 that makes Bs 1.315,20.
  await expect(figures).toHaveText([
    'Subtotal (USD)30,40',
    'Subtotal (Bs)Bs 1.216,00',
    'IVA (USD)0,00',
    'IVA (Bs)Bs 0,00',
    'Delivery (USD)2,48',
    'Delivery (Bs)Bs 99,20',
    'Total (USD)32,88',
    'Total (Bs)Bs 1.315,20',
  ])
  // The total in bolívares stays as it was paid, whatever the rate is now.
  order.total_bsv = '1183.68'
  await page.reload()
  await expect(figures.last()).toHaveText('Total (Bs)Bs 1.183,68')
  // The other amounts must fit the total that was paid, so the rate comes from it: 1183,68 / 32,88
  // is 36, and 30,40 times 36 is 1.094,40.
  await expect(figures.nth(1)).toHaveText('Subtotal (Bs)Bs 1.094,40')
  // The link leads back to the orders because the address was opened with from=orders.
  await page.getByRole('link', { name: 'Volver a mis pedidos' }).click()
  await expect(page).toHaveURL('/profile?tab=orders')
})

test('prints on one page, which is saved under its number', async ({ page }) => {
  await signInAs(page, 'maria')
  // Must be added before the page is opened. It notes the title and the body's classes at the
  // moment of printing, since both are put back right afterwards.
  await page.addInitScript(() => {
    window.print = () => {
      document.body.dataset.printed = `${document.title}|${document.body.className}`
    }
  })
  await page.goto(INVOICE)
  await expect(row(page, 'Torta tres leches')).toBeVisible()
  const title = 'Factura | TARVOQOR'
  await expect(page).toHaveTitle(title)
  await page.getByRole('button', { name: 'Descargar / PDF' }).click()
  // Browsers suggest the title as the file name, so it has to hold the store and the number while
  // printing.
  await expect(page.locator('body')).toHaveAttribute(
    'data-printed',
    /^Panadería La Espiga - Factura 0000001\|.*print-invoice/,
  )
  await expect(page).toHaveTitle(title)
  await expect(page.locator('body')).not.toHaveClass(/print-invoice/)

  const pdf = await page.pdf({ format: 'Letter', margin: { top: '1cm', bottom: '1cm' } })
  // Read as latin1, each byte becomes one character, so the binary file can be searched as text.
  // The pattern counts page objects and leaves out the /Pages node that groups them.
  expect(pdf.toString('latin1').match(/\/Type\s*\/Page\b(?!s)/g)).toHaveLength(1)
  await page.emulateMedia({ media: 'print' })
  await expect(page.getByRole('button')).toHaveCount(0)
  await expect(page.getByRole('navigation')).toBeHidden()
})

test("a customer's invoice opens for its buyer only, a guest's for everybody with the link", async ({
  page,
}) => {
  await page.goto('/store/la-espiga/invoice/3')
  await expect(page.getByText('José Rangel')).toBeVisible()
  // Nobody is signed in here. The page stays at its address and offers a sign-in link that carries
  // this address along, so that the visitor comes back to the invoice.
  await page.goto(INVOICE)
  await expect(page.getByText('Error al cargar la factura.')).toBeVisible()
  await expect(page).toHaveURL(INVOICE)
  await expect(page.getByRole('link', { name: 'Iniciar sesión' })).toHaveAttribute(
    'href',
    `/login?next=${encodeURIComponent(INVOICE)}`,
  )
})

test('follows its order, even for a guest, who gets no messages', async ({ page, backend }) => {
  await page.clock.install()
  const order = backend.world.orders.find(({ invoice_number }) => invoice_number === 3)!
  order.status = 'pending'
  // These Bs 900 are what the buyer has sent already, and so what has to be given back after the
  // cancellation.
  order.payment_method = { source: 'storefront', bs_transfer: 900 }
  await page.goto('/store/la-espiga/invoice/3')
  await expect(page.getByText('La tienda aún no ha aceptado este pedido')).toBeVisible()
  // The order is changed without telling the page, which has to find out by asking again as time
  // passes.
  order.status = 'ready'
  order.invoice.pickup_photo_url = '/uploads/panjamon.webp'
  await passTimeUntil(page, page.getByText('Este pedido va en camino'))
  // The status is still ready. The photo of the delivery alone has to turn "on its way" into
  // "arrived".
  order.invoice.delivery_photo_url = '/uploads/panjamon.webp'
  await passTimeUntil(page, page.getByText('Este pedido llegó'))
  order.status = 'cancelled'
  await passTimeUntil(page, page.getByText('Pedido cancelado'))
  // The advice about the money back must be on the printed invoice as well.
  await page.emulateMedia({ media: 'print' })
  await expect(page.getByText('Si ya pagaste, pídele Bs 900,00 a la tienda.')).toBeVisible()

  // The store reads the same amount from its own side, as money it has to return.
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/invoice/3')
  await expect(page.getByText('Devuelve Bs 900,00 a José Rangel.')).toBeVisible()
})

test('shows a guest the link to the document once it is paid', async ({ page, backend }) => {
  await page.clock.install()
  const { documents, documentTemplates, orders } = backend.world
  const order = orders.find(({ invoice_number }) => invoice_number === 3)!
  order.payment_status = 'unpaid'
  // The document belongs to the invoice through the ids of the order and of its first item.
  documents.unshift({
    id: 'letter',
    template: documentTemplates[0]!,
    answers: {},
    created_at: order.created_at,
    order_id: order.id,
    order_item_id: order.items[0]!.id,
  })
  await page.goto('/store/la-espiga/invoice/3')
  // Waits for the page while the order is still unpaid, so that the link has to come from a later
  // look at it.
  await expect(page.getByText('José Rangel')).toBeVisible()
  order.payment_status = 'paid'
  await passTimeUntil(page, page.locator('a[href$="letter.pdf"]'))
})

test('shows a CV as soon as its buyer is told about it', async ({ page, backend }) => {
  await signInAs(page, 'maria')
  await page.goto(INVOICE)
  await expect(row(page, 'Torta tres leches')).toBeVisible()
  // The page must be connected before the message goes out, or it could miss it. The CV is changed
  // first, so that it is ready when the page reacts.
  await expect.poll(() => backend.onlineNow()).toBe(1)
  Object.assign(backend.world.cvs[0]!, { is_for_invoices: true, pdf_url: '/cv.pdf' })
  deliver(backend, PEOPLE.maria.id, { title: 'Tu documento está listo', content: 'Currículum' })
  await expect(page.getByRole('link', { name: 'Ver CV / PDF' })).toBeVisible()
})

test('a line links to its document and names the travellers', async ({ page, backend }) => {
  const option = { group_name: null, price_adjustment_usdt: 0 }
  const item = { product_id: '1', quantity: 2, price_usdt: 4 }
  // Three lines for three cases: a link on the product's name, a link on the extra that stands for
  // it, and a booking with a traveller.
  backend.world.orders[0]!.items = [
    {
      ...item,
      id: 'a',
      product_name: 'Tarjeta',
      modifiers: [null, { ...option, name: 'Talla M #azul' }],
    },
    { ...item, id: 'b', product_name: 'Carta', modifiers: [{ ...option, name: 'Ver #RefPer' }] },
    {
      ...item,
      id: 'c',
      product_name: 'Sobre',
      travel_booking: {
        seats: 1,
        passengers: [{ full_name: 'Ana Rivas', document_id: 'V-9.001.002' }],
        metadata: {},
      },
    },
  ]
  // With status 200 and a body, failNext does not fail the call but sets its answer.
  backend.failNext({
    call: 'GET /api/documents/order/',
    status: 200,
    body: {
      documents: [
        { order_item_id: 'a', pdf_url: 'docs/a.pdf' },
        { order_item_id: 'b', pdf_url: 'https://docs.test/b.pdf' },
        { order_item_id: 'c', pdf_url: 'javascript:alert(1)' },
      ],
    },
  })
  await signInAs(page, 'maria')
  await page.goto(INVOICE)
  // A relative path has to become a full address, while the full address of the second document is
  // kept as it is.
  await expect(page.getByRole('link', { name: 'Tarjeta' })).toHaveAttribute(
    'href',
    /^http.*\/docs\/a.pdf$/,
  )
  await expect(row(page, 'Tarjeta')).toContainText('Extras:Talla M x2')
  await expect(page.getByRole('link', { name: 'Ver #RefPer' })).toHaveAttribute(
    'href',
    'https://docs.test/b.pdf',
  )
  // The extra is the link here, so the product's name must not be one too.
  await expect(page.getByRole('link', { name: 'Carta' })).toHaveCount(0)
  await expect(row(page, 'Sobre')).toContainText('Pasajero 1: Ana Rivas, V-9.001.002')
})

test("opens the delivery's place on a map, and can share it", async ({
  page,
  context,
  backend,
}) => {
  const opened: string[] = []
  // The map and the chat may open in new tabs, so the route is set on the whole context. It notes
  // the decoded address and answers with an empty page, which keeps the test off the network.
  await context.route(/google\.com|wa\.me|maps\.test/, (route) => {
    opened.push(decodeURIComponent(route.request().url()))
    return route.fulfill({ body: '' })
  })
  await signInAs(page, 'maria')
  await page.goto(INVOICE)
  await page.getByRole('button', { name: 'Abrir mapa' }).click()
  // decodeURIComponent leaves a plus sign as it is, so the space in the address is still a plus
  // here.
  await expect.poll(() => opened[0]).toMatch(/maps\/search\/\?api=1&query=Av\.\+Principal/)

  // The driver has delivered it and waits for the fare. The store closed the order earlier.
  const { rides, orders } = backend.world
  orders[0]!.status = 'completed'
  rides.find(({ status }) => status === 'delivered_pending')!.order_id = orders[0]!.id
  // The second line is a link, which the button must open as it is instead of searching for the
  // text. The object stays in the order, so the change to it further down reaches the backend.
  const place = { address: 'Piso 4\nhttps://maps.test/x?q=1' }
  backend.world.orders[0]!.invoice.delivery_info = place
  await page.reload()
  await page.getByRole('button', { name: 'Abrir mapa' }).click()
  await expect.poll(() => opened[1]).toBe('https://maps.test/x?q=1')
  // An address that is nothing but a link is shown as one, without the spaces around it.
  place.address = ' https://maps.test/x?q=1 '
  await page.reload()
  await expect(page.getByRole('link', { name: 'https://maps.test/x?q=1' })).toBeVisible()
  await page.getByRole('button', { name: 'Compartir' }).click()
  // The message gives the address and then the map link. Both are the same here, so the link comes
  // twice.
  await expect
    .poll(() => opened[2])
    .toContain(
      'Dirección de entrega del pedido 0000001 en Panadería La Espiga:\nhttps://maps.test/x?q=1\nhttps://maps.test/x?q=1',
    )
  await page.getByRole('link', { name: 'Confirma que lo entregaron' }).click()
  await expect(page).toHaveURL('/transport')
})
