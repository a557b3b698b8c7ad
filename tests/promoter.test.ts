/*
 * Checks the promoter's page for a user with that role, an administrator without it, and visitors
 * to its public information page. The tests shape commissions, withdrawals and roles in
 * backend.world, or replace single answers through failNext, and then open the page and compare
 * its figures, tables and notices. Filters and page numbers are followed from the controls to the
 * address and to the query the back end receives. Checks that something is absent come after a
 * wait for something present, since an empty page would pass them too.
 */
import type { Page } from '@playwright/test'
import { PEOPLE } from '../backend/server/people.ts'
import { button, expect, passTimeUntil, signInAs, test } from './app.ts'

/**
 * Used both to queue answers for this read and to look up the queries it was called with, so the
 * two have to name the same call.
 */
const CHAIN = 'GET /api/referrals/commissions/chain'
const chainTable = (page: Page) => page.getByRole('table', { name: 'Comisiones por referido' })

test.describe('a promoter', () => {
  // Signs in without opening a page, which leaves each test time to change the world before the
  // first read.
  test.beforeEach(({ page }) => signInAs(page, 'rosa'))

  test('sees the earnings and the new members, and gets one link to share', async ({
    page,
    context,
    backend,
  }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    const { world } = backend
    world.commissions = world.commissions.slice(0, 3)
    // Three known amounts make the sums predictable: 1000.5 + 0.1 + 0.2 is shown as 1.000,80. The
    // first has no referred user and counts as the promoter's own activity, the other two as the
    // community's 0,30. In binary arithmetic 0.1 + 0.2 is slightly more than 0.3, so rounding is
    // tested as well.
    world.commissions.forEach((commission, index) =>
      Object.assign(commission, {
        ruvo_commission_amount: [1000.5, 0.1, 0.2][index],
        operation_type: 'retiro',
        referred: index === 0 ? null : commission.referred,
      }),
    )
    await page.goto('/ruvo')
    for (const [label, figure] of [
      ['Total comisiones Ruvo', '1.000,80 🔥'],
      ['Por tu propia actividad', '1.000,50 🔥'],
      ['Por tu comunidad', '0,30 🔥'],
    ] as const) {
      // Steps up to the parent, because the label and its figure are separate elements inside it.
      await expect(page.getByText(label).locator('..')).toContainText(figure)
    }
    // All three commissions have the same type, so they must be added up into a single row. The
    // text is compared in full, without a space between label and sum.
    await expect(page.getByRole('list', { name: 'Comisiones por tipo' })).toHaveText(
      'RETIRO1.000,80 🔥',
    )
    await expect(page.getByRole('table', { name: 'Usuarios registrados' })).toContainText(
      world.referrals.find(({ promoter_id }) => promoter_id === PEOPLE.rosa.id)!.username,
    )

    await expect(page.getByText('Link actual')).toBeHidden()
    const getLink = page.getByRole('button', { name: 'Generar / Copiar link' })
    await getLink.click()
    await expect(page.getByText('Link de Ruvo copiado al portapapeles')).toBeVisible()
    await expect(page.getByRole('img', { name: 'QR link de Ruvo' })).toBeVisible()
    // The copied message was awaited above, so the clipboard is filled by now. The same text must
    // also be readable on the page.
    const link = await page.evaluate(() => navigator.clipboard.readText())
    expect(link).toContain('/registerqor23?ruvo=')
    await expect(page.getByText(link)).toBeVisible()
  })

  test('is told in time that a first withdrawal has goals, here and when creating a raffle', async ({
    page,
    backend,
  }) => {
    const { world } = backend
    // Without earlier withdrawals in the world, the promoter's next one counts as the first and
    // brings up the notice.
    world.redeems = world.redeems.filter(({ user_id }) => user_id !== PEOPLE.rosa.id)
    const notice = page.getByText('Tu primer retiro pide cumplir metas.')
    await page.goto('/raffles')
    await button(page, 'Crear Rifa').click()
    await page.getByLabel('Nombre de la Rifa').fill('Una bicicleta')
    await button(page, 'Siguiente').click()
    await page.getByRole('dialog').getByText('🎁 Premio').click()
    await expect(page.getByText('Permitir Pago con Fuegos')).toBeVisible()
    // The notice belongs to payment with fires, so it has to stay away until that option is
    // chosen. The option itself is awaited first, to be sure that this step is on screen.
    await expect(notice).toBeHidden()
    await page.getByText('Permitir Pago con Fuegos').click()
    await expect(notice).toBeVisible()

    await page.goto('/ruvo')
    await notice.getByRole('link', { name: 'Míralas en tu billetera.' }).click()
    await expect(page.getByText('Metas de retiro')).toBeVisible()

    // Drivers have no such goals.
    world.users.find(({ id }) => id === PEOPLE.rosa.id)!.roles.push('transportista')
    // A full load is needed for the page to learn of the role added just before. The figures are
    // awaited before the notice is declared absent.
    await page.goto('/ruvo')
    await expect(page.getByText('Total comisiones Ruvo')).toBeVisible()
    await expect(notice).toBeHidden()
  })

  test('finds filters and page unchanged on coming back', async ({ page, backend }) => {
    await page.goto('/ruvo')
    await expect(page.getByText('Mostrando 1 - 50 de')).toBeVisible()
    await page.getByRole('button', { name: 'Siguiente' }).click()
    // The back-reference requires the upper number to equal the total, as in "51 - 80 de 80". That
    // holds on the last page, whatever the exact number of rows.
    await expect(page.getByText(/Mostrando 51 - (\d+) de \1$/)).toBeVisible()
    await expect(page.getByRole('button', { name: 'Siguiente' })).toBeDisabled()

    await page.getByLabel('Nivel').selectOption('Nivel 3')
    await page.getByLabel('Fuente').selectOption('Retiros')
    await expect(chainTable(page)).not.toContainText('transfer')
    await expect(page.getByText(/Mostrando 1 - (\d+) de \1$/)).toBeVisible()
    // Choosing a filter on the second page has to bring the offset back to 0, or a short result
    // would seem empty. The visible labels "Nivel 3" and "Retiros" are sent as 3 and withdrawal.
    expect(backend.calls(CHAIN).at(-1)?.query).toEqual({
      limit: '50',
      offset: '0',
      source: 'withdrawal',
      level: '3',
    })

    // Leaves through a link of the application and returns with the browser's history, the way on
    // which the filters have to be kept.
    await page.getByRole('link', { name: 'Juegos' }).click()
    await expect(chainTable(page)).toBeHidden()
    await page.goBack()
    await expect(page.getByLabel('Nivel')).toHaveValue('3')
    await expect(page.getByLabel('Fuente')).toHaveValue('withdrawal')
  })

  test('is led to the last page by a link to one that no longer exists', async ({ page }) => {
    // Page 100 lies far beyond the data, which fills two pages of 50. The address has to be
    // corrected too, so that it agrees with the rows shown.
    await page.goto('/ruvo?chain.page=100')
    await expect(chainTable(page).getByRole('cell').first()).toBeVisible()
    await expect(page).toHaveURL(/chain\.page=2$/)
  })

  test('sees rows without names and in other currencies', async ({ page, backend }) => {
    const row = { source: 'store', level: 1, operations_count: 2, total_amount: '12' }
    const rows = [
      { ...row, referred_id: '7f3c9a10-22d8-4b6e', currency: 'coins' },
      { ...row, referred_id: null, currency: 'fires' },
    ]
    // failNext also serves to supply a prepared answer: with status 200 the page takes these rows
    // as a normal result.
    backend.failNext({ call: CHAIN, status: 200, body: { rows, total: 50 } })
    await page.goto('/ruvo')
    // A row without a name shows the first eight characters of the id, up to the dash. Without an
    // id either it shows "N/A".
    await expect(chainTable(page)).toContainText('7f3c9a10')
    await expect(chainTable(page)).not.toContainText('7f3c9a10-')
    await expect(chainTable(page)).toContainText('12,00 coins')
    await expect(chainTable(page)).toContainText('N/A')
    await expect(chainTable(page)).toContainText('12,00 🔥')
  })

  test('is told what failed, and can try again', async ({ page, backend }) => {
    // Each read is tried three times.
    const failure = { status: 500, times: 3, body: {} }
    backend.failNext({ ...failure, call: CHAIN })
    backend.failNext({ ...failure, call: 'GET /api/commissions/ruvo/me/summary' })
    // The later key overrides the 3 taken from the spread. One fault is enough here, because the
    // message appears without a second try of this call.
    backend.failNext({ ...failure, times: 1, call: 'POST /api/commissions/ruvo/me/link' })
    // The clock has to be replaced before the page sets its timers. The pauses between tries can
    // then be skipped by passTimeUntil instead of being waited out.
    await page.clock.install()
    await page.goto('/ruvo')
    await page.getByRole('button', { name: 'Generar / Copiar link' }).click()
    await expect(page.getByText('No se pudo generar el link de Ruvo')).toBeVisible()

    const notice = page.getByRole('alert').filter({ hasText: 'No pudimos cargar todos tus datos' })
    await passTimeUntil(page, notice)
    await expect(page.getByText('Total comisiones Ruvo')).toBeHidden()
    await expect(page.getByText('No se pudieron cargar las comisiones por referido.')).toBeVisible()
    // A failed read must not be presented as an empty result, so none of the "you have none yet"
    // texts may appear.
    await expect(page.getByText('Aún no tienes')).toHaveCount(0)

    await notice.getByRole('button', { name: 'Reintentar' }).click()
    await expect(page.getByText('Total comisiones Ruvo')).toBeVisible()
    // The notice and its button have gone once the summary is back, so this name now fits just the
    // button of the table. Without the wait above, two buttons could match.
    await page.getByRole('button', { name: 'Reintentar' }).click()
    await expect(chainTable(page)).toBeVisible()
  })
})

