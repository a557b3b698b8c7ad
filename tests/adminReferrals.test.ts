/*
 * Exercises the administrators' referrals page, from commissions waiting to be settled to the
 * promoter's balance. Money takes two steps: settling moves a source's commissions into the pool,
 * and releasing a bucket pays them out. The tests cover that path, a release whose answer is lost,
 * the split and switches with failing reads and a colleague's change, and the filters of the
 * statistics. They arrange and check figures directly in `backend.world`, and read the recorded
 * calls to see what the page really sent.
 */
import type { Page } from '@playwright/test'
import { PASSWORD, PEOPLE, walletOf } from '../backend/server/people.ts'
import { another, button, expect, signInAs, test } from './app.ts'

const STEP_1 = 'POST /api/referrals/settlements/release'
const STEP_2 = 'POST /api/referrals/settlements/buckets/release'

/**
 * Finds a row by the table's accessible name and some text in the row, since the same source or
 * bucket name can occur in several tables.
 */
const row = (page: Page, table: string, text: string) =>
  page.getByRole('table', { name: table, exact: true }).getByRole('row').filter({ hasText: text })
const card = (page: Page, name: string) => page.getByRole('group', { name, exact: true })

test("a transfer's fee reaches the promoter, whose balance and panel show it", async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  const { world } = backend
  // Commissions, shares and the pool are emptied together, so that the amounts below come from one
  // transfer alone. A leftover in any of them would change the 10,00 and 3,00.
  Object.assign(world, { commissions: [] })
  Object.assign(world.treasury, { commissions: [], shares: [] })
  world.treasury.pools.tarvoqor_commissions = 0
  const rosa = await another(browser, baseURL, 'rosa')
  await rosa.goto('/ruvo')
  await expect(rosa.getByText('No hay operaciones todavía.')).toBeVisible()

  const maria = await another(browser, baseURL, 'maria')
  await maria.goto('/profile?open=send')
  await maria.getByLabel('Dirección de Billetera Destino').fill(walletOf(PEOPLE.luis.id))
  await maria.getByLabel('Cantidad de Fuegos').fill('200')
  await maria.getByRole('button', { name: 'Continuar' }).click()
  await maria.getByLabel('Contraseña Actual').fill(PASSWORD)
  await maria.getByRole('button', { name: 'Confirmar', exact: true }).click()
  await maria.getByRole('button', { name: 'Confirmar Envío' }).click()
  await expect(maria.getByText('200 fuegos enviados exitosamente')).toBeVisible()

  await signInAs(page, 'admin')
  const questions: string[] = []
  page.on('dialog', (dialog) => {
    questions.push(dialog.message())
    void dialog.accept()
  })
  await page.goto('/admin/referrals')
  await expect(card(page, 'Paso 1: Asentar y recaudar por fuente')).toContainText(
    'Por recaudar/asentar: 10,00',
  )
  // A double click stands for an impatient press. The question list and the call count further
  // down show that it settles once.
  await row(page, 'Comisiones por asentar', 'Transferencias').getByRole('button').dblclick()
  await expect(page.getByText('Comisiones asentadas: 10,00 fuegos | Pool +10,00')).toBeVisible()
  await expect(page.getByText('No hay comisiones pendientes de asentar.')).toBeVisible()

  // This bucket can be released because the settlement above has filled it. Its 30 percent of the
  // 10,00 fires makes 3,00.
  await row(page, 'Comisiones por liberar', 'Ruvo').getByRole('button').click()
  await expect(page.getByText('Bucket ruvo liberado: 3,00 fuegos')).toBeVisible()
  await expect(row(page, 'Comisiones por liberar', 'Ruvo')).toHaveCount(0)
  // Two entries, one per step, so the second half of the double click didn't ask again.
  expect(questions).toEqual([
    '¿Asentar comisiones recaudadas de Transferencias (transfer)?\nMonto: 10,00 fires',
    '¿Distribuir comisiones de Ruvo?\nMonto: 3,00 fires',
  ])
  expect(backend.calls(STEP_1)).toHaveLength(1)
  await expect(row(page, 'Últimas comisiones', 'Rosa Mata')).toContainText('María Pérez')
  await expect(card(page, 'Top referidores (comisión)')).toContainText('3,00')

  await rosa.reload()
  // The label and its figure are separate elements; `..` climbs to their common parent so that
  // both are read together.
  await expect(rosa.getByText('Total comisiones Ruvo').locator('..')).toContainText('3,00 🔥')
  await rosa.goto('/profile')
  // Rosa starts with 500 fires and has received the 3 released ones.
  await expect(rosa.getByText('503').first()).toBeVisible()
})

