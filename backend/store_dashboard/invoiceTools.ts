import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { toNumber } from '@/core/numbers'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { restOf } from '@/store/orders/orderMoney'
import type { CreditNoteAnswer, InvoiceEdit, OrderPayment } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { sourceOf } from '@/store/orders/paymentIn'
import { hasDocumentsManage } from '@/store/people/staffRights'
import type { Backend, Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredUser, World } from '../server/world.ts'
import { announce } from '../store/announce.ts'
import { countedAs, passesMoneyOn } from '../store/corrections.ts'
import {
  changeForEntered,
  checkChangeDue,
  duesAtTheDoor,
  hasMoney,
  isCovered,
  takeBackPaid,
} from '../store/orderPayment.ts'
import { receiveMoney } from '../store/receiveMoney.ts'
import { orderIn, ordersOf, toListed } from '../store/sales.ts'
import type { StoredOrder } from '../store/storedOrder.ts'
import { tellBuyer } from '../store/tellBuyer.ts'
import { undoSale } from '../store/undoSale.ts'
import { tellOfNewPlace } from '../storefront/tellAttendants.ts'
import { hasArrived } from '../transport/state.ts'
import { tellOfPayment } from '../transport/tellOfTrips.ts'
import { redirect } from '../transport/trips.ts'
import { ratesFor } from '../wallet/rates.ts'
import { enterPayment, notePart } from './enterPayment.ts'

const AMOUNTS = ['bs', ...PAYMENT_METHODS.map(({ id }) => id)] as const

/**
 * Refuses an edit of amounts that have changed since the form was opened: it would overwrite a
 * payment that somebody else has entered, or taken with the goods.
 */
function checkSeen(
  { payment_method: now, payment_status }: StoredOrder,
  { payment_method, payment_seen }: InvoiceEdit,
) {
  if (!payment_seen) return
  const isPaidSince = payment_status === 'paid' && payment_seen.payment_status !== 'paid'
  const [typed, seen] = [payment_method, payment_seen.payment_method] as Partial<OrderPayment>[]
  const isLost = (id: (typeof AMOUNTS)[number]) =>
    toNumber(now[id]) !== toNumber(typed?.[id]) &&
    (isPaidSince || toNumber(now[id]) !== toNumber(seen?.[id]))
  if (AMOUNTS.some(isLost)) {
    refuse(
      409,
      'Otra persona anotó un pago mientras tanto. Ya lo ves: suma el tuyo y guarda otra vez.',
    )
  }
}

/**
 * Refuses money for an order that is cancelled, or whose payments count in its correction: it would
 * be lost.
 */
function checkCounts(world: World, order: StoredOrder, { payment_method: typed }: InvoiceEdit) {
  const isMore = AMOUNTS.some(
    (id) => toNumber((typed as Partial<OrderPayment>)[id]) > toNumber(order.payment_method[id]),
  )
  if (!isMore) return
  if (passesMoneyOn(world, order)) {
    const next = `la #${countedAs(world, order)}`
    refuse(
      409,
      `Lo que pagó cuenta ahora en ${next}, que corrige esta: anota allí el pago. Si sobra ${next}, anúlala primero.`,
    )
  }
  if (isCancelled(order.status) && order.payment_status !== 'paid') {
    refuse(409, 'Este pedido está cancelado: devuelve el pago, o cóbralo en una venta nueva.')
  }
}

/** Whether the driver still collects the payment, so that changed amounts are only announced. */
const isCollectedAtTheDoor = (world: World, order: StoredOrder): boolean =>
  order.type === 'delivery' && !hasArrived(world, order) && duesAtTheDoor(order).length > 0

/**
 * Whether the driver has to collect cash after all because a transfer never came. Money at the till
 * was seen.
 */
const isLeftToDriver = (world: World, order: StoredOrder): boolean =>
  order.type === 'delivery' &&
  sourceOf(order) === 'storefront' &&
  !hasArrived(world, order) &&
  !hasMoney(order, 'ready')

