/*
 * Shows one store's public page for the slug in the address. StorefrontPage reads the store and
 * chooses between gone, loading, failed and the page itself. StorePage then holds what its parts
 * share: the open product dialog, a scanned offer, the order just placed, the product being shared
 * and whether the cart is open. Catalogue, dialog and offer all work with the same addToCart, and
 * the checkout reports back through callbacks when the cart closes, a document is to be reopened
 * or an order is made.
 */
import { Store as StoreSign } from 'lucide-react'
import { use, useEffect, useState } from 'react'
import { useParams } from 'react-router'
import { fiatQuery } from '@/core/money/fiat'
import { statusOf } from '@/core/net/failures'
import { readAhead } from '@/core/net/readAhead'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { OverThePage } from '@/core/screens/overThePage'
import { StoreGone } from '@/core/screens/StoreGone'
import { sameId } from '@/core/wire'
import { onePressOf } from '@/options/whatIsMissing'
import { useRaffleQueryGuard } from '@/raffles/raffleQueryGuard'
import { useRates } from '@/store/money/useRates'
import type { Product } from '@/store/records'
import { storeBySlugQuery, type StoreCatalogue, useStoreBySlug } from '@/store/storeBySlug'
import { TAKES_NO_ORDERS, displayCurrenciesOf, isGarageSale } from '@/store/storeTraits'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { PageSpinner } from '@/ui/Spinner'
import { useCart } from './CartProvider'
import { keptPayment } from './checkout/keptPayment'
import { StoreCheckout } from './checkout/StoreCheckout'
import { unitsByProduct } from './globalCart/cartLines'
import { CartButton } from './page/CartButton'
import { Catalogue } from './page/Catalogue'
import { StoreHeader } from './page/StoreHeader'
import { useBuying } from './page/useBuying'
import { useLinkedProduct } from './page/useLinkedProduct'
import { usePlacedOrder } from './page/usePlacedOrder'
import { useScannedOffer } from './page/useScannedOffer'

const ProductModal = lazyPart(() => import('./ProductModal').then((m) => m.ProductModal))
const ProductShareModal = lazyPart(() =>
  import('./page/ProductShareModal').then((m) => m.ProductShareModal),
)
const PlacedOrderNotice = lazyPart(() =>
  import('./page/PlacedOrderNotice').then((m) => m.PlacedOrderNotice),
)
const OfferModal = lazyPart(() => import('./page/OfferModal').then((m) => m.OfferModal))

/**
 * Runs both reads at once, so the wait is that of the slower one and not their sum. The promise
 * rejects as soon as either read does.
 */
export const readStore = (slug: string) =>
  Promise.all([readAhead(storeBySlugQuery(slug)), readAhead(fiatQuery)])

/** The public page of one store. */
export function StorefrontPage() {
  const { slug = '' } = useParams()
  useRaffleQueryGuard()
  const { data, error, isPending, isFetching, refetch } = useStoreBySlug(slug)
  // This test comes before the one for data: once a new read answers 404, the store counts as gone
  // even if an earlier answer is still held. After another kind of error a store that was already
  // read stays on screen.
  if (statusOf(error) === 404) return <StoreGone />
  if (data?.store.id) {
    // The key gives each slug a StorePage of its own, so an open cart or a product being shared
    // doesn't carry over when the route moves to another store. areOfNow is true only while no
    // read is running and the last one didn't fail; until then the products may be an older
    // answer.
    return <StorePage key={slug} {...data} areOfNow={!isFetching && !error} />
  }
  // Past this line there is either an error without a usable store or an answer that holds none,
  // and the title below tells the two apart.
  if (isPending) return <PageSpinner />
  return (
    <EmptyState
      icon={<StoreSign />}
      title={
        <h1 className="text-section">{error ? 'Tienda no disponible' : 'Tienda no encontrada'}</h1>
      }
      action={<Button onClick={() => void refetch()}>Reintentar</Button>}
    />
  )
}

/**
 * Keyed by the store's subscription status. A status without an entry here shows no notice.
 */
const SUBSCRIPTION_NOTICES: Record<string, string> = {
  inactive: TAKES_NO_ORDERS,
  grace_period:
    'Esta tienda está en período de gracia. Pronto se desactivará si no se paga la suscripción.',
}

