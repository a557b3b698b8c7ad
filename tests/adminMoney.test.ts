/*
 * Follows Fires through the platform's pools and wallet: a transfer leaves a fee in a pool, the
 * owner settles it, and the receivers claim their shares from messages. The remaining tests cover
 * who may see or use these tools, and withdrawals from the platform's wallet. Tests prepare
 * balances and shares directly in `backend.world`, then compare the screen with that data. Several
 * of them lose an answer or click twice on purpose, because money may move only once for each
 * decision.
 */
import type { Page } from '@playwright/test'
import { formatAmount } from '@/core/format'
import type { Backend } from '../backend/server/backend.ts'
import { sumOf } from '../backend/server/money.ts'
import { PEOPLE, walletOf } from '../backend/server/people.ts'
import { collectInPool, dueToPeople } from '../backend/wallet/settlements.ts'
import { another, button, expect, passTimeUntil, signInAs, test } from './app.ts'

/**
 * Calls are matched by the beginning of their path, and `WITHDRAW` begins the same way. A test
 * that counts settlements with this text must not withdraw as well.
 */
const SETTLE = 'POST /api/admin/platform-wallet/'
const WITHDRAW = 'POST /api/admin/platform-wallet/withdraw'

/** María sends Fires. A part of the fee is due to Rosa, who invited her, and to others. */
async function earnCommission(page: Page, { world }: Backend, transferId: string) {
  const answer = await page.request.post('/api/economy/transfer', {
    headers: { Authorization: 'Bearer token-maria' },
    data: {
      to_wallet_id: walletOf(PEOPLE.carlos.id),
      amount: 200,
      client_operation_id: transferId,
    },
  })
  expect(answer.ok()).toBe(true)
  collectInPool(world, 'transfer', 'transfer')
}

test('the owner settles a pool, and its receivers claim their share from a message', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  const { world } = backend
  // Without earlier shares the card starts with nothing pending, and what becomes due comes from
  // the one transfer below.
  world.treasury.shares = []
  const create = 'Crear Settlement y Notificar'
  const key = page.getByLabel(/Client Operation ID/)
  await signInAs(page, 'mavo')
  await page.goto('/admin')
  const card = page.getByRole('group', { name: 'Settlement Manual (por Pool)' })
  await expect(card).toContainText('Solo autorizado para tg_id 700900.')
  await expect(card.getByRole('status')).toContainText('Nada pendiente')
  await expect(button(page, create)).toBeDisabled()

  await earnCommission(page, backend, '1')
  // Read this before settling, since nothing is due afterwards. Rosa may have more than one share,
  // so hers are added up.
  const due = dueToPeople(world, 'transfer', 'transfer')
  const rosas = sumOf(
    due.filter(({ user_id }) => user_id === PEOPLE.rosa.id),
    ({ fires }) => fires,
  )
  // The amount due stays the same and only the paying pool changes: 0.01 can't cover it, while the
  // other pool can.
  world.treasury.pools.games_pool = 0.01
  await card.getByText('Juegos', { exact: true }).click()
  await expect(card.getByRole('status')).toContainText('❌ Saldo insuficiente')
  await expect(button(page, create)).toBeDisabled()
  await card.getByText('TarvoQOR', { exact: true }).click()
  await expect(card.getByRole('status')).toContainText('✅ Listo para distribuir')

  // After a refusal the key stays the same, unless another pool is chosen.
  backend.failNext({ call: SETTLE, status: 400, body: { error: 'Prueba luego' } })
  const first = await key.inputValue()
  expect(first).toMatch(/^manual-\d+$/)
  await button(page, create).click()
  await expect(page.getByText('Prueba luego')).toBeVisible()
  await expect(key).toHaveValue(first)
  // Each pool has its own key. Choosing another one shows a different key, and coming back shows
  // the first again, so a retry is still recognised as the same operation.
  await card.getByText('Transacciones', { exact: true }).click()
  await expect(key).not.toHaveValue(first)
  await card.getByText('TarvoQOR', { exact: true }).click()
  await expect(key).toHaveValue(first)

  // The delay keeps the first request open while the second click lands, so the click has to be
  // ignored by the page.
  backend.failNext({ call: SETTLE, delay: 300 })
  await button(page, create).dblclick()
  await expect(page.getByText(/✅ Enviamos \d+ mensajes por/)).toBeVisible()
  await expect(card.getByRole('status')).toContainText('Nada pendiente')
  await expect(button(page, create)).toBeDisabled()
  await expect(key).not.toHaveValue(first)
  // One call is the refused attempt and the other the successful one, both with the same key. The
  // double click added none.
  expect(backend.calls(SETTLE).map(({ body }) => body.client_operation_id)).toEqual([first, first])

  const rosa = await another(browser, baseURL, 'rosa')
  await rosa.goto('/lobby')
  await rosa.getByTitle('Mensajes').click()
  const amount = formatAmount(rosas)
  await expect(rosa.getByText(`Has recibido una comisión de ${amount} fuegos.`)).toBeVisible()
  backend.failNext({ call: 'POST /api/messages/', losesAnswer: true })
  await button(rosa, '💰 Aceptar').dblclick()
  await expect(rosa.getByText(`✅ Reclamado 🔥${amount} exitosamente`)).toBeVisible()
  // Rosa started with 500 and gets her share once, despite the double click and the lost answer.
  expect(world.users.find(({ username }) => username === 'rosa')!.fires_balance).toBe(500 + rosas)
})

