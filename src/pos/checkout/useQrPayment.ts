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
import { lastingDraft } from '@/core/session/lastingDraft'
import { tabUserId } from '@/core/session/storedSession'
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

const pendingPayment = record<PosPendingQrPayment>({ orderId: asText, fires: asNumber })

/** By then its customer has paid otherwise, or gone. */
const WAITS_MS = 30 * 60_000
const waitingAt = (storeId: WireId) =>
  lastingDraft(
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

/**
 * The sale that waits for its customer to pay by QR, also when the phone has forgotten the till. While one
 * still looks for their phone the next may pay so, too: theirs is shown first, and the other one's after it.
 */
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
    // Its time goes on.
    if (open === left) return
    const keep = () => waitingAt(storeId).write(open.length > 0 ? { payments: open } : null)
    // What was said in the dark is said again if the page is gone by then.
    return open.length > 0 ? keep() : onceShown(keep)
  }, [storeId, open, left])

  /** Whose code has run out meanwhile has paid otherwise, or gone. */
  const end = (orderId: WireId) =>
    setOpen((now) =>
      now.filter(
        (one) => !sameId(one.orderId, orderId) && (one === now.at(-1) || stateOf(one) !== 'over'),
      ),
    )
  const endPaid = (payment: PosPendingQrPayment) => {
    end(payment.orderId)
    const which = payment === waiting ? ' para la orden actual' : ''
    // The next customer may stand there by then, and hasn't paid.
    const text = doneWith(`Pago QR confirmado${which}`, numberOf(payment))
    toast.success(text)
    // Whoever has sent its link waits in that chat, and the goods with them.
    callFromHidden(tabUserId(), text)
  }
  const endCancelled = (payment: PosPendingQrPayment) => {
    end(payment.orderId)
    // Its panel goes as it does once it is paid: who missed this would hand over the goods. The next
    // customer's may stand there by the time it is read.
    const order = ['orden', numberOf(payment)].filter(Boolean).join(' ')
    const text = `La ${order} del pago QR fue anulada: ya no se puede pagar`
    sayUntilSeen(storeId, cancelledToast(payment.orderId), text)
  }
  /** Its session doesn't tell that it was voided while the line was dead, and could even be extended. */
  const lookWhetherCancelled = () =>
    open.forEach(async (payment) => {
      if (await readIfCancelled(storeId, payment.invoiceNumber)) endCancelled(payment)
    })
  const lookOnce = useEffectEvent(lookWhetherCancelled)
  // oxlint-disable-next-line react/set-state-in-effect -- once that has been read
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
    // oxlint-disable-next-line react/set-state-in-effect -- its answer tells it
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
      // Also without a session yet: should its call fail, the panel offers it again.
      setOpen((now) => [...now.filter(({ orderId }) => orderId !== id), payment])
      void starting.run(payment)
    },
    /** Whoever cancels its order at this till needn't be told, whether the event came before or not. */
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
