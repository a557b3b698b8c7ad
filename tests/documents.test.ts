/*
 * Drives the shop in a browser against a simulated back end, from a template made in the dashboard
 * to a letter filled in as a form and delivered as a PDF. Staff reach the forms through the
 * documents tab or the point of sale, buyers through a product page, the cart and the invoice. The
 * tests change `backend.world` directly to play another device or the store, and queue faults with
 * `backend.failNext` before the press that should meet them. A page that has already read its data
 * doesn't see such a change at once, so the order of reading, changing and pressing decides what
 * is tested.
 */
import type { Page } from '@playwright/test'
import { SAMPLE_LETTER_URL } from '../backend/documents/documentPages.ts'
import { PASSWORD } from '../backend/server/people.ts'
import { vanish } from '../scripts/try/apps.ts'
import { expect, signInAs, test } from './app.ts'
import { button, confirmButton, payWith } from './shopping.ts'
import { signIn } from './signInSteps.ts'

const LETTER = { Empresa: 'El Faro', Nombre: 'Luz Marina', Cédula: 'V-7654321', Cargo: 'Cajera' }

async function openTab(page: Page) {
  await signInAs(page, 'teresa')
  await page.goto('/store/la-pluma/dashboard?tab=documents')
}

async function openTrial(page: Page) {
  await openTab(page)
  await button(page, /Constancia de trabajo/).click()
  await button(page, 'Ver formulario').click()
}

