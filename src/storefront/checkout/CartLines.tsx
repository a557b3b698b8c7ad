/*
 * Renders the rows of the cart: goods with their options, time, travellers and documents, and
 * deliveries with their address. The rows compute their totals from the line they are given and
 * write changes back through the cart or the delivery places, so they hold no copy of a quantity.
 * TimeOfLine and ForWhom are exported separately and need only a line, without prices or
 * callbacks.
 */
import { CalendarClock, MapPin, Truck } from 'lucide-react'
import { hourInVenezuela } from '@/core/dates/venezuela'
import { displayText, formatDateTime } from '@/core/format'
import { PriceDisplay } from '@/core/money/PriceDisplay'
import { listOf } from '@/core/wire'
import { answersInShort } from '@/options/answersInShort'
import { OptionName } from '@/options/OptionName'
import type { CartLine, DocFormEntry, TravelBooking } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { hourWith } from '@/store/orders/schedule'
import { cartLineTotal } from '@/store/products/prices'
import { shownImageUrls } from '@/store/products/productImages'
import { departureDay } from '@/store/products/trips'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Stepper } from '@/ui/fields/Stepper'
import { useCart } from '../CartProvider'
import { maxQuantity } from '../globalCart/cartLines'
import { OnePdf } from '../product/OnePdf'
import { PICKUP } from './places'
import { useDeliveryPlaces } from './useDeliveryPlaces'

/**
 * What both kinds of row need. Each row takes line out and passes the rest on to PriceDisplay as
 * its prices.
 */
interface LineProps {
  line: CartLine
  rates: CurrencySnapshot
  displayCurrencies: string[]
}

/**
 * The number of options shown as badges; the rest are only counted. A line with 5 options shows 3
 * badges and then "+2", and one with exactly 3 gets no counter.
 */
const SHOWN_MODIFIERS = 3

/** A product that isn't sold for Fires shows no price in them. */
const currenciesOf = ({ product }: CartLine, shown: string[]) =>
  product.accepts_fires ? shown : shown.filter((currency) => currency !== 'fires')

/** The day of a line's trip, or when its appointment is, and with whom; nothing for other goods. */
export const TimeOfLine = ({ line: { appointment, product } }: { line: CartLine }) => {
  // A trip's departure day goes before an appointment: if the product has one, the appointment
  // isn't shown even when the line carries it.
  const departure = departureDay(product)
  if (departure) return <Badge>{departure}</Badge>
  // An appointment without a start renders nothing. The second text disappears by its empty:hidden
  // class when hourInVenezuela has nothing to add.
  return (
    appointment?.start_at && (
      <>
        <Badge isTyped tone="accent">
          <CalendarClock className="size-3.5" />
          {hourWith(formatDateTime(appointment.start_at), appointment.staff_name)}
        </Badge>
        <span className="text-note text-soft empty:hidden">
          {hourInVenezuela(appointment.start_at)}
        </span>
      </>
    )
  )
}

/**
 * For whom a line is: its travellers and its documents. A seat that is given up takes its
 * traveller along. A document is made once, whatever the quantity.
 */
export function ForWhom({ line }: { line: CartLine }) {
  const { doc_forms, extra, quantity } = line
  const answers = answersInShort(line)
  // Names are trimmed here and blank ones dropped before joining, so "Ana", " " and "Luis" give
  // "Ana · Luis" without a stray separator. A line without a booking gives an empty list, and its
  // paragraph hides itself.
  const travellers = extra?.travel_booking?.passengers.map((one) => one.full_name.trim()) ?? []
  // Either a first document form or a cv_builder_id is enough. The array check comes first because
  // doc_forms may be something other than a list.
  const hasDocument = (Array.isArray(doc_forms) && doc_forms[0]) || extra?.cv_builder_id
  return (
    <>
      <p className="text-note wrap-anywhere text-soft empty:hidden">
        {travellers.filter(Boolean).join(' · ')}
      </p>
      {answers && <p className="truncate text-note text-soft">{answers}</p>}
      {hasDocument && <OnePdf units={quantity} />}
    </>
  )
}

/**
 * One row of goods. The line of a visited store also shows its quantity on the picture and lets
 * its document be opened again; elsewhere the document is just a badge. The quantity can be
 * changed in both cases.
 */
