/*
 * Renders the board's two lists, rides and deliveries, from the one `Board` object that `useBoard`
 * returns. Each list picks its jobs and hands them to `Cards`, which draws a request or a store
 * order and passes presses back to the board. The notice of an empty list appears only when the
 * reads behind it have succeeded.
 */
import { Package, UserRound } from 'lucide-react'
import { Suspense, useState } from 'react'
import { CardsInSight } from '@/core/screens/CardsInSight'
import { lazyPart } from '@/core/screens/lazyPart'
import { Boundary, Broken } from '@/ui/Boundary'
import { Card, Section } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { useRowsInPlace } from '@/ui/lists/useRowsInPlace'
import { Skeleton } from '@/ui/Skeleton'
import type { StoreDeliveryOrder, TransportKind, TransportRequest } from '../records'
import { isOver } from '../statuses'
import { StoreDeliveryOrderCard } from './StoreDeliveryOrderCard'
import { storeOrderAsRequest, uncarriedOrders } from './storeOrders'
import { TransportRequestCard } from './TransportRequestCard'
import type { Board } from './useBoard'

const RideCreateForm = lazyPart(() =>
  import('../form/RideCreateForm').then((m) => m.RideCreateForm),
)

interface ListProps {
  board: Board
  columns: number
}

type Job = TransportRequest | StoreDeliveryOrder
/**
 * The presence of `kind` alone decides, so a store order must not get a field of that name.
 */
const isRequest = (job: Job): job is TransportRequest => 'kind' in job
/**
 * Requests and orders share one list and may have equal ids: request 7 has the key `7`, order 7
 * has `order_7`.
 */
const keyOf = (job: Job) => (isRequest(job) ? job.id : `order_${job.id}`)

/**
 * The requests of one kind, with finished ones last: otherwise a trip for tomorrow stands below all
 * that ended today.
 */
const ofKind = ({ requests }: Board, wanted: TransportKind) =>
  requests.data
    ?.filter(({ kind }) => kind === wanted)
    .toSorted((one, other) => Number(isOver(one.status)) - Number(isOver(other.status)))

/** Whether an empty list can be believed: after a failed or paused read, nobody knows. */
const isCurrent = ({ isSuccess, isPaused }: Board['requests' | 'orders']) => isSuccess && !isPaused

export function RidesBoard({ board, columns }: ListProps) {
  // Undefined until the first data, so the notice below, which needs a length of 0, can't show too
  // early.
  const rides = ofKind(board, 'ride')
  // The form waits for the first list: on a slow line, its code and its map's delay that.
  const { isLoading, failureCount } = board.requests
  const [isFormDue, setIsFormDue] = useState(false)
  // Set during rendering, which React allows under a condition that then turns false. It is never
  // set back, so a later read can't remove a form that is being filled in. A first failure also
  // releases the form, without waiting for the retries.
  if (!isFormDue && (!isLoading || failureCount > 0)) setIsFormDue(true)
  const standIn = <Skeleton className="h-[30rem]" />
  return (
    <Section title="Personas" className="grid-cols-1">
      <Card>
        <Boundary fallback={() => <Broken />}>
          <Suspense fallback={standIn}>{isFormDue ? <RideCreateForm compact /> : standIn}</Suspense>
        </Boundary>
      </Card>
      <Cards label="Personas" jobs={rides ?? []} {...{ board, columns }} />
      {rides?.length === 0 && isCurrent(board.requests) && (
        <EmptyState icon={<UserRound />} title="Sin solicitudes de personas">
          Aparecerán aquí las solicitudes abiertas o aceptadas para transportar personas.
        </EmptyState>
      )}
    </Section>
  )
}

export function DeliveriesBoard({ board, columns }: ListProps) {
  const deliveries = ofKind(board, 'delivery')
  // With orders 1 and 2 and an accepted delivery for order 1, only order 2 is waiting. Before the
  // requests have come, both would seem to be, and a card would offer an order that is taken.
  const orders = board.orders.data
  // Only the deliveries tell which orders have a courier already.
  const waiting = board.requests.isPending ? [] : uncarriedOrders(orders ?? [], deliveries ?? [])
  // Orders that still need a driver come first, then the deliveries, of which the finished ones
  // are last.
  const jobs = [...waiting, ...(deliveries ?? [])]
  return (
    <Section title="Tiendas (delivery)" className="grid-cols-1">
      <Cards label="Tiendas (delivery)" {...{ jobs, board, columns }} />
      {jobs.length === 0 && isCurrent(board.requests) && isCurrent(board.orders) && (
        <EmptyState icon={<Package />} title="Sin entregas activas">
          Verás pedidos de tiendas donde eres delivery, y solicitudes de transporte tipo entrega.
        </EmptyState>
      )}
    </Section>
  )
}

function Cards({ label, jobs, board, columns }: ListProps & { label: string; jobs: Job[] }) {
  const { viewer, steps, acceptStoreOrder } = board
  // True for the one job whose own step or acceptance is running, whereas `isBusy` below is the
  // same for all the order cards.
  const isChanging = (job: Job) =>
    isRequest(job) ? steps.isTaking(job) : acceptStoreOrder.isRunningFor(job.id)
  const items = useRowsInPlace(jobs, { keyOf, isChanging })
  // Must stay below the hook: returning earlier would change the number of hooks between renders.
  if (items.length === 0) return null
  return (
    <CardsInSight {...{ label, columns, keyOf }} items={items} rowPx={380}>
      {(job) =>
        isRequest(job) ? (
          <TransportRequestCard request={job} viewer={viewer} steps={steps} onAction={board.act} />
        ) : (
          <StoreDeliveryOrderCard
            order={job}
            isBusy={acceptStoreOrder.isRunning}
            isChanging={isChanging(job)}
            onAccept={(order) => void acceptStoreOrder.run(order)}
            onViewRoute={(order) => board.show(storeOrderAsRequest(order))}
          />
        )
      }
    </CardsInSight>
  )
}