test('an owner turns a document into a form, rewords a question and tries it out', async ({
  page,
  backend,
}) => {
  // This has to come before `openTab`, because an init script takes effect on documents loaded
  // after it. The replaced `window.open` returns null, as for a blocked tab, and leaves the
  // address in `data-opened`, where the test compares it with the link at the end.
  await page.addInitScript(() => {
    // Simulates a browser that blocks the new tab because the press was too long ago.
    Object.defineProperty(navigator, 'userActivation', { value: { isActive: false } })
    window.open = (url) => ((document.body.dataset.opened = String(url)), null)
  })
  const keyword = page.getByLabel('Palabra clave')
  await openTab(page)
  await button(page, 'Nueva plantilla').click()
  await button(page, 'Crear plantilla').click()
  await expect(page.getByText('El nombre es requerido')).toBeVisible()
  await page.getByLabel('Nombre de la plantilla').fill('Carta para el banco')
  // On another device, a letter gets the same keyword in the meantime.
  await expect(page.getByText('Constancia de trabajo')).toBeAttached()
  // The wait above makes sure that the page has read the list with the old keyword before it
  // changes here. The page's own copy can't show the clash, so finding it takes a fresh look at
  // the back end.
  const letter = backend.world.documentTemplates.find(({ id }) => id === 'constancia-de-trabajo')!
  letter.metadata = { ...letter.metadata, trigger_keyword: 'empleo' }
  await keyword.fill('empleo')
  await button(page, 'Crear plantilla').click()
  await expect(page.getByText('Ya abre "Constancia de trabajo".')).toBeVisible()
  await keyword.fill('carta-de-banco')
  await button(page, 'Crear plantilla').click()
  await expect(page.getByText('Usa "carta_de_banco".')).toBeVisible()
  // Three presses of the create button came before this, with a missing name, a taken keyword and
  // a malformed one, and none of them may have sent a template.
  expect(backend.calls('POST /api/documents/store/')).toEqual([])
  await keyword.fill(' #banco')
  await page.getByLabel('URL de Google Docs').fill('https://docs.example/otra')
  await button(page, 'Detectar').click()
  await expect(page.getByText('No pudimos abrir ese documento')).toBeVisible()
  await page.getByLabel('URL de Google Docs').fill(SAMPLE_LETTER_URL)
  await button(page, 'Detectar').click()
  await expect(page.getByText('Campos detectados (5)')).toBeVisible()
  // The back end creates the template, but its answer gets lost. The button isn't pressed a second
  // time, so the page has to find out by itself that the template exists and show it in the list.
  backend.failNext({ call: 'POST /api/documents/store/', losesAnswer: true })
  await button(page, 'Crear plantilla').click()
  await button(page, /Carta para el banco.*5 campos.*#banco/).click()
  expect(backend.world.documentTemplates.at(-1)!.metadata!.trigger_keyword).toBe('banco')

  await button(page, 'Editar pregunta').nth(2).click()
  await page.getByLabel('Etiqueta visible').fill('Tu cédula')
  // The pattern has to refuse the sample answer that `Demo` fills in and accept `V-7654321`, so
  // the preview below fails first and then succeeds.
  await page.getByLabel('Regex de validación').fill('^V-[0-9]+$')
  await button(page, 'Guardar cambios').click()
  await expect(page.getByRole('listitem').getByText('Tu cédula')).toBeVisible()

  await button(page, 'Ver formulario').click()
  await button(page, 'Demo').click()
  await button(page, 'Vista previa').click()
  await expect(page.getByText('Tu cédula no tiene un formato válido')).toBeVisible()
  await page.getByLabel('Tu cédula').fill('V-7654321')
  await button(page, 'Vista previa').click()
  await expect(page.frameLocator('iframe').locator('body')).toContainText('V-7654321')
  await button(page, 'Generar documento').click()
  await button(page, /^Abrir$/).click()
  const href = await page.getByRole('link', { name: 'Ver PDF' }).getAttribute('href')
  await expect(page.locator('body')).toHaveAttribute('data-opened', href!)
  expect(await (await page.request.get(href!)).text()).toContain('V-7654321')

  // The listener comes before the press, as Playwright dismisses a dialog that nobody listens for,
  // and the template would stay.
  page.once('dialog', (question) => question.accept())
  await button(page, /^Eliminar$/).click()
  await expect(button(page, /Carta para el banco/)).toBeHidden()
  await expect(page.getByRole('link', { name: 'Ver PDF' })).toBeVisible()
})

test('a template asks the questions of its document, even if that is chosen later', async ({
  page,
  backend,
}) => {
  await openTab(page)
  await button(page, 'Nueva plantilla').click()
  await page.getByLabel('Nombre de la plantilla').fill('Carta')
  await button(page, 'Crear plantilla').click()
  const nameAddress = async () => {
    await button(page, /^Carta.?0 campos/).click()
    await button(page, 'Editar').click()
    await page.getByLabel('URL de Google Docs').fill(SAMPLE_LETTER_URL)
    await button(page, 'Guardar cambios').click()
  }
  await nameAddress()
  await button(page, /^Carta.?5 campos/).waitFor()

  // Empties the template in the back end alone. `nameAddress` finds its template by `0 campos`, so
  // the page has to be reloaded before the second call, or it could still show five questions.
  Object.assign(backend.world.documentTemplates.at(-1)!, { source_url: '', fields: [] })
  await page.reload()
  // Saving the address and reading the questions are separate steps. With the second one answered
  // by 500, the address stays saved, and refreshing later succeeds without typing it again.
  backend.failNext({ call: 'POST /api/documents/templates/', status: 500 })
  await nameAddress()
  await expect(page.getByText(/^Plantilla guardada, pero no leímos sus preguntas/)).toBeVisible()
  await button(page, 'Refrescar campos').click()
  await button(page, /^Carta.?5 campos/).waitFor()
})

test("deleting a letter's template warns that the letter is then sold without a form", async ({
  page,
}) => {
  await openTab(page)
  await button(page, /Constancia de trabajo/).click()
  const lost = page.getByText('«Constancia de trabajo» (#constancia)')
  await expect(lost).toBeHidden()
  page.once('dialog', (question) => question.accept())
  await button(page, /^Eliminar$/).click()
  await expect(lost).toBeVisible()
  await expect(page.getByText('«Currículum» (')).toBeHidden()
})

test("a buyer's answers become a PDF on the invoice, once it is paid", async ({
  page,
  backend,
}) => {
  const scripts: string[] = []
  // Set before the first page loads, so that its scripts are caught too. A body that can't be read
  // any more counts as empty text, since a rejection in this handler would go unhandled.
  page.on('response', async (response) => {
    if (response.url().endsWith('.js')) scripts.push(await response.text().catch(() => ''))
  })
  await signInAs(page, 'maria')
  const product = '/store/la-pluma?product_id=pluma-constancia'
  await page.goto(product)
  await button(page, /Llenar/).click()
  for (const [label, answer] of Object.entries(LETTER)) await page.getByLabel(label).fill(answer)
  await page.getByLabel('Fecha').fill('2026-12-01')
  // The phone drops the page while the buyer looks up an answer.
  await page.goto(product)
  await button(page, /Llenar/).click()
  // The second tap of a double tap neither confirms nor discards the answers.
  await button(page, 'Continuar').dblclick()
  await expect(page.getByText('01/12/2026')).toBeVisible()
  await button(page, 'No, corregir datos').dblclick()
  await button(page, 'Continuar').click()
  await button(page, 'Sí, están correctos').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Agregar/ })
    .click()
  // A letter corrected from the cart replaces the old one there.
  await button(page, 'Abrir carrito (1)').click()
  await button(page, 'Doc listo').click()
  await page.getByLabel('Empresa').fill('El Farol')
  await button(page, 'Continuar').click()
  await button(page, 'Sí, están correctos').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await button(page, 'Abrir carrito (1)').click()
  await button(page, 'Doc listo').click()
  await button(page, 'Cancelar').click()
  // The quantity goes from 1 to 2 here. Confirming the letter again through `Editar` must not set
  // it back, which is why the cart's button then has to say `(2)`.
  await button(page, 'Más: Cantidad').click()
  await button(page, 'Editar').click()
  await button(page, 'Continuar').click()
  await button(page, 'Sí, están correctos').click()
  await button(page, 'Abrir carrito (2)').click()
  await payWith(page, 'Pago móvil / Transferencia en Bs')
  await page.getByLabel(/Referencia bancaria/).fill('123456')
  // It can be corrected even while the order is unconfirmed.
  backend.failNext({ call: 'POST /api/store/order/create', neverArrives: true })
  await confirmButton(page).click()
  await expect(page.getByText('No recibimos respuesta')).toBeVisible()
  await page.keyboard.press('Escape')
  await button(page, 'Doc listo').click()
  await page.getByLabel('Empresa').fill('El Faro Nuevo')
  await button(page, 'Continuar').click()
  await button(page, 'Sí, están correctos').click()
  await button(page, 'Abrir carrito (2)').click()
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Confirmar de nuevo').click()
  // Two pieces of the same letter and two attempts to order still make one document. It polls
  // because the order is created some time after the press.
  await expect.poll(() => backend.world.documents.length).toBe(1)
  expect(scripts.filter((code) => code.includes('WHOLE_DOCUMENT'))).toHaveLength(0)

  const order = backend.world.orders.find(({ id }) => id === backend.world.documents[0]!.order_id)!
  const listed = await page.request.get(`/api/documents/order/${order.id}`, {
    headers: { authorization: 'Bearer token-maria' },
  })
  expect((await listed.json()).documents).toMatchObject([{ status: 'pending', pdf_url: null }])
  await page.getByRole('link', { name: 'Ver factura' }).click()
  await expect(page.getByText('Emitida el')).toBeVisible()
  // The payment is confirmed by a direct request while the buyer's invoice stays open. Nothing
  // reloads the page after this, so the link has to turn up by itself, and `getAttribute` waits
  // for it.
  await page.request.post(`/api/store/order/${order.id}/status`, {
    headers: { authorization: 'Bearer token-admin' },
    data: { status: 'confirmed' },
  })
  // The link appears on the open page.
  const href = await page.locator('a[href*="/documents/files/"]').getAttribute('href')
  expect(await (await page.request.get(href!)).text()).toMatch(/El Faro Nuevo.*Luz Marina/s)
  await button(page, 'Mensajes').click()
  const sent = page.getByRole('listitem').filter({ hasText: 'Tu documento está listo' })
  const link = sent.getByRole('link', { name: 'Ver Documento' })
  // The invoice's link has to be a full address, as `new URL` without a base throws on a bare
  // path, while the message carries the path alone.
  await expect(link).toHaveAttribute('href', new URL(href!).pathname)
})