test('the pool of store orders is found without knowing its name', async ({ page, backend }) => {
  collectInPool(backend.world, 'store', 'order')
  await signInAs(page, 'mavo')
  await page.goto('/admin')
  const card = page.getByRole('group', { name: /^Settlement/ })
  await card.getByLabel('Source').selectOption('store')
  // Changing the source leaves the operation type at `transfer`, which has nothing pending for the
  // store. The list of types then has to offer `order` by itself.
  await expect(card.getByRole('status')).toContainText('Nada pendiente para store / transfer')
  await card.getByLabel('Operation Type').click()
  await page.getByRole('option', { name: 'order' }).click()
  await expect(card.getByRole('status')).toContainText(/Pendiente🔥 [1-9]/)
})

test('a settlement whose answer got lost is made once, and confirmed', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'mavo')
  await page.goto('/admin')
  const state = page.getByRole('group', { name: /^Settlement/ }).getByRole('status')
  // Unlike the first test, this one leaves the shares alone and relies on the starting data having
  // something to distribute.
  await expect(state).toContainText('✅ Listo para distribuir')
  backend.failNext({ call: SETTLE, losesAnswer: true })
  await button(page, 'Crear Settlement y Notificar').click()
  await expect(page.getByText('✅ Settlement creado')).toBeVisible()
  await expect(state).toContainText('Nada pendiente')
  expect(backend.calls(SETTLE)).toHaveLength(1)
})

test('other administrators see the figures, but no settlement', async ({ page, backend }) => {
  await page.clock.install()
  await signInAs(page, 'admin')
  // Emptying the array in place keeps it the same object for the backend. The card must then show
  // a 0, not a blank.
  backend.world.raffles.length = 0
  await page.goto('/admin')
  await expect(page.getByRole('group', { name: 'Juegos Activos' })).toContainText('Rifas0')
  await expect(page.getByText('Settlement Manual')).toHaveCount(0)
  // The settlement is not merely hidden: the page never asks for the wallet's data on behalf of
  // this administrator.
  expect(backend.calls('GET /api/admin/platform-wallet')).toHaveLength(0)

  // After a lost connection the last figures stay.
  await page.route('**/api/admin/stats', (route) => route.abort())
  await passTimeUntil(page, page.getByText('No se pudo actualizar.'))
  await expect(page.getByRole('group', { name: 'Usuarios' })).toContainText('36')
})

test('a withdrawal from the platform’s wallet happens once, and only for its owner', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  await page.clock.install()
  const other = await another(browser, baseURL, 'admin')
  await other.goto('/admin/platform-wallet')
  await other.getByLabel('Monto (🔥)').fill('10')
  await button(other, 'Retirar').click()
  await expect(other.getByText('Solo para el dueño de la plataforma').first()).toBeVisible()
  await expect(other.getByLabel('Monto (🔥)')).toHaveValue('10')

  await signInAs(page, 'mavo')
  await page.goto('/admin/platform-wallet')
  const balance = page.getByRole('group', { name: 'Saldo' })
  await expect(balance).toContainText('🔥 640,50')
  // An empty amount is sent as 0 and refused by an answer. The last call is read, since the other
  // administrator pressed the same button earlier.
  await button(page, 'Retirar').click()
  await expect(page.getByText('Escribe cuántos fuegos retiras')).toBeVisible()
  expect(backend.calls(WITHDRAW).at(-1)!.body).toEqual({
    amount_fires: 0,
    destination: null,
    notes: null,
  })

  // The comma is a decimal sign: 640.50 − 140.50 leaves 500.00. A second withdrawal would show as
  // 359.50.
  await page.getByLabel('Monto (🔥)').fill('140,5')
  await page.getByLabel('Destino').fill('Efectivo')
  backend.failNext({ call: WITHDRAW, losesAnswer: true, thenAwayFor: Infinity })
  await button(page, 'Retirar').click()
  await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
  // The label may be either one at this point. What counts is that nobody can withdraw again while
  // the outcome is open.
  await expect(button(page, /Retirar|Procesando/)).toBeDisabled()
  backend.restoreNetwork()
  await passTimeUntil(page, page.getByText('Retiro realizado'))
  await expect(page.getByLabel('Monto (🔥)')).toHaveValue('')
  await expect(balance).toContainText('🔥 500,00')
  await expect(page.getByRole('row').filter({ hasText: 'Efectivo' })).toContainText('-140,50')
  expect(backend.world.treasury.platformBalance).toBe(500)
})
