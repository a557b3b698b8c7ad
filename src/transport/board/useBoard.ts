import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { useLocation, useNavigate, useSearchParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { untilItComes } from '@/core/net/polling'
import { appQueryClient, readAgain } from '@/core/net/queryClient'
import { createRefresher } from '@/core/net/refresher'
import { useSocketEvent } from '@/core/net/socket'
import { useDialogPile } from '@/core/screens/dialogPile'
import { useAuth } from '@/core/session/session'
import { doneWith } from '@/core/writes/doneWith'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import { isForLater } from '../activeRide'
import { isDriver } from '../drivers'
import { locationLabel } from '../locations'
import { transportOperations } from '../operations'
import { type TransportBoardTab, transportQueries } from '../queries'
import { REQUESTS } from '../readRequests'
import type { NewTransportRequestEvent, StoreDeliveryOrder, TransportRequest } from '../records'
import { requesterOf } from '../riders'
import { tellLateAcceptance } from '../trip/tellLateAcceptance'
import { type Step, useRequestSteps } from '../trip/useRequestSteps'
import type { CardAction } from './cardActions'
import { GONE, tellsGone } from './gone'
import { useDriverReports } from './useDriverReports'

const DONE: Partial<Record<Step, string>> = {
  arrive: 'Llegada a tienda registrada',
  pickup: 'Pedido recogido exitosamente',
  deliver: 'Solicitud marcada como entregada',
  confirm: 'Entrega confirmada. ¡Gracias!',
}

/** The words that tell a driver's deliveries apart in a message. Passengers need none for their own ride. */
function whatItConcerns(step: Step, request: TransportRequest) {
  const { kind, store_name, to_location } = request
  if (step === 'confirm') return []
  if (step === 'arrive') return [store_name]
  return [store_name, requesterOf(request), kind === 'delivery' && locationLabel(to_location)]
}

/** Reads the lists again, one read at a time: on a busy evening news come faster than the lists. */
const lists = createRefresher(() => {
  readAgain([REQUESTS])
  // Waits for the reads that were just begun.
  return appQueryClient.refetchQueries(
    { queryKey: REQUESTS, fetchStatus: 'fetching' },
    { cancelRefetch: false },
  )
})

/** Reads the lists again on news and after a lost connection. Nothing else polls here. */
function useBoardNews(isForDriver: boolean) {
  // The end of a trip has no event of its own, but comes with a message.
  useSocketEvent('notification', lists.soon)
  // Another driver took it, or it was cancelled: its button must disappear.
  useSocketEvent('transport:request_gone', lists.soon)
  useSocketEvent(
    'transport:new_request',
    (event?: NewTransportRequestEvent) => {
      lists.soon()
      if (!isForDriver) return
      const fare = event?.fare_usdt ?? null
      const news = `📦 Nuevo pedido de ${event?.store_name || 'Tienda'}`
      // One toast for all: at noon there are many, and the outcome of the driver's own presses
      // must not wait behind them.
      const id = 'transport:new_request'
      toast.success(fare === null ? news : `${news} ($${fare})`, { id, duration: 5000, icon: '🚗' })
    },
    [REQUESTS],
  )
}

/**
 * Opens the request that the address names, or says that it is gone, as a message about it may
 * be old. Returns a function that removes it from the address.
 */
function useLinkedRequest(
  list: { data?: TransportRequest[]; isPending: boolean },
  open: (request: TransportRequest) => void,
) {
  const navigate = useNavigate()
  const { key: visit } = useLocation()
  const id = useSearchParams()[0].get('requestId') ?? ''
  const listed = list.data?.find((request) => request.id === id)
  const { data: read, failureReason } = useQuery({
    ...transportQueries.request(id),
    enabled: id !== '' && !list.isPending && !listed,
  })
  const linked = listed ?? read
  const linkedId = linked?.id
  const show = useEffectEvent(() => linked && open(linked))
  // Opened at every visit: the notice that leads here may have closed this very request.
  useEffect(() => {
    if (linkedId) show()
  }, [linkedId, visit])
  const unlink = () => id && void navigate(paths.transport, { replace: true })

  const isGone = !linked && (read === null || tellsGone(failureReason))
  const sayGone = useEffectEvent(() => {
    toast(GONE)
    unlink()
  })
  useEffect(() => {
    if (isGone) sayGone()
  }, [isGone])
  return unlink
}

function useStoreOrderAcceptance(userId: string | undefined) {
  const findCarried = async (orderId: string) =>
    (await readNow(transportQueries.board('ambos'))).find(
      ({ order_id, driver_user_id, status }) =>
        order_id === orderId && driver_user_id === userId && status === 'accepted',
    )
  return useWrite({
    rowOf: ({ id }) => id,
    send: ({ id }: StoreDeliveryOrder) =>
      orFoundInPlace(transportOperations.acceptStoreOrder(id), () => findCarried(id)),
    refreshes: [REQUESTS],
    success: (_, { store_name, code }) =>
      doneWith(
        'Pedido aceptado exitosamente. Recibirás detalles en tu buzón.',
        store_name,
        code && `#${code}`,
      ),
    failure: 'Error al aceptar pedido',
    onSuccess: (_, { id }) => {
      // The order leaves the list at once: its card must not offer the same again.
      appQueryClient.setQueryData(transportQueries.storeOrders.queryKey, (orders) =>
        orders?.filter((one) => one.id !== id),
      )
    },
    onFailure: (error, { id }) => tellLateAcceptance(error, () => findCarried(id)),
  })
}

/** What the board reads, and what can be done on it. */
export function useBoard(tab: TransportBoardTab) {
  const { user } = useAuth()
  const viewer = { id: user?.id, isDriver: isDriver(user) }
  const requests = useQuery({
    ...transportQueries.board(tab),
    // A failed read is repeated until it works: somebody may be waiting for a driver.
    refetchInterval: untilItComes,
  })
  const orders = useQuery({
    ...transportQueries.storeOrders,
    // Always read anew: the lobby reads them, too, and its list may be old.
    staleTime: 0,
    refetchInterval: untilItComes,
    enabled: tab !== 'personas',
  })
  const reports = useDriverReports(user?.id)
  useBoardNews(viewer.isDriver)

  const pile = useDialogPile<{ tracking: TransportRequest; invoice: TransportRequest }>()
  const [answered, setAnswered] = useState<TransportRequest | null>(null)
  const show = (request: TransportRequest) => {
    setAnswered(null)
    pile.open('tracking', request)
  }
  const unlink = useLinkedRequest(requests, show)
  const dialogs: typeof pile = {
    ...pile,
    close: (name, round) => {
      pile.close(name, round)
      // Removed from the address in any case: otherwise a reload opens the request again.
      if (name === 'tracking') unlink()
    },
  }

  const steps = useRequestSteps((step, request) => {
    const done = DONE[step]
    if (done) toast.success(doneWith(done, ...whatItConcerns(step, request)))
    if (step === 'confirm' || step === 'cancel') return
    if (step === 'accept' && !isForLater(request)) reports.start(request.id)
    if (dialogs.isOpen('tracking')) setAnswered(request)
    else show(request)
  })

  const acceptStoreOrder = useStoreOrderAcceptance(user?.id)

  return {
    viewer,
    requests,
    orders,
    reports,
    steps,
    acceptStoreOrder,
    dialogs,
    show,
    /** The newest known state of a request that was opened. */
    current: (opened: TransportRequest) =>
      requests.data?.find(({ id }) => id === opened.id) ??
      (answered?.id === opened.id ? answered : opened),
    lists: ({ id }: TransportRequest) => requests.data?.some((one) => one.id === id) ?? false,
    act: (does: CardAction['does'], request: TransportRequest, photo?: File) => {
      if (does === 'tracking') show(request)
      else if (does === 'invoice') dialogs.open('invoice', request)
      else steps.take(does, request, photo)
    },
  }
}

export type Board = ReturnType<typeof useBoard>
