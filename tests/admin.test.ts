/*
 * Drives the administration console in a real browser against a test backend that the tests also
 * hold in their hands. Each test signs in through the page, acts there, and then checks both what
 * is on screen and which requests `backend.calls` recorded. `backend.world` is the backend's live
 * data, so changing it alters what the next request finds without the page knowing. Tests with
 * several people open one session for each, all working on the same data.
 */
import { PEOPLE } from '../backend/server/people.ts'
import { another, button, expect, passTimeUntil, signInAs, test } from './app.ts'

test('the bar leads to every section, and an administrator who loses the role leaves the console', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'admin')
  await page.goto('/games')
  await page.getByRole('link', { name: 'Admin' }).click()
  const bar = page.getByRole('navigation', { name: 'Secciones de administración' })
  // This pins the number of sections, so adding or removing one means changing the 17.
  await expect(bar.getByRole('link')).toHaveCount(17)
  await expect(bar.locator('[aria-current]')).toHaveText('Estadísticas')

  await page.goto('/admin/changelog')
  await expect(bar.locator('[aria-current]')).toHaveText('Changelog')
  await expect(bar.getByRole('link', { name: 'Changelog' })).toBeInViewport()
  // An unknown path under `/admin` keeps the bar, but no link in it may be marked as current.
  await page.goto('/admin/nada')
  await expect(bar).toBeVisible()
  await expect(bar.locator('[aria-current]')).toHaveCount(0)

  await page.goto('/admin/changelog')
  // No read is due after this, so that only the press below finds out about the lost role.
  await expect(button(page, /^Editar/).first()).toBeVisible()
  backend.world.users.find(({ id }) => id === PEOPLE.admin.id)!.roles = ['user']
  await bar.getByRole('link', { name: 'KYC' }).click()
  await expect(page).toHaveURL('/games')
})

test('the first of two decisions about an identity counts, and its owner reads it', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  const second = await another(browser, baseURL, 'mavo')
  await signInAs(page, 'admin')
  // Both administrators must have the documents open before either decides, or the second would
  // find an empty queue instead of acting on a stale one.
  for (const admin of [page, second]) {
    await admin.goto('/admin/kyc')
    await button(admin, 'Ver documentos: Miguel Díaz').click()
    await expect(admin.getByRole('img', { name: 'Documento frontal' })).toBeVisible()
  }
  await button(page, 'Rechazar').click()
  const reason = page.getByLabel('Motivo del rechazo')
  // Six characters as typed but four without the spaces, so the minimum of 5 refuses it only if
  // trimming comes before counting.
  await reason.fill(' mala ')
  await button(page, 'Confirmar rechazo').click()
  await expect(page.getByText('El motivo debe tener al menos 5 caracteres')).toBeVisible()
  await reason.fill(' La foto está oscura ')
  await button(page, 'Confirmar rechazo').click()
  await expect(page.getByText('Verificación rechazada')).toBeVisible()
  await expect(page.getByText('No hay verificaciones pendientes.')).toBeVisible()
  // The first call is the one with the long reason. Had the short one been sent too, it would
  // stand here and the comparison would fail.
  const [sent] = backend.calls('POST /api/kyc/admin/kyc-miguel/reject')
  expect(sent!.body).toEqual({ reason: 'La foto está oscura' })

  await button(second, 'Aprobar').click()
  await expect(second.getByText('Otro administrador ya decidió')).toBeVisible()
  await expect(second.getByText('No hay verificaciones pendientes.')).toBeVisible()

  const owner = await another(browser, baseURL, 'miguel')
  // Without messages there is no welcome gift, which covers the page.
  backend.world.inboxMessages = []
  await owner.goto('/profile')
  await button(owner, /Sin verificar/).click()
  await owner.getByRole('tab', { name: 'Verificación' }).click()
  await expect(owner.getByText('La foto está oscura')).toBeVisible()
})

test('a confirmed identity shows when its owner next opens the profile', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  backend.world.inboxMessages = []
  const owner = await another(browser, baseURL, 'miguel')
  await owner.goto('/profile')
  await expect(button(owner, 'Sin verificar')).toBeVisible()
  // The owner moves by links here and below, never by `goto` or `reload`, so the new status has to
  // replace the one already shown without the test loading the page again.
  await owner.getByRole('link', { name: 'Juegos' }).click()
  await signInAs(page, 'admin')
  await page.goto('/admin/kyc')
  await button(page, 'Ver documentos: Miguel Díaz').click()
  await button(page, 'Aprobar').click()
  await expect(page.getByText('Verificación aprobada')).toBeVisible()
  await owner.getByRole('link', { name: 'Perfil' }).click()
  await expect(owner.getByText('Verificado', { exact: true })).toBeVisible()
})

test('a decision whose answer got lost stays closed until the queue shows the outcome', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  await signInAs(page, 'admin')
  await page.goto('/admin/kyc')
  await button(page, 'Ver documentos: Miguel Díaz').click()
  // The approval is carried out but its answer is dropped, and the backend then stays out of reach
  // until `restoreNetwork`.
  backend.failNext({
    call: 'POST /api/kyc/admin',
    losesAnswer: true,
    thenAwayFor: Number.POSITIVE_INFINITY,
  })
  await button(page, 'Aprobar').click()
  await expect(page.getByText(/Error al aprobar.*No llegó respuesta/)).toBeVisible()
  // While the outcome is unknown both buttons stay locked, as a rejection now could contradict an
  // approval that already counts.
  await expect(button(page, /Aprobando/)).toBeDisabled()
  await expect(button(page, 'Rechazar')).toBeDisabled()

  backend.restoreNetwork()
  await passTimeUntil(page, page.getByText('Esta verificación ya tiene una decisión'))
  await expect(page.getByText('No hay verificaciones pendientes.')).toBeVisible()
  // One call proves that the page learned the outcome by reading and did not send the decision
  // again.
  expect(backend.calls('POST /api/kyc/admin')).toHaveLength(1)
})
