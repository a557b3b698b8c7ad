/*
 * Lists the market's trips and takes a viewer from card to cart. Pressing a card opens the trip's
 * dialog on the pile; its reserve button calls back here with the trip and the number of
 * travellers. The trip dialog is then closed, and the trip either goes straight into the cart or,
 * if it has modifiers, into a product dialog first. The two dialogs are tracked separately: the
 * first by the pile, the second by local state.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { countOf } from '@/core/format'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useCart } from '@/storefront/CartProvider'
import { Section } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { hasFailed, Loaded } from '@/ui/lists/Loaded'
import { Skeleton } from '@/ui/Skeleton'
import { marketQueries } from '../queries'
import type { PublicTrip } from '../records'
import type { OpenedProduct } from '../search/MarketProductModal'
import { TripCard } from './TripCard'

/**
 * Both dialogs are imported dynamically, so their code isn't part of what this list needs to
 * render its cards.
 */
const MarketProductModal = lazyPart(() =>
  import('../search/MarketProductModal').then((m) => m.MarketProductModal),
)
const TripDetailModal = lazyPart(() => import('./TripDetailModal').then((m) => m.TripDetailModal))

export function Trips() {
  const read = useQuery(marketQueries.trips)
  const { addToCart } = useCart()
  const dialogs = useDialogPile<{ trip: PublicTrip }>()
  // The trip whose options are being chosen, with its seats; null means that the product dialog is
  // closed.
  const [opened, setOpened] = useState<OpenedProduct | null>(null)
  const close = () => setOpened(null)
  const count = read.data?.length

  // Runs once per opened dialog: the check lets a press through only while the trip dialog is
  // open, and the close that follows stops the next one. Without the pair, a double tap could add
  // the trip twice.
  const reserve = (trip: PublicTrip, travellers: number) => {
    // On a double tap, the second press comes while the dialog is closing.
    if (!dialogs.isOpen('trip')) return
    dialogs.close('trip')
    // A copy, because the trip belongs to the query's cached data and mustn't be changed in place.
    const product: PublicTrip = { ...trip, service_subtype: 'travel_plan' }
    // With modifiers, the number of travellers travels along as seats, so the choice made in the
    // first dialog isn't lost. Without them it becomes the cart quantity directly.
    if (product.modifiers?.length) setOpened({ product, seats: travellers })
    else addToCart({ product, quantity: travellers, notice: 'Viaje agregado al carrito' })
  }

  return (
    <Section
      title="Experiencias de Viaje"
      action={
        !hasFailed(read) && (
          <span className="text-note text-soft">
            {count ? countOf(count, 'viaje disponible', 'viajes disponibles') : 'Cargando...'}
          </span>
        )
      }
    >
      <Loaded
        read={read}
        failure="No pudimos cargar los viajes"
        skeleton={<Skeleton className="h-96 rounded-card!" />}
      >
        {(trips) =>
          trips.length === 0 ? (
            <EmptyState
              icon={<span className="text-figure">✈️</span>}
              title="Próximamente nuevas experiencias"
            >
              Estamos preparando experiencias de viaje únicas. Vuelve pronto para descubrir destinos
              increíbles.
            </EmptyState>
          ) : (
            <div className="grid grid-cols-1 gap-3 sm:grid-cols-2">
              {trips.map((trip, index) => (
                <TripCard
                  key={trip.id}
                  {...{ trip, index }}
                  onClick={() => dialogs.open('trip', trip)}
                />
              ))}
            </div>
          )
        }
      </Loaded>
      <PiledDialog of={dialogs} name="trip">
        {(control, trip) => <TripDetailModal {...control} trip={trip} onAddToCart={reserve} />}
      </PiledDialog>
      <MountOnOpen isOpen={opened !== null} onClose={close}>
        <MarketProductModal {...{ opened }} onClose={close} />
      </MountOnOpen>
    </Section>
  )
}
