/*
 * Drives the FIAT settings page in real browser pages against a test backend and follows the
 * results into other people's open pages. The first test captures a new BCV rate and saves a
 * margin and a peg, then looks for both in a customer's badge and wallet and at a store's till.
 * The second lets two administrators edit the same settings and checks which values survive
 * conflicts, an empty field and a lost answer. Both compare the screen with `backend.world`, the
 * state behind the pages, and with the recorded calls.
 */
import { formatAmount, formatBs } from '@/core/format'
import { STORES } from '../backend/server/people.ts'
import { another, button, expect, passTimeUntil, signInAs, test } from './app.ts'

const CONFIG = 'PATCH /api/admin/fiat/config'
const save = 'Guardar configuración'

test("a rate that is captured and saved is used in everybody's next conversion", async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  const person = await another(browser, baseURL, 'maria')
  const cashier = await another(browser, baseURL, 'sofia')
  // The clocks must be installed before the pages load, so that the timers those pages start can
  // be moved forward later.
  for (const each of [person, cashier]) await each.clock.install()
  await person.goto('/lobby')
  const badge = person.getByTitle('Tasa BCV / Reproductor')
  await expect(badge).toContainText('245,10')
  await cashier.goto(`/store/${STORES.espiga.slug}/pos`)
  await button(cashier, /Pan canilla/)
    .first()
    .click()
  const total = cashier.getByRole('dialog', { name: 'Procesar Pago' })
  await button(cashier, 'Pagar').click()
  const bread = backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-canilla')!
  // Takes the rate as a parameter because the same bread is priced twice, at 245.1 before the
  // capture and at the captured rate after it.
  const inBs = (bsPerUsd: number) => formatBs(Number(bread.price_usdt) * bsPerUsd)
  await expect(total).toContainText(inBs(245.1))
  await button(cashier, 'Cancelar').click()

  await signInAs(page, 'admin')
  await page.goto('/admin/fiat')
  const bcv = page.getByRole('group', { name: 'BCV (USD/VES)' })
  await expect(bcv).toContainText('245,10')
  // Six captures push Binance's rate out of the six latest.
  for (let times = 1; times <= 6; times++) {
    await button(bcv, /Consultar/).click()
    // Waiting for the call and then for the enabled button keeps the six captures apart; a click
    // during a running capture wouldn't count as one of its own.
    await expect.poll(() => backend.calls('POST /api/admin/fiat/scrape').length).toBe(times)
    await expect(button(bcv, /Consultar/)).toBeEnabled()
  }
  await expect(page.getByText('Tasa BCV actualizada').first()).toBeVisible()
  await expect(page.getByRole('group', { name: 'Binance P2P (USD/VES)' })).toContainText('248,50')
  const rate = Number(backend.world.fiat.bcvRate!.rate)
  // Without a rate that differs from the old one, the later checks for the new text could pass on
  // a page that never refreshed.
  expect(rate).toBeGreaterThan(245.1)
  const written = formatAmount(rate)
  await expect(bcv).toContainText(written)
  await expect(page.getByTitle('Tasa BCV / Reproductor')).toContainText(written)

  const own = page.getByRole('group', { name: 'TarvoQOR (Operativa)' })
  await page.getByLabel('Margen (%)').fill('10')
  // A margin that looks like a slip is asked about: it changes everybody's prices.
  const questions: string[] = []
  // The first question is dismissed and later ones are accepted, so one handler covers both a
  // cancelled and a confirmed save.
  page.on('dialog', (dialog) => {
    questions.push(dialog.message())
    return questions.length === 1 ? dialog.dismiss() : dialog.accept()
  })
  await page.getByLabel('Fuegos por 1 USD').fill('10')
  await button(page, save).click()
  // The click returns after the dialog has been answered, so the list can be read without polling.
  // At 10 fires per USD, 100 fires are worth $10,00; at the former 100 per USD they were worth
  // $1,00.
  expect(questions).toEqual([
    '100 🔥 valdrán $10,00 en vez de $1,00, en todas las billeteras. ¿Guardar?',
  ])
  await page.getByLabel('Fuegos por 1 USD').fill('120')
  await button(page, save).click()
  await expect(page.getByText('Configuración FIAT actualizada')).toBeVisible()
  // The margin is applied to Binance's 248,50 in both directions: 248.50 × 0.90 = 223.65 and
  // 248.50 × 1.10 = 273.35.
  await expect(own).toContainText('223,65')
  await expect(own).toContainText('273,35')
  await expect(own).toContainText('Peg: 120 fuegos = 1,00 USD')
  await expect(own).toContainText('Margen vs Binance ≈ 10,00%')
  // The first recorded call already carries 120, which proves that the dismissed save with 10 was
  // never sent. Fields nobody touched, such as the 90 minutes, travel along.
  expect(backend.calls(CONFIG)[0]!.body).toEqual({
    margin_percent: 10,
    max_rate_age_minutes: 90,
    fires_per_usdt: 120,
    is_enabled: true,
    shadow_mode_enabled: false,
  })
  await page.getByLabel('Margen (%)').fill('11')
  await button(page, save).click()
  await expect(own).toContainText('Margen vs Binance ≈ 11,00%')
  // Going from 10 to 11 percent is a small step, and the total stays at two questions.
  expect(questions).toHaveLength(2)

  await person.clock.fastForward(10 * 60_000)
  await expect(badge).toContainText(written)
  await person.goto('/profile?tab=fires')
  // Maria's 500 fires at the new peg: 500 / 120 = 4.1666, shown as $4,17.
  await expect(person.getByText('≈ $4,17')).toBeVisible()
  // The till shows the new price before anything is pressed.
  const atTheTill = button(cashier, /Pan canilla/).filter({ hasText: inBs(rate) })
  // The cashier's page hasn't been reloaded since the old price was shown, so the new one has to
  // arrive while it stays open.
  await passTimeUntil(cashier, atTheTill.first())
  await button(cashier, 'Pagar').click()
  await expect(total).toContainText(inBs(rate))
})

