/*
 * Tests the gifts through the routes that users and administrators call, and looks into the stored
 * world for counts and balances. `ruleWith` creates and activates a rule. Its `waiting` reads a
 * user's inbox, which is also what makes a rule give, so each call is a visit and not just a
 * count. The expected balances hold only if each test starts from the same world, with maria at
 * 2500 coins.
 */
import { expect, test } from 'vitest'
import type { WelcomeEventFields } from '@/admin/giftRecords'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName } from '../server/people.ts'

const { world, call } = await ownBackend()
/**
 * Looks the user up at each call, so it finds the record that the world holds now.
 */
const user = (name: PersonName) => world.users.find(({ id }) => id === PEOPLE[name].id)!

const RULE: WelcomeEventFields = {
  name: 'Prueba',
  message: '',
  coins_amount: 10,
  fires_amount: 0,
  event_type: 'manual',
  target_segment: { type: 'all' },
  max_claims: null,
  max_per_user: null,
  cooldown_hours: null,
  require_claim: true,
  auto_send: false,
  expires_hours: 24,
  priority: 0,
}

async function ruleWith(fields: Partial<WelcomeEventFields>) {
  const rule = await call('admin', 'POST /admin/welcome/events', { ...RULE, ...fields })
  // New rules start inactive and would reach nobody without this step.
  await call('admin', `POST /admin/welcome/events/${rule.id}/activate`)
  // Counts all messages from this rule in the inbox, including accepted and credited ones.
  const waiting = async (who: PersonName): Promise<number> => {
    const { messages } = await call(who, 'GET /messages')
    return messages.filter((one: any) => one.metadata?.event_id === rule.id).length
  }
  const accept = (who: PersonName) => call(who, 'POST /welcome/accept', { event_id: rule.id })
  // This is the stored rule itself, not the route's answer, so later claims show up in it.
  const stored = world.welcomeEvents.find(({ id }) => id === rule.id)!
  return { waiting, accept, stored }
}

test('an active rule gives one gift at a time to the right users, and counts accepted ones', async () => {
  const { waiting, accept, stored } = await ruleWith({ event_type: 'daily', max_claims: 1 })
  expect(await waiting('maria')).toBe(1)
  expect(await waiting('maria')).toBe(1)
  // One gift can wait for two people, because a claim counts on acceptance and not on delivery.
  expect(await waiting('luis')).toBe(1)
  expect(stored.total_claims).toBe(0)
  await accept('maria')
  expect(user('maria').coins_balance).toBe(2510)
  expect(await accept('luis')).toMatchObject({ refused: 410 })
  // This is still the message she accepted. The rule is sold out, so a daily gift can't follow.
  expect(await waiting('maria')).toBe(1)
  expect(stored).toMatchObject({ total_claims: 1, total_coins_claimed: 10 })
})

test('a waiting gift changes with its rule, and disappears when that is switched off', async () => {
  const { waiting, accept, stored } = await ruleWith({ fires_amount: 500 })
  for (const name of ['maria', 'luis'] as const) expect(await waiting(name)).toBe(1)
  // The amount drops from 500 to 5 while both gifts wait. The 5 fires received below show that the
  // delivered message changed along with the rule.
  await call('admin', `PATCH /admin/welcome/events/${stored.id}`, { ...RULE, fires_amount: 5 })
  const textOf = async () => (await call('maria', 'GET /messages')).messages[0].content
  expect(await textOf(), 'the deadline').toMatch(/^Acéptalo antes del /)
  expect(await accept('maria')).toMatchObject({ fires_received: 5 })
  expect(await textOf()).toBe('')
  await call('admin', `POST /admin/welcome/events/${stored.id}/deactivate`)
  expect(await accept('luis')).toMatchObject({ refused: 404 })
  // The accepted message stays as part of maria's history, while the one luis had waiting is
  // withdrawn.
  expect([await waiting('maria'), await waiting('luis')]).toEqual([1, 0])
})

