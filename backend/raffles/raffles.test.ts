/*
 * Tests the raffles through real HTTP calls to a backend that runs in this process. Tests act as a
 * person with `call` and its helpers, then check the answers, the balances and the inbox, often
 * straight in the shared `world`. That object is also changed directly to set up rare states. Time
 * is never waited for: `later` runs `keepTime` with a later clock. The backend is reset before
 * each test, so none depends on another.
 */
import type { AddressInfo } from 'node:net'
import { afterAll, beforeEach, describe, expect, test } from 'vitest'
import { staysUntilDone } from '@/shell/untilDone'
import { families } from '../families.ts'
import { Backend } from '../server/backend.ts'
import { PEOPLE, type PersonName } from '../server/people.ts'
import { userIn } from '../server/users.ts'
import { draw, keepTime } from './ending.ts'
import { RAFFLE_CODES } from './seed.ts'
import { raffleIn } from './state.ts'

const { pot, coins, company, moto } = RAFFLE_CODES
const HOUR = 3_600_000
const backend = new Backend(families)
/**
 * Taken once, so the tests rely on `reset` refilling this same object and not replacing it.
 */
const { world } = backend
/**
 * Port 0 lets the system choose a free port, which is known only after listening has begun.
 */
const { port } = (await backend.listen(0)).address() as AddressInfo
beforeEach(() => backend.reset())
afterAll(() => backend.close())

/**
 * Takes the method and path as one string; 'POST ' means the root path. `null` is a visitor
 * without a token. The fields of the answer are spread beside the HTTP status, so a body with its
 * own `status` field would hide it.
 */
async function call(who: PersonName | null, request: string, body?: unknown) {
  const [method, path = ''] = request.split(' ')
  const response = await fetch(`http://127.0.0.1:${port}/api/raffles/v2${path}`, {
    method,
    headers: {
      'content-type': 'application/json',
      authorization: who ? `Bearer token-${who}` : '',
    },
    body: JSON.stringify(body),
  })
  return { status: response.status, ...((await response.json()) as Record<string, any>) } as any
}

const FIRES = { paymentMethod: 'fires' }
const BUYER = { buyerName: 'María', buyerDocument: 'V1', buyerPhone: '+584141234567' }
const TRANSFER = { ...BUYER, paymentMethod: 'bank', paymentReference: '123' }

const reserve = (who: PersonName, code: string, idx: number) =>
  call(who, `POST /${code}/numbers/${idx}/reserve`)
const pay = (who: PersonName, code: string, idx: number, form: object = FIRES) =>
  call(who, `POST /${code}/numbers/${idx}/purchase`, form)
/**
 * Reserves first, as a purchase without a reservation is refused. The result of the reservation
 * isn't checked, so a failure shows up in the payment's answer.
 */
async function buy(...purchase: Parameters<typeof pay>) {
  await reserve(purchase[0], purchase[1], purchase[2])
  return pay(...purchase)
}
const user = (who: PersonName) => userIn(world, PEOPLE[who].id)!
/**
 * Sums the users' balances only. Fires held in a running raffle or in the treasury don't count.
 */
const allFires = () => world.users.reduce((sum, { fires_balance }) => sum + fires_balance, 0)
/**
 * Takes the first match, which relies on new messages being put at the front of the list.
 */
const lastMessage = (who: PersonName) =>
  world.inboxMessages.find(({ user_id }) => user_id === PEOPLE[who].id)
/**
 * Counts from the real present, not from the previous call: `later(5000)` and then `later(10_000)`
 * reach 10 seconds, not 15.
 */
const later = (ms: number) => keepTime(backend, Date.now() + ms)

const PRIZE = { prizeDescription: 'Una torta', prizeValue: 100, winnersCount: 2 }
/**
 * Maria is the host. The defaults make a full raffle worth 100 Fires, 10 numbers at 10 each, and a
 * test passes only the fields that matter to it.
 */
const create = (fields: object) =>
  call('maria', 'POST ', {
    name: 'Rifa',
    mode: 'fires',
    visibility: 'public',
    numbersRange: 10,
    entryPrice: 10,
    drawMode: 'automatic',
    ...fields,
  })