test("settings are saved only once they were read, and never over a colleague's", async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  await page.clock.install()
  await signInAs(page, 'admin')
  const context = '**/api/economy/fiat-context'
  await page.route(context, (route) => route.fulfill({ status: 400, json: {} }))
  await page.goto('/admin/fiat')
  await passTimeUntil(page, page.getByText('No pudimos leer la configuración FIAT'))
  await expect(button(page, save)).toBeDisabled()
  // Enter submits a form without its button, so a disabled button alone doesn't prove that nothing
  // can be sent.
  await page.getByLabel('Margen (%)').press('Enter')
  expect(backend.calls(CONFIG)).toHaveLength(0)
  await page.unroute(context)
  await button(page, 'Reintentar').click()
  await expect(page.getByLabel('Margen (%)')).toHaveValue('2,21')

  const colleague = await another(browser, baseURL, 'mavo')
  await colleague.goto('/admin/fiat')
  await expect(colleague.getByLabel('TTL tasas (min)')).toHaveValue('90')
  await colleague.getByLabel('TTL tasas (min)').fill('0')
  await button(colleague, save).click()
  await expect(colleague.getByText('Las tasas valen al menos 1 minuto')).toBeVisible()
  await colleague.getByLabel('TTL tasas (min)').fill('120')
  await colleague.getByText('Shadow mode').last().click()
  // Typed before the colleague saves, so this page's edit rests on settings that are about to
  // become outdated.
  await page.getByLabel('Margen (%)').fill('3,5')
  await button(colleague, save).click()
  await expect(colleague.getByText('Configuración FIAT actualizada')).toBeVisible()
  await button(page, save).click()
  await expect(page.getByText(/Otra persona cambió estos datos/)).toBeVisible()
  // After the refused save the form mixes both sides: the colleague's 120 in the untouched field,
  // and the margin typed here, now written as 3,50.
  await expect(page.getByLabel('TTL tasas (min)')).toHaveValue('120')
  await expect(page.getByLabel('Margen (%)')).toHaveValue('3,50')

  // The same holds after a refresh has shown the colleague's values behind the typed one.
  await page.getByLabel('Margen (%)').fill('7')
  await colleague.getByLabel('Margen (%)').fill('4')
  await button(colleague, save).click()
  // Waits until this page has read the colleague's 4. Saving earlier would only repeat the
  // conflict tested above.
  await passTimeUntil(page, page.getByText('4,00', { exact: true }))
  await button(page, save).click()
  await expect(page.getByText(/Otra persona cambió estos datos/)).toBeVisible()
  await expect(page.getByLabel('Margen (%)')).toHaveAccessibleDescription(
    'Otra persona puso «4» mientras escribías. Guarda otra vez para dejar lo tuyo.',
  )
  // The refused save with 7 must have left the colleague's margin in place.
  expect(backend.world.fiat.config!.margin_percent).toBe(4)

  // An emptied field leaves the stored value.
  await page.getByLabel('Margen (%)').fill('')
  await button(page, save).click()
  await expect(page.getByLabel('Margen (%)')).toHaveValue('4')
  expect(backend.calls(CONFIG).at(-1)!.body).not.toHaveProperty('margin_percent')

  const saved = page.getByText('Configuración FIAT actualizada')
  // The message of the previous save has to be gone first, or the check after the next save would
  // find the old one.
  await expect(saved).toBeHidden()
  await page.getByLabel('Margen (%)').fill('3,5')
  backend.failNext({ call: CONFIG, losesAnswer: true })
  await button(page, save).click()
  await expect(saved).toBeVisible()
  // The save counts although its answer was lost, and it changes just the margin: the colleague's
  // 120 minutes and shadow mode are still there.
  expect(backend.world.fiat.config).toMatchObject({
    margin_percent: 3.5,
    max_rate_age_minutes: 120,
    shadow_mode_enabled: true,
  })
})
