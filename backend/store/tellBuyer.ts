import { formatFires, formatInvoiceNumber, formatUsd } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { WireId } from '@/core/wire'
import type { OrderStatus } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { refundAdvice } from '@/store/orders/refunds'
import { hourWith } from '@/store/orders/schedule'
import { hasSellerAccess } from '@/store/people/staffRights'
import type { BackendCore } from '../server/backend.ts'
import { storeInstantOf, storeMomentOf } from '../server/storeDays.ts'
import { employmentOf, ownersOf, storeIn } from '../server/stores.ts'
import type { StoredUser, World } from '../server/world.ts'
import {
  AN_HOUR,
  AWAITED,
  callsTo,
  deliver,
  ifSoon,
  markRead,
  noteSettled,
  UNTIL_READ,
} from '../shell/inbox.ts'
import { hoursAhead, reminderOf, staffNameOf } from '../storefront/bookings.ts'
import { correctedOrder, replacementOf } from './corrections.ts'
import { buyerIdOf } from './register.ts'
import { dueAt, isAtTheTill, type StoredOrder, stepsOf } from './storedOrder.ts'

/** A step of an order, or of its delivery. */
type Step = OrderStatus | 'put_back' | 'picked_up' | 'delivered_pending'

/** With the number: today's lunch and Saturday's cake may come from one store. */
const NEWS: Partial<Record<Step, (store: string, number: string) => string>> = {
  pending: (store, number) => `${store} aún no ha aceptado tu pedido ${number}`,
  confirmed: (store, number) => `${store} aceptó tu pedido ${number}`,
  ready: (store, number) => `Tu pedido ${number} de ${store} está listo`,
  put_back: (store, number) => `Tu pedido ${number} de ${store} aún no está listo`,
  picked_up: (store, number) => `Tu pedido ${number} de ${store} va en camino`,
  delivered_pending: (store, number) => `Tu pedido ${number} de ${store} llegó`,
}

/**
 * The same news for a field seller, who took the order down for a shop. Most shops have no account,
 * and ask the seller.
 */
const NEWS_OF_SHOP: Partial<Record<Step, (store: string) => string>> = {
  confirmed: (store) => `${store} aceptó el pedido`,
  ready: (store) => `${store} tiene listo el pedido`,
  put_back: (store) => `${store} aún no tiene listo el pedido`,
}

/**
 * For how long each message is also shown above every page. "Not ready after all" stays until it is
 * read: the buyer may set out much later.
 */
const SAY_FOR: Partial<Record<Step, number>> = {
  pending: AN_HOUR,
  ready: AN_HOUR,
  put_back: UNTIL_READ,
  delivered_pending: AN_HOUR,
}

const storeOf = ({ invoice }: StoredOrder) => invoice.store_name ?? 'La tienda'
const numberOf = ({ invoice_number }: StoredOrder) => `#${formatInvoiceNumber(invoice_number)}`
const numberAndSum = (order: StoredOrder) => `${numberOf(order)} · ${formatUsd(order.total_usdt)}`

/** The order's coming appointments, each with the person who gives it. */
const hoursInWords = (world: World, order: StoredOrder): string[] =>
  hoursAhead(world, order).map(({ start_at, staff_id }) =>
    hourWith(storeMomentOf(start_at), staffNameOf(world, order.store_id, staff_id)),
  )

/** The times at which the buyer has to be somewhere, in order. */
export function timesOf(world: World, order: StoredOrder): string[] {
  const starts = hoursAhead(world, order).map(({ start_at }) => start_at)
  const departures = order.items.map(({ travel_booking }) =>
    storeInstantOf(travel_booking?.metadata.departure_at),
  )
  const times = [dueAt(order), ...starts, ...departures].filter((time) => time !== undefined)
  return [...new Set(times)].toSorted()
}

/**
 * The correction, unless it is for another customer: the till may first have charged the wrong
 * María, who gets nothing of it.
 */
function correctionForBuyer(world: World, order: StoredOrder): StoredOrder | undefined {
  const correction = replacementOf(world, order)
  const buyerId = correction && buyerIdOf(correction)
  const isOthers = isAtTheTill(order.payment_method) && buyerId && buyerId !== buyerIdOf(order)
  return isOthers ? undefined : correction
}

