/*
 * Checks how staff decide on purchases and withdrawals of Fires, and that one payment can't buy
 * Fires twice. Most tests let María ask for Fires, have an administrator approve or reject, and
 * then compare her balance, which starts at 500. Payments in USDT are also looked up on the chain,
 * and several tests look twice so that the confirmation can arrive before the decision. The last
 * tests turn to withdrawals by stores and to colleagues who work on the same request.
 */
import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { userIn } from '../server/users.ts'
import { accountOf } from '../store/storeMoney.ts'

const { world, call } = await ownBackend()
const MARIA = PEOPLE.maria.id
const balance = () => userIn(world, MARIA)!.fires_balance
const buy = (purchase: object) => call('maria', 'POST /economy/request-fires', purchase)
/**
 * All these requests share the reference 7770 and therefore collide unless the earlier one is
 * settled or named in `corrects`.
 */
const inBs = (amount: number, corrects?: string) =>
  buy({ payment_method: 'bs', amount, bank_reference: '7770', corrects })
const decide = (id: string, decision: string, review_notes = '') =>
  call('admin', `PUT /economy/fire-requests/${id}/${decision}`, { review_notes })

// Each row holds the decision, what the buyer then reads, and the final balance. 25 USDT buy 2500
// Fires, so approval turns 500 into 3000.
test.each([
  ['approve', { verification_status: 'auto_approved' }, 3000],
  [
    'reject',
    {
      verification_status: 'verification_failed',
      verification_data: { error: 'Llegó a otra billetera' },
    },
    500,
  ],
])(
  'after "%s", the buyer of a payment in USDT reads that decision, whatever the chain says',
  async (...row) => {
    const [decision, told, left] = row
    const payment = { payment_method: 'usdt_tron', usdt_amount: '25', tx_hash: 'ab1' }
    const { request } = await buy(payment)
    const verify = () => call('maria', 'GET /economy/verify-tx/ab1')
    await verify()
    // The chain has confirmed the payment, yet a person still decides: in the second row the
    // balance stays at 500.
    expect(await verify()).toMatchObject({ verification_status: 'verified' })
    await decide(request.id, decision, 'Llegó a otra billetera')
    expect(await verify()).toMatchObject(told)
    // The same payment buys nothing a second time.
    expect((await buy(payment)).request.id).toBe(request.id)
    // Checked after the repeated purchase, so it also proves that the repetition added nothing.
    expect(balance()).toBe(left)
  },
)

test('a buyer gets a message when the chain has confirmed their payment', async () => {
  await buy({ payment_method: 'usdt_tron', usdt_amount: '5', tx_hash: 'ab1' })
  // Makes the request look very old, as if the buyer had left long ago and come back.
  world.fireRequests[0]!.created_at = new Date(0).toISOString()
  // Reading the balance is enough to have the chain checked; the buyer never asks about the
  // transaction itself. The 5 USDT add 500.
  for (let look = 0; look < 2; look++) await call('maria', 'GET /economy/balance')
  expect(balance()).toBe(1000)
  // Matching against a list of one also proves that the second look sent no second message.
  const told = world.inboxMessages.filter(({ title }) => title.startsWith('Tu compra de '))
  expect(told).toMatchObject([{ user_id: MARIA }])
})

test('an infinite amount of Fires is refused', async () => {
  // Sent as text because JSON has no Infinity. `Number('Infinity')` is a number above 0, so a
  // check for a positive amount alone wouldn't stop it.
  const purchase = { payment_method: 'bs', amount: 'Infinity', bank_reference: '7770' }
  expect(await buy(purchase)).toMatchObject({ refused: 400 })
})

test('a new request corrects a wrong amount, and the first can no longer be approved', async () => {
  const wrong = await inBs(3000)
  // Without naming the first request, it could be another payment.
  expect(await inBs(300)).toMatchObject({ refused: 409 })
  // Naming the first request replaces it. Staff can't find it any more, so only the 300 can be
  // paid: 500 and 300 make 800.
  const right = await inBs(300, wrong.request.id)
  expect(await decide(wrong.request.id, 'approve')).toMatchObject({ refused: 404 })
  await decide(right.request.id, 'approve')
  expect(balance()).toBe(800)
})

