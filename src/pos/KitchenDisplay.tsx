/*
 * Shows a restaurant's kitchen orders, as a page of its own or embedded in a card. KitchenDisplay
 * first settles whether there is a store with a kitchen, by early returns whose order matters.
 * OpenKitchen then reads the orders, counts them for the header and hands them to the board. A
 * store that takes no orders keeps its board until the columns are empty.
 */
import { useQuery } from '@tanstack/react-query'
import { CookingPot, PowerOff } from 'lucide-react'
import { useParams } from 'react-router'
import { statusOf } from '@/core/net/failures'
import { StoreGone } from '@/core/screens/StoreGone'
import { useAuth } from '@/core/session/session'
import { useRaffleQueryGuard } from '@/raffles/raffleQueryGuard'
import { nameAmong, staffMembershipsQuery } from '@/store/people/staffMemberships'
import type { Store } from '@/store/records'
import { useStoreBySlug } from '@/store/storeBySlug'
import { isRestaurant, takesOrders } from '@/store/storeTraits'
import { Badge, Notice } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { hasFailed, Loaded, ReadFailure } from '@/ui/lists/Loaded'
import { WorkHeader } from '@/ui/WorkHeader'
import { COLUMNS, ordersIn, PENDING, PREPARING } from './kitchen/columns'
import { KitchenBoard } from './kitchen/KitchenBoard'
import { useKitchen } from './kitchen/useKitchen'

const LOADING = <EmptyState title="Cargando KDS..." />
/**
 * Title and text are shared by the full empty state and the notice above a board that is still in
 * use, so both say the same.
 */
const CLOSED_TITLE = 'Tienda inactiva'
const CLOSED_TEXT = 'Esta tienda está desactivada y no puede recibir órdenes.'
const CLOSED = (
  <EmptyState icon={<PowerOff />} title={CLOSED_TITLE}>
    {CLOSED_TEXT}
  </EmptyState>
)

export const KitchenTab = () => (
  <Card className="min-w-0">
    <KitchenDisplay embedded />
  </Card>
)

/** A restaurant's active orders, for those who cook them. */
export function KitchenDisplay({ embedded = false }: { embedded?: boolean }) {
  useRaffleQueryGuard()
  const { slug = '' } = useParams()
  const catalogue = useStoreBySlug(slug)
  const store = catalogue.data?.store

  // Asked before the general failure, so that a missing store gets its own screen and not a read
  // error.
  if (statusOf(catalogue.error) === 404) return <StoreGone />
  if (hasFailed(catalogue)) return <ReadFailure read={catalogue} failure="Tienda no disponible" />
  // Failures have returned above, so a missing store means here that the catalogue is still being
  // read.
  if (!store) return LOADING
  // Among stores that aren't restaurants, an inactive one is told just that, and only one that
  // takes orders is told how to set up tables. An inactive restaurant passes on, as it may have
  // orders left to cook.
  if (!isRestaurant(store)) {
    if (!takesOrders(store)) return CLOSED
    return (
      <EmptyState icon={<CookingPot />} title="KDS No Disponible">
        <p>Esta tienda no está configurada en modo restaurante.</p>
        <p>Configura mesas en el panel de administración para activar el KDS.</p>
      </EmptyState>
    )
  }
  // The key remounts the kitchen when the address moves to another store, so its state isn't
  // carried over.
  return <OpenKitchen key={store.id} {...{ store, embedded }} />
}

function OpenKitchen({ store, embedded }: { store: Store; embedded: boolean }) {
  const kitchen = useKitchen(store.id)
  const { data: jobs = [] } = useQuery(staffMembershipsQuery(useAuth().user?.id))
  const known = kitchen.orders.data
  const isClosed = !takesOrders(store)
  // A closed store still prepares the orders that it has taken.
  const isOver = isClosed && known && !COLUMNS.some((column) => ordersIn(column, known).length > 0)
  // Needs the orders to be known: until they are read, an inactive store shows the loading state
  // or the failure below. A single order in one of the columns keeps the board; once the last has
  // left them, this screen takes its place.
  if (isOver) return CLOSED

  // The title names the store: a cook may work in two branches of a chain.
  const title = `KDS - ${nameAmong(jobs, { store_slug: store.slug, store_name: store.name || store.slug })}`
  // Left out until the orders are read, so that an unknown count doesn't appear as zero.
  const counters = known && (
    <>
      <Badge tone="bad">Pendientes: {ordersIn(PENDING, known).length}</Badge>
      <Badge tone="accent">En Cocina: {ordersIn(PREPARING, known).length}</Badge>
    </>
  )
  return (
    <>
      {embedded ? (
        <div className="mb-4 flex flex-wrap items-center gap-2">
          <h2 className="mr-auto text-section">{title}</h2>
          {counters}
        </div>
      ) : (
        <WorkHeader title={title}>{counters}</WorkHeader>
      )}
      {isClosed && (
        <div className="mb-4">
          <Notice tone="warning" title={CLOSED_TITLE}>
            {CLOSED_TEXT}
          </Notice>
        </div>
      )}
      <Loaded read={kitchen.orders} failure="No pudimos leer los pedidos" skeleton={LOADING}>
        {(orders) => <KitchenBoard {...{ orders, kitchen, embedded }} />}
      </Loaded>
    </>
  )
}