function StorePage({
  store,
  categories,
  products,
  areOfNow,
}: StoreCatalogue & { areOfNow: boolean }) {
  const { cart, updateQuantity } = useCart()
  const rates = useRates()
  const displayCurrencies = displayCurrenciesOf(store.settings)
  const addToCart = useBuying(store)
  // addToCart has to exist before these two hooks, and the offer also takes the dialog, so their
  // order matters.
  const dialog = useLinkedProduct(products, addToCart, areOfNow)
  const offer = useScannedOffer(products, addToCart, dialog)
  const [isCartOpen, setIsCartOpen] = useState(false)
  // After a reload an open payment opens again, once a purchase of Fires for it is closed.
  const [wasPaying, setWasPaying] = useState(() => keptPayment(store.id, cart)?.isOpen ?? false)
  const { isCovered } = use(OverThePage)
  // State is set during render here, so React renders this component again before it goes on to
  // the children. Clearing wasPaying in the same step ends the repetition, and it also means that
  // a cart the buyer closes later stays closed. While something covers the page, wasPaying stays
  // true and the cart waits.
  if (wasPaying && !isCovered) {
    setWasPaying(false)
    setIsCartOpen(true)
  }
  const placed = usePlacedOrder(store.id)
  // Closing passes through isOpen: false with the product still held, so that the modal has
  // something to show while it closes. Null takes it off the page altogether.
  const [sharing, setSharing] = useState<{ product: Product; isOpen: boolean } | null>(null)
  const share = (product: Product) => setSharing({ product, isOpen: true })
  const notice = SUBSCRIPTION_NOTICES[store.subscription_status ?? '']

  // Loaded ahead, so that the first tap on a product is answered at once.
  useEffect(() => ProductModal.preload(), [])

  const addOne = (product: Product) => {
    // When the product has something to ask, one press can't settle its options, so the dialog
    // opens. Otherwise the options found here go into the cart with it.
    const { options, asked } = onePressOf(product)
    if (asked) dialog.open(product)
    else addToCart({ product, modifiers: options })
  }
  /** Takes one unit off the product's newest line. */
  const removeOne = ({ id }: Product) => {
    // One product can stand in several lines. With a first line of 2 units and a later one of 1,
    // the change of -1 goes to the later line and the first keeps its 2. A product that isn't in
    // the cart changes nothing.
    const line = cart.findLast(({ product }) => sameId(product?.id, id))
    if (line) updateQuantity(line.signature, -1)
  }

  return (
    <>
      {notice && (
        <div className="mb-4">
          <Notice tone="warning">{notice}</Notice>
        </div>
      )}
      <StoreHeader store={store} />
      <Catalogue
        {...{ categories, products, rates, displayCurrencies }}
        unitsInCart={unitsByProduct(cart)}
        onOpen={dialog.open}
        onAdd={addOne}
        onRemove={removeOne}
        onShare={share}
      />
      {placed.order && (
        <Extra key={placed.order.invoiceNumber}>
          <PlacedOrderNotice slug={store.slug} order={placed.order} onClose={placed.close} />
        </Extra>
      )}
      <CartButton isOpen={isCartOpen} onPress={() => setIsCartOpen(!isCartOpen)} />

      <MountOnOpen isOpen={offer.isOpen} onClose={offer.close}>
        <OfferModal {...offer} />
      </MountOnOpen>
      <MountOnOpen isOpen={dialog.product !== null} onClose={dialog.close}>
        <ProductModal
          {...{ dialog, rates, displayCurrencies, addToCart }}
          onShare={share}
          store={{ id: store.id, slug: store.slug, type: store.store_type }}
          seller={isGarageSale(store) ? store : undefined}
        />
      </MountOnOpen>
      <StoreCheckout
        {...{ store, rates, displayCurrencies, isCartOpen }}
        onCloseCart={() => setIsCartOpen(false)}
        onReopenDocument={(line, entry) => {
          // The cart closes as the product dialog opens on the document, so the two don't lie over
          // each other.
          setIsCartOpen(false)
          dialog.reopenDocument(line, entry)
        }}
        onOrdered={placed.add}
      />
      {sharing && (
        <MountOnOpen isOpen={sharing.isOpen} onClose={() => setSharing(null)}>
          <ProductShareModal
            {...sharing}
            store={store}
            onClose={() => setSharing({ ...sharing, isOpen: false })}
          />
        </MountOnOpen>
      )}
    </>
  )
}