test('a buyer who has to sign in again gets the letter that was written last', async ({
  page,
  backend,
}) => {
  page.on('dialog', (question) => void question.accept())
  const write = async (name: string) => {
    await button(page, /Llenar/).click()
    for (const [label, answer] of Object.entries({
      ...LETTER,
      Nombre: name,
      Fecha: '2026-12-01',
    })) {
      await page.getByLabel(label).fill(answer)
    }
    await button(page, 'Continuar').click()
    await button(page, 'Sí, están correctos').click()
  }
  const product = '/store/la-pluma?product=pluma-constancia'
  await signInAs(page, 'maria')
  await page.goto(product)
  await write('Ana')
  // The back end forgets its tokens while the browser still holds one. `Ana` was written in the
  // valid session and `Luis` after it ended, and the later letter must win once the same buyer
  // signs in again.
  backend.world.tokens.clear()
  await page.goto(product)
  await expect(page.getByText('Tu sesión venció')).toBeVisible()
  await write('Luis')
  await button(page, 'Agregar al carrito').click()
  await signIn(page, 'maria')
  await button(page, 'Editar').click()
  await expect(page.getByLabel('Nombre')).toHaveValue('Luis')
})

test('a question that the store adds during writing keeps all answers', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/store/la-pluma?product_id=pluma-constancia')
  await button(page, /Llenar/).click()
  for (const [label, answer] of Object.entries(LETTER)) await page.getByLabel(label).fill(answer)
  await page.getByLabel('Fecha').fill('2026-12-01')
  await button(page, 'Continuar').click()
  const { fields } = backend.world.documentTemplates.at(-1)!
  // The buyer is at the step that asks for confirmation when this required question is added. It
  // has to lead back to the form, with the earlier answers still in place.
  fields!.push({ id: 9, field_key: 'sueldo', label: 'Sueldo', is_required: true })
  // The connection is lost for a moment, which refreshes the questions.
  await page.clock.install()
  // The page's clock has to be installed before it can jump. The 31 seconds pass before the
  // connection drops and returns, so the questions are at least that old when it comes back.
  await page.clock.fastForward(31_000)
  for (const isOffline of [true, false]) await page.context().setOffline(isOffline)
  await page.getByLabel('Sueldo').fill('$200')
  await expect(page.getByLabel('Empresa')).toHaveValue('El Faro')
  await button(page, 'Continuar').click()
  await expect(page.getByText('$200')).toBeVisible()
})

