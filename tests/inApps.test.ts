import { expect, pressBack, test } from './places.ts'

test('a file that an application can not keep is shown, or had in a browser, and none is called saved', async ({
  visit,
}) => {
  const reports = '/store/la-espiga/dashboard?tab=reports&period=week'
  const luis = await visit('telegram', 'luis', reports)
  const button = (name: string | RegExp) => luis.page.getByRole('button', { name })
  await button('Exportar CSV').click()
  await expect(luis.page.getByText('Aquí no se puede guardar este archivo.')).toBeVisible()
  await button('Abrir').click()
  await expect
    .poll(() => luis.news.at(-1))
    .toBe(`outside: ${new URL(reports, luis.page.url()).href} {"try_browser":"chrome"}`)
  await expect(luis.page.locator('[data-notice]')).toHaveCount(0)

  const maria = await visit('android', 'maria', '/store/la-espiga/invoice/1')
  await maria.page.getByRole('button', { name: 'Descargar / PDF' }).click()
  await maria.page.getByRole('button', { name: 'Copiar enlace' }).click()
  await expect(maria.page.getByText('Link copiado')).toBeVisible()

  await maria.page.goto('/profile')
  await maria.page.getByRole('button', { name: 'Carnet QR' }).click()
  await maria.page.getByRole('button', { name: 'Descargar Carnet' }).click()
  await expect(maria.page.getByText('Haz una captura de pantalla para guardarla.')).toBeVisible()
  await expect(maria.page.getByRole('img', { name: 'Tu imagen' })).toBeVisible()
  await expect(maria.page.getByText('descargado exitosamente')).toBeHidden()
  expect(maria.news.filter((line) => line.startsWith('nothing'))).toEqual([])
})

test("Telegram's Back closes what lies on top, then goes back; our pages open in place, others in the browser", async ({
  visit,
}) => {
  const { page, news } = await visit('telegram', 'maria', '/profile')
  const orders = page.getByRole('region', { name: 'Mis pedidos' })
  await orders.getByRole('button', { name: 'Ver todo' }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeVisible()
  await pressBack(page)
  await expect(dialog).toBeHidden()
  await orders.getByRole('button', { name: 'Ver todo' }).click()
  await dialog.getByRole('link', { name: 'Panadería La Espiga' }).first().click()
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Factura #')
  await page.getByRole('button', { name: 'Ubicación de la tienda' }).click()
  await expect.poll(() => news.at(-1)).toMatch(/^outside: https:.*maps/)
  await pressBack(page)
  await expect(page).toHaveURL('/profile')
  await pressBack(page)
  await expect.poll(() => news.at(-1)).toContain('asks whether to close everything')
})
