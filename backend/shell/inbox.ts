import { randomUUID } from 'node:crypto'
import type { CommissionAnswer, InboxMessage, InboxMetadata, ReceivedGift } from '@/shell/records'
import { staysUntilDone, waitsForClaim } from '@/shell/untilDone'
import { noteGift } from '../admin/giftBook.ts'
import type { BackendCore, Family } from '../server/backend.ts'
import { move } from '../server/money.ts'
import { PEOPLE } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import type { Share } from '../server/treasury.ts'
import type { StoredUser, World } from '../server/world.ts'
import { payShares } from '../wallet/settlements.ts'
import { SEEDED_MESSAGES } from './inboxSeed.ts'
import { serveMusic } from './music.ts'

export interface StoredMessage extends InboxMessage {
  user_id: string
  /** In ms: a gift that nobody has taken by then is gone. */
  expires_at?: number
  /** Commissions that wait in it until they are claimed; their Fires were set aside. */
  shares?: readonly Share[]
  /** The ride or the order that it offers to a driver; it goes once somebody has taken that. */
  offered_trip?: string
  /** The id of what waits for one of its readers: an order, a customer, a delivery to check. */
  waiting?: string
  /** What its reader takes a thing of theirs to be sold for, until they read that it costs less. */
  known_price?: number
  /** Where its reader takes a trip of theirs to lead, until they read of another destination. */
  known_destination?: string
  /** Where a store's customers paid before, since its owners last read of that. */
  earlier_accounts?: readonly string[]
}

/** Every field of the wire, and none that only the back end knows. A gift says when it vanishes. */
const asItsReaderGetsIt = (stored: StoredMessage): InboxMessage => {
  const { id, title, category, message_type, is_read, created_at, metadata, expires_at } = stored
  const until = expires_at && storeMomentOf(new Date(expires_at).toISOString())
  const deadline = until && `Acéptalo antes del ${until}.`
  const content = [stored.content, deadline].filter(Boolean).join('\n')
  const sent = { id, title, content, category, message_type, is_read, created_at, metadata }
  return sent satisfies Record<keyof InboxMessage, unknown>
}

export interface InboxState {
  inboxMessages: StoredMessage[]
}

declare module '../server/world.ts' {
  interface World extends InboxState {}
}

/** For what somebody waits for right now. */
export const AN_HOUR = 3_600_000
/** A year: what mustn't be missed, however late its reader looks. */
export const UNTIL_READ = 365 * 24 * AN_HOUR

/**
 * The `message_type`, or the `type` in its metadata, of a driver at the door and of a game that begins: these
 * are also said where a dialog is open.
 */
export const AWAITED = 'te_esperan'

/** An appointment can wait in the inbox, unless it is near. */
export const ifSoon = (...starts: (string | undefined)[]): number | undefined =>
  starts.some((start) => {
    const ahead = Date.parse(start ?? '') - Date.now()
    return ahead > 0 && ahead <= 3 * AN_HOUR
  })
    ? AN_HOUR
    : undefined

export type NewMessage = Pick<InboxMessage, 'title'> &
  Partial<Omit<StoredMessage, 'content'>> & {
    /** A text, or its lines: those that are empty or false are left out. */
    content: string | readonly (string | false | 0 | null | undefined)[]
    /** What it tells anew, as `job:…`: what its reader hasn't read of that by then is over. */
    replaces?: string
    /** For how long it is said over any page, in ms, unless it is read before. Else it is in the inbox alone. */
    sayFor?: number
  }

const sayUntil = (ms: number | undefined, since = Date.now()) =>
  ms ? new Date(since + ms).toISOString() : null

function write(
  userId: string,
  { content, metadata, sayFor, ...message }: NewMessage,
  hoursAgo = 0,
): StoredMessage {
  const sentAt = Date.now() - hoursAgo * AN_HOUR
  return {
    id: randomUUID(),
    user_id: userId,
    is_read: false,
    created_at: new Date(sentAt).toISOString(),
    content: [content].flat().filter(Boolean).join('\n'),
    metadata: { ...metadata, say_until: sayUntil(sayFor, sentAt) },
    ...message,
  }
}

/** Has its reader's open pages read the inbox again. */
const tellPages = (backend: BackendCore, { user_id, id, title, is_read }: StoredMessage): void =>
  backend.emit(`user:${user_id}`, 'notification', { id, title, is_read })

/** Puts a message into a user's inbox and tells their open pages at once. */
export function deliver(
  backend: BackendCore,
  userId: string,
  { replaces, ...message }: NewMessage,
): StoredMessage {
  if (replaces) noteSettled(backend, replaces, userId)
  const delivered = write(userId, replaces ? { ...message, waiting: replaces } : message)
  backend.world.inboxMessages.unshift(delivered)
  tellPages(backend, delivered)
  return delivered
}

/** Says over any page, too, what has only lain in the inbox so far. */
export function sayNow(backend: BackendCore, messages: readonly StoredMessage[]): void {
  for (const message of messages) {
    if (message.is_read) continue
    message.metadata = { ...message.metadata, say_until: sayUntil(AN_HOUR) }
    tellPages(backend, message)
  }
}

