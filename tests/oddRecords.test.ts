/*
 * Opens pages of the app while one of the answers they read has been aged on its way to the
 * browser, and checks that the page still shows what it should. A table gives the viewer, the
 * address, the read to alter and the text to expect. One loop turns its entries into tests: the
 * real backend answers, the records are changed in place, and the page gets the result. The route
 * has to be set before the page opens, or the first read would arrive unaltered.
 */
import type { Page } from '@playwright/test'
import { RAFFLE_CODES } from '../backend/raffles/seed.ts'
import { PEOPLE } from '../backend/server/people.ts'
import { expect, signInAs, test } from './app.ts'
import { button, fillCart } from './shopping.ts'
import type { Viewer } from './sweptPages.ts'

/** Fields that every record has. Old records may lack all others. */
const KEPT = new Set(['id', 'requestId', 'slug', 'code', 'status', 'kind'])

type Row = Record<string, unknown>

/**
 * One page to open, with the answer to alter and the text that proves the page has coped.
 */
interface Case {
  viewer: Viewer
  address: string
  /** Part of the address from which the records are read. */
  read: string
  /** Finds the list, or the single record, in the answer. */
  listIn: (answer: any) => Row[] | Row
  /**
   * The text that has to show: from a complete record, or about a single one that can't be shown.
   */
  good: RegExp | string
  /**
   * Fills the cart before any answer is altered.
   */
  hasCart?: boolean
  /**
   * Runs after the page has opened, for content that shows only after some presses.
   */
  steps?: (page: Page) => Promise<void>
}

const CASES: Record<string, Case> = {
  account: {
    viewer: 'maria',
    address: '/profile',
    read: `/profile/${PEOPLE.maria.id}?`,
    // The whole answer is one record here, so it loses all fields outside KEPT at once.
    listIn: (profile) => profile,
    good: 'Mis pedidos',
  },
  store: {
    viewer: 'visitor',
    address: '/store/la-espiga',
    read: '/by-slug/la-espiga',
    listIn: ({ products }) => products,
    good: 'Pan canilla',
  },
  "a product's options": {
    viewer: 'maria',
    address: '/store/brisa-spa?product=brisa-franela',
    read: '/by-slug/brisa-spa',
    // Returns the nested array itself, not a copy, because the ageing works by changing the answer
    // in place.
    listIn: ({ products }) => products.find(({ id }: Row) => id === 'brisa-franela').modifiers,
    good: 'Negro',
  },
  'cart and payment': {
    viewer: 'maria',
    address: '/store/la-espiga',
    read: '/by-slug/la-espiga',
    listIn: ({ store }) => store,
    good: 'Método de pago',
    hasCart: true,
    steps: async (page) => {
      await button(page, /Abrir carrito/).click()
      await button(page, 'PAGAR AHORA').click()
    },
  },
  'order desk': {
    viewer: 'luis',
    address: '/store/la-espiga/dashboard?tab=orders',
    read: '/orders/active',
    listIn: (orders) => orders,
    good: /#0*305/,
  },
  'purchase of new goods': {
    viewer: 'luis',
    address: '/store/la-espiga/dashboard?tab=inventory',
    read: '/products?',
    listIn: (products) => products,
    good: 'Compra registrada',
    steps: async (page) => {
      await button(page, 'Nueva factura de compra').click()
      await page.locator('input[type=file]').first().setInputFiles('backend/uploads/malta.webp')
      await button(page, 'Extraer datos').click()
      await button(page, 'Agregar línea').click()
      // One line is added and the third is filled in, so two have to be there already.
      const line = page.getByRole('group', { name: 'Línea 3' })
      await line.getByLabel('Producto', { exact: true }).fill('Gorra')
      await line.getByLabel('Cant', { exact: true }).fill('5')
      await line.getByLabel('Costo $', { exact: true }).fill('2')
      await button(page, 'Registrar compra').click()
    },
  },
  kitchen: {
    viewer: 'luis',
    address: '/store/la-espiga/kitchen',
    read: '/orders/active',
    listIn: (orders) => orders,
    good: /#0*305/,
  },
  till: {
    viewer: 'luis',
    address: '/store/la-espiga/pos',
    read: '/by-slug/la-espiga?pos=true',
    listIn: ({ products }) => products,
    good: 'Pan canilla',
  },
  invoice: {
    viewer: 'luis',
    address: '/store/la-espiga/invoice/3',
    read: '/invoice/3',
    listIn: ({ order }) => order.items,
    good: 'Queso guayanés',
  },
  lobby: {
    viewer: 'maria',
    address: '/lobby',
    read: '/games/active',
    listIn: ({ bingo }) => bingo,
    good: 'Bingo de la noche',
  },
  profile: {
    viewer: 'maria',
    address: '/profile',
    read: '/order/my?',
    listIn: ({ orders }) => orders,
    good: '$14,10',
    steps: (page) =>
      page.getByRole('region', { name: 'Mis pedidos' }).getByText('Ver todo').click(),
  },
  movements: {
    viewer: 'maria',
    address: '/profile?tab=fires',
    read: '/transactions',
    listIn: ({ transactions }) => transactions,
    good: '84,00',
  },
  market: {
    viewer: 'maria',
    address: '/market',
    read: '/public-list',
    listIn: (stores) => stores,
    good: 'Brisa Spa y Viajes',
  },
  raffles: {
    viewer: 'maria',
    address: '/raffles',
    read: '/raffles/v2?',
    listIn: ({ raffles }) => raffles,
    good: 'Cesta navideña La Espiga',
  },
  "a raffle's requests": {
    viewer: 'luis',
    address: `/raffles/${RAFFLE_CODES.company}`,
    read: '/participants',
    listIn: ({ requests }) => requests,
    good: 'Números: 56',
    steps: (page) => button(page, 'Participantes').first().click(),
  },
  'game room': {
    viewer: 'maria',
    address: '/poker/table/759346',
    read: '/poker/tables/759346',
    // A table without its fields can't be drawn, so the expected text is the page's own message.
    // It differs from the general error texts that the test forbids.
    listIn: (table) => table,
    good: 'No pudimos cargar la mesa',
  },
  'board of rides': {
    viewer: 'carlos',
    address: '/transport',
    read: '/transport/requests',
    listIn: ({ requests }) => requests,
    good: 'Patricia León',
  },
}