describe('a number', () => {
  test('has one owner and is paid for once', async () => {
    await reserve('maria', pot, 3)
    expect((await reserve('luis', pot, 3)).error).toMatch(/número 3 está reservado/)
    expect((await pay('luis', pot, 3)).status).toBe(409)
    expect((await pay('luis', pot, 5)).error).toBe('No tienes reservado el número 5')
    // Two equal payments at the same time, like a double tap. Both get the same answer, and the
    // balance shows a single charge.
    const [first, again] = await Promise.all([pay('maria', pot, 3), pay('maria', pot, 3)])
    expect(again).toEqual(first)
    expect(user('maria').fires_balance).toBe(450)
    expect((await call('maria', `POST /${pot}/numbers/3/release`)).status).toBe(409)
  })

  test('whose reservation has lapsed can still be paid until somebody else takes it', async () => {
    await Promise.all([reserve('maria', pot, 3), reserve('maria', pot, 5)])
    // After 301 seconds both reservations have lapsed, so the raffle shows none. Number 3 is still
    // free and Maria can pay for it, but Luis has taken number 5.
    later(301_000)
    expect((await call(null, `GET /${pot}`)).raffle.numbersReserved).toBe(0)
    await reserve('luis', pot, 5)
    expect((await pay('maria', pot, 3)).status).toBe(200)
    expect((await pay('maria', pot, 5)).status).toBe(409)
  })

  test("that is requested again takes over its buyer's corrections", async () => {
    for (const idx of [3, 5])
      await buy('maria', moto, idx, { ...TRANSFER, paymentReference: '321' })
    // A correction without a name is refused, and the request keeps its earlier form.
    expect(await pay('maria', moto, 3, { ...TRANSFER, buyerName: '' })).toMatchObject({
      status: 400,
    })
    const withPhoto = { ...TRANSFER, paymentProofBase64: 'data:image/png;base64,AA==' }
    // Only number 3 is sent again with the photo, as if the connection broke before number 5.
    await pay('maria', moto, 3, withPhoto)
    // The connection is lost before the second number, and the phone drops the page with the photo.
    raffleIn(world, moto).requests.at(-1)!.sentAt -= HOUR
    // Counted after the photo was sent, so that only messages from the last round are measured.
    const seen = world.inboxMessages.length
    for (const idx of [3, 5]) await pay('maria', moto, idx, TRANSFER)
    expect(
      world.inboxMessages.length,
      'one message to the host, who has seen only the first number',
    ).toBe(seen + 1)
    // Both numbers end up in one request. It keeps the photo, although the last round was sent
    // without it.
    expect(raffleIn(world, moto).requests).toMatchObject([{ numbers: [3, 5], form: withPhoto }])
  })

  test('that was requested is kept until the host decides, and only the host sees the buyer', async () => {
    const { requests: stored } = raffleIn(world, moto)
    // Number 9 is bought twice and must appear once in the request. Setting `sentAt` back by 40
    // seconds after each purchase checks that purchases with such pauses still join one request.
    for (const idx of [3, 5, 9, 9]) {
      await buy('maria', moto, idx, TRANSFER)
      stored.at(-1)!.sentAt -= 40_000
    }
    await buy('rosa', moto, 13, TRANSFER)
    // An hour would end a reservation, but a requested number stays taken.
    later(HOUR)
    expect((await reserve('carlos', moto, 3)).status).toBe(409)
    // Neither a visitor nor the buyer gets the `requests` field; the host does.
    for (const who of [null, 'maria'] as const) {
      expect(await call(who, `GET /${moto}/participants`)).not.toHaveProperty('requests')
    }
    const [marias, rosas] = (await call('luis', `GET /${moto}/participants`)).requests
    expect(marias.numbers).toEqual([3, 5, 9])
    const approval = `POST /${moto}/requests/${marias.requestId}/approve`
    // The buyer can't approve their own request.
    expect((await call('maria', approval)).status).toBe(403)
    expect(staysUntilDone(lastMessage('luis')!), 'opening the inbox doesn’t settle it').toBe(true)
    await call('luis', approval)
    await call('luis', `POST /${moto}/requests/${rosas.requestId}/reject`, { reason: 'Sin pago' })
    expect(raffleIn(world, moto).tickets.get(5)?.state).toBe('sold')
    expect(lastMessage('maria')?.title).toMatch(/aprobada/)
    // A rejected buyer reads the reason and whom to ask for money that was paid outside the app.
    expect(lastMessage('rosa')?.content).toMatch(/Sin pago.*pagaste.*Luis Gil, 0414-5550101/s)
    // The rejection has freed number 13 for others.
    expect((await reserve('carlos', moto, 13)).status).toBe(200)
    // Requests that are decided no longer count as unread.
    const asking = world.inboxMessages.filter(({ title }) => title.startsWith('Nueva solicitud'))
    expect(asking.map(({ is_read }) => is_read)).toEqual([true, true])
    // The message is kept in a variable because the cancellation sends Maria a newer one, which
    // `lastMessage` would find instead.
    const luck = lastMessage('maria')
    await call('luis', `DELETE /${moto}`)
    expect(luck).toMatchObject({ title: expect.stringContaining('aprobada'), is_read: true })
  })
})

