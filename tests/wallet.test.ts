import type { Page } from '@playwright/test'
import type { Backend } from '../backend/backend.ts'
import { PASSWORD, PEOPLE, STORES, walletOf } from '../backend/people.ts'
import { expect, signInAs, test } from './app.ts'

const TRANSFER = 'POST /api/economy/transfer'
const CARLOS = walletOf(PEOPLE.carlos.id)

const balanceOf = (backend: Backend, name: keyof typeof PEOPLE) =>
  backend.world.users.find(({ username }) => username === name)!.fires_balance
const operationIds = (backend: Backend) =>
  backend.calls(TRANSFER).map(({ body }) => body.client_operation_id)

test.beforeEach(({ page }) => signInAs(page, 'maria'))

test.describe('sending Fires', () => {
  const fields = (page: Page) => ({
    destination: page.getByLabel('Dirección de Billetera Destino'),
    amount: page.getByLabel('Cantidad de Fuegos'),
  })
  const confirmButton = (page: Page) => page.getByRole('button', { name: 'Confirmar Envío' })

  async function fillIn(page: Page, destination: string, amount: string): Promise<void> {
    await fields(page).destination.fill(destination)
    await fields(page).amount.fill(amount)
  }
  /** From the filled form to the last question. */
  async function passPassword(page: Page): Promise<void> {
    await page.getByRole('button', { name: 'Continuar' }).click()
    await page.getByLabel('Contraseña Actual').fill(PASSWORD)
    await page.getByRole('button', { name: 'Confirmar', exact: true }).click()
    await expect(page.getByText('Esta acción no se puede deshacer')).toBeVisible()
  }

  test('moves them once, however often the button is pressed', async ({ page, backend }) => {
    await page.goto('/profile?tab=fires')
    await page.getByRole('button', { name: 'Enviar' }).click()
    await fillIn(page, CARLOS, '25,5')
    await expect(page.getByText('Comisión (5%):')).toBeVisible()
    await passPassword(page)
    backend.failNext({ call: TRANSFER, delay: 300 })
    await confirmButton(page).dblclick()
    await expect(page.getByText('25,5 fuegos enviados exitosamente')).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()

    expect(backend.calls(TRANSFER).map(({ body }) => body)).toEqual([
      { to_wallet_id: CARLOS, amount: '25.5', client_operation_id: expect.any(String) },
    ])
    expect(balanceOf(backend, 'maria')).toBe(500 - 25.5 - 1.28)
    expect(balanceOf(backend, 'carlos')).toBe(525.5)

    // Both the history and the next transfer know the new balance at once.
    await page.goto('/profile?tab=fires')
    await expect(page.getByRole('listitem').first()).toContainText('Balance: 473,22')
    await page.getByRole('button', { name: 'Enviar' }).click()
    await expect(page.getByText('Balance disponible: 473,22')).toBeVisible()
  })

  test('charges no fee to a store, and says whose wallet it is', async ({ page, backend }) => {
    await page.goto('/profile?open=send')
    await fillIn(page, walletOf(STORES.espiga.id), '500')
    await expect(page.getByText('Billetera de tienda: Panadería La Espiga')).toBeVisible()
    await expect(page.getByText('Comisión (0% - tienda):')).toBeVisible()
    await passPassword(page)
    await confirmButton(page).click()
    await expect(page.getByText('500 fuegos enviados exitosamente')).toBeVisible()
    expect(balanceOf(backend, 'maria')).toBe(0)
    expect(backend.world.storeFires.get(STORES.espiga.id)).toBe(500)
  })

  test('tries a transfer again without sending it twice', async ({ page, backend }) => {
    await page.goto('/profile?open=send')
    await fillIn(page, CARLOS, '400')
    await passPassword(page)
    backend.failNext({ call: TRANSFER, losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText('Error al enviar fuegos')).toBeVisible()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    // The money has left, yet the same transfer may be asked for again.
    await expect(page.getByText('Balance disponible: 80,00')).toBeVisible()
    await passPassword(page)
    await confirmButton(page).click()
    await expect(page.getByText('400 fuegos enviados exitosamente')).toBeVisible()

    const [first, second] = operationIds(backend)
    expect(second).toBe(first)
    expect(balanceOf(backend, 'maria')).toBe(80)
    expect(balanceOf(backend, 'carlos')).toBe(900)
  })

  test('never takes an edited transfer for the one before', async ({ page, backend }) => {
    backend.failNext({ call: TRANSFER, status: 500, times: 4 })
    await page.goto('/profile?open=send')
    for (const amount of ['10', '20', '10,00']) {
      await fillIn(page, CARLOS, amount)
      await passPassword(page)
      await confirmButton(page).click()
      await expect(fields(page).amount).toHaveValue(amount)
    }
    // Closing gives up; what follows is a new transfer, even with the same words.
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await page.goto('/profile?open=send')
    await expect(fields(page).amount).toHaveValue('')
    await fillIn(page, CARLOS, '10')
    await passPassword(page)
    await confirmButton(page).click()
    await expect(fields(page).amount).toHaveValue('10')

    const [ten, twenty, tenAgain, afterClosing] = operationIds(backend)
    expect(tenAgain).toBe(ten)
    expect(new Set([ten, twenty, afterClosing]).size).toBe(3)
    expect(balanceOf(backend, 'maria')).toBe(500)
  })

  test('a late answer leaves the next transfer alone', async ({ page }) => {
    let answer = () => {}
    const isTime = new Promise<void>((resolve) => (answer = resolve))
    await page.route('**/api/economy/transfer', async (route) => {
      await isTime
      await route.continue()
    })
    // The dialog lies over the history, which shows again once it is closed.
    await page.goto('/profile?tab=fires&open=send')
    await fillIn(page, CARLOS, '10')
    await passPassword(page)
    await confirmButton(page).click()
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await page.getByRole('button', { name: 'Enviar' }).click()
    await fillIn(page, CARLOS, '20')
    answer()
    await expect(page.getByText('Balance disponible: 489,50')).toBeVisible()
    await expect(fields(page).amount).toHaveValue('20')
  })

  test('without a network fails at once and sends nothing later', async ({ page, backend }) => {
    await page.goto('/profile?open=send')
    await fillIn(page, CARLOS, '10')
    await passPassword(page)
    await page.context().setOffline(true)
    await confirmButton(page).click()
    await expect(page.getByText('Error al enviar fuegos')).toBeVisible()
    await page.context().setOffline(false)
    await passPassword(page)
    expect(backend.calls(TRANSFER)).toEqual([])
  })

  test('pastes an address over the one before', async ({ page, context }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await page.goto('/profile?open=send')
    const { destination } = fields(page)
    await destination.fill(walletOf(PEOPLE.rosa.id))
    await page.evaluate((text) => navigator.clipboard.writeText(text), `  ${CARLOS}1234 `)
    await destination.press('End')
    await destination.press('ControlOrMeta+v')
    await expect(destination).toHaveValue(CARLOS)
    await destination.fill('7')
    await page.getByRole('button', { name: 'Pegar' }).click()
    await expect(destination).toHaveValue(CARLOS)
  })
})

test.describe('the history', () => {
  test('goes page by page and tab by tab', async ({ page, backend }) => {
    await page.goto('/profile?tab=fires')
    const movements = page.getByRole('list', { name: 'Movimientos' }).getByRole('listitem')
    await expect(movements).toHaveCount(25)
    await expect(movements.first()).toContainText('+250,00 🔥')
    await expect(page.getByText('Pág 1 / 2 (30 tx)')).toBeVisible()
    await page.getByRole('button', { name: 'Página siguiente' }).click()
    // What the wallet began with is the 30th movement, and not for customers.
    await expect(movements).toHaveCount(4)

    backend.world.movements = backend.world.movements.filter(({ currency }) => currency === 'fires')
    await page.getByRole('tab', { name: 'Monedas' }).click()
    await expect(page.getByText('No hay transacciones de monedas')).toBeVisible()
    await expect(page.getByRole('button', { name: 'Enviar' })).toBeHidden()
  })

  test('says when it could not be read, and comes back by itself', async ({ page, backend }) => {
    const call = `GET /api/profile/${PEOPLE.maria.id}/transactions`
    backend.failNext({ call, status: 403, times: Infinity })
    await page.goto('/profile?tab=fires')
    await expect(page.getByText('No pudimos leer tu historial')).toBeVisible()
    backend.reset()
    await expect(page.getByText('De Carlos Rivas')).toBeVisible({ timeout: 10_000 })
  })

  test('shows the goals and the state of a withdrawal', async ({ page, backend }) => {
    const [movement] = backend.world.movements
    Object.assign(movement!, { type: 'market_redeem', amount: -100 })
    backend.failNext({
      call: 'GET /api/market/my-redeems',
      status: 200,
      body: [
        {
          fires_amount: '100.00',
          created_at: movement!.created_at,
          status: 'rejected',
          processor_notes: 'La cédula no coincide',
        },
      ],
    })
    const goal = { key: 'games', title: 'Juega 5 partidas', current: 7, target: 5, completed: true }
    backend.failNext({
      call: 'GET /api/market/first-redeem-progress',
      status: 200,
      body: { is_first_redeem: true, all_metas_completed: false, metas: [goal] },
    })
    await page.goto('/profile?tab=fires')
    await expect(page.getByText('Metas de retiro')).toBeVisible()
    await expect(page.getByText('5/5')).toBeVisible()
    const row = page.getByRole('list', { name: 'Movimientos' }).getByRole('listitem').first()
    await expect(row).toContainText('RECHAZADO')
    await expect(row).toContainText('"La cédula no coincide"')
  })
})

test.describe('buying Fires', () => {
  const HASH = 'ab12'.repeat(16)

  async function payInUsdt(page: Page, amount: string, hash: string): Promise<void> {
    await page.goto('/profile?open=buy')
    await page.getByText('Pago en USD').click()
    await page.getByLabel('Monto a enviar en USDT').fill(amount)
    await page.getByLabel('Hash de Transacción').fill(hash)
    await page.getByRole('button', { name: 'Verificar y Enviar' }).click()
  }

  test('a payment in Bs waits for an administrator', async ({ page, backend }) => {
    await page.goto('/profile?open=buy')
    await page.getByText('Escribir en Bs').click()
    await page.getByLabel('Monto en Bolívares (Bs)').fill('2485')
    await page.getByLabel('Referencia Bancaria').fill('12a3')
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await expect(page.getByText('Referencia muy corta')).toBeVisible()
    await page.getByLabel('Referencia Bancaria').fill('1234')
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await expect(page.getByText('Será revisada por un administrador.').first()).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()
    expect(backend.calls('POST /api/economy/request-fires')[0]!.body).toEqual({
      payment_method: 'bs',
      amount: '1000',
      bank_reference: '1234',
    })
    expect(balanceOf(backend, 'maria')).toBe(500)
  })

  test('a payment in USDT is credited once its chain confirms it', async ({ page, backend }) => {
    backend.failNext({ call: 'POST /api/economy/request-fires', losesAnswer: true })
    await payInUsdt(page, '9,99', HASH)
    await expect(page.getByText('Error al enviar solicitud')).toBeVisible()
    await page.getByRole('button', { name: 'Verificar y Enviar' }).click()
    await expect(page.getByText('Verificando en la blockchain...')).toBeVisible()

    // Hidden and shown again, it still waits for the same payment.
    await page.getByRole('button', { name: 'Volver' }).click()
    await page.getByRole('button', { name: 'Comprar' }).click()
    // The chain is asked every few seconds.
    await expect(page.getByText('¡Pago verificado y aprobado!')).toBeVisible({ timeout: 15_000 })
    await expect(page.getByText('¡999,00 fuegos acreditados automáticamente!')).toHaveCount(1)
    await page.getByRole('button', { name: '¡Listo!' }).click()
    expect(backend.world.fireRequests).toHaveLength(1)
    expect(balanceOf(backend, 'maria')).toBe(1499)
  })

  test('a larger one is left to an administrator', async ({ page, backend }) => {
    await payInUsdt(page, '10.01', HASH)
    await page.getByRole('button', { name: 'Verificar ahora' }).click()
    await expect(page.getByText('Pago verificado en blockchain')).toBeVisible()
    expect(balanceOf(backend, 'maria')).toBe(500)
  })

  test('a check that settles nothing returns to where it was', async ({ page, backend }) => {
    await payInUsdt(page, '5', HASH.replace(/.$/, '0'))
    const verify = 'GET /api/economy/verify-tx/'
    await expect.poll(() => backend.calls(verify).length).toBe(1)
    backend.failNext({ call: verify, status: 502 })
    await page.getByRole('button', { name: 'Verificar ahora' }).click()
    await expect(page.getByText('Verificando en la blockchain...')).toBeVisible()
    await page.getByRole('button', { name: 'Verificar ahora' }).click()
    await expect(page.getByText('La transacción no existe en la red indicada')).toBeVisible()
    backend.failNext({ call: verify, status: 200, body: { verification_status: 'pending' } })
    await page.getByRole('button', { name: 'Reintentar verificación' }).click()
    await expect.poll(() => backend.calls(verify).length).toBe(4)
    await expect(page.getByText('Verificación fallida')).toBeVisible()
  })

  test('no address of one network is ever offered for the other', async ({ page, backend }) => {
    const { config } = backend.world.fiat
    delete config!.usdt_wallet_bsc
    await page.goto('/profile?open=buy')
    await page.getByText('Pago en USD').click()
    await expect(page.getByText(config!.usdt_official_wallet!)).toBeVisible()
    await page.getByText('BSC (BEP20)', { exact: true }).click()
    await expect(page.getByText('BSC (BEP20) no está disponible')).toBeVisible()
    await expect(page.getByText(config!.usdt_official_wallet!)).toBeHidden()
    await expect(page.getByRole('button', { name: 'Verificar y Enviar' })).toBeDisabled()
  })
})