/** Whoever has it in sight, also on another device, sees it go. */
export function markRead(backend: BackendCore, messages: readonly StoredMessage[]): void {
  for (const message of messages) {
    if (message.is_read) continue
    message.is_read = true
    tellPages(backend, message)
  }
}

/** What still calls somebody, or anybody, to what has this id. */
export const callsTo = (
  { inboxMessages }: Pick<World, 'inboxMessages'>,
  id: string,
  userId?: string,
): StoredMessage[] =>
  inboxMessages.filter(
    ({ waiting, is_read, user_id }) =>
      waiting === id && !is_read && (userId === undefined || user_id === userId),
  )

/** One of them has seen to it: what still waits for the others would drown among fifty that don't. */
export const noteSettled = (backend: BackendCore, id: string, userId?: string): void =>
  markRead(backend, callsTo(backend.world, id, userId))

export const inboxState = (): InboxState => ({
  inboxMessages: SEEDED_MESSAGES.map(([to, hoursAgo, message]) =>
    write(PEOPLE[to].id, message, hoursAgo),
  ),
})

/** So many that are read and done with: a busy store's people read the whole list with each new one. */
const MOST_PAST = 200

export const inbox: Family = {
  state: inboxState,
  routes(router, backend) {
    const { world } = backend
    const messagesOf = (user: StoredUser) =>
      world.inboxMessages.filter(
        ({ user_id, expires_at = Infinity }) => user_id === user.id && expires_at > Date.now(),
      )
    const messageOf = (user: StoredUser, id: string) =>
      messagesOf(user).find((message) => message.id === id) ?? refuse(404, 'Mensaje no encontrado')
    const listedTo = (user: StoredUser) =>
      messagesOf(user).filter(({ metadata }) => metadata?.type !== 'gift_claimed')

    router.get('/messages', (req, res) => {
      let past = 0
      const listed = listedTo(backend.userOf(req)).filter(
        (message) => !message.is_read || waitsForClaim(message) || past++ < MOST_PAST,
      )
      res.json({
        messages: listed.map(asItsReaderGetsIt),
      } satisfies { messages: InboxMessage[] })
    })
    router.get('/messages/unread-count', (req, res) => {
      // What the list doesn't show nobody could read.
      const unread = listedTo(backend.userOf(req)).filter(({ is_read }) => !is_read)
      res.json({ unread: unread.length })
    })
    router.put('/messages/read-all', (req, res) => {
      // A look at the list does nothing of what they ask for.
      const unread = messagesOf(backend.userOf(req)).filter(
        (message) => !(message.is_read || staysUntilDone(message)),
      )
      markRead(backend, unread)
      res.json({ count: unread.length })
    })
    router.put('/messages/:id/read', (req, res) => {
      markRead(backend, [messageOf(backend.userOf(req), req.params.id)])
      res.json({ success: true })
    })

    router.post('/messages/:id/claim', (req, res) => {
      const user = backend.userOf(req)
      const message = messageOf(user, req.params.id)
      const { metadata } = message
      if (metadata?.type !== 'settlement_claim') return refuse(400, 'Este mensaje no trae comisión')
      const amount = Number(metadata.amount)
      const alreadyClaimed = metadata.claimed === true
      if (!alreadyClaimed) {
        payShares(world, message.shares ?? [], 'Comisión de referidos')
        delete message.shares
        message.metadata = { ...metadata, claimed: true }
        markRead(backend, [message])
      }
      res.json({ alreadyClaimed, amount } satisfies CommissionAnswer)
    })

    /** Credits the gift of a message once; the message stays as its receipt. */
    const claimGift = (
      user: StoredUser,
      type: 'welcome_event' | 'gift_pending',
      isMeant: (metadata: InboxMetadata) => boolean,
    ): ReceivedGift => {
      const message = messagesOf(user).find(({ metadata }) => metadata && isMeant(metadata))
      if (!message?.metadata) return refuse(404, 'Este regalo ya no está disponible')
      const { metadata } = message
      if (metadata.type !== type) return refuse(409, 'Parece que ya reclamaste este regalo')
      const coins = Number(metadata.coins_amount ?? 0)
      const fires = Number(metadata.fires_amount ?? 0)
      noteGift(world, user, { coins, fires, eventId: metadata.event_id })
      const movement = type === 'welcome_event' ? 'welcome_bonus' : 'admin_grant'
      if (coins > 0) move(world, user, 'coins', coins, movement, message.title)
      if (fires > 0) move(world, user, 'fires', fires, movement, message.title)
      const receipt = type === 'welcome_event' ? 'welcome_event_notification' : 'gift_claimed'
      message.metadata = { ...metadata, type: receipt }
      delete message.expires_at
      return { coins_received: coins, fires_received: fires }
    }
    router.post('/welcome/accept', (req, res) => {
      const { event_id } = req.body
      res.json(
        claimGift(
          backend.userOf(req),
          'welcome_event',
          (gift) => gift.event_id === event_id,
        ) satisfies ReceivedGift,
      )
    })
    router.post('/gifts/claim/:id', (req, res) => {
      const { id } = req.params
      res.json(claimGift(backend.userOf(req), 'gift_pending', (gift) => gift.gift_id === id))
    })

    serveMusic(router)
  },
}
