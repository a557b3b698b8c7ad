import type { Page } from '@playwright/test'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { another, button, expect, passTimeUntil, signInAs, test } from './app.ts'
import { signIn } from './signInSteps.ts'

const card = (page: Page, name: string) =>
  page.getByRole('list', { name: 'Usuarios' }).locator('> li').filter({ hasText: name })

test.describe('users', () => {
  test('each letter is searched for, with the chosen role', async ({ page, backend }) => {
    await signInAs(page, 'admin')
    await page.goto('/admin/users')
    await expect(page.getByText('Usuarios totales 12')).toBeVisible()
    await expect(page.getByRole('button', { name: /^Roles/ })).toHaveCount(0)
    await page.getByLabel('Buscar usuario...').pressSequentially('ma ', { delay: 100 })
    await expect(page.getByText('Usuarios totales 3')).toBeVisible()
    await page.getByLabel('Todos los roles').selectOption('Ruvo')
    await expect(page.getByText('Usuarios totales 1')).toBeVisible()
    await expect(card(page, 'Rosa Mata')).toContainText('@rosa • ID: ')
    const asked = backend.calls('GET /api/admin/users').map(({ query }) => query)
    expect(asked).toEqual([
      {},
      { search: 'm' },
      { search: 'ma' },
      { search: 'ma ' },
      { search: 'ma ', role: 'ruvo' },
    ])
  })

  test('the owner gives a role and takes it away, and its holder sees it next', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    const maria = await another(browser, baseURL, 'maria')
    const console = maria.getByRole('link', { name: 'Admin', exact: true })
    await maria.goto('/games')
    await signInAs(page, 'mavo')
    await page.goto('/admin/users')
    const editor = page.getByRole('dialog')
    const openRoles = (name: string) => button(card(page, name), `Roles de ${name}`).click()

    await openRoles('María Pérez')
    await editor.getByText(/^admin/).click()
    await expect(editor.getByText('➕ Agregar: admin')).toBeVisible()
    await button(editor, 'Guardar').click()
    await expect(page.getByText('Roles actualizados correctamente')).toBeVisible()
    await expect(card(page, 'María Pérez')).toContainText('⚙️ admin')
    const [call] = backend.calls('PATCH /api/admin/users/')
    expect(call!.body).toEqual({
      roles: ['user', 'admin'],
      reason: 'Actualización desde panel de gestión de usuarios',
    })
    await maria.reload()
    await console.click()
    await maria.getByRole('link', { name: 'Usuarios' }).click()
    await expect(card(maria, 'Luis Gil')).toBeVisible()

    // Taking away a staff role is confirmed once; looking elsewhere forgets the question.
    await openRoles('María Pérez')
    await editor.getByText(/^admin/).click()
    await button(editor, 'Guardar').click()
    await expect(editor.getByText('¿Confirmas esta acción?')).toBeVisible()
    await page.getByRole('heading', { name: 'Gestión de Usuarios' }).click()
    await expect(editor).toBeHidden()
    await openRoles('María Pérez')
    await expect(editor.getByText('➖ Remover: admin')).toBeVisible()
    await button(editor, 'Guardar').click()
    await button(editor, 'Confirmar').click()
    await expect(card(page, 'María Pérez')).not.toContainText('admin')
    await maria.getByRole('link', { name: 'KYC' }).click()
    await expect(maria).toHaveURL('/games')

    await openRoles('Andrés Mavo')
    await editor.getByText(/^mavo/).click()
    await button(editor, 'Guardar').click()
    await expect(page.getByText('No puedes quitarte el rol mavo a ti mismo')).toBeVisible()
    await expect(editor.getByLabel('mavo')).toBeDisabled()
    await button(editor, 'Cancelar').click()
    expect(backend.calls('PATCH /api/admin/users/')).toHaveLength(2)
  })

  test('new roles whose answer got lost stay closed until the list has told', async ({
    page,
    backend,
  }) => {
    await page.clock.install()
    await signInAs(page, 'mavo')
    // The change takes her out of this list.
    await page.goto('/admin/users?users.role=vip')
    await button(page, 'Roles de Valeria Soto').click()
    const editor = page.getByRole('dialog')
    await editor.getByText(/^vip/).click()
    backend.failNext({ call: 'PATCH /api/admin', losesAnswer: true, thenAwayFor: Infinity })
    await button(editor, 'Guardar').click()
    await expect(page.getByText(/Error al actualizar roles.*No llegó respuesta/)).toBeVisible()
    await expect(button(editor, /Guardando/)).toBeDisabled()
    await expect(button(page, 'Reiniciar clave de Valeria Soto')).toBeDisabled()
    backend.restoreNetwork()
    await passTimeUntil(page, page.getByText('Roles actualizados correctamente'))
    await expect(page.getByText('Ningún usuario coincide con la búsqueda.')).toBeVisible()
    expect(backend.calls('PATCH /api/admin')).toHaveLength(1)
  })

  test('whose password is reset is signed out and sets a new one', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    const maria = await another(browser, baseURL, 'maria')
    await maria.goto('/profile')
    await signInAs(page, 'admin')
    await page.goto('/admin/users')
    const reset = button(page, 'Reiniciar clave de María Pérez')
    page.once('dialog', (question) => {
      expect(question.message()).toContain('¿Reiniciar clave y pregunta de seguridad para maria?')
      void question.dismiss()
    })
    await reset.click()
    expect(backend.calls('POST /api/admin/users')).toHaveLength(0)
    page.once('dialog', (question) => void question.accept())
    await reset.click()
    await expect(page.getByText('Credenciales reiniciadas correctamente')).toBeVisible()

    await maria.reload()
    await expect(maria).toHaveURL(/login/)
    await signIn(maria, 'maria')
    await expect(maria.getByRole('heading', { name: 'Configura tu acceso' })).toBeVisible()
    await maria.getByPlaceholder('Nueva Contraseña').fill('cachito7')
    await maria.getByPlaceholder('Confirmar Contraseña').fill('cachito7')
    await maria.getByPlaceholder('Pregunta de Seguridad').fill('¿Mi pan favorito?')
    await maria.getByPlaceholder('Respuesta de Seguridad').fill('Cachito')
    await button(maria, 'Comenzar ahora').click()
    await expect(maria.getByRole('link', { name: 'Lobby' })).toBeVisible()
  })

  test('whoever gets a job in a store finds its till, until the job is taken away', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    await signInAs(page, 'admin')
    await page.goto('/admin/users')
    await button(page, 'Tiendas de María Pérez').click()
    const dialog = page.getByRole('dialog', { name: 'Roles de tienda' })
    await expect(dialog.getByText('Este usuario no tiene tiendas asignadas.')).toBeVisible()
    await button(dialog, 'Guardar asignación').click()
    await expect(page.getByText('Selecciona tienda y rol')).toBeVisible()
    const store = dialog.getByLabel('Tienda', { exact: true })
    await store.selectOption('Salón Aurora (salon-aurora) • Estética')
    await button(dialog, 'Guardar asignación').dblclick()
    await expect(page.getByText('Rol de tienda asignado')).toBeVisible()
    await expect(dialog.getByText('@salon-aurora • Vendedor')).toBeVisible()
    await expect(store).toHaveValue(STORES.aurora.id)
    expect(backend.calls('POST /api/admin/store-staff/assign').map(({ body }) => body)).toEqual([
      { user_id: PEOPLE.maria.id, store_id: STORES.aurora.id, role: 'seller' },
    ])

    const maria = await another(browser, baseURL, 'maria')
    await maria.goto('/profile')
    await expect(maria.getByText('@salon-aurora · Vendedor')).toBeVisible()
    await maria.goto('/store/salon-aurora/pos')
    await expect(maria).toHaveURL('/store/salon-aurora/pos')

    await button(dialog, 'Quitar Salón Aurora').click()
    await expect(page.getByText('Asignación eliminada')).toBeVisible()
    await maria.goto('/profile')
    await expect(maria.getByText('No tienes tiendas asociadas')).toBeVisible()
  })
})
