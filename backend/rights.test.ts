import type { AddressInfo } from 'node:net'
import type { Router } from 'express'
import { afterAll, expect, test, vi } from 'vitest'
import { accountsState } from './accounts/accounts.ts'
import { families } from './families.ts'
import { PUBLIC_ROUTES, ROUTES_FOR_ALL_USERS } from './openRoutes.ts'
import { RAFFLE_CODES } from './raffles/seed.ts'
import { Backend, type Family } from './server/backend.ts'
import { PEOPLE, STORES } from './server/people.ts'

/** A signed-in user without any job or role, to whom nothing belongs. */
const STRANGER = 'desconocido'
const stranger: Family = {
  state() {
    const accounts = accountsState()
    accounts.users.push({ ...accounts.users[0]!, id: STRANGER, username: STRANGER })
    return accounts
  },
}
const backend = new Backend([...families, stranger])
const { port } = (await backend.listen(0)).address() as AddressInfo
afterAll(() => backend.close())

/** An existing record for each id in an address, by the word before it. All of them belong to other people. */
const THINGS: Record<string, string> = {
  'by-order': 'espiga-order-1',
  claim: 'gift-cafe',
  cv: 'cv-maria',
  delivery: 'espiga-order-1',
  fields: '1',
  'gran-tarvo-offers': 'offer-cachitos',
  inventory: STORES.espiga.id,
  invoice: '1',
  kyc: 'cedula',
  order: 'espiga-order-1',
  owner: STORES.espiga.slug,
  payments: 'viaje-carlos',
  product: 'garaje-bicicleta',
  products: 'garaje-bicicleta',
  profile: PEOPLE.maria.id,
  qr: 'qr-espiga',
  requests: 'ride-maria',
  resource: 'resource-1',
  room: '115204',
  rooms: '482913',
  'saved-locations': 'maria-casa',
  store: STORES.espiga.id,
  templates: 'constancia-de-trabajo',
  transport: 'ride-maria',
  user: PEOPLE.maria.id,
  v2: RAFFLE_CODES.coins,
}
const BODY = {
  cv_id: 'cv-maria',
  document_image_url: '/uploads/kyc/cedula',
  event_id: 'welcome-2026',
  order_id: 'espiga-order-1',
  reason: 'Prueba',
  template_id: 'constancia-de-trabajo',
}

const addressOf = (path: string) =>
  path
    .replaceAll(':storeId', STORES.espiga.id)
    .replace('messages/:id', `messages/${backend.world.inboxMessages[0]!.id}`)
    .replaceAll(/([\w-]+)\/:(\w+)/g, (_, word, name) => `${word}/${THINGS[word] ?? name}`)

/** All routes of the back end, as "GET /api/store/:id/wallet". */
function routesIn({ stack }: Router, mountedAt = ''): string[] {
  return stack.flatMap((layer) =>
    // The route's address. Express's types don't name this field.
    [(layer as unknown as { rawPath: string | string[] }).rawPath].flat().flatMap((path) => {
      const address = path === '/' ? mountedAt : mountedAt + path
      if ('stack' in layer.handle) return routesIn(layer.handle as Router, address)
      const methods = new Set(layer.route?.stack.map(({ method }) => method.toUpperCase()))
      return [...methods].map((method) => `${method} ${address}`)
    }),
  )
}

async function call(route: string, token = '') {
  const [method, path = ''] = route.split(' ')
  const response = await fetch(`http://127.0.0.1:${port}${addressOf(path)}`, {
    method,
    redirect: 'manual',
    headers: { 'content-type': 'application/json', authorization: token && `Bearer ${token}` },
    body: method === 'GET' ? undefined : JSON.stringify(BODY),
  })
  return { status: response.status, text: await response.text() }
}

/** Whether another user gets a different answer, so that "not found" really hides something. */
async function isHidden(route: string, answer: string): Promise<boolean> {
  backend.reset()
  for (const name of Object.keys(PEOPLE)) {
    if ((await call(route, `token-${name}`)).text !== answer) return true
  }
  return false
}

async function refuses(route: string, token?: string): Promise<boolean> {
  // The token is entered anew each time, as one of the routes signs out.
  if (token) backend.world.tokens.set(token, token)
  const { status, text } = await call(route, token)
  const isNotFound = status === 404 && token !== undefined
  return status === 401 || status === 403 || (isNotFound && (await isHidden(route, text)))
}

test("visitors and strangers are refused by all routes that aren't open to them", async () => {
  // Some routes fail on the empty body, but only after they have accepted the caller.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const open = { toVisitors: [] as string[], toStrangers: [] as string[] }
  for (const route of routesIn(backend.app.router)) {
    if (!(await refuses(route))) open.toVisitors.push(route)
    else if (!(await refuses(route, STRANGER))) open.toStrangers.push(route)
  }
  const rule = 'a new route refuses whom it isn’t for, or `openRoutes.ts` names it'
  expect(open.toVisitors.toSorted(), rule).toEqual(PUBLIC_ROUTES.toSorted())
  expect(open.toStrangers.toSorted(), rule).toEqual(ROUTES_FOR_ALL_USERS.toSorted())
})
