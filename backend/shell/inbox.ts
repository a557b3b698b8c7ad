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
  /** In ms. After this time, a gift can't be accepted any more. */
  expires_at?: number
  /** Parts of commissions that the reader can claim here. Their Fires are set apart. */
  shares?: readonly Share[]
  /**
   * The id of the ride or order that the message offers to a driver. Once somebody has taken that,
   * the message ends.
   */
  offered_trip?: string
  /**
   * The id of the order, customer or delivery that waits for one of the readers. Once it is done,
   * the message ends.
   */
  waiting?: string
  /**
   * The price that the reader knows for a thing of theirs that the store sells, until they read of
   * a lower one.
   */
  known_price?: number
  /** The destination that the reader knows for their trip, until they read of another. */
  known_destination?: string
  /** The accounts to which customers paid when the store's owners last read of a change. */
  earlier_accounts?: readonly string[]
}

/**
 * A message with the fields that its reader gets, without those of the back end. A gift names its
 * deadline.
 */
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

/** How long a message is also shown above every page when somebody waits right now. */
export const AN_HOUR = 3_600_000
/** A year, for messages that must be seen however late the reader looks. */
export const UNTIL_READ = 365 * 24 * AN_HOUR

/**
 * The type of messages about a driver at the door or a game that begins, as `message_type` or as
 * `type` in the metadata. These are also shown above open dialogs.
 */
export const AWAITED = 'te_esperan'

/** An appointment within three hours is also shown above every page; a later one only in the inbox. */
export const ifSoon = (...starts: (string | undefined)[]): number | undefined =>
  starts.some((start) => {
    const ahead = Date.parse(start ?? '') - Date.now()
    return ahead > 0 && ahead <= 3 * AN_HOUR
  })
    ? AN_HOUR
    : undefined

export type NewMessage = Pick<InboxMessage, 'title'> &
  Partial<Omit<StoredMessage, 'content'>> & {
    /** A text, or its lines, of which empty ones are left out. */
    content: string | readonly (string | false | 0 | null | undefined)[]
    /** The name of the matter, as `job:…`. Unread messages about the same matter are marked as read. */
    replaces?: string
    /**
     * For how many ms the message is also shown above every page while it is unread. Without it, it
     * is only in the inbox.
     */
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

/** Makes the reader's open pages load the inbox again. */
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

/** Shows messages above every page that were only in the inbox so far. */
export function sayNow(backend: BackendCore, messages: readonly StoredMessage[]): void {
  for (const message of messages) {
    if (message.is_read) continue
    message.metadata = { ...message.metadata, say_until: sayUntil(AN_HOUR) }
    tellPages(backend, message)
  }
}

/** Marks messages as read on all of the reader's devices. */
export function markRead(backend: BackendCore, messages: readonly StoredMessage[]): void {
  const unread = messages.filter(({ is_read }) => !is_read)
  for (const message of unread) message.is_read = true
  for (const userId of new Set(unread.map(({ user_id }) => user_id))) {
    const [first, ...others] = unread.filter(({ user_id }) => user_id === userId)
    // One event for all: an open page reads its lists again with each.
    if (others.length > 0) backend.emit(`user:${userId}`, 'notification', { is_read: true })
    else tellPages(backend, first!)
  }
}

/** The unread messages about one matter: a user's, or everybody's. */
export const callsTo = (
  { inboxMessages }: Pick<World, 'inboxMessages'>,
  id: string,
  userId?: string,
): StoredMessage[] =>
  inboxMessages.filter(
    ({ waiting, is_read, user_id }) =>
      waiting === id && !is_read && (userId === undefined || user_id === userId),
  )

/**
 * Marks the messages about a matter as read, for one user or for all: once one colleague has seen
 * to it, it no longer waits for the others.
 */
export const noteSettled = (backend: BackendCore, id: string, userId?: string): void =>
  markRead(backend, callsTo(backend.world, id, userId))

export const inboxState = (): InboxState => ({
  inboxMessages: SEEDED_MESSAGES.map(([to, hoursAgo, message]) =>
    write(PEOPLE[to].id, message, hoursAgo),
  ),
})

/** How many read messages the list contains. A busy store's staff load it again with each new message. */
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
      // Only messages that the list shows are counted.
      const unread = listedTo(backend.userOf(req)).filter(({ is_read }) => !is_read)
      res.json({ unread: unread.length })
    })
    router.put('/messages/read-all', (req, res) => {
      // Opening the list doesn't settle a matter: messages that wait for an action stay unread.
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

    /** Credits a message's gift, once. The message stays as a receipt. */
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