/** Applies the amounts that staff have entered: unlike the buyer's own, they have been paid. */
function takeEntered(
  backend: Backend,
  order: StoredOrder,
  changed: StoredOrder,
  actor: StoredUser,
): void {
  const { world } = backend
  const { paid_at } = order
  // Once a part was paid, amounts that complete it count as paid too, and the driver doesn't collect them.
  const left = restOf(order)
  const isInParts = left > 0 && left < order.total_usdt
  const wasPaidAhead = hasMoney(order, 'ready')
  Object.assign(changed, enterPayment(order, changed.payment_method, ratesFor(world).bs))
  Object.assign(changed, changeForEntered(changed))
  const isEnough = !isCancelled(order.status) && isCovered(changed)
  if (isEnough) checkChangeDue(world, changed)
  Object.assign(order, changed)
  if (!isEnough || (wasPaidAhead && isLeftToDriver(world, order))) takeBackPaid(world, order)
  else if (isInParts || !isCollectedAtTheDoor(world, order)) receiveMoney(backend, order)
  if (order.payment_status === 'unpaid') notePart(order, paid_at)
  tellOfPayment(backend, order, actor)
}

/** Changes where the goods go: to a table, or to an address. */
function changePlace(
  backend: Backend,
  order: StoredOrder,
  { table_number, delivery_info }: InvoiceEdit,
  actor: StoredUser,
): void {
  const isSame = delivery_info?.address === order.invoice.delivery_info?.address
  Object.assign(order.invoice, {
    table_number,
    // A new address drops the old one's map link and position, which would mislead the driver.
    delivery_info: isSame ? delivery_info : { ...delivery_info, link: null, coords: null },
  })
  if (isSame || !delivery_info?.address) return
  redirect(backend, order, actor)
  tellOfNewPlace(backend, order, actor)
}

/** Changes to a sale after it was made: edits and voids, with a log of both. */
export const invoiceTools: Family = {
  routes(router, backend) {
    const { world } = backend

    /** Changes an invoice that isn't void, and logs who did it. */
    function correct(
      req: Request,
      action: string,
      change: (order: StoredOrder, actor: StoredUser) => void,
    ) {
      const order = orderIn(world, req.params.id)
      const actor = backend.staffOf(req, order.store_id, hasDocumentsManage)
      if (order.status === 'void') return refuse(409, 'Esta factura ya fue anulada')
      change(order, actor)
      const entry = {
        id: randomUUID(),
        action,
        actor_user_id: actor.id,
        actor_username: actor.username,
        actor_display_name: actor.display_name,
        reason: req.body.reason,
        created_at: new Date().toISOString(),
      }
      order.audit = [entry, ...(order.audit ?? [])]
      announce(backend, 'store:order-updated', order)
      return order
    }

    router.post('/store/order/:id/credit-note', (req, res) => {
      if (!req.body.reason) return refuse(400, 'Debes indicar un motivo')
      const { credit_note_number } = correct(req, 'void', (order, actor) => {
        const isNews = !isCancelled(order.status)
        // Comes first, as it may refuse.
        undoSale(backend, order, actor)
        order.status = 'void'
        if (isNews) tellBuyer(backend, order, 'cancelled', actor)
        const issued = ordersOf(world, order.store_id).filter((one) => one.credit_note_number)
        order.credit_note_number = issued.length + 1
      })
      res.json({ credit_note: { credit_note_number } } satisfies CreditNoteAnswer)
    })

    router.patch('/store/order/:id/invoice', (req, res) => {
      const edit = req.body as InvoiceEdit
      const edited = correct(req, 'edit', (order, actor) => {
        checkSeen(order, edit)
        checkCounts(world, order, edit)
        const { notes, customer_id, payment_method } = edit
        const changed = Object.assign({ ...order }, { notes, customer_id, payment_method })
        if (customer_id !== order.customer_id) changed.guest_id = undefined
        const isEntered = AMOUNTS.some(
          (id) => toNumber(changed.payment_method[id]) !== toNumber(order.payment_method[id]),
        )
        if (isEntered) takeEntered(backend, order, changed, actor)
        else Object.assign(order, changed)
        changePlace(backend, order, edit, actor)
      })
      res.json({ order: toListed(world, edited) })
    })

    router.get('/store/order/:id/audit', (req, res) => {
      const order = orderIn(world, req.params.id)
      backend.staffOf(req, order.store_id)
      res.json({ logs: order.audit ?? [] })
    })
  },
}
