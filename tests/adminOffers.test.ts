/*
 * Covers two queues of work in the console: changelog entries, which an administrator writes and
 * publishes, and garage sale posts, which wait for approval if they contain a forbidden word. Each
 * flow is watched from both ends, with the administrator in `page` and readers, sellers or a
 * colleague in sessions of their own. Network failures are planned with `failNext` just before the
 * press they should hit, and `passTimeUntil` then carries the page to its next check. The recorded
 * calls show whether a decision was sent once, twice or not at all.
 */
import { another, button, expect, passTimeUntil, signInAs, test } from './app.ts'

test.describe('changelog', () => {
  test('a published entry is the next thing that readers see', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    const reader = await another(browser, baseURL, 'maria')
    // A locator searches anew at each use, so this one serves while the entry is a draft and again
    // after it is published.
    const news = reader.getByRole('article').filter({ hasText: 'Pagos más rápidos' })
    await signInAs(page, 'admin')
    await page.goto('/admin/changelog')
    const content = page.getByRole('textbox', { name: 'Contenido HTML' })
    const save = button(page, 'Guardar entrada')
    await page.getByLabel('Título').fill(' Pagos más rápidos ')
    // The title is filled in by now, so it is the content of mere spaces that keeps the button
    // locked.
    await content.fill('  ')
    await expect(save).toBeDisabled()
    await button(page, 'Limpiar el contenido').click()
    await button(page, '<h3>').click()
    await expect(page.getByText('28 caracteres')).toBeVisible()
    await button(page, '<strong>').click()
    await page.getByLabel('Versión').fill('  ')
    // The box starts ticked, so this click makes the entry a draft, as `is_published: false` shows
    // below.
    await page.getByText('Publicado', { exact: true }).first().click()
    await save.click()
    await expect(page.getByText('Entrada de changelog creada')).toBeVisible()
    await expect(page.getByLabel('Título')).toHaveValue('')
    // The second snippet lands on a new line after the first. A version made of spaces is sent as
    // null.
    expect(backend.calls('POST /api/admin/changelog')[0]!.body).toEqual({
      title: 'Pagos más rápidos',
      category: null,
      version: null,
      content_html: '<h3>Título de sección</h3>\n<strong>Texto en negrita</strong>',
      is_published: false,
    })
    await reader.goto('/changelog')
    // Waiting for the six other entries comes first, because the absence of the draft would also
    // hold on a page that is still empty.
    await expect(reader.getByRole('article')).toHaveCount(6)
    await expect(news).toHaveCount(0)

    await button(page, 'Editar «Pagos más rápidos»').click()
    await expect(page.getByRole('heading', { name: 'Editar entrada de changelog' })).toBeVisible()
    // The second toggle ticks the box again, which publishes the entry with this update.
    await page.getByRole('checkbox', { name: 'Publicado' }).press('Space')
    await content.fill('<p onclick="x()">Hola</p><script>x()</script>')
    await button(page, 'Vista previa').click()
    await expect(page.locator('form').getByText('Hola')).toBeVisible()
    await button(page, 'Actualizar entrada').click()
    await expect(page.getByText('Entrada de changelog actualizada')).toBeVisible()
    // The form sends the markup exactly as typed, although the preview and the readers only need
    // to show its text.
    expect(backend.calls('PUT /api/admin/changelog')[0]!.body).toMatchObject({
      content_html: '<p onclick="x()">Hola</p><script>x()</script>',
    })
    // The preview is empty again, so the form was cleared after the update and is ready for a new
    // entry.
    await expect(page.getByText('El contenido aparecerá aquí...')).toBeVisible()
    await reader.reload()
    await expect(news).toContainText('Hola')
  })

  test('an entry whose answer got lost is written once', async ({ page, backend }) => {
    await page.clock.install()
    await signInAs(page, 'admin')
    await page.goto('/admin/changelog')
    await page.getByLabel('Título').fill('Una sola vez')
    await page.getByRole('textbox', { name: 'Contenido HTML' }).fill('<p>Hola</p>')
    backend.failNext({ call: 'POST /api/admin', losesAnswer: true, thenAwayFor: Infinity })
    await button(page, 'Guardar entrada').click()
    await expect(page.getByText('La entrada «Una sola vez»')).toBeVisible()
    await expect(page.getByLabel('Título')).toHaveValue('Una sola vez')
    // The form is locked until the entry is saved, as it is emptied then.
    await expect(page.getByLabel('Título')).toBeDisabled()
    // The wait can be cut short by hand, so this button must stay usable while the rest of the
    // form is locked.
    await expect(button(page, 'Comprobar ahora')).toBeEnabled()
    backend.restoreNetwork()
    await passTimeUntil(page, page.getByText('Entrada de changelog creada'))
    await expect(page.getByLabel('Título')).toHaveValue('')
    expect(backend.calls('POST /api/admin/changelog')).toHaveLength(1)
  })
})