test('a rule that credits automatically, without a maximum, gives once', async () => {
  // Null falls back to one gift per user. A credited gift doesn't wait for anything, so that limit
  // alone stops the second and third visit from giving again.
  const { waiting } = await ruleWith({ max_per_user: null, auto_send: true })
  for (let visits = 0; visits < 3; visits++) expect(await waiting('maria')).toBe(1)
  expect(user('maria').coins_balance).toBe(2510)
})

test('a daily rule has a new gift the next day, and an old one that nobody accepted is gone', async () => {
  const { waiting, accept } = await ruleWith({ event_type: 'daily', max_per_user: 3 })
  // Moves the messages back by a day instead of moving the clock. Both dates have to shift:
  // `created_at` decides the pause between gifts, and `expires_at` the deadline.
  const aDayPasses = () => {
    for (const message of world.inboxMessages) {
      message.created_at = new Date(Date.parse(message.created_at) - 86_400_000).toISOString()
      if (message.expires_at) message.expires_at -= 86_400_000
    }
  }
  await waiting('maria')
  await accept('maria')
  for (let days = 0; days < 2; days++) {
    aDayPasses()
    // The accepted message and one new gift. On the second day, yesterday's gift has expired and
    // another takes its place, so the count stays at 2.
    expect(await waiting('maria')).toBe(2)
  }
  aDayPasses()
  // Three gifts were delivered by now: one accepted, two expired. The expired ones are no longer
  // listed but still count towards the maximum of 3, so no fourth arrives.
  expect(await waiting('maria')).toBe(1)
  expect(await accept('maria')).toMatchObject({ refused: expect.any(Number) })
})

test.each<[string, Partial<WelcomeEventFields>, PersonName[]]>([
  ['short of money', { target_segment: { type: 'low_balance' } }, ['luis']],
  ['new', { event_type: 'first_login', target_segment: { type: 'first_time' } }, ['sofia']],
  ['away for a month', { target_segment: { type: 'inactive', days: 30 } }, ['maria', 'luis']],
])('a rule for users who are %s reaches nobody else', async (_, fields, reached) => {
  // 5 fires are below the limit of 50 for a low balance, and the fresh date in the next line makes
  // sofia a new user.
  user('luis').fires_balance = 5
  user('sofia').created_at = new Date().toISOString()
  const { waiting } = await ruleWith({ ...fields, auto_send: true })
  for (const name of ['maria', 'luis', 'sofia'] as const) {
    // The name is part of the comparison, so a failure shows whose count is wrong.
    expect([name, await waiting(name)]).toEqual([name, reached.includes(name) ? 1 : 0])
  }
})

test('staff can send a gift to one user, or credit all users of a group', async () => {
  const send = (fields: object) =>
    call('admin', 'POST /gifts/send', {
      ...RULE,
      message: 'Gracias',
      target_segment: {},
      ...fields,
    })
  const one = { target_type: 'single', target_user_id: PEOPLE.maria.id }
  expect(await send({ ...one, coins_amount: 0 })).toMatchObject({ refused: 400 })
  expect(await send({ ...one, coins_amount: -5 })).toMatchObject({ refused: 400 })
  expect(await send(one)).toEqual({ sent: 1 })
  // The gift was sent but waits for acceptance, so the balance hasn't moved.
  expect(user('maria').coins_balance).toBe(2500)
  await send({ target_type: 'all', target_user_id: null, auto_send: true })
  // The set has a single value only if everybody received the 10 coins, and received them once.
  expect(new Set(world.users.map(({ coins_balance }) => coins_balance))).toEqual(new Set([2510]))
  // The wallet's history names it as a gift.
  expect(world.movements[0]!.type).toBe('admin_grant')
  const { messages } = await call('maria', 'GET /messages')
  // The newest message comes first: the credited gift to all, then the single one that still waits
  // and so names a deadline.
  expect(messages.slice(0, 2).map(({ content }: { content: string }) => content)).toEqual([
    'Gracias\nYa tienes 10 monedas en tu billetera.',
    expect.stringMatching(
      /^Gracias\nRecibes 10 monedas\.\nAcéptalo antes del \d\d\/\d\d\/\d{4}, \d\d:\d\d\.$/,
    ),
  ])
})