describe('a creation', () => {
  // Each case spoils one part of a valid creation, and the pattern shows which error must come
  // back. A name of spaces counts as missing, and a prize needs more than its number of winners.
  test.each([
    [{ name: '   ' }, /nombre/],
    [{ numbersRange: 5000 }, /entre 10 y 1000$/],
    [{ entryPrice: null }, /precio/],
    [{ mode: 'prize', prizeMeta: { winnersCount: 1 } }, /premio/],
    [{ drawMode: 'scheduled', scheduledDrawAt: '2020-01-01T10:00' }, /futura/],
  ])('with %j is refused', async (fields, error) => {
    expect(await create(fields)).toMatchObject({
      message: 'Validation error',
      errors: [expect.stringMatching(error)],
    })
  })

  test('of a prize costs Fires, sets its numbers’ price, and takes its time as Venezuela’s', async () => {
    const { raffle } = await create({
      mode: 'prize',
      numbersRange: 30,
      prizeMeta: PRIZE,
      allowFiresPayment: true,
      drawMode: 'scheduled',
      scheduledDrawAt: '2099-12-31T20:00',
    })
    // The price of 10 that `create` sends is replaced: 100 over 30 numbers is 3.333, and rounding
    // up to 3.34 covers the whole value. Venezuela is four hours behind UTC, so 20:00 on 31
    // December is midnight UTC on 1 January.
    expect(raffle).toMatchObject({
      entryPriceFire: 3.34,
      allowFiresPayment: true,
      scheduledDrawAt: '2100-01-01T00:00:00.000Z',
    })
    // Creating the raffle has left Maria 200 Fires, and another one like it is refused.
    expect(user('maria').fires_balance).toBe(200)
    expect((await create({ mode: 'prize', prizeMeta: PRIZE })).status).toBe(400)
  })
})