test("a rejected bank reference can be used again, a paid one can't", async () => {
  const wrong = await inBs(300)
  await decide(wrong.request.id, 'reject', 'Llegó menos')
  // The link names the rejected purchase, so that the buyer's device stops waiting for it.
  expect(world.inboxMessages[0]!.metadata?.url).toContain(`rejected=${wrong.request.id}`)
  const right = await inBs(250)
  expect(right.request.status).toBe('pending')
  // The second administrator may not know why it was rejected.
  expect((await decide(right.request.id, 'approve')).error).toContain('Ya se rechazó a maria')
  // The same decision passes once it comes with a note that explains the earlier rejection.
  await decide(right.request.id, 'approve', 'El monto ya es el que llegó')
  // A decision is final, and the error names the colleague who made it.
  expect(await decide(right.request.id, 'reject')).toMatchObject({
    refused: 409,
    error: 'admin ya aprobó esta solicitud',
  })
  // Unlike after the rejection, the reference is now used up. The balance shows one purchase: 500
  // and 250.
  expect(await inBs(250)).toMatchObject({ refused: 409 })
  expect(balance()).toBe(750)
})

test('a rejected payment in USDT can be claimed again with the right amount, and staff must check it', async () => {
  const pay = (usdt_amount: string) =>
    buy({ payment_method: 'usdt_tron', usdt_amount, tx_hash: 'ab1' })
  await decide((await pay('25')).request.id, 'reject')
  const { request } = await pay('5')
  expect(request.status).toBe('pending')
  // Without an earlier rejection, two looks are enough to credit 5 USDT. Here they must change
  // nothing until an administrator approves.
  for (let look = 0; look < 2; look++) await call('maria', 'GET /economy/verify-tx/ab1')
  expect(balance()).toBe(500)
  await decide(request.id, 'approve')
  expect(balance()).toBe(1000)
  // After approval the transaction is spent, and a claim to it with another amount is refused.
  expect(await pay('25')).toMatchObject({ refused: 409 })
})

test('a transaction buys Fires once, however its hash is written', async () => {
  const pay = (tx_hash: string) => buy({ payment_method: 'usdt_tron', usdt_amount: '5', tx_hash })
  const { request } = await pay('0xab1')
  // Looks the transaction up in capitals and without the prefix, and still confirms the request
  // made as "0xab1".
  for (let look = 0; look < 2; look++) await call('maria', 'GET /economy/verify-tx/AB1')
  expect(balance()).toBe(1000)
  // Other spellings lead back to the request that was already paid, instead of opening a new one.
  for (const hash of ['ab1', '0XAB1']) expect((await pay(hash)).request.id).toBe(request.id)
})

test("somebody who claims another person's transaction first doesn't keep its payer from the Fires", async () => {
  const payment = { payment_method: 'usdt_tron', usdt_amount: '5', tx_hash: 'ab1' }
  const thiefs = (await buy(payment)).request
  const { request } = await call('valeria', 'POST /economy/request-fires', payment)
  // The chain confirms the payment but can't say which of the two claimants made it, so the looks
  // credit nobody.
  for (let look = 0; look < 2; look++) await call('maria', 'GET /economy/verify-tx/ab1')
  expect(balance()).toBe(500)
  expect((await decide(thiefs.id, 'approve')).error).toContain('valeria también espera')
  // Once the rival claim is rejected, the payer's request can be approved without a note.
  await decide(thiefs.id, 'reject')
  expect(await decide(request.id, 'approve')).toEqual({ success: true })
})

test.each([
  ['PUT /economy/fire-requests', 'approve'],
  ['PUT /economy/fire-requests', 'reject'],
  ['POST /market/redeems', 'accept'],
  ['POST /market/redeems', 'reject'],
])('nobody can decide about their own request: %s/…/%s', async (route, decision) => {
  // Takes the first record of the kind that the route decides on, and hands it to the
  // administrator in the next line.
  const [own] = route.includes('redeems') ? world.redeems : world.fireRequests
  own!.user_id = PEOPLE.admin.id
  // One body for all four cases: accepting a withdrawal needs the transaction, rejecting it needs
  // the reason.
  const body = { transaction_id: '1', reason: 'Motivo' }
  const decideAs = (who: 'admin' | 'mavo') => call(who, `${route}/${own!.id}/${decision}`, body)
  expect(await decideAs('admin')).toMatchObject({
    refused: 409,
    error: 'Otra persona debe decidir sobre tu solicitud',
  })
  // The refusal must leave the request open, or the colleague below would have nothing to decide.
  expect(own!.status).toBe('pending')
  expect(await decideAs('mavo')).toEqual({ success: true })
})