test('an administrator without the role is only told that it is missing', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'admin')
  await page.goto('/ruvo')
  await expect(
    page.getByText('Actualmente tu cuenta no tiene asignado el rol de Ruvo.'),
  ).toBeVisible()
  await expect(page.getByText('Tu link de Ruvo')).toBeHidden()
  // Checked after the message is shown, when the role is known: the page must not ask for
  // commissions it has no use for.
  expect(backend.calls('GET /api/commissions')).toEqual([])
})

test('the information page greets its reader and leads to the registration', async ({
  page,
  backend,
}) => {
  // The next address has to be passed on to the registration link, where its slash is encoded as
  // %2F.
  await page.goto('/ruvo/info?next=/ruvo')
  await expect(page.getByText(/^Ruvo, este rol premia/)).toBeVisible()
  await expect(page.getByRole('link', { name: 'Registrarse Gratis' })).toHaveAttribute(
    'href',
    '/registerqor23?next=%2Fruvo',
  )
  // For a visitor who isn't signed in the page needs no data, so not a single request may have
  // reached the back end.
  expect(backend.received).toEqual([])

  await signInAs(page, 'maria')
  await page.reload()
  // The greeting starts with the role's name for a stranger and with the person's name once a
  // session exists.
  await expect(page.getByText(/^María Pérez, este rol premia/)).toBeVisible()
})