export function ProductLine({
  line,
  isHere,
  onReopenDocument,
  ...prices
}: LineProps & {
  /** Whether the line is of the store that is being visited. */
  isHere: boolean
  onReopenDocument: (line: CartLine, entry: DocFormEntry) => void
}) {
  // Changes go by the line's signature and not by product id, since the same product may stand in
  // several lines. The stepper passes a difference, not the new quantity.
  const { updateQuantity } = useCart()
  const { product, quantity, modifiers, signature, doc_forms, extra } = line
  const name = product.name || 'Producto'
  // Only the first document is offered for reopening, and the whole entry goes back with its line,
  // so the caller has the answers at hand.
  const [document] = listOf(doc_forms)
  return (
    <li className="flex gap-3 py-3">
      <span className="relative h-fit shrink-0">
        <Avatar isSquare name={name} src={shownImageUrls(product)[0]} className="size-14" />
        {isHere && (
          <span className="absolute -top-1.5 -right-1.5 grid h-5 min-w-5 place-items-center rounded-full bg-accent px-1 text-note font-bold text-on-accent">
            {quantity}
          </span>
        )}
      </span>
      <div className="grid min-w-0 flex-1 grid-cols-[minmax(0,1fr)_auto] content-start gap-2">
        <span className="font-semibold wrap-anywhere">{name}</span>
        <PriceDisplay
          {...prices}
          className="row-span-2"
          amountUsdt={cartLineTotal(line)}
          displayCurrencies={currenciesOf(line, prices.displayCurrencies)}
        />
        <Stepper
          label={name}
          count={quantity}
          max={maxQuantity(line)}
          isActedOn={Boolean(extra?.travel_booking)}
          onStep={(by) => updateQuantity(signature, by)}
          className="justify-self-start"
        />
        {extra?.travel_booking && <Trip booking={extra.travel_booking} seats={quantity} />}
        <div className="col-span-2 flex flex-wrap items-center gap-1.5 empty:hidden">
          <TimeOfLine line={line} />
          {modifiers.slice(0, SHOWN_MODIFIERS).map((modifier) => (
            <Badge key={modifier.id} isTyped>
              <OptionName option={modifier} />
            </Badge>
          ))}
          {modifiers.length > SHOWN_MODIFIERS && (
            <Badge>+{modifiers.length - SHOWN_MODIFIERS}</Badge>
          )}
          {document && !isHere && <Badge>Doc listo</Badge>}
          {document && isHere && (
            <Button
              look="plain"
              size="small"
              className="-mx-2"
              title={document.template_name}
              onClick={() => onReopenDocument(line, document)}
            >
              Doc listo
            </Button>
          )}
          <ForWhom line={line} />
        </div>
      </div>
    </li>
  )
}

/**
 * The traveller count is the line's quantity, not the length of the passenger list, so it follows
 * the stepper: 1 gives "1 viajero", 2 gives "2 viajeros". The destination badge is left out when
 * the booking's metadata has none.
 */
function Trip({ booking: { metadata }, seats }: { booking: TravelBooking; seats: number }) {
  return (
    <div className="col-span-2 flex flex-wrap gap-1.5">
      {Boolean(metadata.destination) && (
        <Badge isTyped>
          <MapPin className="size-3.5" />
          {displayText(metadata.destination)}
        </Badge>
      )}
      <Badge>
        {seats} {seats === 1 ? 'viajero' : 'viajeros'}
      </Badge>
    </div>
  )
}

/**
 * Has no stepper, as a delivery is either there or not. Its price uses the display currencies as
 * they come, without the filter for Fires that goods go through.
 */
export function DeliveryLine({ line, onRemove, ...prices }: LineProps & { onRemove?: () => void }) {
  // Used when no onRemove is given, as for a store that isn't being visited: setting that store's
  // place to PICKUP takes its delivery away. The store id comes from the line, so the visited
  // store's choice is left alone.
  const { deliverTo } = useDeliveryPlaces()
  return (
    <li className="flex gap-3 py-3">
      <span className="grid size-14 shrink-0 place-items-center rounded-field bg-raised text-accent">
        <Truck />
      </span>
      <div className="min-w-0 flex-1">
        <div className="flex gap-3">
          <span className="min-w-0 flex-1 font-semibold">{line.product.name || '🚚 Delivery'}</span>
          <PriceDisplay {...prices} amountUsdt={cartLineTotal(line)} />
        </div>
        {line.delivery_address && (
          <div className="flex items-center gap-1 text-note text-soft">
            <MapPin className="size-3.5 shrink-0" />
            <span className="truncate">{displayText(line.delivery_address)}</span>
          </div>
        )}
        <Button
          look="plain"
          size="small"
          className="-ml-4"
          onClick={onRemove ?? (() => deliverTo(line.store_id, PICKUP))}
        >
          Quitar delivery
        </Button>
      </div>
    </li>
  )
}