test('a reference that somebody else claims, or has been paid for, needs a note for approval', async () => {
  const ofValeria = world.fireRequests.find(({ id }) => id === 'compra-valeria-1')!
  // Gives Valeria's waiting purchase the reference that María is about to use.
  ofValeria.reference = '7770'
  const { request } = await inBs(300)
  // "Verificada" says nothing about the conflict, so it doesn't count as a note, and pressing
  // again doesn't force the approval.
  for (let press = 0; press < 2; press++) {
    const habit = await decide(ofValeria.id, 'approve', 'Verificada')
    expect(habit.error).toContain('maria también espera')
  }
  await decide(ofValeria.id, 'approve', 'La vi en el banco')
  // Valeria's purchase is paid by now, so the objection is a different one. A note of blanks
  // counts as none.
  expect((await decide(request.id, 'approve', ' ')).error).toContain('la compra de valeria')
  expect(balance()).toBe(500)
  await decide(request.id, 'approve', 'Son dos bancos')
  expect(balance()).toBe(800)
})

test('a payment ID that was already used needs a note for the second withdrawal', async () => {
  const [first, second] = world.redeems.filter(({ status }) => status === 'pending')
  const accept = (id: string, notes = '') =>
    call('admin', `POST /market/redeems/${id}/accept`, { transaction_id: '00112233', notes })
  await accept(first!.id)
  // The objection names the withdrawal that was already paid with this ID and leaves the second
  // one pending. A note lets it pass, since one transfer may cover both.
  expect((await accept(second!.id)).error).toContain('Con el ID 00112233 ya se pagó el retiro de')
  expect(second!.status).toBe('pending')
  expect(await accept(second!.id, 'Un solo pago para los dos')).toEqual({ success: true })
})

// Leading zeros are ignored, and a shorter reference matches the end of a longer one: 55667788
// ends 4455667788. The end 67788 is too short to prove anything, and so is 1234, even though it
// equals 0000001234 without the zeros.
test.each([
  ['004455667788', '4455667788', true],
  ['4455667788', '55667788', true],
  ['00667788', '4455667788', true],
  ['004455667788', '67788', false],
  ['004455667788', '4455667789', false],
  ['0000001234', '1234', false],
])('a payment buys Fires once: %s, then %s', async (first, second, isSame) => {
  const ask = async (bank_reference: string) =>
    (await buy({ payment_method: 'bs', amount: 300, bank_reference })).request.id
  await decide(await ask(first), 'approve')
  const again = await ask(second)
  const answer = await decide(again, 'approve')
  expect(answer).toMatchObject(isSame ? { refused: 409 } : { success: true })
  // The error quotes the reference as it was first written, so that staff can find the earlier
  // purchase even if the new one is shorter.
  if (isSame) expect(answer.error).toContain(`la referencia ${first} ya se pagó la compra de maria`)
})

// The store starts with 1000 and asks for 300. Accepting leaves 700, and rejecting gives back the
// full 1000.
test.each([
  ['accept', 'pagado', 700],
  ['reject', 'rechazado', 1000],
])(
  "a store's withdrawal is decided in the same way as a user's: %s",
  async (decision, outcome, left) => {
    const path = `/store/${STORES.brisa.id}/wallet/external-withdrawals`
    const account = accountOf(world, STORES.brisa.id)
    account.balance = 1000
    const burned = world.treasury.burned
    const payout_details = { bank: 'Banesco', id_number: 'J-1', account: '0134', notes: 'De Ana' }
    await call('daniela', `POST ${path}`, { amount_fires: 300, payout_details })
    const { redemptions } = await call('admin', 'GET /market/redeems/list?status=pending')
    // The newest withdrawal is the last in this list, whereas the newest message is the first in
    // the inbox.
    const { id } = redemptions.at(-1)
    expect(redemptions.at(-1)).toMatchObject({
      username: STORES.brisa.name,
      cedula: 'J-1',
      bank_name: 'Banesco',
      bank_account: '0134',
      payout_notes: 'De Ana',
    })
    const body = { transaction_id: '98', reason: 'La cuenta no existe' }
    await call('admin', `POST /market/redeems/${id}/${decision}`, body)
    expect(account.balance).toBe(left)
    // Fires are burned only when the withdrawal is paid: 1000 - 700 is 300 after acceptance, and 0
    // after rejection.
    expect(world.treasury.burned - burned).toBe(1000 - left)
    expect((await call('daniela', `GET ${path}`)).withdrawals).toMatchObject([
      { amount_fires: 300, status: decision === 'accept' ? 'completed' : 'rejected' },
    ])
    expect(world.inboxMessages[0]).toMatchObject({
      user_id: PEOPLE.daniela.id,
      title: `El retiro de 300,00 🔥 de ${STORES.brisa.name} fue ${outcome}`,
      metadata: { url: `/store/${STORES.brisa.slug}/dashboard?openWallet=1` },
    })
    // The withdrawal is the store's, so it doesn't count as Daniela's.
    expect(await call('daniela', 'GET /market/my-redeems')).toEqual([])
    const goals = await call('daniela', 'GET /market/first-redeem-progress')
    expect(goals.is_first_redeem).toBe(true)
  },
)