const losable = (row: Row) => Object.keys(row).filter((key) => !KEPT.has(key))
/**
 * The keys stay in the record with the value null; they are not removed.
 */
const without = (keys: string[]) => Object.fromEntries(keys.map((key) => [key, null]))

/**
 * Puts copies of a list's first record before it: each lacks one field, and the last lacks all. A
 * single record loses all of them itself.
 */
function age(found: Row[] | Row): void {
  // A single record has no neighbours to protect, so there are no copies and the object itself is
  // emptied.
  if (!Array.isArray(found)) return void Object.assign(found, without(losable(found)))
  // The list needs at least one record: for an empty one, reading the keys of undefined throws.
  const whole = found[0]!
  const keys = losable(whole)
  // A record with id, status, total and note can lose total and note. That makes three copies:
  // old-0 without total, old-1 without note and old-2 without both, followed by the whole record.
  const losses = [...keys.map((key) => [key]), keys]
  found.unshift(
    ...losses.map((lost, place) => ({ ...whole, id: `old-${place}`, ...without(lost) })),
  )
}

// High enough to draw all rows of a long list.
test.use({ viewport: { width: 390, height: 12_000 } })

for (const [name, { viewer, address, read, listIn, good, hasCart, steps }] of Object.entries(
  CASES,
)) {
  test(`${name}: a record with missing fields is no obstacle to the others`, async ({
    page,
    backend,
  }) => {
    if (hasCart) await fillCart(page, backend, 'maria', [{ product: 'espiga-cachito' }])
    // Path and query are matched as one text, so a value such as '/products?' requires the query
    // to follow directly.
    await page.route(
      ({ pathname, search }) => pathname.startsWith('/api/') && (pathname + search).includes(read),
      async (route) => {
        const response = await route.fetch()
        const answer = await response.json()
        // Changes the parsed answer, which is then sent with the status and headers of the real
        // response.
        age(listIn(answer))
        await route.fulfill({ response, json: answer })
      },
    )
    if (viewer !== 'visitor') await signInAs(page, viewer)
    await page.goto(address)
    await steps?.(page)
    // Several copies can show the same text, and hidden elements may hold it too, so the first
    // visible match counts.
    await expect(page.getByText(good).filter({ visible: true }).first()).toBeVisible()
    await expect(page.getByText(/No pudimos mostrar|Error en la Aplicación/)).toHaveCount(0)
    // Catches empty values that were printed as text, such as a price of NaN. The word boundaries
    // let longer words pass.
    expect(await page.locator('body').innerText()).not.toMatch(
      /\b(null|undefined|NaN|Invalid Date)\b/,
    )
    // The page may still be reading when the test ends, and a handler that is cut off then must
    // not fail it.
    await page.unrouteAll({ behavior: 'ignoreErrors' })
  })
}
