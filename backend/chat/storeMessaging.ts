/*
 * Keeps the conversations between customers and a store's staff, over requests for reading and
 * writing and over the socket for live news. A customer has one conversation per store, created by
 * the first message and opened again by later ones. Writing builds a message, which also updates
 * the conversation's last line, appends it to one shared list and emits an event to the staff's
 * room; answers go to the customer too. Questions also reach the inbox of chosen staff, under the
 * conversation's id, until an answer or a change to another status settles them.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import type { CardProduct } from '@/chat/productCard'
import type {
  MessageBody,
  ProductSearch,
  SentMessage,
  StoreAnswer,
  StoreConversation,
  StoreConversationEvents,
  StoreConversationMessage,
  Thread,
} from '@/chat/records'
import { paths } from '@/core/links/paths'
import { searchIn } from '@/core/search'
import { onePressOf } from '@/options/whatIsMissing'
import { soldOutWord } from '@/store/stock/stock'
import { notifiedRolesOf } from '@/store/storeTraits'
import type { Backend, Family } from '../server/backend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { ownersOf, staffIn } from '../server/stores.ts'
import type { StoredStore, StoredUser } from '../server/world.ts'
import { callsTo, deliver, noteSettled } from '../shell/inbox.ts'
import { seededStores } from '../store/catalogue.ts'
import { asInShop, larderOf } from '../store/onSale.ts'
import { minutesAgo } from './chats.ts'

/**
 * Both ids are required here, because lookups and the test of who wrote a message compare them.
 */
export interface StoredConversation extends StoreConversation {
  id: string
  customer_id: string
}

export interface StoreMessagingState {
  conversations: StoredConversation[]
  /**
   * One list for all conversations. New messages go to the end, and both the history and the
   * search for the last message depend on that order.
   */
  conversationMessages: StoreConversationMessage[]
}

declare module '../server/world.ts' {
  interface World extends StoreMessagingState {}
}

/** A store's products, as its staff can send them to a customer. */
function cardsOf(store: StoredStore): CardProduct[] {
  const larder = larderOf(store)
  return store.products.map((product) => {
    const { id, name, description, sku, image_url, category_id } = product
    // Price and sold-out word are taken from this shop view, not from the stored product, so that
    // a customer reads the same in chat as in the shop.
    const offered = asInShop(larder, product)
    // A product without a known category still gets a card, with category_name undefined.
    const category = store.categories.find((one) => one.id === category_id)
    return {
      id,
      name,
      description,
      sku,
      // Its options may have the only price.
      price: onePressOf(offered).priceUsd,
      image_url,
      category_name: category?.name,
      sold_out: soldOutWord(offered),
    }
  })
}

/**
 * Called with a term, it gives the test that filters the cards by code and name.
 */
const cardSearch = searchIn<CardProduct>(({ sku, name }) => [sku, name])

/**
 * An empty display name falls back to the username too, not just a missing one.
 */
const nameOf = ({ display_name, username }: Pick<StoredUser, 'display_name' | 'username'>) =>
  display_name || username

type SeedLine = [minutesAgo: number, author: PersonName, text: string | CardProduct]

/** A conversation with Panadería La Espiga. Authors other than the customer write as staff. */
function seedConversation(customer: PersonName, acceptedBy: PersonName | null, lines: SeedLine[]) {
  // Without acceptedBy the metadata is null, which leaves the conversation free for anyone on the
  // staff to accept.
  const conversation: StoredConversation = {
    id: `espiga-${customer}`,
    store_id: STORES.espiga.id,
    type: 'customer',
    status: 'open',
    customer_id: PEOPLE[customer].id,
    customer_name: PEOPLE[customer].name,
    customer_username: customer,
    customer_ci: customer === 'maria' ? 'V-18.456.789' : null,
    priority: 'normal',
    label: 'Consulta de cliente',
    metadata: acceptedBy && { assigned_staff_name: PEOPLE[acceptedBy].name },
  }
  // Lines must be given oldest first: each call overwrites the conversation's last message, so the
  // final one stays. Valeria's lines, 9 and 8 minutes old, leave the cake for twelve as the
  // preview.
  const messages = lines.map(([minutes, author, text]) =>
    toMessage(
      conversation,
      { id: PEOPLE[author].id, username: author, display_name: PEOPLE[author].name },
      text,
      minutesAgo(minutes),
    ),
  )
  return { conversation, messages }
}

