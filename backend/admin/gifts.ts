/*
 * Gives coins and fires to users, and serves the console's routes for rules, direct gifts and
 * statistics. Both kinds of gift end in `give`, which either credits the amounts and notes them in
 * the book, or only delivers a message that waits to be accepted. Rules give when a user requests
 * their messages: `welcome` runs before that request goes on and picks the rules that reach this
 * user. The staff's gifts go out within the request that sends them. Changing, stopping or
 * deleting a rule also updates its waiting messages, so that inbox and rule agree.
 */
import { randomUUID } from 'node:crypto'
import type {
  DirectGift,
  GiftAnalytics,
  GiftRecipient,
  WelcomeEvent,
  WelcomeEventFields,
} from '@/admin/giftRecords'
import { formatShortAmount } from '@/core/format'
import type { Backend, Family } from '../server/backend.ts'
import { addUp, move } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredUser, World } from '../server/world.ts'
import { deliver, type StoredMessage } from '../shell/inbox.ts'
import { noteGift, type StoredWelcomeEvent } from './giftBook.ts'
import { belongsTo, HOUR, reaches } from './giftRules.ts'
import { giftsState } from './giftSeed.ts'
import { userSearch } from './users.ts'

const FOUND = 20
/** The numbers of the platform's past, to which the present ones are added. */
const PAST = { receivers: 640, returned: 262, games: 2304 }

interface Gift {
  title: string
  content: string
  coins: number
  fires: number
  expiresHours: number
  /** Whether it is credited at once. Otherwise, the user has to accept it. */
  isCredited: boolean
  /** The id of its rule; undefined for gifts by the staff. */
  eventId?: string
}

/**
 * Without `isCredited`, no money moves and nothing is noted. The message then carries the amounts
 * and a deadline, and the claim counts once the user accepts.
 */
function give(backend: Backend, user: StoredUser, gift: Gift): void {
  const { title, content, coins, fires, isCredited, eventId, expiresHours } = gift
  if (isCredited) {
    // This has to come first, because it refuses when the rule is sold out. At that point neither
    // money nor a message has gone out.
    noteGift(backend.world, user, { coins, fires, eventId })
    const movement = eventId ? 'welcome_bonus' : 'admin_grant'
    if (coins > 0) move(backend.world, user, 'coins', coins, movement, title)
    if (fires > 0) move(backend.world, user, 'fires', fires, movement, title)
  }
  // The type `welcome_event` marks a rule's gift as waiting, and `reaches` and `isWaitingFrom`
  // look for it. A credited gift from the staff has no metadata, as nothing is left to accept.
  const kind = eventId
    ? { type: isCredited ? 'welcome_event_notification' : 'welcome_event', event_id: eventId }
    : !isCredited && { type: 'gift_pending', gift_id: randomUUID() }
  deliver(backend, user.id, {
    title,
    content,
    category: 'system',
    message_type: 'regalo',
    metadata: kind ? { ...kind, coins_amount: coins, fires_amount: fires } : null,
    expires_at: isCredited ? undefined : Date.now() + expiresHours * HOUR,
  })
}

/** The amounts of a gift in words, and whether they are credited already. */
function worthOf(gift: DirectGift): string {
  const { coins_amount: coins, fires_amount: fires, auto_send } = gift
  // An amount of 0 leaves `false` here, which the filter below drops: 10 coins and 0 fires become
  // "10 monedas", without a "y".
  const amounts = [
    coins > 0 && `${formatShortAmount(coins)} ${coins === 1 ? 'moneda' : 'monedas'}`,
    fires > 0 && `${formatShortAmount(fires)} ${fires === 1 ? 'fuego' : 'fuegos'}`,
  ]
  const worth = amounts.filter(Boolean).join(' y ')
  return auto_send ? `Ya tienes ${worth} en tu billetera.` : `Recibes ${worth}.`
}

/** Whether a message is a gift of this rule that its reader hasn't accepted. */
const isWaitingFrom =
  (eventId: string) =>
  ({ metadata }: StoredMessage) =>
    metadata?.type === 'welcome_event' && metadata.event_id === eventId

