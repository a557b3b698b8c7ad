import { queryOptions, useQueries } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { callFromHidden } from '@/core/device/callFromHidden'
import { formatInvoiceNumber } from '@/core/format'
import { rowsOf, asNumber, record, asText } from '@/core/kept'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { readAgain, sharedKey } from '@/core/net/queryClient'
import { useReconnection } from '@/core/net/socket'
import { positive } from '@/core/numbers'
import { onceShown } from '@/core/screens/onceShown'
import { tabUserId } from '@/core/session/storedSession'
import { timedDraft } from '@/core/session/timedDraft'
import { sameId, type WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { useWrite } from '@/core/writes/useWrite'
import { useStoreOrderEvents } from '@/store/orders/liveOrders'
import { readIfCancelled, readsOfOrders } from '@/store/orders/orderQueries'
import type { Order, QrPaymentSession } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { toast } from '@/ui/overlays/toast'
import { sayUntilSeen, unsay, useUnseen } from '../sale/untilSeen'

export interface PosPendingQrPayment {
  orderId: string
  invoiceNumber?: number | null
  fires: number
  qrSessionId?: string
  expiresAt?: string
}

const SESSIONS = sharedKey('pos-qr-session')
const EXTENSION_SECONDS = 300

async function startSession(
  payment: PosPendingQrPayment,
  expires_in_seconds?: number,
): Promise<PosPendingQrPayment> {
  const session = await http.post<Partial<QrPaymentSession> | undefined>(
    '/api/store/order/qr/start',
    {
      order_id: payment.orderId,
      total_fires: payment.fires,
      expires_in_seconds,
    },
  )
  return {
    ...payment,
    fires: positive(session?.total_fires) ?? payment.fires,
    qrSessionId: session?.qr_session_id ?? payment.qrSessionId,
    expiresAt: session?.qr_expires_at ?? payment.expiresAt,
  }
}

export const pendingPayment = record<PosPendingQrPayment>({ orderId: asText, fires: asNumber })

/** A sale waits this long for its payment by QR. After that its customer has paid otherwise, or left. */
const WAITS_MS = 30 * 60_000
const waitingAt = (storeId: WireId) =>
  timedDraft(
    `shop:qr-sale:${storeId}`,
    record({ payments: rowsOf(pendingPayment) }),
    WAITS_MS,
    'session',
  )

const numberOf = ({ invoiceNumber }: PosPendingQrPayment) =>
  invoiceNumber && `#${formatInvoiceNumber(invoiceNumber)}`

const cancelledToast = (orderId: WireId | undefined) => `qr-cancelled:${orderId}`

export type QrPayment = ReturnType<typeof useQrPayment>

const soon = pollEvery(10_000)

/** The sales that wait for their payment by QR, newest shown first. A reload keeps them. */
export function useQrPayment(storeId: WireId) {
  const [left] = useState(() => waitingAt(storeId).read()?.payments ?? [])
  const [open, setOpen] = useState(left)
  const waiting = open.at(-1)
  useUnseen(storeId)

  // Events may get lost, so the sessions are asked as well, until they have run out.
  const asked = open.filter(({ qrSessionId }) => qrSessionId)
  const sessions = useQueries({
    queries: asked.map(({ qrSessionId }) =>
      queryOptions({
        queryKey: [...SESSIONS, qrSessionId],
        queryFn: async ({ signal }) => {
          const now = await http.get<QrPaymentSession | undefined>(
            apiPath`/api/store/order/qr/${qrSessionId!}`,
            { signal },
          )
          if (now?.payment_status === 'paid') return 'paid'
          return now?.is_expired ? 'over' : 'open'
        },
        refetchInterval: ({ state }) => state.data !== 'over' && soon(),
      }),
    ),
  })
  const stateOf = (payment: PosPendingQrPayment) => sessions[asked.indexOf(payment)]?.data
  const paid = asked.find((payment) => stateOf(payment) === 'paid')
  useEffect(() => {
    // Sales from before a reload aren't written again: that would begin their half hour anew.
    if (open === left) return
    const keep = () => waitingAt(storeId).write(open.length > 0 ? { payments: open } : null)
    // The last one is deleted only once the page is in sight: if the phone drops a hidden page,
    // the outcome is said again.
    return open.length > 0 ? keep() : onceShown(keep)
  }, [storeId, open, left])

  /**
   * Removes an order, and older ones whose code has expired: their customers have paid otherwise, or left.
   */
  const end = (orderId: WireId) =>
    setOpen((now) =>
      now.filter(
        (one) => !sameId(one.orderId, orderId) && (one === now.at(-1) || stateOf(one) !== 'over'),
      ),
    )
  const endPaid = (payment: PosPendingQrPayment) => {
    end(payment.orderId)
    const which = payment === waiting ? ' para la orden actual' : ''
    // The toast names the order: the next customer may be there by now, and hasn't paid.
    const text = doneWith(`Pago QR confirmado${which}`, numberOf(payment))
    toast.success(text)
    // The cashier may still be in the chat where the payment's link was sent, while the customer
    // waits for the goods.
    callFromHidden(tabUserId(), text)
  }
  const endCancelled = (payment: PosPendingQrPayment) => {
    end(payment.orderId)
    // Stays until it is answered: the panel disappears just as after a payment, but the goods
    // must stay here. It names the order, as the next customer may be there by now.
    const order = ['orden', numberOf(payment)].filter(Boolean).join(' ')
    const text = `La ${order} del pago QR fue anulada: ya no se puede pagar`
    sayUntilSeen(storeId, cancelledToast(payment.orderId), text)
  }
  /**
   * Asks the orders themselves: a session doesn't tell that its order was voided while the
   * connection was lost, and could even be extended.
   */
  const lookWhetherCancelled = () =>
    open.forEach(async (payment) => {
      if (await readIfCancelled(storeId, payment.invoiceNumber)) endCancelled(payment)
    })
  const lookOnce = useEffectEvent(lookWhetherCancelled)
  // oxlint-disable-next-line react/set-state-in-effect -- the state follows an answer
  useEffect(() => lookOnce(), [])
  useReconnection(() => {
    readAgain([SESSIONS])
    lookWhetherCancelled()
  })
  useStoreOrderEvents(storeId, ({ kind, orderId, changes }) => {
    const payment = open.find((one) => sameId(one.orderId, orderId))
    if (payment && kind === 'paid') endPaid(payment)
    else if (payment && isCancelled(changes.status)) endCancelled(payment)
  })
  const paidOrderId = paid?.orderId
  const endRead = useEffectEvent(() => endPaid(paid!))
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- the state follows an answer
    if (paidOrderId) endRead()
  }, [paidOrderId])

  const replace = (next: PosPendingQrPayment) =>
    setOpen((now) => now.map((one) => (one.orderId === next.orderId ? next : one)))
  const starting = useWrite({
    send: (payment: PosPendingQrPayment) => startSession(payment),
    rowOf: ({ orderId }) => orderId,
    refreshes: readsOfOrders(storeId),
    success: ({ fires }) => `Orden lista para pago QR: ${fires} Fires`,
    failure: null,
    onSuccess: replace,
    onFailure: (error) => {
      logFailure('Error al crear la sesión de pago QR', error)
      toast.error('Orden creada, pero falló la creación de la sesión de pago QR')
    },
  })
  const extending = useWrite({
    send: (payment: PosPendingQrPayment) => startSession(payment, EXTENSION_SECONDS),
    refreshes: [SESSIONS],
    success: 'Sesión de pago QR extendida por 5 minutos',
    failure: 'No se pudo extender la sesión de pago QR',
    onSuccess: replace,
  })

  return {
    waiting,
    start({ id, invoice_number }: Partial<Order>, fires: number) {
      if (!id) return void toast.error('Orden creada pero sin ID válido para pago QR')
      const payment = { orderId: id, invoiceNumber: invoice_number, fires }
      // Listed before it has a session: if that call fails, the panel offers to try again.
      setOpen((now) => [...now.filter(({ orderId }) => orderId !== id), payment])
      void starting.run(payment)
    },
    /** For an order that is cancelled at this till: its cancellation isn't announced here, or no longer. */
    cancelledHere(orderId: WireId) {
      end(orderId)
      unsay(storeId, cancelledToast(orderId))
    },
    createLink: () => void (waiting && starting.run(waiting)),
    isCreatingLink: waiting !== undefined && starting.isRunningFor(waiting.orderId),
    extendQrSession: () => void (waiting && extending.run(waiting)),
    isExtending: extending.isRunning,
  }
}
