import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { formatInvoiceNumber } from '@/core/format'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import { useReconnection } from '@/core/net/socket'
import { positive } from '@/core/numbers'
import { onceShown } from '@/core/screens/onceShown'
import { lastingDraft } from '@/core/session/lastingDraft'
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

/** By then its customer has paid otherwise, or gone. */
const WAITS_MS = 30 * 60_000
const waitingAt = (storeId: WireId) =>
  lastingDraft<PosPendingQrPayment>(`qr-sale:${storeId}`, WAITS_MS)

const numberOf = ({ invoiceNumber }: PosPendingQrPayment) =>
  invoiceNumber && `#${formatInvoiceNumber(invoiceNumber)}`

const cancelledToast = (orderId: WireId | undefined) => `qr-cancelled:${orderId}`

export type QrPayment = ReturnType<typeof useQrPayment>

/** The one sale that waits for its customer to pay by QR, also when the phone has forgotten the till. */
export function useQrPayment(storeId: WireId) {
  const [left] = useState(() => waitingAt(storeId).read())
  const [started, setStarted] = useState(left)
  const [paidOrderId, setPaidOrderId] = useState<WireId>()
  const sessionId = started?.qrSessionId
  useUnseen(storeId)

  // The event may get lost, so the session is asked as well.
  const session = useQuery({
    queryKey: [...SESSIONS, sessionId],
    enabled: ({ state }) =>
      Boolean(sessionId) && !sameId(paidOrderId, started?.orderId) && state.data !== true,
    refetchInterval: pollEvery(10_000),
    queryFn: async ({ signal }): Promise<boolean> => {
      const now = await http.get<QrPaymentSession | undefined>(
        apiPath`/api/store/order/qr/${sessionId!}`,
        { signal },
      )
      return now?.payment_status === 'paid'
    },
  })
  const isPaid = started !== null && (session.data === true || sameId(paidOrderId, started.orderId))
  const waiting = isPaid ? null : started
  /** The next customer pays by QR, too, while these still look for their phone. */
  const besides = useRef<PosPendingQrPayment[]>([])
  useEffect(() => {
    // Its time goes on.
    if (waiting && waiting === left) return
    const keep = () => waitingAt(storeId).write(waiting)
    // What was said in the dark is said again if the page is gone by then.
    return waiting ? keep() : onceShown(keep)
  }, [storeId, waiting, left])

  const endCancelled = (payment: PosPendingQrPayment) => {
    const { orderId } = payment
    setStarted((now) => (now?.orderId === orderId ? null : now))
    // Its panel goes as it does once it is paid: who missed this would hand over the goods. The next
    // customer's may stand there by the time it is read.
    const order = ['orden', numberOf(payment)].filter(Boolean).join(' ')
    const text = `La ${order} del pago QR fue anulada: ya no se puede pagar`
    sayUntilSeen(storeId, cancelledToast(orderId), text)
  }
  /** Its session doesn't tell that it was voided while the line was dead, and could even be extended. */
  const lookWhetherCancelled = async (payment: PosPendingQrPayment) => {
    if (await readIfCancelled(storeId, payment.invoiceNumber)) endCancelled(payment)
  }
  const lookOnce = useEffectEvent(() => void (waiting && lookWhetherCancelled(waiting)))
  // oxlint-disable-next-line react/set-state-in-effect -- once that has been read
  useEffect(() => lookOnce(), [])
  useReconnection(() => {
    if (!waiting) return
    if (waiting.qrSessionId) void session.refetch()
    void lookWhetherCancelled(waiting)
  })
  useStoreOrderEvents(storeId, ({ kind, orderId, changes }) => {
    const payment = [waiting, ...besides.current].find((one) => sameId(one?.orderId, orderId))
    if (payment && isCancelled(changes.status)) endCancelled(payment)
    if (!payment || kind !== 'paid') return
    if (payment === waiting) setPaidOrderId(orderId)
    else toast.success(doneWith('Pago QR confirmado', numberOf(payment)))
  })
  // The next customer may stand there by then, and hasn't paid.
  const sayPaid = useEffectEvent(() =>
    toast.success(
      doneWith('Pago QR confirmado para la orden actual', started && numberOf(started)),
    ),
  )
  useEffect(() => {
    if (isPaid) sayPaid()
  }, [isPaid])

  const keep = (next: PosPendingQrPayment) =>
    setStarted((now) => (now?.orderId === next.orderId ? next : now))
  const starting = useWrite({
    send: (payment: PosPendingQrPayment) => startSession(payment),
    rowOf: ({ orderId }) => orderId,
    refreshes: readsOfOrders(storeId),
    success: ({ fires }) => `Orden lista para pago QR: ${fires} Fires`,
    failure: null,
    onSuccess: keep,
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
    onSuccess: keep,
  })

  return {
    waiting,
    start({ id, invoice_number }: Partial<Order>, fires: number) {
      if (!id) return void toast.error('Orden creada pero sin ID válido para pago QR')
      const payment = { orderId: id, invoiceNumber: invoice_number, fires }
      if (waiting) besides.current.push(waiting)
      // Also without a session yet: should its call fail, the panel offers it again.
      setStarted(payment)
      void starting.run(payment)
    },
    /** Whoever cancels its order at this till needn't be told, whether the event came before or not. */
    cancelledHere(orderId: WireId) {
      setStarted((now) => (sameId(now?.orderId, orderId) ? null : now))
      besides.current = besides.current.filter((one) => !sameId(one.orderId, orderId))
      unsay(storeId, cancelledToast(orderId))
    },
    createLink: () => void (waiting && starting.run(waiting)),
    isCreatingLink: waiting !== null && starting.isRunningFor(waiting.orderId),
    extendQrSession: () => void (waiting && extending.run(waiting)),
    isExtending: extending.isRunning,
  }
}