/** Removes the waiting gifts of a rule that was stopped: it may have been wrong. */
function withdrawGifts(world: World, eventId: string): void {
  const isWaiting = isWaitingFrom(eventId)
  // Credited and accepted gifts stay, since their type is no longer the waiting one. The list is
  // replaced and not changed in place, so read it from the world again afterwards.
  world.inboxMessages = world.inboxMessages.filter((message) => !isWaiting(message))
}

/** Changes the waiting gifts of a rule that was corrected. */
function correctGifts(world: World, event: StoredWelcomeEvent): void {
  const { id, name: title, message: content, coins_amount, fires_amount } = event
  for (const waiting of world.inboxMessages.filter(isWaitingFrom(id))) {
    // The copy keeps the type and the rule's id, without which the message would stop counting as
    // waiting. The deadline stays as delivered, even if the rule's hours change.
    const metadata = { ...waiting.metadata!, coins_amount, fires_amount }
    Object.assign(waiting, { title, content, metadata })
  }
}

/** Puts the gifts that a user gets now into their inbox, before they read it. */
function welcome(backend: Backend, user: StoredUser): void {
  const { world } = backend
  // This must precede the gifts below. `give` may add the user to the receivers, and a first gift
  // would then count as a return at once.
  if (world.giftBook.receivers.has(user.id)) world.giftBook.returned.add(user.id)
  const meant = world.welcomeEvents.filter((event) => reaches(world, event, user))
  // The highest priority is delivered last and so becomes the newest message. The rules were all
  // picked before the first gift, so one gift can't affect whether another is given.
  for (const event of meant.toSorted((a, b) => a.priority - b.priority)) {
    give(backend, user, {
      title: event.name,
      content: event.message,
      coins: event.coins_amount,
      fires: event.fires_amount,
      expiresHours: event.expires_hours,
      isCredited: event.auto_send || !event.require_claim,
      eventId: event.id,
    })
  }
  // This comes last because `reaches` needs the time of the previous visit. If it were set
  // earlier, nobody would count as away and comeback rules would reach no one.
  user.last_seen_at = new Date().toISOString()
}

/**
 * Both amounts must be whole numbers from 0, and at least one must be above 0. The callers ignore
 * the result, so they depend on `refuse` to end the request.
 */
function checkGift({ coins_amount, fires_amount }: { coins_amount: number; fires_amount: number }) {
  const amounts = [coins_amount, fires_amount]
  if (!amounts.every((amount) => Number.isInteger(amount) && amount >= 0)) {
    return refuse(400, 'Las cantidades del regalo no son válidas')
  }
  if (addUp(amounts) === 0) return refuse(400, 'Indica cuántas monedas o fuegos regalas')
}

function analyticsOf({ welcomeEvents, giftBook, users }: World): GiftAnalytics {
  const { byEvents, byStaff, receivers, returned } = giftBook
  const all = PAST.receivers + receivers.size
  const back = PAST.returned + returned.size
  let games = PAST.games
  for (const { id, total_games_played = 0 } of users) {
    // Adds the games played since the first gift: 15 now and 12 then make 3. For users without a
    // gift, the fallback subtracts their own total, which adds 0.
    games += total_games_played - (receivers.get(id) ?? total_games_played)
  }
  // Both rates are rounded to one decimal. With the past numbers alone, 262 of 640 gives 40.9
  // percent, and 2304 games give 3.6 per receiver.
  return {
    total_events: welcomeEvents.length,
    total_claims: byEvents.claims,
    users_returned: back,
    return_rate: Math.round((back / all) * 1000) / 10,
    total_coins_distributed: byEvents.coins + byStaff.coins,
    total_fires_distributed: byEvents.fires + byStaff.fires,
    total_coins_gifted: byStaff.coins,
    total_fires_gifted: byStaff.fires,
    avg_games_after: Math.round((games / all) * 10) / 10,
    total_gift_claims: byStaff.claims,
  }
}

