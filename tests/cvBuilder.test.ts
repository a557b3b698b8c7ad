/*
 * Follows a CV through the builder: creating, editing, previewing, paying for it, turning it into
 * a PDF and linking it to an invoice. Much of it is about edits that haven't been stored yet,
 * which must survive failed saves, reloads, expired sessions and a second tab, but be gone from
 * the browser after signing out. Tests queue failures on the backend first, then act in the page,
 * then compare the editor with the backend's stored CVs and the browser's localStorage. The first
 * group runs at phone size, where panes are switched one at a time, and the second at desktop
 * size.
 */
import type { Page } from '@playwright/test'
import { PASSWORD } from '../backend/server/people.ts'
import { comeBackTo, expect, passTimeUntil, signInAs, test } from './app.ts'
import { button, confirmButton, payWith } from './shopping.ts'
import { signOut } from './signInSteps.ts'

/**
 * Stops at the slash because the CV's id follows; calls are matched by how they begin.
 */
const SAVE = 'PUT /api/cv-builder/cv/'
const PREVIEW = 'POST /api/cv-builder/preview-template'

const summary = (page: Page) => page.getByLabel('Resumen profesional')
const paper = (page: Page) => page.frameLocator('iframe').locator('body')
/**
 * Exact, because "Finalizar y Volver" and "Seleccionar y Volver a la Tienda" contain the same
 * word.
 */
const back = (page: Page) => page.getByRole('button', { name: 'Volver', exact: true }).click()
const show = (page: Page, pane: string) =>
  page.getByRole('group', { name: 'Vista', exact: true }).getByText(pane).click()

/**
 * Ends with María's stored CV opening in the editor. Tests that fake the clock must do so before
 * calling this, since it loads the page.
 */
async function editOwnCv(page: Page) {
  await signInAs(page, 'maria')
  await page.goto('/cv-builder')
  await button(page, 'Editar').click()
}

test.describe('on a small phone', () => {
  test.use({ viewport: { width: 360, height: 680 } })

  test('a first CV is bought at the store that asked for it', async ({ page, backend }) => {
    await signInAs(page, 'valeria')
    await page.goto('/store/la-pluma?product_id=pluma-curriculum')
    await button(page, /Hacer/).click()
    await button(page, 'Crear tu primer CV').click()
    await button(page, 'Modernas').click()
    await expect(button(page, /^Usar /)).toHaveCount(1)
    await button(page, 'Usar Moderna').click()

    // An empty CV can't be bought.
    await button(page, 'Finalizar y Volver').click()
    await expect(page.getByText(/^Falta tu nombre/)).toBeVisible()
    await back(page)
    // Choosing the still empty CV from the list leads back to its form instead of to the store.
    await button(page, 'Seleccionar y Volver a la Tienda').click()
    await page.getByLabel('Nombre completo').fill('Valeria Soto')
    await page.getByLabel('Foto').setInputFiles('backend/uploads/crema.webp')
    // A webp goes in and a JPEG data URL comes out, so the picture was converted before being
    // shown.
    await expect(page.getByAltText('Foto')).toHaveAttribute('src', /^data:image\/jpeg/)
    await button(page, 'Experiencia Laboral').click()
    for (const company of ['Primera', 'Segunda', 'Tercera']) {
      await button(page, 'Agregar experiencia').click()
      // Typed at the keyboard without picking a field, so this works only if adding an entry moves
      // the focus into its company field.
      await page.keyboard.type(company)
    }
    await button(page, 'Quitar experiencia 2').click()
    await show(page, 'Estilo')
    await page.getByText('A4').click()
    // While the preview pane hasn't been opened, no preview may be requested, whatever was edited.
    expect(backend.calls(PREVIEW)).toEqual([])
    await show(page, 'Vista previa')
    await expect(paper(page)).toContainText(/Valeria Soto.*Primera\s*Tercera/)
    // A wider value would mean that the page scrolls sideways on a 360 pixel screen.
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(360)
    const preview = button(page, 'Ampliar la vista previa')
    const { height } = (await preview.boundingBox())!
    // The click lands below the last line of text.
    await preview.click({ position: { x: 40, y: height - 20 } })
    const large = page.getByRole('dialog').locator('iframe')
    // The enlarged sheet is laid out wider than the phone itself, yet its text must start out in
    // view.
    expect((await large.boundingBox())!.width).toBeGreaterThan(700)
    await expect(large.contentFrame().getByText('Tercera')).toBeInViewport()
    await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click()

    await button(page, 'Finalizar y Volver').click()
    await expect(page.getByLabel('Avisos')).toContainText('Currículum listo para compra')
    const cv = backend.world.cvs[0]!
    expect(cv).toMatchObject({
      name: 'Mi Currículum',
      style_config: { pageFormat: 'a4' },
      cv_data: { experience: [{ company: 'Primera' }, { company: 'Tercera' }] },
    })

    await button(page, /Abrir carrito/).click()
    await payWith(page, 'Pago con Fuegos')
    await confirmButton(page).click()
    // The order is made after the click returns, so this polls. It works because cv is the
    // backend's own object and not a copy.
    await expect.poll(() => cv.order_id).toBeTruthy()
    const order = backend.world.orders.find(({ id }) => id === cv.order_id)!
    await page.goto(`/store/la-pluma/invoice/${order.invoice_number}`)
    const href = await page.getByRole('link', { name: 'Ver CV / PDF' }).getAttribute('href')
    expect(await (await page.request.get(href!)).text()).toContain('Valeria Soto')
  })
})

