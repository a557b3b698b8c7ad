/*
 * Draws one product found by the market search, with its price, its store and one control at the
 * end. What the product still asks of the buyer picks that control: a sold-out word, a button that
 * opens the dialog, a button that leads to the store's page, or a direct cart counter. The counter
 * works on the shared cart, so it shows what was added elsewhere too.
 */
import { CalendarClock, Image, PencilLine, Plus, Store } from 'lucide-react'
import { useRef } from 'react'
import { flushSync } from 'react-dom'
import { Link, useNavigate } from 'react-router'
import { mediaUrlVersioned } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { optionText } from '@/options/optionText'
import { onePressOf } from '@/options/whatIsMissing'
import { goodsKey } from '@/store/products/goodsKey'
import { modifierPriceUsd } from '@/store/products/prices'
import { departureDay } from '@/store/products/trips'
import type { ProductModifier } from '@/store/records'
import { soldOutWord } from '@/store/stock/stock'
import { useCart } from '@/storefront/CartProvider'
import { Badge } from '@/ui/Badge'
import { Stepper } from '@/ui/fields/Stepper'
import { IconButton } from '@/ui/IconButton'
import { Photo } from '@/ui/Photo'
import { MarketPrice } from '../home/MarketPrice'
import type { ProductSearchHit } from '../records'
import { DeliveryMark } from '../stores/DeliveryMark'

export function MarketSearchRow({
  hit,
  storeName,
  onOpen,
}: {
  hit: ProductSearchHit
  storeName: string
  /**
   * Called from the product's name and, when a choice is still open, from the plus button as well.
   */
  onOpen: () => void
}) {
  const navigate = useNavigate()
  // The options are those that go into the cart with one press. A falsy asked means that nothing
  // is left to fill in; 'choice' is settled in the dialog, and the other values lead to the
  // product on its store's page.
  const { priceUsd, options, asked } = onePressOf(hit)
  // This is tested before asked, so a sold-out product offers no button, whatever it would still
  // need.
  const soldOut = soldOutWord(hit)
  const departure = departureDay(hit)
  // Only options that cost extra are named beside the price. The free ones still go to
  // CartControl, since they are part of what is added.
  const paid = options.filter((option) => modifierPriceUsd(option) > 0)
  return (
    <li
      data-openable
      className="relative flex cursor-pointer items-center gap-3 p-3 transition-colors duration-150 hover:bg-raised"
    >
      <Photo
        sources={[hit.image_thumb_url, hit.image_url].map((url) => mediaUrlVersioned(url, hit.id))}
        sign={<Image />}
        className="size-14 shrink-0 rounded-field"
      />
      <div className="grid min-w-0 flex-1 grid-cols-1 justify-items-start">
        <button
          type="button"
          data-hit
          data-opener
          onClick={onOpen}
          className="text-left leading-snug font-semibold wrap-anywhere outline-none after:pointer-events-none after:absolute after:inset-0.5 after:rounded-card focus-visible:after:outline-2 focus-visible:after:outline-accent"
        >
          {hit.name} {hit.can_do_delivery && <DeliveryMark className="text-fire" />}
        </button>
        {paid.length > 0 && (
          <span className="text-note text-soft">{paid.map(optionText).join(', ')}</span>
        )}
        {departure && <Badge>{departure}</Badge>}
        <MarketPrice usd={priceUsd} />
        <Link
          to={paths.storeVisit(hit.store_slug, String(hit.id))}
          title="Ir a la tienda"
          className="relative -mb-2 flex max-w-full items-center gap-1.5 pb-2 text-note font-medium text-accent hover:underline"
        >
          <Store className="size-3.5 shrink-0" />
          <span className="truncate">{storeName}</span>
        </Link>
      </div>
      <div className="relative flex shrink-0">
        {soldOut ? (
          <span className="self-center text-note text-bad">{soldOut}</span>
        ) : asked === 'choice' ? (
          <IconButton isMain label={`Agregar ${hit.name}`} icon={<Plus />} onClick={onOpen} />
        ) : asked ? (
          <IconButton
            isMain
            label={`${asked === 'hour' ? 'Elegir horario' : 'Llenar datos'}: ${hit.name}`}
            icon={asked === 'hour' ? <CalendarClock /> : <PencilLine />}
            onClick={() => void navigate(paths.storeProduct(hit.store_slug, String(hit.id)))}
          />
        ) : (
          <CartControl hit={hit} options={options} />
        )}
      </div>
    </li>
  )
}

/** Counts the product with the options that the row shows. Other options are chosen in the dialog. */
function CartControl({ hit, options }: { hit: ProductSearchHit; options: ProductModifier[] }) {
  const { cart, addToCart, updateQuantity } = useCart()
  // The ref is on the wrapper, which stays in place when the plus button and the stepper replace
  // each other.
  const control = useRef<HTMLSpanElement>(null)
  // The signature covers the product and its options, so the same product with other options is
  // another line and isn't counted here.
  const line = cart.find(
    ({ signature }) => signature === goodsKey({ id: hit.id, modifiers: options }),
  )
  // Without a line the product is added and the step's size is ignored; with one, the step changes
  // its quantity. The first press on plus therefore adds, and the second calls updateQuantity with
  // 1.
  const step = (by: number) => {
    // React would otherwise render after this handler, and the focus check below would still see
    // the old button.
    flushSync(() =>
      line ? updateQuantity(line.signature, by) : addToCart({ product: hit, modifiers: options }),
    )
    // The first and the last unit replace the focused button, so the new one takes the focus.
    if (!control.current?.matches(':focus-within')) {
      // After the first unit this is the last button of the stepper, and after the last unit the
      // lone plus button.
      control.current?.querySelector<HTMLElement>('button:last-of-type')?.focus()
    }
  }
  return (
    <span ref={control}>
      {line ? (
        <Stepper label={hit.name} count={line.quantity} onStep={step} className="*:[button]:w-9" />
      ) : (
        <IconButton isMain label={`Agregar ${hit.name}`} icon={<Plus />} onClick={() => step(1)} />
      )}
    </span>
  )
}