test('a distribution whose answer got lost pays once, and the next has an id of its own', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'admin')
  page.on('dialog', (dialog) => void dialog.accept())
  await page.goto('/admin/referrals')
  const release = (bucket: string) =>
    row(page, 'Comisiones por liberar', bucket).getByRole('button')
  // The backend carries out the release, but the page never hears of it and can't tell whether the
  // money went out.
  backend.failNext({ call: STEP_2, losesAnswer: true })
  await release('Ruvo').click()
  await expect(page.getByText('La distribución de Ruvo')).toBeVisible()
  // While one release is in doubt, the other buckets are locked as well, and the reload below
  // shows that the doubt is remembered beyond the open page.
  await expect(release('Directo')).toBeDisabled()
  await page.reload()
  await expect(release('Directo')).toBeDisabled()
  // Checking sends the same operation id again, so the backend can answer with the finished
  // release instead of paying a second time.
  await button(page, 'Comprobar ahora').click()
  await expect(page.getByText('Bucket ruvo liberado: 18,00 fuegos')).toBeVisible()
  // A refused distribution has paid nothing: the next press is a new one.
  backend.failNext({ call: STEP_2, status: 400, body: { error: 'Prueba luego' } })
  await release('Directo').click()
  await expect(page.getByText('Prueba luego')).toBeVisible()
  await release('Directo').click()
  await expect(page.getByText('Bucket directo liberado: 9,00 fuegos')).toBeVisible()

  // Four calls in order: the lost release, its check, the refused release and the one that paid.
  // The first two must share an id and the last two must not.
  const ids = backend.calls(STEP_2).map(({ body }) => body.client_operation_id as string)
  expect(ids[0]).toMatch(/^release_bucket_ruvo_\d+$/)
  expect(ids[1]).toBe(ids[0])
  expect(ids[3]).toMatch(/^release_bucket_directo_\d+$/)
  expect(ids[3]).not.toBe(ids[2])
  const rosa = backend.world.users.find(({ username }) => username === 'rosa')!
  // 500 + 18 + 9 = 527. Had the lost release been paid twice, the balance would be 545.
  expect(rosa.fires_balance).toBe(527)
})

test('split and switches can be saved only once they were read, and keep the chosen values', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'admin')
  for (const call of ['config', 'commission-split']) {
    // Three failures for each read, matching the three attempts the page makes before it gives up.
    backend.failNext({ call: `GET /api/referrals/${call}`, status: 500, times: 3 })
  }
  await page.goto('/admin/referrals')
  const split = card(page, 'Split de comisiones')
  await button(split, 'Ver el split').click()
  const switches = card(page, 'Configuración global')
  await button(switches, 'Ver la configuración').click()
  const failure = page.getByText('Error al cargar datos de referidos.')
  // The longer timeout leaves room for the pauses between those attempts.
  await expect(failure).toBeVisible({ timeout: 15_000 })
  for (const name of ['Guardar split', 'Guardar configuración', 'Activar + aplicar valores']) {
    await expect(button(page, name)).toBeDisabled()
  }
  // The other read has failed for good, too.
  for (const call of ['config', 'commission-split']) {
    // The message can appear when the first of the two reads gives up. Pressing retry before the
    // other has used its three failures would let a planned failure hit the new attempt.
    await expect.poll(() => backend.calls(`GET /api/referrals/${call}`).length).toBe(3)
  }
  await button(page, 'Reintentar').click()
  await expect(failure).toBeHidden()

  await split.getByLabel('Referidos (%)').fill('25,5')
  // The total follows the typing: 20 + 20 + 30 + 15 + 25.5 = 110.5. The pot still shows the stored
  // 15% until the split is saved.
  await expect(split).toContainText('Total: 110,5%')
  await expect(split).toContainText('pot=15%')
  await expect(split).toContainText('Actor (solo referidos)10,00%')
  await button(page, 'Guardar split').click()
  await expect(page.getByText('Split de comisiones actualizado')).toBeVisible()
  await expect(split).toContainText('pot=25,5%')
  // The edited percentage is sent as text with its comma turned into a point, while the untouched
  // ones remain the numbers that were read.
  expect(backend.calls('POST /api/referrals/commission-split')[0]!.body).toEqual({
    mavo_pct: 20,
    tarvoqor_pct: 20,
    ruvo_pct: 30,
    directo_pct: 15,
    referidos_pct: '25.5',
  })

  await switches.getByText('Retiros').click()
  await switches.getByText('Sistema activo').click()
  // Turning the system off locks the single switches but doesn't clear them, which is why
  // `enable_stores` is still true in the saved state.
  await expect(page.getByLabel('Tiendas', { exact: true })).toBeDisabled()
  await expect(page.getByText('INACTIVO')).toBeVisible()
  await button(page, 'Guardar configuración').click()
  await expect(page.getByText('Configuración de referidos actualizada')).toBeVisible()
  expect(backend.world.treasury.referrals).toMatchObject({
    enabled: false,
    enable_withdrawals: false,
    enable_stores: true,
  })
  // One press switches everything on, but not over a colleague's change.
  Object.assign(backend.world.treasury.referrals, { enable_stores: false })
  // The store switch was changed behind the page's back, so what the page last read is now
  // outdated.
  await expect(button(page, 'Activar + aplicar valores')).toBeEnabled()
  await button(page, 'Activar + aplicar valores').click()
  await expect(page.getByText('Otra persona cambió estos datos')).toBeVisible()
  for (const name of ['Sistema activo', 'Retiros', 'Tiendas']) {
    // The refused press shows what is stored, the colleague's change included, before anybody can
    // decide again.
    await expect(switches.getByLabel(name)).not.toBeChecked()
  }
  await button(page, 'Activar + aplicar valores').click()
  await expect(page.getByText('Referidos activados y niveles aplicados')).toBeVisible()
  // Comparing the whole list of values makes the test fail if a single one of the seven switches
  // was left off.
  expect(Object.values(backend.world.treasury.referrals)).toEqual(Array(7).fill(true))
})