/** Adds a message to a conversation, also as its last one. */
function toMessage(
  conversation: StoredConversation,
  author: Pick<StoredUser, 'id' | 'username' | 'display_name'>,
  content: string | CardProduct,
  created_at = new Date().toISOString(),
): StoreConversationMessage {
  // Changes the conversation but doesn't store the message: the caller has to push the result to
  // conversationMessages.
  const isText = typeof content === 'string'
  // Decided by id, so a member of staff who writes in their own conversation as a customer counts
  // as the customer.
  const isCustomer = author.id === conversation.customer_id
  conversation.last_message_at = created_at
  conversation.last_message_preview = isText ? content : `📦 ${content.name}`
  // Name and username go into the customer's or the staff's fields, depending on the author. A
  // card leaves the message empty and travels in the metadata.
  return {
    id: randomUUID(),
    conversation_id: conversation.id,
    message: isText ? content : '',
    metadata: isText ? null : { type: 'product_card', product: content },
    author_type: isCustomer ? 'customer' : 'staff',
    author_user_id: author.id,
    created_at,
    [isCustomer ? 'customer_name' : 'staff_name']: nameOf(author),
    [isCustomer ? 'customer_username' : 'staff_username']: author.username,
  }
}

export const storeMessagingState = (): StoreMessagingState => {
  // The catalogue must keep a product with this id: the message with the card is built from it,
  // and the exclamation mark hides a missing one from the type check.
  const hamBread = seededStores()
    .flatMap(cardsOf)
    .find(({ id }) => id === 'espiga-panjamon')!
  // Carlos's lines are given in hours times 60: 74 and 73 hours ago, a little over three days.
  const seeds = [
    seedConversation('valeria', null, [
      [9, 'valeria', 'Hola, ¿hacen tortas por encargo para el sábado?'],
      [8, 'valeria', 'Serían doce personas 🎂'],
    ]),
    seedConversation('maria', 'sofia', [
      [75, 'maria', '¡Buenas! ¿Les queda pan de jamón?'],
      [71, 'sofia', '¡Hola, María! Sí, salen del horno a las 4.'],
      [70, 'sofia', hamBread],
      [66, 'maria', 'Perfecto, apártenme uno, por favor'],
    ]),
    seedConversation('carlos', 'luis', [
      [60 * 74, 'carlos', 'Entregado el pedido de la avenida Bolívar'],
      [60 * 73, 'luis', '¡Gracias, Carlos!'],
    ]),
  ]
  // The messages are grouped by conversation and not sorted by time overall, which is enough
  // because they are read by conversation_id.
  return {
    conversations: seeds.map(({ conversation }) => conversation),
    conversationMessages: seeds.flatMap(({ messages }) => messages),
  }
}

/**
 * Tells the staff whom the store has chosen of a customer's question, or its owners if nobody has
 * that role: they see the chat only when it is open.
 */
function tellOfQuestion(
  backend: Backend,
  { id: conversationId, store_id }: StoredConversation,
  customer: StoredUser,
  text: string,
  /** Whether it adds to an earlier question. Staff who haven't read that one get no second message. */
  isAdded: boolean,
): void {
  const { world } = backend
  const { name, slug, settings } = backend.storeOf(store_id)
  const roles = notifiedRolesOf(settings?.messaging?.notify_roles)
  const chosen = staffIn(world, store_id)
    .filter(({ role }) => roles.includes(role))
    .map(({ user_id }) => user_id)
  // The owners step in when nobody has a chosen role, for example when the store picked "seller"
  // and its one seller has left.
  for (const id of chosen.length > 0 ? chosen : ownersOf(world, store_id)) {
    // Staff can also be customers of their own store, and need no message about their own
    // question.
    if (id === customer.id) continue
    // Looks for a message about this conversation that still waits for this person. A new question
    // skips this test and is delivered in any case.
    if (isAdded && callsTo(world, conversationId, id).length > 0) continue
    // The conversation's id in waiting is the key by which noteSettled later ends these messages.
    deliver(backend, id, {
      title: `${nameOf(customer)} escribió a ${name}`,
      content: `${text}\nRespóndele en el chat de la tienda (🏬).`,
      category: 'commerce',
      message_type: 'mensaje de cliente',
      metadata: { url: paths.storeChat(slug) },
      waiting: conversationId,
    })
  }
}

