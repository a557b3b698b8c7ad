/*
 * Draws one store order as a card: shop and status on top, a departure when it is scheduled ahead,
 * the two stops with links out, the fee, the items and the notes. The card keeps no state and
 * sends nothing itself. While the order is pending, its two buttons hand the whole order to the
 * parent's callbacks, and the parent answers through the two busy flags and a new order.
 */
import { Check, Map as MapIcon, Store } from 'lucide-react'
import { displayText, formatDateTime, formatUsd } from '@/core/format'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { isScheduledAhead } from '../activeRide'
import { locationCoords, locationLabel, locationLink } from '../locations'
import { OutwardLink } from '../map/OutwardLink'
import type { StoreDeliveryOrder } from '../records'
import { Departure } from '../trip/Departure'
import { LocationText } from '../trip/LocationText'
import { TripStop } from '../trip/TripStop'
import { OrderLines } from './cargo'
import { deliveryPlaceOf } from './storeOrders'

interface StoreDeliveryOrderCardProps {
  order: StoreDeliveryOrder
  /**
   * Goes to the accept button alone, so the route button doesn't react to it.
   */
  isBusy: boolean
  /**
   * Marks the whole card with aria-busy, which the aria-busy:opacity-60 class turns into dimming.
   * The buttons don't get this flag.
   */
  isChanging: boolean
  onAccept: (order: StoreDeliveryOrder) => void
  onViewRoute: (order: StoreDeliveryOrder) => void
}

export function StoreDeliveryOrderCard({
  order,
  isBusy,
  isChanging,
  onAccept,
  onViewRoute,
}: StoreDeliveryOrderCardProps) {
  // Both places feed the stops and the wording of the route button: "Ver Ruta" needs coordinates
  // at both ends, and one missing end makes it "Ver Mapa". The callback is the same in either
  // case.
  const [store, home] = [order.store_location, deliveryPlaceOf(order)]
  // In every other status the badge turns neutral and shows the status itself, and both buttons
  // are gone, so an order can be accepted from here only while it is pending.
  const isWaiting = order.status === 'pending'
  return (
    <Card aria-busy={isChanging} className="grid grid-cols-1 gap-3 aria-busy:opacity-60">
      <div className="flex items-center gap-2">
        <Store className="size-5 shrink-0 text-accent" />
        <div className="mr-auto min-w-0 wrap-anywhere">
          <h3 className="font-bold">{order.store_name || 'Tienda'}</h3>
          <p className="text-note text-soft">
            Pedido: {order.code || order.id}
            {/* The date shows old orders: a store may have delivered one itself and left it here. */}
            {order.created_at && ` · ${formatDateTime(order.created_at)}`}
          </p>
        </div>
        <Badge tone={isWaiting ? 'accent' : 'neutral'}>
          {isWaiting ? 'Pendiente' : displayText(order.status)}
        </Badge>
      </div>
      {isScheduledAhead(order) && <Departure of={order} />}
      <TripStop
        end="from"
        label="ORIGEN"
        link={<OutwardLink href={locationLink(store)}>Abrir origen</OutwardLink>}
      >
        <LocationText text={locationLabel(store, order.store_name)} fallback="Origen" />
      </TripStop>
      <TripStop
        end="to"
        label="DESTINO"
        link={<OutwardLink href={locationLink(home)}>Abrir destino</OutwardLink>}
      >
        <LocationText text={locationLabel(home, 'Dirección de entrega')} />
      </TripStop>
      <p className="flex items-baseline justify-between gap-3 border-t border-line pt-3 text-soft">
        Ganancia Estimada
        <span className="text-title text-good">{formatUsd(order.delivery_fee_usdt)}</span>
      </p>
      <div>
        <p className="text-note text-faint">Items</p>
        <OrderLines lines={order.items ?? []} />
      </div>
      {order.notes && <p className="font-semibold whitespace-pre-line">{order.notes}</p>}
      {isWaiting && (
        <div className="flex flex-wrap gap-2 *:grow *:px-3">
          <Button look="quiet" icon={<MapIcon />} onClick={() => onViewRoute(order)}>
            {locationCoords(store) && locationCoords(home) ? 'Ver Ruta' : 'Ver Mapa'}
          </Button>
          <Button icon={<Check />} isBusy={isBusy} onClick={() => onAccept(order)}>
            Aceptar Pedido
          </Button>
        </div>
      )}
    </Card>
  )
}