/** The platform's gifts: automatic ones by rules, and single ones by the staff. */
export const adminGifts: Family = {
  state: giftsState,
  routes(router, backend) {
    const { world } = backend
    const eventWith = (id: string) =>
      world.welcomeEvents.find((event) => event.id === id) ??
      refuse(404, 'Este evento ya no existe')

    // `use` matches all methods and also the paths below `/messages`, so each such request by a
    // known user counts as a visit. Without a visitor, the request simply goes on.
    router.use('/messages', (req, _res, next) => {
      const user = backend.visitorOf(req)
      if (user) welcome(backend, user)
      next()
    })

    router.get('/admin/welcome/events', (req, res) => {
      const isWanted = (event: StoredWelcomeEvent) =>
        event.is_active || req.query.includeInactive === 'true'
      res.json(world.welcomeEvents.filter(isWanted) satisfies WelcomeEvent[])
    })
    router.post('/admin/welcome/events', (req, res) => {
      const fields = req.body as WelcomeEventFields
      checkGift(fields)
      const created = { is_active: false, total_claims: 0, total_coins_claimed: 0 }
      // The id and the starting values come after the sent fields, so a new rule is inactive and
      // has no claims, whatever the body contains.
      const event = { ...fields, ...created, id: randomUUID() }
      world.welcomeEvents.unshift(event)
      res.json(event)
    })
    router.patch('/admin/welcome/events/:id', (req, res) => {
      const event = eventWith(req.params.id)
      const fields = req.body as WelcomeEventFields
      checkGift(fields)
      // `Object.assign` returns the stored rule, so the waiting gifts take their values from the
      // merged result. The check above comes first, so a refused change leaves both as they were.
      correctGifts(world, Object.assign(event, fields))
      res.json(event)
    })
    router.delete('/admin/welcome/events/:id', (req, res) => {
      const event = eventWith(req.params.id)
      world.welcomeEvents.splice(world.welcomeEvents.indexOf(event), 1)
      withdrawGifts(world, event.id)
      res.json({ success: true })
    })
    for (const [word, is_active] of [
      ['activate', true],
      ['deactivate', false],
    ] as const) {
      router.post(`/admin/welcome/events/:id/${word}`, (req, res) => {
        const event = Object.assign(eventWith(req.params.id), { is_active })
        // Activation delivers nothing by itself. Users get the gift when they next request their
        // messages.
        if (!is_active) withdrawGifts(world, event.id)
        res.json(event)
      })
    }

    router.get('/gifts/users/search', (req, res) => {
      const { q = '' } = req.query as Record<string, string | undefined>
      const found = world.users.filter(userSearch(q))
      const users = found
        .slice(0, FOUND)
        .map(({ id, username, email, coins_balance, fires_balance }) => ({
          id,
          username,
          email,
          coins_balance,
          fires_balance,
        }))
      res.json({ users } satisfies { users: GiftRecipient[] })
    })
    router.post('/gifts/send', (req, res) => {
      const gift = req.body as DirectGift
      checkGift(gift)
      if (!gift.message?.trim()) return refuse(400, 'Escribe un mensaje para quien lo recibe')
      const { target_type: type, target_segment } = gift
      // `type` is spread last, so `target_type` wins over a type inside the segment. Each receiver
      // gets the full amounts; they aren't divided.
      const receivers = world.users.filter((user) =>
        type === 'single'
          ? user.id === gift.target_user_id
          : belongsTo(world, user, { ...target_segment, type }),
      )
      if (receivers.length === 0) return refuse(404, 'Nadie recibiría este regalo')
      for (const user of receivers) {
        give(backend, user, {
          title: 'TarvoQOR te envió un regalo',
          content: `${gift.message}\n${worthOf(gift)}`,
          coins: gift.coins_amount,
          fires: gift.fires_amount,
          expiresHours: gift.expires_hours,
          isCredited: gift.auto_send,
        })
      }
      res.json({ sent: receivers.length })
    })
    router.get('/gifts/analytics/dashboard', (_req, res) => {
      res.json(analyticsOf(world))
    })
  },
}
