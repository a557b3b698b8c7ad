import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import { useReconnection } from '@/core/net/socket'
import { positive } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { useStoreOrderEvents } from '@/store/orders/liveOrders'
import { readsOfOrders } from '@/store/orders/orderQueries'
import type { QrPaymentSession } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { toast, UNTIL_SEEN } from '@/ui/overlays/toast'

export interface PosPendingQrPayment {
  orderId: string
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
    orderId: payment.orderId,
    fires: positive(session?.total_fires) ?? payment.fires,
    qrSessionId: session?.qr_session_id ?? payment.qrSessionId,
    expiresAt: session?.qr_expires_at ?? payment.expiresAt,
  }
}

const cancelledToast = (orderId: WireId | undefined) => `qr-cancelled:${orderId}`

export type QrPayment = ReturnType<typeof useQrPayment>

/** The one sale that waits for its customer to pay by QR. */
export function useQrPayment(storeId: WireId) {
  const [started, setStarted] = useState<PosPendingQrPayment | null>(null)
  const [paidOrderId, setPaidOrderId] = useState<WireId>()
  const sessionId = started?.qrSessionId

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

  useReconnection(() => waiting?.qrSessionId && void session.refetch())
  useStoreOrderEvents(storeId, ({ kind, orderId, changes }) => {
    if (!sameId(orderId, waiting?.orderId)) return
    if (kind === 'paid') setPaidOrderId(orderId)
    else if (isCancelled(changes.status)) {
      setStarted(null)
      // Its panel goes as it does once it is paid: who missed this would hand over the goods.
      toast.error('La orden del pago QR fue anulada: ya no se puede pagar', {
        id: cancelledToast(orderId),
        ...UNTIL_SEEN,
      })
    }
  })
  const sayPaid = useEffectEvent(() => toast.success('Pago QR confirmado para la orden actual'))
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
    start(orderId: string | undefined, fires: number) {
      if (!orderId) return void toast.error('Orden creada pero sin ID válido para pago QR')
      const payment = { orderId, fires }
      // Also without a session yet: should its call fail, the panel offers it again.
      setStarted(payment)
      void starting.run(payment)
    },
    /** Whoever cancels its order at this till needn't be told, whether the event came before or not. */
    cancelledHere(orderId: WireId) {
      setStarted((now) => (sameId(now?.orderId, orderId) ? null : now))
      toast.dismiss(cancelledToast(orderId))
    },
    createLink: () => void (waiting && starting.run(waiting)),
    isCreatingLink: waiting !== null && starting.isRunningFor(waiting.orderId),
    extendQrSession: () => void (waiting && extending.run(waiting)),
    isExtending: extending.isRunning,
  }
}
