/*
 * Buys game items in the market and reads the inventory, comparing what the page says with
 * balances and listings in `backend.world`. The tests concentrate on trouble around a purchase: an
 * answer that is lost, a request that arrives late, a listing that is gone and a dropped
 * connection. The page asks and reports through browser dialogs, so a handler that accepts them is
 * installed before the first purchase. Without one, Playwright would dismiss the question and
 * nothing would be bought.
 */
import { PEOPLE } from '../backend/server/people.ts'
import { another, button, expect, signInAs, test } from './app.ts'

const { maria } = PEOPLE

test('an item is bought once, one unit at its price, even if the answer gets lost', async ({
  page,
  backend,
}) => {
  const { world } = backend
  // A fraction shows that the question writes a decimal comma and that the balance is charged
  // exactly.
  world.itemListings.find(({ item_key }) => item_key === 'pulse_pistol')!.price = 25.5
  const questions: string[] = []
  page.on('dialog', (question) => {
    questions.push(question.message())
    void question.accept()
  })
  await signInAs(page, 'maria')
  await page.goto('/inventory/market')
  await expect(page.getByRole('listitem')).toHaveCount(3)
  const [first] = backend.calls('GET /api/market/listings')
  expect(first!.query).toEqual({ game: 'all', sort: 'newest' })
  await page.getByPlaceholder('Buscar item...').fill('pistola')
  await expect(page.getByRole('listitem')).toHaveCount(1)

  // Both are functions because the world changes during the test: each call reads the present
  // state, while `before` keeps the old number.
  const fires = () => world.users.find(({ id }) => id === maria.id)!.fires_balance
  const pistols = () =>
    world.heldItems.find((item) => item.user_id === maria.id && item.item_key === 'pulse_pistol')!
  const before = fires()
  // The back end carries out the purchase, but its answer doesn't reach the page. Whatever the
  // page does to find out, the price may be taken only once.
  backend.failNext({ call: 'POST /api/market/buy', losesAnswer: true })
  await button(page, 'Comprar').click()
  await expect(page.getByText('x1 @luis')).toBeVisible()
  expect(questions).toEqual(['Comprar Pistola de Pulso x1 por 25,5 fuegos?', 'Compra exitosa'])
  expect([fires(), pistols().quantity]).toEqual([before - 25.5, 2])

  // Somebody else has bought it meanwhile.
  world.itemListings = []
  // The page still shows the listing that has just been removed. The refusal has to come from the
  // back end, without a charge.
  await button(page, 'Comprar').click()
  await expect(page.getByText('No hay publicaciones activas')).toBeVisible()
  expect(questions.at(-1)).toBe('Esta publicación ya no está disponible')
  expect(fires()).toBe(before - 25.5)

  await page.getByRole('link', { name: 'Inventario' }).click()
  await button(page, 'Dizurede Zezad').click()
  await expect(page.getByRole('listitem')).toHaveText([/Pistola de Pulso.*x2/, /Insignia/])
  await button(page, 'Tradeables').click()
  // The badge is missing here, so this filter must leave out items that can't be traded.
  await expect(page.getByRole('listitem')).toHaveText([/Pistola/])
})

test('a purchase that arrives after it was reported as failed is not paid again', async ({
  page,
  backend,
}) => {
  const { world } = backend
  const said: string[] = []
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  await signInAs(page, 'maria')
  await page.goto('/inventory/market')
  const pistol = page.getByRole('listitem').filter({ hasText: 'Pistola de Pulso' })
  // The wait starts before the click and is awaited later, as the request would otherwise be over
  // before anyone listened. It also captures a request that is aborted.
  const sent = page.waitForRequest('**/api/market/buy/*')
  await page.route('**/api/market/buy/*', (call) => call.abort(), { times: 1 })
  await button(pistol, 'Comprar').click()
  await expect.poll(() => said.at(-1)).toContain('No se pudo comprar')

  const fires = () => world.users.find(({ id }) => id === maria.id)!.fires_balance
  const before = fires()
  // Sends the captured request again, with its address and content: this is the purchase arriving
  // late. It takes the 25 Fires after the page has already reported a failure.
  await page.request.fetch(await sent)
  expect(fires()).toBe(before - 25)
  await page.reload()
  await expect(pistol.getByText('x1 @luis')).toBeVisible()
  // The page has been reloaded, yet this press must count as the same purchase. It is reported as
  // successful, and the balance stays at `before - 25`.
  await button(pistol, 'Comprar').click()
  await expect.poll(() => said.at(-1)).toBe('Compra exitosa')
  expect(fires()).toBe(before - 25)
})

test('a seller sees at once that an item was bought', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  await signInAs(page, 'maria')
  page.on('dialog', (question) => void question.accept())
  await page.goto('/inventory/market')
  const seller = await another(browser, baseURL, 'luis')
  await seller.goto('/inventory/market')
  await expect(seller.getByText('x2 @luis')).toBeVisible()
  const pistol = page.getByRole('listitem').filter({ hasText: 'Pistola de Pulso' })
  await button(pistol, 'Comprar').click()
  await expect(seller.getByText('x2 @luis')).toBeHidden()
  // Luis had another listing with one unit from the start. The pistol going from two to one makes
  // it two such texts, without a reload of his page.
  await expect(seller.getByText('x1 @luis')).toHaveCount(2)

  // A sale during a lost connection shows once that is back.
  const { world } = backend
  // Changing the world directly tells nobody about the sale. Luis's page can only learn of it by
  // reading again once its connection is back, which leaves his other listing.
  world.itemListings = world.itemListings.filter(({ item_key }) => item_key !== 'pulse_pistol')
  backend.dropConnections(PEOPLE.luis.id)
  await expect(seller.getByText('x1 @luis')).toHaveCount(1)
})

test('a failed read does not look like an empty inventory', async ({ page, backend }) => {
  await signInAs(page, 'maria')
  // Nine failures also cover repeated attempts, so that the page can't recover before the message
  // is checked.
  backend.failNext({ call: 'GET /api/inventory', status: 403, times: 9 })
  await page.goto('/inventory')
  await expect(page.getByText('No pudimos leer tu inventario')).toBeVisible()
  await expect(page.getByText('No tienes items en esta categoría')).toHaveCount(0)
})