describe('the draw', () => {
  test('comes 10 s after the last sale, once, and pays the pot that was shown', async () => {
    const { code } = (await create({})).raffle
    for (let idx = 1; idx <= 10; idx++) await buy('luis', code, idx)
    // Five seconds after the last sale the raffle is still active, and shows a pot of 95 from the
    // 100 Fires paid.
    later(5000)
    expect((await call(null, `GET /${code}`)).raffle).toMatchObject({
      status: 'active',
      potFires: 95,
    })
    later(10_000)
    // A second run after the draw must not pay again.
    later(20_000)
    // Luis started with 500, paid 100 for ten numbers and won the pot of 95.
    expect(user('luis').fires_balance).toBe(495)
    expect(lastMessage('luis')?.title).toMatch(/Ganaste/)
    // The host sees how to reach the winner, but an admin doesn't.
    expect((await call('maria', `GET /${code}`)).winnerContact.email).toBe('luis@example.com')
    expect(await call('admin', `GET /${code}`)).not.toHaveProperty('winnerContact')
    expect((await call('maria', `DELETE /${code}`)).status).toBe(409)
  })

  test('by hand is announced to the host when all numbers are sold', async () => {
    const { code } = (await create({ drawMode: 'manual' })).raffle
    for (let idx = 1; idx <= 10; idx++) {
      // Checked before each purchase, so the message can't come before the tenth sale.
      expect(lastMessage('maria')?.title).not.toMatch(/completa/)
      await buy('luis', code, idx)
    }
    // The message stays until the draw, even if the host has opened the inbox.
    expect(lastMessage('maria')).toMatchObject({
      title: '"Rifa" se vendió completa',
      message_type: 'sorteo_en_espera',
    })
  })

  test('waits for all decisions, then draws different numbers and pays the host', async () => {
    // The form is sent along with the Fires, as a prize raffle names the buyer.
    await buy('maria', company, 3, { ...BUYER, ...FIRES })
    expect((await call('luis', `POST /${company}/draw-winner`)).message).toMatch(/pendientes/)
    await call('luis', `POST /${company}/requests/request-valeria/approve`)
    await call('luis', `POST /${company}/requests/request-carlos/reject`)
    // Approving a request moves no Fires to the host. Only the draw does, which brings the balance
    // to 545 below.
    expect(user('luis').fires_balance).toBe(500)
    expect((await call('admin', `POST /${company}/draw-winner`)).status).toBe(403)
    await call('luis', `POST /${company}/draw-winner`)
    expect((await call('luis', `POST /${company}/draw-winner`)).status).toBe(409)
    const { winners } = raffleIn(world, company)
    // Three winners with three different numbers: none was drawn twice.
    expect(new Set(winners.map(({ winningNumber }) => winningNumber)).size).toBe(3)
    expect(user('luis').fires_balance).toBe(545)
  })

  test('of a prize tells the host all winners, and each winner their places and whom to ask', async () => {
    const raffle = raffleIn(world, moto)
    // Without the seeded tickets, only the three numbers bought here are in the urn. With three
    // places each of them wins, so just the order is left to chance.
    raffle.tickets.clear()
    raffle.prizeMeta!.winnersCount = 3
    for (const idx of [3, 5]) await buy('maria', moto, idx, { ...BUYER, ...FIRES })
    await buy('rosa', moto, 9, { ...TRANSFER, buyerName: 'Rosa', buyerPhone: '+584160000000' })
    const sent = (await call('luis', `GET /${moto}/participants`)).requests
    // Maria's payment in Fires is approved at once, while Rosa's transfer waits for the host.
    expect(sent).toMatchObject([
      { status: 'pending', numbers: [9] },
      { status: 'approved', numbers: [3, 5], buyerProfile: { phone: BUYER.buyerPhone } },
    ])
    await call('luis', `POST /${moto}/requests/${sent[0].requestId}/approve`)
    draw(backend, raffle)

    const { content } = lastMessage('luis')!
    expect(content.match(/^• .*/gm)).toHaveLength(3)
    expect(content).toMatch(/° lugar · María · número 5 · \+584141234567$/m)
    expect(content).toMatch(/° lugar · Rosa · número 9 · \+584160000000$/m)
    // The places are random, so the pattern accepts any of them but demands two lines, one for
    // each of Maria's numbers. The host's contact follows.
    expect(lastMessage('maria')?.content).toMatch(
      /(Tu número [35] salió en [123]° lugar.\n){2}.*Luis Gil, 0414-5550101/,
    )
  })

  test('of a free raffle says how to reach a host without a phone', async () => {
    const raffle = raffleIn(world, moto)
    raffle.tickets.clear()
    Object.assign(raffle.prizeMeta!, { isPromotion: true, bankingInfo: undefined })
    // With neither a phone nor payment data, the e-mail address is what remains to reach the host.
    user('luis').phone = undefined
    await buy('maria', moto, 3, { ...BUYER, paymentMethod: 'cash' })
    await call('luis', `POST /${moto}/requests/${raffle.requests[0]!.requestId}/approve`)
    draw(backend, raffle)
    expect(lastMessage('maria')?.content).toContain('organiza: Luis Gil, luis@example.com')
  })

  test('names the buyers of numbers sold by hand, not their seller', async () => {
    const raffle = raffleIn(world, moto)
    raffle.tickets.clear()
    // The host enters the sale under his own account, with the neighbour's name in the form.
    const forNeighbour = { ...TRANSFER, buyerName: 'Ana María Sosa' }
    await buy('luis', moto, 3, forNeighbour)
    await call('luis', `POST /${moto}/requests/${raffle.requests[0]!.requestId}/approve`)
    // The host made this decision, so the message comes read.
    expect(lastMessage('luis')).toMatchObject({
      content: 'Ya participas con: 3, a nombre de Ana María Sosa. ¡Suerte!',
      is_read: true,
    })
    await buy('maria', moto, 5, { ...BUYER, ...FIRES })
    const namesFor = async (who: PersonName | null) =>
      (await call(who, `GET /${moto}/participants`)).participants.map(
        ({ displayName }: { displayName?: string }) => displayName,
      )
    // People who are logged in read the short name of a buyer by hand. Visitors get no name for
    // that number, while Maria's account name is public.
    expect(await namesFor('rosa')).toEqual(['Ana M.', 'María Pérez'])
    expect(await namesFor(null)).toEqual([undefined, 'María Pérez'])
    // Two places for two sold numbers, so both win and only their order is random. This is why the
    // names are sorted before they are compared.
    raffle.prizeMeta!.winnersCount = 2
    draw(backend, raffle)

    const { winners } = (await call(null, `GET /public/${moto}`)).raffle.prizeMeta
    const names = winners.map(({ displayName }: { displayName: string }) => displayName)
    expect(names.toSorted()).toEqual(['Ana M.', 'María'])
    // The number is on Luis's account but held for Ana, so his title must not say that he won.
    expect(lastMessage('luis')?.title).toBe('Salió el número 3, de Ana M.')
    expect(lastMessage('luis')?.content).toMatch(
      /^El número 3, a nombre de Ana María Sosa, salió en [12]° lugar de "Moto 0 km"\.$/m,
    )
    expect(lastMessage('maria')?.title).toBe('¡Ganaste en "Moto 0 km"!')
    // Searches by code to get the raffle's list item as that person sees it. Luis's account holds
    // a drawn number, yet he isn't a winner.
    const hasWon = async (who: PersonName) =>
      (await call(who, `GET ?search=${moto}`)).raffles[0].isWinner
    expect([await hasWon('luis'), await hasWon('maria')]).toEqual([false, true])
  })

  test('is replaced by a cancellation after a day without a decision, or if nothing was sold', async () => {
    const [waiting, empty] = [raffleIn(world, company), raffleIn(world, pot)]
    // Gives both raffles the same draw time, so one call of `later` makes both due. One has
    // pending requests and the other has no tickets.
    waiting.drawAt = empty.drawAt
    empty.tickets.clear()
    await reserve('rosa', company, 5)
    later(3 * HOUR)
    // Pending requests only delay the draw, while a raffle without sales is cancelled at once.
    expect([waiting.status, empty.status]).toEqual(['active', 'cancelled'])
    expect(await reserve('maria', company, 3)).toMatchObject({
      status: 409,
      error: 'La venta terminó: falta el sorteo',
    })
    // Rosa was paying when the sale ended, and still gets her number.
    expect((await reserve('rosa', company, 5)).status).toBe(200)
    // The wait was noted at hour 3, so 25 hours have passed, one more than the host is given.
    later(28 * HOUR)
    expect(waiting.status).toBe('cancelled')
    expect(lastMessage('valeria')?.content).toMatch(/24 horas.*Luis Gil, 0414-5550101/)
    // Valeria's two numbers share one line because they belong to one request. The ending says
    // that it was never approved.
    expect(lastMessage('luis')?.content).toMatch(
      /Devuelve tú.*\n.*Valeria .* · \$0,90 · \+58424\d+ · números 18, 34 · sin aprobar/s,
    )
  })
})