test('answers outlast an expired session', async ({ page, backend }) => {
  await openTrial(page)
  await page.getByLabel('Empresa').fill('El Faro')
  // `Demo` fills in sample answers, but the `El Faro` typed just before has to survive it, as the
  // preview at the end shows.
  await button(page, 'Demo').click()
  backend.failNext({ call: 'POST /api/documents/preview', endsSessions: true })
  await button(page, 'Vista previa').click()
  await page.getByLabel('Tu contraseña').fill(PASSWORD)
  await button(page, 'Acceder').click()
  await button(page, 'Vista previa').click()
  await expect(page.frameLocator('iframe').locator('body')).toContainText('El Faro')
})

test('a letter that staff fills in outlasts a dropped page, and closing it asks first', async ({
  page,
}) => {
  const drop = async () => {
    await page.evaluate(vanish)
    await page.reload()
  }
  await openTrial(page)
  await page.getByLabel('Empresa').fill('El Faro')
  await drop()
  await button(page, /Constancia de trabajo/).click()
  await button(page, 'Ver formulario').click()
  await expect(page.getByLabel('Empresa')).toHaveValue('El Faro')

  await page.goto('/store/la-pluma/pos')
  const openLetter = async () => {
    await button(page, /^Constancia de trabajo/).click()
    await button(page, /Llenar formulario/).click()
  }
  await openLetter()
  await page.getByLabel('Empresa').fill('Bodegón Sur')
  await drop()
  await openLetter()
  await expect(page.getByLabel('Empresa')).toHaveValue('Bodegón Sur')
  // Nobody listens for a dialog during this press, so Playwright would dismiss a question asked
  // here and the letter would stay open.
  await page.keyboard.press('Escape')
  const asked = page.waitForEvent('dialog')
  // Not awaited, because an open dialog blocks the page and the press can't finish until it is
  // answered. Awaiting it would keep the next line from accepting the dialog.
  void page.keyboard.press('Escape')
  await (await asked).accept()
  // The next customer's letter is empty.
  await openLetter()
  await expect(page.getByLabel('Empresa')).toHaveValue('')
})

