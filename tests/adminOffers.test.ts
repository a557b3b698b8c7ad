import { another, button, expect, passTimeUntil, signInAs, test } from './app.ts'

test.describe('changelog', () => {
  test('what is published is what readers see next', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    const reader = await another(browser, baseURL, 'maria')
    const news = reader.getByRole('article').filter({ hasText: 'Pagos más rápidos' })
    await signInAs(page, 'admin')
    await page.goto('/admin/changelog')
    const content = page.getByRole('textbox', { name: 'Contenido HTML' })
    const save = button(page, 'Guardar entrada')
    await page.getByLabel('Título').fill(' Pagos más rápidos ')
    await content.fill('  ')
    await expect(save).toBeDisabled()
    await button(page, 'Limpiar el contenido').click()
    await button(page, '<h3>').click()
    await expect(page.getByText('28 caracteres')).toBeVisible()
    await button(page, '<strong>').click()
    await page.getByLabel('Versión').fill('  ')
    await page.getByText('Publicado', { exact: true }).first().click()
    await save.click()
    await expect(page.getByText('Entrada de changelog creada')).toBeVisible()
    await expect(page.getByLabel('Título')).toHaveValue('')
    expect(backend.calls('POST /api/admin/changelog')[0]!.body).toEqual({
      title: 'Pagos más rápidos',
      category: null,
      version: null,
      content_html: '<h3>Título de sección</h3>\n<strong>Texto en negrita</strong>',
      is_published: false,
    })
    await reader.goto('/changelog')
    await expect(reader.getByRole('article')).toHaveCount(6)
    await expect(news).toHaveCount(0)

    await button(page, 'Editar «Pagos más rápidos»').click()
    await expect(page.getByRole('heading', { name: 'Editar entrada de changelog' })).toBeVisible()
    await page.getByRole('checkbox', { name: 'Publicado' }).press('Space')
    await content.fill('<p onclick="x()">Hola</p><script>x()</script>')
    await button(page, 'Vista previa').click()
    await expect(page.locator('form').getByText('Hola')).toBeVisible()
    await button(page, 'Actualizar entrada').click()
    await expect(page.getByText('Entrada de changelog actualizada')).toBeVisible()
    expect(backend.calls('PUT /api/admin/changelog')[0]!.body).toMatchObject({
      content_html: '<p onclick="x()">Hola</p><script>x()</script>',
    })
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
    backend.restoreNetwork()
    await passTimeUntil(page, page.getByText('Entrada de changelog creada'))
    await expect(page.getByLabel('Título')).toHaveValue('')
    expect(backend.calls('POST /api/admin/changelog')).toHaveLength(1)
  })
})