test('a host who cancels reads who bought by hand, and who has paid for a friend', async () => {
  raffleIn(world, moto).tickets.clear()
  // Three purchases by transfer: the host enters one for Ana, and Maria asks for one for Ana and
  // one for Pedro. Names in the forms and accounts differ on purpose.
  await buy('luis', moto, 3, { ...TRANSFER, buyerName: 'Ana Sosa' })
  await buy('maria', moto, 5, { ...TRANSFER, buyerName: 'Ana Sosa' })
  await buy('maria', moto, 7, { ...TRANSFER, buyerName: 'Pedro Gil' })
  const asked = raffleIn(world, moto).requests.at(-1)!
  await call('luis', `POST /${moto}/requests/${asked.requestId}/reject`, { reason: 'No llegó' })
  expect(lastMessage('maria')?.content).toContain(
    'Números: 7, a nombre de Pedro Gil. Razón: No llegó',
  )
  await call('luis', `DELETE /${moto}`)
  // The pattern ends after number 5, so number 7, which was already rejected, isn't listed again.
  expect(lastMessage('maria')?.content).toMatch(/\nNúmeros: 5, a nombre de Ana Sosa$/)
  // Ana has a line for each request, and the second names Maria as the person who asked for it.
  expect(lastMessage('luis')?.content).toMatch(
    /Devuelve tú.*\n• Ana Sosa · \$0,15 · \+584141234567 · número 3 · sin.*\n.*5 · lo pidió María /,
  )
})