/** What the buyer gets instead of a cancelled order, and what changes for them. */
function whatFollows(world: World, order: StoredOrder) {
  const correction = correctionForBuyer(world, order)
  // Where the correction is cancelled as a mistake, the first order holds again.
  const before = correctedOrder(world, order)
  const isKept = before?.customer_id === order.customer_id && !isCancelled(before?.status)
  const next = correction ?? (isKept ? before : undefined)
  // An appointment that the correction keeps is no news, unless somebody else now gives it: the
  // buyer may prefer the first person.
  const [lost, gained] = [hoursInWords(world, order), next ? hoursInWords(world, next) : []]
  const gone = lost.filter((time) => !gained.includes(time))
  const come = gained.filter((time) => !lost.includes(time))
  const nextDay = next && dueAt(next)
  const newDay = nextDay && nextDay !== dueAt(order) ? storeMomentOf(nextDay) : ''
  // The buyer has to know whether to wait at home or to come to the store.
  const isBrought = correction?.type === 'delivery'
  const isHandedAnew =
    correction && !order.had_arrived && !newDay && isBrought !== (order.type === 'delivery')
  /** The title names the change, as a notice on a locked phone shows nothing more. */
  const titleOfMove = (): string => {
    if (come.length > 0) return `${storeOf(order)} cambió tu cita: ${come.join(' y ')}`
    if (gone.length > 0) return `${storeOf(order)} quitó tu cita del ${gone.join(' y ')}`
    if (isHandedAnew) {
      return `${storeOf(order)} ${isBrought ? 'ahora' : 'ya no'} te lleva el pedido ${numberOf(correction)}`
    }
    return newDay && `${storeOf(order)} cambió el día de tu pedido: ${newDay}`
  }
  const changes = [
    ...gone.map((time) => `Ya no tienes la cita del ${time}`),
    ...come.map((time) => `Ahora tienes la cita del ${time}`),
  ]
  return {
    next,
    move: next && titleOfMove(),
    newDay,
    changes,
    /** News of how the order comes ends when it is handed over. */
    waiting: isHandedAnew && changes.length === 0 ? stepsOf(correction) : undefined,
    refund: correction
      ? ''
      : refundAdvice({ ...order, delivery_photo_url: order.invoice.delivery_photo_url }),
  }
}

/**
 * The field seller of a shop or, if that person has left or now works only at the till, the store's
 * owners.
 */
function serversOf(world: World, store_id: WireId, sellers: (string | undefined)[]) {
  const sellerId = sellers.find(
    (id) => id && hasSellerAccess(employmentOf(world, { id }, store_id)),
  )
  return sellerId ? [sellerId] : ownersOf(world, store_id)
}

/** The shop for which a field seller took down this order, or its correction. */
function shopOf(world: World, order: StoredOrder, next?: StoredOrder) {
  const shop = world.offlineClients.find(({ order_ids }) =>
    [order, next].some((one) => one && order_ids.includes(one.id)),
  )
  return {
    name: shop?.store_name,
    userId: shop && world.users.find(({ phone }) => phone === shop.phone)?.id,
    servers: shop ? serversOf(world, order.store_id, [shop.seller_id, order.seller_id]) : [],
  }
}

/**
 * Tells the buyer of a cancellation together with the order that follows, so that they don't order
 * elsewhere.
 */