test.describe('on a desktop', () => {
  test.use({ viewport: { width: 1280, height: 800 } })

  test('preview and PDF show the same, and the invoice links to it', async ({ page, backend }) => {
    await editOwnCv(page)
    // Seeing the skill first gives the later check that it is gone its meaning; an empty preview
    // would pass that one too.
    await expect(paper(page)).toContainText('Hojas de cálculo')
    await button(page, 'Habilidades').click()
    await page.getByRole('group', { name: 'Habilidades' }).getByText('Mostrar en el CV').click()
    await expect(button(page, 'Habilidades (oculta en el CV)')).toBeVisible()
    // Typed markup must come out as plain characters. If it were inserted as HTML, the tags would
    // be missing from the text.
    await summary(page).fill('Busco <b>empleo</b>')
    await expect(paper(page)).toContainText('Busco <b>empleo</b>')
    await expect(paper(page)).not.toContainText('Hojas de cálculo')

    // Acts like a blocked pop-up: the PDF must be reported as made even though no window opens.
    await page.evaluate(() => (window.open = () => null))
    await button(page, 'Descargar PDF').click()
    await expect(page.getByText('PDF generado')).toBeVisible()
    const link = backend.world.cvs[0]!.pdf_url!
    const pdf = await (await page.request.get(link)).text()
    expect(pdf).toContain('Busco <b>empleo</b>')
    // Cut off before the accented letter, so that the result doesn't depend on how á is encoded in
    // the file.
    expect(pdf).not.toContain('Hojas de c')

    await back(page)
    page.once('dialog', (question) => question.accept())
    await button(page, 'Usar en factura').click()
    await expect(page.getByText('Aplicado a factura')).toBeVisible()
    // Each PDF has a link of its own: an older one may be with an employer.
    expect(backend.world.cvs[0]!.pdf_url).not.toBe(link)
    expect(await (await page.request.get(link)).text()).toContain('Busco <b>empleo</b>')
    await page.goto('/store/la-espiga/invoice/1')
    await expect(page.getByRole('link', { name: 'Ver CV / PDF' })).toBeVisible()
  })

  test('a new CV whose answer got lost opens, and is stored once', async ({ page, backend }) => {
    await editOwnCv(page)
    await back(page)
    await button(page, 'Nuevo CV').click()
    backend.failNext({ call: 'POST /api/cv-builder/cv', losesAnswer: true })
    await button(page, 'Usar Moderna').click()
    // An empty summary shows that the new CV is open and not María's. Two stored CVs, hers and
    // this one, show that the lost answer didn't lead to a second copy.
    await expect(summary(page)).toHaveValue('')
    expect(backend.world.cvs).toHaveLength(2)
  })

  test('the next opening shows what the autosave has sent', async ({ page, backend }) => {
    await page.clock.install()
    await editOwnCv(page)
    await summary(page).fill('Lo último que escribí')
    // The saved time appears only once the autosave has gone through, so leaving before it would
    // test something else.
    await passTimeUntil(page, page.getByText(/^Guardado \d\d:\d\d$/))
    await back(page)
    // With the read failing, the text can't come from a fresh copy; the editor has to remember
    // what was sent. The empty list of PUTs shows that leaving didn't save it a second time.
    backend.failNext({ call: 'GET /api/cv-builder/cv/', status: 500, times: 9 })
    await button(page, 'Editar').click()
    await expect(summary(page)).toHaveValue('Lo último que escribí')
    expect(backend.calls(SAVE)).toEqual([])
  })

  test('changes from another device show, and are not overwritten', async ({ page, backend }) => {
    await page.clock.install()
    await editOwnCv(page)
    // Waits for the first read to finish. Changing the stored CV earlier could let that read pick
    // up the new text, and nothing would be tested.
    await expect(summary(page)).not.toHaveValue('')
    backend.world.cvs[0]!.cv_data!.profile = 'Escrito en el teléfono'
    await page.clock.fastForward('01:00:00')
    await comeBackTo(page)
    await expect(summary(page)).toHaveValue('Escrito en el teléfono')
  })

  test('an expired session asks for the password alone; a hidden page saves', async ({
    page,
    backend,
  }) => {
    await editOwnCv(page)
    await summary(page).fill('Sigo aquí')
    // The save made on leaving finds the session ended. After the password is given, the editor
    // must still hold the text and show no save error.
    backend.failNext({ call: SAVE, endsSessions: true })
    await back(page)
    await page.getByLabel('Tu contraseña').fill(PASSWORD)
    await button(page, 'Acceder').click()
    await expect(page.getByText('Tu sesión venció')).toBeHidden()
    await expect(page.getByText('No pudimos guardar tu CV')).toBeHidden()

    // A test tab isn't really hidden, so the property is overridden and the event sent by hand.
    // The property has to come first, since a listener would read it when the event fires.
    await page.evaluate(() => {
      Object.defineProperty(document, 'hidden', { value: true })
      document.dispatchEvent(new Event('visibilitychange'))
    })
    await expect.poll(() => backend.world.cvs[0]!.cv_data!.profile).toBe('Sigo aquí')
  })

  test('unsaved edits outlast a reload, replace nothing unasked, and are deleted at sign-out', async ({
    page,
    backend,
  }) => {
    // Lists the keys of unsaved CVs kept in this browser, so the tests can tell whether a copy is
    // left without knowing its full name.
    const kept = () =>
      page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes(':cv:')))
    const reopen = async () => {
      await page.reload()
      await button(page, 'Editar').click()
    }
    // Saves can leave as PUT or as POST, so both must fail for the edits to stay unsaved.
    for (const call of [SAVE, 'POST /api/cv-builder/cv/'])
      backend.failNext({ call, status: 500, times: 99 })
    // Stays on for the whole test, because more than one step here leaves the page with unsaved
    // edits and may raise a question.
    page.on('dialog', (question) => void question.accept())
    await editOwnCv(page)
    await summary(page).fill('No me pierdas')
    const { cv_data } = backend.world.cvs[0]!
    // A different field changes on the server than in the browser. Recovering must combine the
    // two: the summary from the kept copy and the address from the server.
    cv_data!.personal = { ...cv_data!.personal, address: 'Escrita en otro teléfono' }
    await reopen()
    await button(page, 'Recuperar').click()
    await expect(summary(page)).toHaveValue('No me pierdas')
    await expect(page.getByLabel('Dirección')).toHaveValue('Escrita en otro teléfono')

    // Now the same field differs on both sides. Discarding must show the server's text and also
    // delete the kept copy.
    backend.world.cvs[0]!.cv_data!.profile = 'Desde otro teléfono'
    await reopen()
    await button(page, 'Descartar').click()
    await expect(summary(page)).toHaveValue('Desde otro teléfono')
    expect(await kept()).toEqual([])

    await summary(page).fill('Solo para mí')
    await page.goto('/cv-builder?from_store=la-pluma&product_id=pluma-curriculum')
    // With a kept copy waiting, the CV can't go straight to the store; the user first has to
    // decide which text is to be bought.
    await button(page, 'Seleccionar y Volver a la Tienda').click()
    await expect(button(page, 'Recuperar'), 'nobody pays for an old one').toBeVisible()
    await page.goto('/profile')
    expect(await kept()).toHaveLength(1)
    await button(page, /Cerrar sesión/i)
      .first()
      .click()
    // Signing out navigates, and evaluate throws while the page is being replaced. The catch turns
    // that into a value that isn't an empty list, so the poll tries again.
    await expect.poll(() => kept().catch(() => 'loading')).toEqual([])
  })

  test('a second tab takes no unsaved edits from the first, and a sign-out there deletes them', async ({
    page,
    context,
    backend,
  }) => {
    // Triples the time limit, as two tabs take turns here.
    test.slow()
    // Same context, so both tabs share the session and localStorage.
    const other = await context.newPage()
    const kept = () => other.evaluate(() => Object.keys(localStorage).join())
    for (const call of [SAVE, 'POST /api/cv-builder/cv/'])
      backend.failNext({ call, status: 500, times: 99 })
    page.on('dialog', (question) => void question.accept())
    await editOwnCv(page)
    await other.goto('/cv-builder')
    await summary(page).fill('No me pierdas')
    // The other tab must not open the editor until the first tab's edit is in storage, or it would
    // have nothing to discard.
    await expect.poll(kept).toContain(':cv:')
    await button(other, 'Editar').click()
    await button(other, 'Descartar').click()

    // The discard in the other tab must have left the first tab's copy alone, so it can still be
    // recovered after a reload.
    await page.reload()
    await button(page, 'Editar').click()
    await button(page, 'Recuperar').click()
    await expect(summary(page)).toHaveValue('No me pierdas')

    await signOut(other)
    // The sign-out happened in the other tab, and this one has to follow it to the login page.
    await page.waitForURL(/login/)
    expect(await kept()).not.toContain(':cv:')
  })

  test('a refused save loses nothing, however the editor is left', async ({ page, backend }) => {
    backend.failNext({ call: 'POST /api/cv-builder/cv/', status: 500, times: 99 })
    // Three refusals for three ways out: the back button, the navigation link, and back again
    // before leaving without saving. The fourth PUT, with "Ahora sí", goes through.
    backend.failNext({ call: SAVE, status: 400, body: { error: 'Ahora no' }, times: 3 })
    await editOwnCv(page)
    await summary(page).fill('No me pierdas')
    await back(page)
    await button(page, 'Seguir editando').click()
    await expect(summary(page)).toHaveValue('No me pierdas')

    await page.getByRole('navigation').getByRole('link', { name: 'Perfil' }).click()
    // Waits until the second refusal has been used up, so that going back can't overtake it and
    // shift the count.
    await expect.poll(() => backend.calls(SAVE).length).toBe(2)
    await page.goBack()
    await button(page, 'Editar').click()
    await expect(summary(page)).toHaveValue('No me pierdas')

    await back(page)
    await button(page, 'Salir sin guardar').click()
    await button(page, 'Editar').click()
    // Leaving without saving drops the edit, so the stored summary returns.
    await expect(summary(page)).toHaveValue(/^Contadora pública/)
    await summary(page).fill('Ahora sí')
    await back(page)
    // The list appears after the save has finished, which makes it right to look at the stored CV
    // now.
    await expect(button(page, 'Nuevo CV')).toBeVisible()
    expect(backend.world.cvs[0]!.cv_data!.profile).toBe('Ahora sí')

    // One more refusal, met on the way out: the edit must still be stored by the time the login
    // page appears.
    backend.failNext({ call: SAVE, status: 400 })
    await button(page, 'Editar').click()
    await summary(page).fill('Antes de salir')
    await signOut(page)
    await page.waitForURL(/login/)
    expect(backend.world.cvs[0]!.cv_data!.profile).toBe('Antes de salir')
  })
})