test.describe('garage sales', () => {
  // The fields that the posts have in common. Each test adds its own name, description and
  // location.
  const post = { price_usdt: '5', product_type: 'product', stock: 1, image_urls: [] }

  test('a post with a forbidden word appears once it is approved', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    const seller = await another(browser, baseURL, 'valeria')
    const neighbour = await another(browser, baseURL, 'maria')
    await seller.goto('/garage-sales')
    // The first two contain a forbidden word, one of them in capitals, and are held back.
    // `Pistolero` only starts like one and is listed at once. All three are answered with 201, so
    // being held back is no error for the seller.
    for (const [name, description] of [
      ['Reloj', 'Es una replica.'],
      ['Juguete', 'Una PISTOLA de agua'],
      ['Pistolero', 'Un disfraz'],
    ]) {
      const answer = await seller.request.post('/api/user-garage-sales/products', {
        headers: { Authorization: 'Bearer token-valeria' },
        data: { ...post, name, description, location_id: 1 },
      })
      expect(answer.status()).toBe(201)
    }
    const listed = (name: string) =>
      neighbour
        .getByRole('list', { name: 'Publicaciones' })
        .getByRole('listitem')
        .filter({ hasText: name })
    // Asks the public search, which needs no administrator. The names are compared exactly, as a
    // search may also return similar ones.
    const isForSale = async (name: string) => {
      const hits = await seller.request.get(`/api/store/public/search-products?q=${name}`)
      return (await hits.json()).some((hit: { name: string }) => hit.name === name)
    }
    expect(await isForSale('Juguete')).toBe(false)
    await signInAs(page, 'admin')
    await page.goto('/admin/garage-sales')
    await expect(page.getByRole('row').filter({ hasText: 'Pistolero' })).toHaveCount(0)
    // The second click comes after the answer, when the button belongs to a post that nobody has
    // read.
    const doubleClick = async (name: string) => {
      await button(page, name).hover()
      // The mouse is pressed by hand at a fixed spot, because a locator would look for the named
      // button again. After the first press the queue moves up and another post's button can lie
      // under the pointer. `clickCount` 2 marks the second press as part of a double click, and
      // the 300 ms leave time for the answer.
      for (const clickCount of [1, 2]) {
        await page.mouse.down({ clickCount })
        await page.mouse.up({ clickCount })
        await page.waitForTimeout(300)
      }
    }
    await doubleClick('Rechazar «Reloj»')
    await expect(page.getByText('Rechazado')).toBeVisible()

    // The seller changes the post after it was read: approving it is refused.
    const toy = backend.world.stores
      .flatMap(({ products }) => products)
      .find(({ name }) => name === 'Juguete')!
    // `toy` is the stored post itself, not a copy, so this line changes what the backend holds
    // while the page still shows the old description.
    toy.description = 'Una pistola'
    await doubleClick('Aprobar «Juguete»')
    await expect(page.getByText(/El vendedor cambió esta publicación/)).toBeVisible()
    await expect(page.getByRole('row').filter({ hasText: 'Una pistola' })).toBeVisible()
    await button(page, 'Aprobar «Juguete»').click()
    await expect(page.getByText('Aprobado exitosamente')).toBeVisible()
    await expect(page.getByText('No hay pendientes en la cola')).toBeVisible()
    // Approve was pressed for the toy in two rounds, yet only one approval is recorded. The page
    // therefore noticed the changed text before sending anything in the first round.
    expect(backend.calls('POST /api/admin/garage-sales').map(({ body }) => body)).toEqual([
      { action: 'reject' },
      { action: 'approve' },
    ])
    expect(await isForSale('Juguete')).toBe(true)
    expect(await isForSale('Reloj')).toBe(false)
    await neighbour.goto('/community-lobby')
    await expect(listed('Juguete')).toBeVisible()
    await expect(listed('Pistolero')).toBeVisible()
    await expect(listed('Reloj')).toHaveCount(0)
    // The seller's page was loaded before the posts existed, so it has to be reloaded to show the
    // rejection.
    await seller.reload()
    await seller.getByRole('tab', { name: 'Productos' }).click()
    await expect(seller.getByRole('listitem').filter({ hasText: 'Reloj' })).toContainText(
      'Rechazada',
    )
  })

  test("after another administrator's decision, a lost one is not reported as done", async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    await page.clock.install()
    const seller = await another(browser, baseURL, 'valeria')
    await seller.goto('/garage-sales')
    const answer = await seller.request.post('/api/user-garage-sales/products', {
      headers: { Authorization: 'Bearer token-valeria' },
      data: { ...post, name: 'Réplica', description: '', location_id: 1 },
    })
    expect(answer.status()).toBe(201)
    const colleague = await another(browser, baseURL, 'admin')
    await signInAs(page, 'admin')
    for (const each of [page, colleague]) await each.goto('/admin/garage-sales')
    // The colleague's queue must be loaded before the failure is planned, since the backend is
    // then away for everybody.
    await expect(button(colleague, 'Rechazar «Réplica»')).toBeVisible()
    // Unlike a lost answer, this approval never reaches the backend, so the post is still
    // undecided and the colleague's rejection can count.
    backend.failNext({ call: 'POST /api/admin', neverArrives: true, thenAwayFor: Infinity })
    await button(page, 'Aprobar «Réplica»').click()
    await expect(page.getByText(/Error al moderar/)).toBeVisible()
    // The order matters: the colleague needs the network to reject, and the first page should make
    // its check only after that rejection.
    backend.restoreNetwork()
    await button(colleague, 'Rechazar «Réplica»').click()
    await expect(colleague.getByText('Rechazado')).toBeVisible()
    await passTimeUntil(page, page.getByText('«Réplica» ya tiene una decisión'))
    // The post has left the queue, but that alone doesn't prove that this administrator's approval
    // went through, so no success may be claimed.
    await expect(page.getByText('Aprobado exitosamente')).toHaveCount(0)
  })
})
