import { formatFires, formatInvoiceNumber, formatUsd } from '@/core/format'
import type { InboxMessage } from '@/shell/records'
import type { OrderStatus } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { refundAdvice } from '@/store/orders/refunds'
import { hourWith } from '@/store/orders/schedule'
import { hasSellerAccess } from '@/store/people/staffRights'
import type { BackendCore } from '../server/backend.ts'
import { laterOf, storeInstantOf, storeMomentOf } from '../server/storeDays.ts'
import { employmentOf, ownersOf, storeIn } from '../server/stores.ts'
import type { StoredUser, World } from '../server/world.ts'
import { callsTo, deliver, noteSettled } from '../shell/inbox.ts'
import { reminderOf, staffNameOf } from '../storefront/appointments.ts'
import { correctedIn, correctionOf } from '../transport/corrections.ts'
import { type StoredOrder, stepsOf } from './storedOrder.ts'

/** Of the order, and of the delivery that brings it. */
type Step = OrderStatus | 'put_back' | 'picked_up' | 'delivered_pending'

const NEWS: Partial<Record<Step, (store: string) => string>> = {
  confirmed: (store) => `${store} aceptó tu pedido`,
  ready: (store) => `Tu pedido de ${store} está listo`,
  put_back: (store) => `Tu pedido de ${store} aún no está listo`,
  picked_up: (store) => `Tu pedido de ${store} va en camino`,
  delivered_pending: (store) => `Tu pedido de ${store} llegó`,
  cancelled: (store) => `${store} canceló tu pedido`,
}

/** The shop for which a field seller took an order down, or the one that it corrects. */
const fieldClientOf = ({ offlineClients }: World, orders: readonly (StoredOrder | undefined)[]) =>
  offlineClients.find(({ order_ids }) => orders.some((one) => one && order_ids.includes(one.id)))

