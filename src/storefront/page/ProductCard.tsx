/*
 * Draws one product as a card and passes each press to its parent, so it keeps no state of its
 * own. Whether the product is a trip decides most of the card: the layout, the notes under the
 * description and what the cart control does. A trip shows its seats and highlights, while another
 * product shows its stock. The count in `units` comes from outside, so a press on "+" shows here
 * once the parent passes a new number.
 */
import { Minus, Package, Plus, Share2 } from 'lucide-react'
import { storeClock } from '@/core/dates/venezuela'
import { formatDate } from '@/core/format'
import { PriceDisplay } from '@/core/money/PriceDisplay'
import { toNumber } from '@/core/numbers'
import { onePressOf } from '@/options/whatIsMissing'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { shownImageUrls } from '@/store/products/productImages'
import { freeSeats, tripOf } from '@/store/products/trips'
import type { Product } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { Photo } from '@/ui/Photo'

export interface ProductCardProps {
  product: Product
  /** How many units the cart holds. */
  units: number
  /**
   * Handed on to `PriceDisplay` together with `displayCurrencies`; the card itself converts
   * nothing.
   */
  rates: CurrencySnapshot
  displayCurrencies: string[]
  /**
   * Called from the product's name, and also from a trip's "+", which does not add directly.
   */
  onOpen: (product: Product) => void
  onAdd: (product: Product) => void
  /**
   * Can be reached just while `units` is above 0 and the product is not a trip, since the minus
   * button is not drawn otherwise.
   */
  onRemove: (product: Product) => void
  onShare: (product: Product) => void
}

/** One product: what it is, what it costs, and the "+" that puts it into the cart. */
export function ProductCard(props: ProductCardProps) {
  // The props also stay whole, because `CartControl` at the end takes them all.
  const { product, rates, displayCurrencies, onOpen, onShare } = props
  const { description } = product
  const name = product.name || 'Producto'
  // Null stands for an ordinary product. `CartControl` gets this answer as `isTrip`, so card and
  // control cannot disagree.
  const trip = tripOf(product)
  // Shared by two buttons: the icon on the picture and the text link below the description.
  const share = () => onShare(product)
  return (
    <article
      data-openable
      className={cx(
        'flex cursor-pointer h-full flex-row-reverse gap-3 rounded-card border border-line bg-panel p-3 transition-colors duration-150 hover:border-faint lg:max-xl:flex-col-reverse lg:max-xl:justify-end',
        trip && 'border-accent/40 max-xl:flex-col-reverse max-xl:justify-end',
      )}
    >
      <div className="flex min-w-0 flex-1 flex-col items-start gap-1 wrap-anywhere">
        <h2 className="font-semibold">
          <button type="button" data-opener className="text-left" onClick={() => onOpen(product)}>
            {name}
          </button>
        </h2>
        <PriceDisplay
          amountUsdt={onePressOf(product).priceUsd}
          {...{ rates, displayCurrencies }}
          className="flex flex-wrap items-baseline gap-x-2 *:text-left"
          primaryClassName="basis-full text-section"
        />
        {trip && (
          <div className="flex flex-wrap gap-1.5 py-1">
            {trip.promo_badge && (
              <Badge isTyped tone="warning">
                {trip.promo_badge}
              </Badge>
            )}
            {trip.destination && (
              <Badge isTyped tone="accent">
                {trip.destination}
              </Badge>
            )}
            {trip.departure_at && <Badge>{formatDate(storeClock(trip.departure_at))}</Badge>}
          </div>
        )}
        {description && <p className="line-clamp-2 text-note text-soft">{description}</p>}
        {trip ? <TripNotes trip={trip} /> : <Stock product={product} />}
        <button
          type="button"
          aria-label={`Compartir link: ${name}`}
          onClick={share}
          className="relative mt-auto text-note text-faint after:absolute after:-inset-x-3 after:-top-2 after:-bottom-4 hover:underline"
        >
          Compartir link
        </button>
      </div>
      <div
        className={cx(
          'relative shrink-0 self-start',
          trip ? 'w-full xl:w-34' : 'w-34 lg:max-xl:w-full',
        )}
      >
        <Photo
          sources={shownImageUrls(product).slice(0, 1)}
          sign={<Package className="size-8" />}
          className={cx(
            'rounded-field',
            trip ? 'aspect-video xl:aspect-square' : 'aspect-square lg:max-xl:aspect-video',
          )}
        />
        <span className="absolute top-0 left-0">
          <IconButton
            isPlain
            label={`Compartir ${name}`}
            icon={<Share2 />}
            onClick={share}
            className="text-white drop-shadow-[0_1px_2px_var(--color-veil)]"
          />
        </span>
        <CartControl {...props} isTrip={trip !== null} />
      </div>
    </article>
  )
}

/**
 * Shows the free seats out of the capacity, such as "Cupos: 4 / 12", and at most the first two
 * highlights: of "Playa", "Hotel" and "Cena" it prints "Playa • Hotel". The ternary yields null
 * for an empty list, where `&&` would print its length, 0.
 */
const TripNotes = ({ trip }: { trip: NonNullable<Product['travel_plan_details']> }) => (
  <>
    <p className="text-note text-soft">
      Cupos: {freeSeats(trip)} / {toNumber(trip.total_capacity)}
    </p>
    {trip.highlights?.length ? (
      <p className="text-note text-soft">{trip.highlights.slice(0, 2).join(' • ')}</p>
    ) : null}
  </>
)

function Stock({ product: { stock, product_type } }: { product: Product }) {
  // A garage sale's services come with a stock of 0, but can be ordered.
  const left = product_type === 'service' ? null : toNumber(stock, null)
  // The test is against null and not for truth, so a stock of 0 is still shown as 0. Null, for a
  // service or a stock that gives no number, draws nothing. The number is written the Venezuelan
  // way: 12000 becomes "12.000".
  return (
    left !== null && (
      <p className="text-note text-faint">Stock disponible: {left.toLocaleString('es-VE')}</p>
    )
  )
}

/** The "+" stays in place while the count grows beside it, so that it can be tapped again. */
function CartControl({
  product,
  units,
  isTrip,
  onOpen,
  onAdd,
  onRemove,
}: ProductCardProps & { isTrip: boolean }) {
  const name = product.name || 'Producto'
  // A trip already in the cart gets a plain label instead of buttons, so its count cannot be
  // changed from here. One unit reads "1 viajero en carrito" and three read "3 viajeros en
  // carrito".
  if (isTrip && units > 0) {
    return (
      <span className="absolute bottom-2 left-2 mr-2 rounded-card bg-accent px-3 py-1.5 font-semibold text-on-accent">
        {units} viajero{units !== 1 && 's'} en carrito
      </span>
    )
  }
  // What is left is an ordinary product, or a trip with no units. The trip's "+" opens the product
  // instead of adding it. The minus and the count appear from the first unit on, and the panel
  // behind them as well.
  return (
    <span
      className={cx(
        'absolute bottom-1.5 flex items-center rounded-full',
        isTrip ? 'left-1.5' : 'right-1.5',
        units > 0 && 'bg-panel',
      )}
    >
      {units > 0 && (
        <>
          <IconButton
            isPlain
            label={`Quitar ${name}`}
            icon={<Minus />}
            onClick={() => onRemove(product)}
          />
          <output aria-label={`${name} en el carrito`} className="min-w-6 text-center font-bold">
            {units}
          </output>
        </>
      )}
      <IconButton
        isMain
        label={`Agregar ${name}`}
        icon={<Plus />}
        onClick={() => (isTrip ? onOpen(product) : onAdd(product))}
      />
    </span>
  )
}