/**
 * How long after a customer's line the next one still counts as part of the same question.
 */
const ONE_TALK_MS = 15 * 60_000

/**
 * Emitting, joining and leaving all take the room's name from here, since a differing name would
 * cut the staff off from events.
 */
const staffRoom = (storeId: string) => `store:${storeId}:staff`

/** The conversations between customers and a store's staff. */
export const storeMessaging: Family = {
  state: storeMessagingState,
  routes(router, backend) {
    const { world } = backend
    const path = '/store/messaging/:storeId'

    // Both ids must match. The routes check that the user is staff of the store in the path, so an
    // id from another store has to end in 404.
    const conversationOf = ({ params }: Request<{ storeId: string; id: string }>) =>
      world.conversations.find(
        ({ id, store_id }) => id === params.id && store_id === params.storeId,
      ) ?? refuse(404, 'Conversación no encontrada')
    // A missing, zero or unreadable limit becomes 200, and the newest messages are kept.
    const messagesOf = (conversation: StoredConversation, limit: unknown) =>
      world.conversationMessages
        .filter(({ conversation_id }) => conversation_id === conversation.id)
        .slice(-(Number(limit) || 200))
    // A missing message becomes an empty text and is refused. The limit of 1000 applies after
    // trimming.
    const textOf = (req: Request) => {
      const text = String(req.body?.message ?? '').trim()
      return text && text.length <= 1000 ? text : refuse(400, 'Escribe entre 1 y 1000 caracteres')
    }
    // The room follows from the payload's own store_id, so an event can't be sent to one store
    // while naming another.
    const tellStaff = <Name extends keyof StoreConversationEvents>(
      event: Name,
      payload: StoreConversationEvents[Name],
    ) => backend.emit(staffRoom(String(payload.store_id)), event, payload)

    router.get(`${path}/customer/conversation`, (req, res) => {
      const user = backend.userOf(req)
      const conversation = world.conversations.find(
        ({ store_id, customer_id }) => store_id === req.params.storeId && customer_id === user.id,
      )
      // Reading creates nothing: a customer who hasn't written yet gets null and an empty list.
      const messages = conversation ? messagesOf(conversation, req.query.limit) : []
      res.json({ conversation: conversation ?? null, messages } satisfies Thread)
    })
    router.post(`${path}/customer/messages`, (req, res) => {
      const user = backend.userOf(req)
      const { storeId } = req.params
      const { settings } = backend.storeOf(storeId)
      // Compared with false, because a store without this setting does take messages.
      if (settings?.messaging?.enabled === false) {
        return refuse(409, 'Esta tienda no recibe mensajes por ahora')
      }
      // Checked before a conversation is created, so a refused text leaves no empty one behind.
      const text = textOf(req)
      let conversation = world.conversations.find(
        ({ store_id, customer_id }) => store_id === storeId && customer_id === user.id,
      )
      if (!conversation) {
        conversation = {
          id: randomUUID(),
          store_id: storeId,
          type: 'customer',
          status: 'open',
          customer_id: user.id,
          customer_name: nameOf(user),
          customer_username: user.username,
        }
        world.conversations.push(conversation)
      }
      const { id } = conversation
      const before = world.conversationMessages.findLast((one) => one.conversation_id === id)
      // Whether the customer adds to a recent question. After a longer time it is a new one, even
      // if the last line, as "Gracias", was never answered.
      const isAdded =
        before?.author_type === 'customer' &&
        Date.parse(before.created_at ?? '') > Date.now() - ONE_TALK_MS
      tellOfQuestion(backend, conversation, user, text, isAdded)
      // A new message opens a closed conversation again, for any of the staff.
      if (conversation.status !== 'open') {
        conversation.status = 'open'
        // Forgets who accepted it, so that the accept route no longer answers 409 to others.
        conversation.metadata = null
      }
      // Comes after the reopening and before the event, so that the conversation sent to staff has
      // its new status and last line.
      const message = toMessage(conversation, user, text)
      world.conversationMessages.push(message)
      tellStaff('store:conversation:customer-message', {
        store_id: storeId,
        conversation_id: conversation.id,
        conversation,
        message,
      })
      res.json({ conversation } satisfies SentMessage)
    })

    router.get(`${path}/conversations`, (req, res) => {
      backend.staffOf(req, req.params.storeId)
      // Without a query the list holds open customer conversations; closed or archived ones have
      // to be asked for.
      const { type = 'customer', status = 'open' } = req.query
      res.json({
        conversations: world.conversations.filter(
          (one) =>
            one.store_id === req.params.storeId && one.type === type && one.status === status,
        ),
      })
    })
    router.get(`${path}/conversations/:id/messages`, (req, res) => {
      backend.staffOf(req, req.params.storeId)
      res.json({ messages: messagesOf(conversationOf(req), req.query.limit) } satisfies Thread)
    })
    router.post(`${path}/conversations/:id/accept`, (req, res) => {
      const user = backend.staffOf(req, req.params.storeId)
      const conversation = conversationOf(req)
      const assigned = conversation.metadata?.assigned_staff_name
      // Accepting again under the same name passes, so a repeated press does no harm.
      if (assigned && assigned !== nameOf(user)) {
        return refuse(409, `${assigned} ya atiende esta conversación`)
      }
      conversation.metadata = { assigned_staff_name: nameOf(user) }
      const { store_id } = conversation
      tellStaff('store:conversation:accepted', { store_id, conversation })
      res.json({ conversation } satisfies SentMessage)
    })
    router.post(`${path}/conversations/:id/status`, (req, res) => {
      backend.staffOf(req, req.params.storeId)
      const conversation = conversationOf(req)
      const { status } = req.body
      if (!['open', 'closed', 'archived'].includes(status)) return refuse(400, 'Estado desconocido')
      conversation.status = status
      // Nobody has to answer any more, so waiting inbox messages are settled. The next question
      // then reaches the staff even if it comes within the 15 minutes.
      if (status !== 'open') noteSettled(backend, conversation.id)
      const { store_id, id: conversation_id } = conversation
      const event = { store_id, conversation_id, status, conversation }
      tellStaff('store:conversation:status-updated', event)
      res.json({ conversation } satisfies SentMessage)
    })
    router.post(`${path}/conversations/:id/messages`, (req, res) => {
      const user = backend.staffOf(req, req.params.storeId)
      const conversation = conversationOf(req)
      const body: MessageBody | undefined = req.body
      const card = body?.type === 'product_card' ? body.product : undefined
      // A card comes without text, which textOf would refuse. The empty string also keeps it from
      // being read as a search.
      const text = card ? '' : textOf(req)
      // "/SKU pan de jamón" gives "pan de jamón"; upper or lower case makes no difference.
      const searchTerm = /^\/sku\s+(.+)/i.exec(text)?.[1]
      if (searchTerm) {
        // The results go back to the one who asked. Nothing is stored or emitted, and the
        // customer's question stays unanswered.
        const results = cardsOf(backend.storeOf(req.params.storeId)).filter(cardSearch(searchTerm))
        res.json({ command: 'sku', results, searchTerm } satisfies ProductSearch)
        return
      }
      const message = toMessage(conversation, user, card ?? text)
      world.conversationMessages.push(message)
      // Ends the staff's waiting messages for this question, so that a colleague isn't called to
      // one already answered.
      noteSettled(backend, conversation.id)
      const event: StoreAnswer = { ...message, store_id: conversation.store_id, conversation }
      tellStaff('store:conversation:staff-message', event)
      // Customers aren't in the staff's room, so the same event goes to their own one.
      backend.emit(`user:${conversation.customer_id}`, 'store:conversation:staff-message', event)
      res.json({ message, conversation } satisfies SentMessage)
    })
  },

  /** All staff join one room, which gets all conversations of the store. */
  socket(socket, user, backend) {
    socket.on('store:join_staff_room', ({ storeId = '' } = {}) => {
      // The test comes before the join because the room carries customers' messages. Anyone who
      // doesn't work at the store gets no reply and isn't added.
      if (backend.worksAt(user, storeId)) void socket.join(staffRoom(storeId))
    })
    socket.on('store:leave_staff_room', ({ storeId = '' } = {}) => {
      void socket.leave(staffRoom(storeId))
    })
  },
}
