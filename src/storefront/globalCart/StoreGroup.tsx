/*
 * Shows one store's part of the bag from a basket that is worked out before it arrives here: first
 * its lines, then what stands in the way of the order, changed prices and the delivery. Lines are
 * changed in the cart by their signature, while a delivery is asked for or dropped through the
 * delivery places, by store. Both reach this code again as a new basket, so the only state kept
 * here is the prices that the buyer saw first.
 */
import { Store as StoreIcon, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { displayText, formatUsd } from '@/core/format'
import { mediaUrlVersioned } from '@/core/links/media'
import { PriceChanges } from '@/core/money/PriceChanges'
import { PriceDisplay } from '@/core/money/PriceDisplay'
import { optionText } from '@/options/optionText'
import type { CartLine } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { cartLineTotal } from '@/store/products/prices'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { Stepper } from '@/ui/fields/Stepper'
import { IconButton } from '@/ui/IconButton'
import { useCart } from '../CartProvider'
import { ForWhom, TimeOfLine } from '../checkout/CartLines'
import { Obstacles } from '../checkout/Obstacles'
import { priceChanges, pricesOf } from '../checkout/payment'
import { PICKUP } from '../checkout/places'
import { QuoteStatus } from '../checkout/QuoteStatus'
import { UnansweredTransfer } from '../checkout/UnansweredTransfer'
import { useDeliveryPlaces } from '../checkout/useDeliveryPlaces'
import { maxQuantity } from './cartLines'
import type { StoreBasket } from './useBaskets'

/** One store's lines and their delivery. */
export function StoreGroup({
  basket,
  name,
  rates,
  isBeingSettled,
  onVisit,
}: {
  basket: StoreBasket
  /** The store's name, made distinct from the others in the bag. */
  name: string
  /**
   * Used for the prices of the lines. The delivery fee below is written in dollars without them.
   */
  rates: CurrencySnapshot
  /** An order that is on its way, or has no answer, is shown by the bag itself. */
  isBeingSettled: boolean
  onVisit: () => void
}) {
  const { storeId, items, lines, obstacles, changed, store } = basket
  // The prices from the first render that had the store, for as long as this group stays mounted.
  // They are handed to priceChanges beside the current items, so they must not follow later
  // prices.
  const [seenPrices, setSeenPrices] = useState<Record<string, number>>()
  // Set while rendering, so React renders again at once, before the children show anything. The
  // check for seenPrices ends this after one round; without it each render would set state again
  // and never settle. Until the store was read nothing is noted, so prices from before that don't
  // become the ones to compare with.
  if (store && !seenPrices) setSeenPrices(pricesOf(items))
  return (
    <section>
      <div className="flex items-center gap-2">
        <StoreIcon className="size-4 shrink-0 text-accent" />
        <h3 className="min-w-0 flex-1 truncate font-bold uppercase">{name}</h3>
        <Button look="plain" size="small" className="-mr-4" onClick={onVisit}>
          Ir a tienda
        </Button>
      </div>
      <ul className="divide-y divide-line">
        {lines.map((line) => (
          <Line key={line.signature} {...{ line, rates }} />
        ))}
      </ul>
      <div className="grid grid-cols-1 gap-2">
        {!isBeingSettled && <UnansweredTransfer storeId={storeId} />}
        <Obstacles {...{ obstacles, changed }} />
        <PriceChanges changes={priceChanges(items, seenPrices)} />
        <StoreDelivery basket={basket} />
      </div>
    </section>
  )
}

/** The delivery of one store's order. It can become a pickup: a store too far away blocks no other. */
function StoreDelivery({ basket }: { basket: StoreBasket }) {
  const { deliveryLocation, deliverTo } = useDeliveryPlaces()
  const { storeId, group, place, quote, fee, deliveryLine, hasGoods, isDeliverable } = basket
  // An address of nothing but spaces counts as none, so the note about a store without delivery
  // can take its place.
  const address = place.words.trim()
  // A delivery can be offered to an order that is a pickup now, if the buyer has already given an
  // address for something else. The button then copies that address to this store, with wanted set
  // to true.
  const isOffered = !place.wanted && deliveryLocation.words.trim() !== ''
  // A plain pickup shows nothing here, unless there is an address to offer and goods to bring. A
  // wanted delivery gets past this line even if the store doesn't deliver, so the buyer can still
  // take it off.
  if (!place.wanted && !(isOffered && hasGoods)) return null
  // The state "none" has two meanings: a wanted delivery still lacks its address, and an order
  // without one is picked up. The fee is shown only once the quote is ready.
  const cost = {
    none: place.wanted ? 'Falta la dirección' : 'Retiro en tienda',
    asking: '...',
    ready: formatUsd(fee),
    failed: 'Error',
  }
  // A delivery that is already a line of the cart is listed among the lines, with its own button
  // to remove it, so the block with the fee is left out. A failed quote is reported in both cases.
  return (
    <>
      {!deliveryLine && (
        <div className="border-t border-line pt-3 text-soft">
          <div className="flex justify-between gap-3">
            <span className="min-w-0 truncate">Delivery {group.store_name}</span>
            <span className="shrink-0">{cost[quote.state]}</span>
          </div>
          <div className="flex items-center justify-between gap-3">
            <span className="min-w-0 text-note wrap-anywhere text-faint">
              {address || (!isDeliverable && 'Esta tienda no hace delivery por ahora')}
            </span>
            {(place.wanted || isDeliverable) && (
              <Button
                look="plain"
                size="small"
                className="-mr-4 shrink-0"
                onClick={() =>
                  deliverTo(storeId, isOffered ? { ...deliveryLocation, wanted: true } : PICKUP)
                }
              >
                {isOffered ? 'Pedir delivery' : 'Quitar delivery'}
              </Button>
            )}
          </div>
        </div>
      )}
      {quote.state === 'failed' && <QuoteStatus {...quote} />}
    </>
  )
}

/**
 * A delivery line has no quantity to step; an empty span fills that cell, which keeps the remove
 * button in the second column. Removing it turns the store's order into a pickup instead of taking
 * out a line by signature. For goods, maxQuantity limits the stepper: a line of 2 with a held
 * appointment has a maximum of 2, so it can only shrink.
 */
function Line({ line, rates }: { line: CartLine; rates: CurrencySnapshot }) {
  const { updateQuantity, removeFromCart } = useCart()
  const { deliverTo } = useDeliveryPlaces()
  const { signature, name, quantity, modifiers, is_delivery } = line
  return (
    <li className="flex gap-3 py-3">
      <Avatar
        isSquare
        name={name}
        src={mediaUrlVersioned(line.image_url, line.product_id)}
        fallback={is_delivery ? '🚚' : undefined}
        className="size-14"
      />
      <div className="grid min-w-0 flex-1 grid-cols-[minmax(0,1fr)_auto] items-center gap-x-3 gap-y-2">
        <div className="self-start wrap-anywhere">
          <div className="font-semibold">{name}</div>
          {line.delivery_address && (
            <div className="text-note text-soft">{displayText(line.delivery_address)}</div>
          )}
          {modifiers.length > 0 && (
            <div className="text-note text-soft">{modifiers.map(optionText).join(', ')}</div>
          )}
          <TimeOfLine line={line} />
          <ForWhom line={line} />
        </div>
        <PriceDisplay
          amountUsdt={cartLineTotal(line)}
          rates={rates}
          displayCurrencies={line.store_display_currencies}
          className="self-start"
        />
        {is_delivery ? (
          <span />
        ) : (
          <Stepper
            label={name}
            count={quantity}
            max={maxQuantity(line)}
            isActedOn={Boolean(line.extra?.travel_booking)}
            onStep={(by) => updateQuantity(signature, by)}
            className="justify-self-start"
          />
        )}
        <IconButton
          isPlain
          label={`Quitar: ${name}`}
          icon={<Trash2 />}
          className="-mr-3 justify-self-end"
          onClick={() =>
            is_delivery ? deliverTo(line.store_id, PICKUP) : removeFromCart(signature)
          }
        />
      </div>
    </li>
  )
}