test("a withdrawal can't be rejected while a colleague may be paying it", async () => {
  const [id] = world.redeems.filter(({ status }) => status === 'pending').map((one) => one.id)
  const reject = (who: PersonName) =>
    call(who, `POST /market/redeems/${id}/reject`, { reason: 'Sin fondos' })
  expect(await call('mavo', `POST /market/redeems/${id}/take`)).toEqual({ taken_by: 'mavo' })
  // A second colleague who opens the withdrawal learns who already has it, instead of taking it
  // over.
  expect(await call('admin', `POST /market/redeems/${id}/take`)).toEqual({ taken_by: 'mavo' })
  expect(await reject('admin')).toMatchObject({ refused: 409 })

  // A colleague may have paid without saying so yet, so the list goes on naming them.
  const redeem = world.redeems.find((one) => one.id === id)!
  // Moves Mavo's opening back by an hour, long enough that it no longer blocks a rejection by
  // somebody else.
  redeem.openedBy!.mavo = Date.now() - 3_600_000
  await call('admin', `POST /market/redeems/${id}/take`)
  expect(await call('admin', `POST /market/redeems/${id}/take`)).toEqual({ taken_by: 'mavo' })
  const { redemptions } = await call('admin', 'GET /market/redeems/list?status=pending')
  expect(redemptions.find((one: { id: string }) => one.id === id).taken_by).toBe('mavo')
  // The block works both ways: the administrator has just opened the withdrawal, so now Mavo can't
  // reject it. The administrator can, because Mavo's opening is an hour old.
  expect(await reject('mavo')).toMatchObject({ refused: 409 })
  expect(await reject('admin')).toEqual({ success: true })
  // A colleague may still be paying, and is told to stop.
  expect(world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.mavo.id)).toMatchObject({
    title: expect.stringMatching(/^No pagues el retiro de /),
  })
})

test("owners read where their store's Fires go, and the decision even after the admin who asked has left", async () => {
  const { id: store_id, name } = STORES.espiga
  // Enough to cover the withdrawal of 300 below.
  accountOf(world, store_id).balance = 10_000
  const job = { user_id: PEOPLE.sofia.id, store_id, role: 'admin' }
  await call('admin', 'POST /admin/store-staff/assign', job)
  const payout_details = { bank: 'Banesco', id_number: 'V-9', account: '0134', notes: null }
  await call('sofia', `POST /store/${store_id}/wallet/external-withdrawals`, {
    amount_fires: 300,
    payout_details,
  })
  // The owner gets the bank, the document and the account in one line as soon as the withdrawal is
  // asked for, so they can notice a wrong destination.
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: PEOPLE.luis.id,
    content: expect.stringContaining('Banesco · V-9 · 0134'),
  })
  const { id } = world.staff.find((one) => one.user_id === job.user_id && one.role === 'admin')!
  // Sofía loses her role while the withdrawal is still pending, so the decision falls after she
  // has left.
  await call('admin', `DELETE /admin/store-staff/${id}`)
  const { redemptions } = await call('admin', 'GET /market/redeems/list?status=pending')
  const told = world.inboxMessages.length
  await call('admin', `POST /market/redeems/${redemptions.at(-1).id}/reject`, { reason: 'No' })
  // New messages go to the front, so the difference in length is the number of new ones: with 7
  // before and 9 after, the first 2.
  const news = world.inboxMessages.slice(0, world.inboxMessages.length - told)
  const title = `El retiro de 300,00 🔥 de ${name} fue rechazado`
  expect(news).toMatchObject([
    {
      user_id: PEOPLE.luis.id,
      title,
      metadata: { url: '/store/la-espiga/dashboard?openWallet=1' },
    },
    // Sofía asked for the withdrawal. She reads the decision too, but can't open the dashboard any more.
    { user_id: PEOPLE.sofia.id, title, metadata: { url: undefined } },
  ])
})