test('a cancellation refunds everything, once', async () => {
  // Fires paid for seeded tickets aren't part of `before`, and refunding them would raise the sum
  // above it.
  raffleIn(world, pot).tickets.clear()
  const before = allFires()
  await Promise.all([buy('maria', pot, 3), buy('luis', pot, 5), buy('luis', coins, 3)])
  expect((await call('maria', `DELETE /${pot}`)).status).toBe(403)
  await call('valeria', `DELETE /${pot}`)
  // Cancels the same raffle again. A second refund would make the sum of Fires too high.
  await call('admin', `DELETE /${pot}`)
  await call('admin', `DELETE /${coins}`)
  expect([allFires(), user('luis').coins_balance]).toEqual([before, 2500])
  expect((await pay('maria', pot, 3)).status).toBe(409)
})

test('only the host can change the payment data, and nothing else with them; visitors never see them', async () => {
  // The name and the prize value are sent along to show that they are ignored, while the new phone
  // is taken.
  const change = { name: 'Otra', prizeMeta: { prizeValue: 1, bankingInfo: { phone: '0412' } } }
  expect((await call('admin', `PATCH /${moto}`, change)).status).toBe(403)
  expect(await call('luis', `PATCH /${moto}`, change)).toMatchObject({
    name: 'Moto 0 km',
    prizeMeta: { prizeValue: 15_000, bankingInfo: { phone: '0412' } },
  })
  // The list, the raffle's page and its public page are three separate answers, and none may carry
  // the payment data.
  for (const path of ['', `/${moto}`, `/public/${moto}`]) {
    expect(JSON.stringify(await call(null, `GET ${path}`))).not.toContain('bankingInfo')
  }
})

test('a host who changes the account of one raffle reads which other one still has the old account', async () => {
  const { prizeMeta } = raffleIn(world, moto)
  const move = (code: string, accountNumber: string) =>
    call('luis', `PATCH /${code}`, {
      prizeMeta: { bankingInfo: { ...prizeMeta!.bankingInfo, accountNumber } },
    })
  // The spaces must not matter. Accounts are compared by their last ten digits, here 0000009876,
  // so this equals the form without spaces used below.
  await move(moto, '0105 0000 00 0000009876')
  const told = lastMessage('luis')
  expect(told).toMatchObject({
    title: 'En «Cesta navideña La Espiga» aún pagan a los datos de antes',
    metadata: { raffleCode: company },
  })
  await move(company, '01050000000000009876')
  // Once both raffles have the same account, the message is settled, and the second change sends
  // no new one.
  expect([told!.is_read, lastMessage('luis')]).toEqual([true, told])
  // A typing error, corrected at once.
  await move(moto, '01050000000000009867')
  // The slip swaps the last two digits, 9867 for 9876, so the other raffle seems to have an old
  // account and a new message comes.
  const slip = lastMessage('luis')
  expect([slip!.title, slip!.is_read]).toEqual([told!.title, false])
  await move(moto, '01050000000000009876')
  // The correction makes the accounts equal again and settles that message without sending
  // another.
  expect([slip!.is_read, lastMessage('luis')]).toEqual([true, slip])
})

test('the list can be filtered, and hides other people’s private raffles', async () => {
  const codes = async (who: PersonName, query = '') =>
    (await call(who, `GET ${query}`)).raffles.map(({ code }: { code: string }) => code)
  raffleIn(world, coins).visibility = 'private'
  // The repeated `mode[]` accepts either mode, and the order is by numbers sold, highest first.
  expect(await codes('maria', '?mode[]=prize&mode[]=coins&sortBy=sold')).toEqual([
    moto,
    company,
    coins,
  ])
  // The private raffle is hidden from Luis in the plain list, but found by its exact code.
  expect(await codes('luis')).not.toContain(coins)
  expect(await codes('luis', `?search=${coins}`)).toEqual([coins])
})