/** Whoever ordered from home sees nothing of the counter: what matters there reaches their inbox. */
export function tellBuyer(
  backend: BackendCore,
  order: StoredOrder,
  status: Step,
  /** Who does it for a shop that they serve knows, and so does who has ordered from their own store. */
  by?: StoredUser,
): void {
  const { customer_id, invoice, invoice_number, total_usdt, fires_paid } = order
  const dayOf = (one?: StoredOrder) => storeInstantOf(one?.scheduled_order?.scheduled_for)
  const scheduledFor = dayOf(order)
  const store = invoice.store_name ?? 'La tienda'
  const isOff = status === 'cancelled'
  // Who only read "canceló" would order elsewhere, while the corrected order is on its way.
  const correction = isOff ? correctionOf(backend.world, order) : undefined
  const before = isOff ? correctedIn(backend.world, order) : undefined
  // Where the correction itself was the mistake, their first order comes as it was.
  const isKept = before?.customer_id === customer_id && !isCancelled(before?.status)
  const next = correction ?? (isKept ? before : undefined)
  const nextFor = dayOf(next)
  const title = next ? `${store} corrigió tu pedido` : NEWS[status]?.(store)
  if (!title) return
  const ahead = ({ id }: StoredOrder) =>
    backend.world.appointments.filter(
      ({ order_id, start_at }) => order_id === id && Date.parse(start_at) > Date.now(),
    )
  const hoursOf = (one: StoredOrder) =>
    ahead(one).map(({ start_at, staff_id }) =>
      hourWith(storeMomentOf(start_at), staffNameOf(backend.world, order.store_id, staff_id)),
    )
  // One that a correction keeps isn't news, unless somebody else gives it: they may want no other.
  const [lost, gained] = [hoursOf(order), next ? hoursOf(next) : []]
  const gone = lost.filter((time) => !gained.includes(time))
  const come = gained.filter((time) => !lost.includes(time))
  const changes = [
    ...gone.map((time) => `Ya no tienes la cita del ${time}`),
    ...come.map((time) => `Ahora tienes la cita del ${time}`),
  ]
  const newDay = nextFor && nextFor !== scheduledFor ? storeMomentOf(nextFor) : ''
  // Else they wait at home for what lies at the store, or set out for what is on its way to them.
  const isBrought = correction?.type === 'delivery'
  const isHandedAnew =
    correction && !order.had_arrived && !newDay && isBrought !== (order.type === 'delivery')
  /** Who is elsewhere reads the title alone, and may have several. */
  const titleOfMove = (): string => {
    if (come.length > 0) return `${store} cambió tu cita: ${come.join(' y ')}`
    if (gone.length > 0) return `${store} quitó tu cita del ${gone.join(' y ')}`
    if (isHandedAnew) {
      const number = formatInvoiceNumber(correction.invoice_number)
      return `${store} ${isBrought ? 'ahora' : 'ya no'} te lleva el pedido #${number}`
    }
    return newDay && `${store} cambió el día de tu pedido: ${newDay}`
  }
  const move = next && titleOfMove()
  // Of a sale by QR, somebody else may have paid.
  const payerId = isOff && fires_paid?.amount ? fires_paid.user_id : null
  const about = [
    `Pedido #${formatInvoiceNumber(invoice_number)} · ${formatUsd(total_usdt)}`,
    next &&
      `Ahora es el #${formatInvoiceNumber(next.invoice_number)} · ${formatUsd(next.total_usdt)}`,
    newDay && `Ahora es para el ${newDay}`,
  ]
  const { slug: store_slug } = storeIn(backend.world, order.store_id)
  const timesOf = (one: StoredOrder): string[] => {
    const starts = ahead(one).map(({ start_at }) => start_at)
    const departures = one.items.map(({ travel_booking }) =>
      storeInstantOf(travel_booking?.metadata.departure_at),
    )
    const times = [dayOf(one), ...starts, ...departures].filter((time) => time !== undefined)
    return [...new Set(times)].toSorted()
  }
  const times = timesOf(order)
  const due = times.at(-1)
  const metadata = {
    store_slug,
    invoice_number,
    ...(isOff && {
      type: 'order_cancelled',
      scheduled_at: due,
      // Who reads of one alone comes to the other.
      hours: times.length > 1 ? times : undefined,
    }),
    // Who ate it there needs no word of it hours later.
    ...(status === 'ready' && order.type === 'pickup' && { type: 'order_ready' }),
    ...(status === 'put_back' && { type: 'order_not_ready' }),
    ...(status === 'delivered_pending' && { type: 'order_arrived' }),
  }
  // The one that was voided would tell them that nothing comes.
  const metadataOfNext = next && {
    store_slug,
    invoice_number: next.invoice_number,
    scheduled_at: move ? laterOf(due, timesOf(next).at(-1)) : undefined,
  }
  // What they haven't read yet of it is over.
  const isOfThis = ({ metadata: to }: InboxMessage) =>
    to?.store_slug === store_slug && to.invoice_number === invoice_number
  if (isOff) {
    for (const message of backend.world.inboxMessages.filter(isOfThis)) message.is_read = true
  }
  // Their shop expects the goods, and reads of it itself only where its phone has an account.
  const shop = isOff ? fieldClientOf(backend.world, [order, next]) : undefined
  const shopId = shop && backend.world.users.find(({ phone }) => phone === shop.phone)?.id
  // Who has left the store, or sells at its till alone, has left the shop to its owners.
  const sellerId = [shop?.seller_id, order.seller_id].find(
    (id) => id && hasSellerAccess(employmentOf(backend.world, { id }, order.store_id)),
  )
  const servers = sellerId ? [sellerId] : ownersOf(backend.world, order.store_id)
  // Of a day's errands, forty lines would be unread.
  noteSettled(backend.world, stepsOf(order))
  const isAccepted = status === 'confirmed'
  for (const hour of isAccepted ? ahead(order) : []) {
    // Their unread reminder has them ask whether the store is there at all: a new one takes its place.
    if (callsTo(backend.world, reminderOf(hour)).length > 0) hour.told_at = 0
  }
  const waiting = isOff ? undefined : stepsOf(order)
  // Once it is handed over, nobody has to know how it comes.
  const waitingForNext = isHandedAnew && changes.length === 0 ? stepsOf(correction) : undefined
  if (shop) {
    const news = {
      title: title.replace('tu pedido', `el pedido de ${shop.store_name}`),
      content: about.filter(Boolean).join('\n'),
      category: 'commerce',
      message_type: 'pedido',
      waiting,
      metadata: metadataOfNext ?? metadata,
    }
    for (const userId of servers) if (userId !== by?.id) deliver(backend, userId, news)
  }
  for (const userId of new Set([customer_id, payerId, shopId])) {
    if (!userId) continue
    const lines = [
      ...about,
      status === 'put_back' && 'Te avisamos cuando lo esté.',
      isAccepted && scheduledFor && `Para el ${storeMomentOf(scheduledFor)}`,
      ...(isAccepted && userId === customer_id ? lost.map((time) => `Tu cita: ${time}`) : []),
      ...(isOff && userId === customer_id ? changes : []),
      userId === payerId && `Te devolvimos ${formatFires(fires_paid!.amount)}.`,
      isOff &&
        !correction &&
        userId === customer_id &&
        refundAdvice({ ...order, delivery_photo_url: invoice.delivery_photo_url }),
    ]
    const isMoved = move && userId === customer_id
    deliver(backend, userId, {
      title: isMoved ? move : title,
      content: lines.filter(Boolean).join('\n'),
      category: 'commerce',
      message_type: isMoved ? 'reserva_cambiada' : 'pedido',
      waiting: isMoved ? waitingForNext : waiting,
      is_read: userId === by?.id,
      // Another buyer's is theirs alone.
      metadata: (next?.customer_id === userId && metadataOfNext) || metadata,
    })
  }
}