function tellOfCancellation(backend: BackendCore, order: StoredOrder, by?: StoredUser): void {
  const { world } = backend
  const { customer_id, invoice_number, fires_paid } = order
  const { next, move, newDay, changes, waiting, refund } = whatFollows(world, order)
  const did = `${storeOf(order)} ${next ? 'corrigió' : 'canceló'}`
  const times = timesOf(world, order)
  const about = [
    `Pedido ${numberAndSum(order)}`,
    next && `Ahora es el ${numberAndSum(next)}`,
    newDay && `Ahora es para el ${newDay}`,
    // The page of a cancelled order no longer shows its times.
    !next && times.length > 0 && `Era para el ${times.map(storeMomentOf).join(' y el ')}`,
  ]
  const { slug: store_slug } = storeIn(world, order.store_id)
  const sayFor = next ? ifSoon(...times, ...timesOf(world, next)) : UNTIL_READ
  const metadata = { store_slug, invoice_number }
  // The link leads to the correction: the voided order's page says that nothing comes.
  const metadataOfNext = next && { store_slug, invoice_number: next.invoice_number }
  // Unread messages about the cancelled order end. Those about an appointment or departure that the
  // correction keeps stay.
  const isKept = next?.customer_id === customer_id && !move
  for (const message of world.inboxMessages) {
    const { metadata: to, message_type, waiting: id } = message
    if (to?.store_slug !== store_slug || to.invoice_number !== invoice_number) continue
    if (isKept && message_type === 'reserva_cambiada') {
      message.metadata = { ...to, invoice_number: next.invoice_number }
      message.waiting = id?.replace(order.id, next.id)
    } else markRead(backend, [message])
  }
  noteSettled(backend, stepsOf(order))
  // The shop expects the goods, and has the message itself only if its phone belongs to an account.
  const shop = shopOf(world, order, next)
  for (const userId of shop.servers) {
    if (userId === by?.id) continue
    deliver(backend, userId, {
      title: `${did} el pedido de ${shop.name}`,
      content: about,
      category: 'commerce',
      message_type: 'pedido',
      metadata: metadataOfNext ?? metadata,
    })
  }
  // A sale by QR may have been paid by another person, who then reads of it, too.
  const payerId = fires_paid?.amount ? fires_paid.user_id : null
  for (const userId of new Set([customer_id, payerId, shop.userId])) {
    if (!userId) continue
    const isBuyer = userId === customer_id
    const isMoved = isBuyer && move
    const lines = [
      ...about,
      ...(isBuyer ? changes : []),
      userId === payerId && `Te devolvimos ${formatFires(fires_paid!.amount)}.`,
      isBuyer && refund,
    ]
    deliver(backend, userId, {
      title: isMoved || `${did} tu pedido ${numberOf(order)}`,
      content: lines,
      category: 'commerce',
      message_type: isMoved ? 'reserva_cambiada' : 'pedido',
      waiting: isMoved ? waiting : undefined,
      is_read: userId === by?.id,
      sayFor: isMoved || !next ? sayFor : undefined,
      // The correction's link goes only to its own buyer.
      metadata: (next?.customer_id === userId && metadataOfNext) || metadata,
    })
  }
}

/** Tells an order's buyer, who sees nothing of the store's counter, of a step that matters to them. */
export function tellBuyer(
  backend: BackendCore,
  order: StoredOrder,
  status: Step,
  /** The person who took the step. If that is the buyer or their field seller, the message comes read. */
  by?: StoredUser,
): void {
  if (status === 'cancelled') return tellOfCancellation(backend, order, by)
  const { world } = backend
  const { customer_id, invoice_number } = order
  const title = NEWS[status]?.(storeOf(order), numberOf(order))
  if (!title) return
  // Only the latest step stays unread: a day of errands brings forty.
  noteSettled(backend, stepsOf(order))
  const isAccepted = status === 'confirmed'
  for (const hour of isAccepted ? hoursAhead(world, order) : []) {
    // An unread reminder advises the buyer to ask whether the store is open. After the acceptance,
    // a new one takes its place.
    if (callsTo(world, reminderOf(hour)).length > 0) hour.told_at = 0
  }
  const shop = shopOf(world, order)
  const toldOfShop = NEWS_OF_SHOP[status]?.(storeOf(order))
  const buyerId = customer_id ?? (toldOfShop && shop.userId)
  const day = dueAt(order)
  const times = [
    day && `Para el ${storeMomentOf(day)}`,
    ...hoursInWords(world, order).map((time) => `Tu cita: ${time}`),
  ]
  const lines = [
    `Pedido ${numberAndSum(order)}`,
    status === 'put_back' && 'Te avisamos cuando lo esté.',
    ...(isAccepted || status === 'pending' ? times : []),
    status === 'pending' && 'Pregúntale en su chat (🏬) antes de contar con él.',
  ]
  const news = {
    title,
    content: lines,
    category: 'commerce',
    message_type: 'pedido',
    waiting: stepsOf(order),
  }
  const { slug: store_slug } = storeIn(world, order.store_id)
  if (buyerId) {
    deliver(backend, buyerId, {
      ...news,
      is_read: buyerId === by?.id,
      // The buyer needn't act when a driver brings the order.
      sayFor: status === 'ready' && order.type === 'delivery' ? undefined : SAY_FOR[status],
      metadata: {
        store_slug,
        invoice_number,
        type: status === 'delivered_pending' ? AWAITED : undefined,
      },
    })
  }
  for (const userId of toldOfShop ? shop.servers : []) {
    if (userId === by?.id) continue
    const metadata = { url: paths.invoice(store_slug, invoice_number) }
    deliver(backend, userId, { ...news, title: `${toldOfShop} de ${shop.name}`, metadata })
  }
}