test('staff who may only read are told so, and see no button for a new template', async ({
  page,
  backend,
}) => {
  const sofia = backend.world.staff.find(({ id }) => id === 'staff-sofia')!
  sofia.permissions = ['store.dashboard.access', 'store.documents.view']
  await signInAs(page, 'sofia')
  await page.goto('/store/la-espiga/dashboard?tab=documents')
  await expect(page.getByText('Tienes acceso de lectura a documentos')).toBeVisible()
  await expect(button(page, 'Generar CV')).toBeDisabled()
  expect(backend.calls('GET /api/documents/')).toEqual([])
})

test('a long form keeps an amount as typed, and scrolls to its first error', async ({
  page,
  backend,
}) => {
  // Ids run from 0 to 59: questions 0 to 39 are optional, and 40 to 59 are required. With the
  // required ones left empty, question 40 is the first error, far enough down that the form must
  // scroll to it.
  backend.world.documentTemplates.at(-1)!.fields = Array.from({ length: 60 }, (_, id) => ({
    id,
    field_key: id === 40 ? 'foto' : `p${id}`,
    label: `Pregunta ${id}`,
    is_required: id >= 40,
    field_type: id === 1 ? 'number' : 'text',
  }))
  await openTrial(page)
  // Without `exact`, this label would match `Pregunta 10` to `Pregunta 19` as well.
  const rent = page.getByLabel('Pregunta 1', { exact: true })
  await rent.pressSequentially('1.250,50 USD')
  await expect(rent).toHaveValue('1.250,50')
  await button(page, 'Generar documento').click()
  await expect(page.getByText('Pregunta 40 es requerido')).toBeInViewport()
  expect(backend.calls('POST /api/documents/generate')).toEqual([])
})

test('a document from the back end runs no script and styles only its own page', async ({
  page,
  backend,
}) => {
  backend.world.documentTemplates.at(-1)!.source_url = 'javascript:alert(1)'
  const run = "top.document.body.dataset.ran='yes'"
  // With status 200 and a body, `failNext` serves a made-up answer instead of a failure. The
  // document tries to run its code from a script and from an image that fails to load, and either
  // would leave a mark on the top document.
  backend.failNext({
    call: 'POST /api/documents/preview',
    status: 200,
    body: {
      html: `<style>button{display:none}p{color:red}</style><p>Hola</p><script>${run}</script><img src="data:," onerror="${run}">`,
    },
  })
  await openTrial(page)
  await button(page, 'Demo').click()
  await button(page, 'Vista previa').click()
  const paper = page.frameLocator('iframe')
  await expect(paper.getByText('Hola')).toHaveCSS('color', 'rgb(255, 0, 0)')
  await expect(paper.locator('script, [onerror]')).toHaveCount(0)
  // This press is a check as well: if `button{display:none}` reached beyond the frame, there would
  // be no button to press.
  await button(page, 'Volver al formulario').click()
  await expect(page.locator('[data-ran]')).toHaveCount(0)
  await expect(page.getByText('Ver documento fuente')).toHaveCount(0)
})