test('the statistics follow their filters, page by page', async ({ page, backend }) => {
  await signInAs(page, 'admin')
  await page.goto('/admin/referrals')
  const latest = page.getByRole('navigation', { name: 'Páginas: Últimas comisiones' })
  await expect(latest).toContainText('1-50 / 191')
  // 191 commissions at 50 a page make four pages, the last with the 41 rows from 151 to 191.
  for (const range of ['51-100', '101-150', '151-191']) {
    await button(latest, 'Next').click()
    await expect(latest).toContainText(`${range} / 191`)
  }
  await expect(button(latest, 'Next')).toBeDisabled()
  await page.getByLabel('Fuente', { exact: true }).selectOption('Tiendas')
  // The filter is chosen on page four, yet the list starts at 1 again: with 32 matches, the old
  // position would lie past the end.
  await expect(latest).toContainText('1-32 / 32')
  await expect(page.getByRole('table', { name: 'Últimas comisiones' })).not.toContainText(
    'transfer',
  )

  // `_ts` differs from call to call, so it is dropped to let the rest of the query be compared
  // exactly.
  const asked = () =>
    backend.calls('GET /api/referrals/stats').map(({ query: { _ts, ...query } }) => query)
  expect(asked()[0]).toEqual({ limit: '50' })
  // No position is sent along with the filter, which confirms the return to the first page.
  expect(asked().at(-1)).toEqual({ limit: '50', source: 'store' })
  const before = asked().length
  await button(page, 'Actualizar').click()
  await expect.poll(() => asked().length).toBe(before + 1)

  const payouts = page.getByRole('navigation', { name: 'Páginas: Últimos payouts' })
  await button(payouts, 'Next').click()
  await expect(payouts).toContainText('21-')
  await page.getByLabel('Moneda', { exact: true }).selectOption('fires')
  await expect.poll(() => asked().at(-1)!.currency).toBe('fires')
  // Unlike the source filter above, choosing a currency leaves the payouts on their second page.
  await expect(payouts).toContainText('21-')

  // Dates are read with the day first, so 5/12 is the fifth of December, and a two-digit year such
  // as 26 becomes 2026.
  for (const [typed, sent] of [
    ['5/12/2026', '2026-12-05'],
    ['06/12/26', '2026-12-06'],
  ]) {
    await page.getByLabel('Hasta (ISO / fecha)').fill(typed!)
    await expect.poll(() => asked().at(-1)!.to).toBe(sent)
  }

  // Each letter starts a new search, and no typed letter may get lost in it.
  const since = page.getByLabel('Desde (ISO / fecha)')
  await since.pressSequentially('2026-12-20T10:30:00Z', { delay: 20 })
  await expect(since).toHaveValue('2026-12-20T10:30:00Z')
  // A complete ISO time is passed on as typed, and the last request has to carry all of it, not a
  // half-typed stage.
  await expect.poll(() => asked().at(-1)!.from).toBe('2026-12-20T10:30:00Z')
})
