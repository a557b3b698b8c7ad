import { countOf, wordFor } from '@/core/format'
import { goTo } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import { HttpFailure, isOutcomeUnknown, logFailure, showFailure } from '@/core/net/failures'
import { sameId } from '@/core/wire'
import { useLateFailure } from '@/core/writes/useLateFailure'
import { useOperation } from '@/core/writes/useOperation'
import type { Order } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { CATALOGUES } from '@/store/storeBySlug'
import { toast } from '@/ui/overlays/toast'
import { useCart } from '../CartProvider'
import { withoutOrdered } from './basket'
import { deliveryInfoOf } from './deliveryPlace'
import { keptPurchase } from './keptPurchase'
import { endTransfer } from './openTransfer'
import { endPayment } from './paymentDraft'
import {
  addressIn,
  findPlaced,
  isVisitors,
  orderAt,
  type Purchase,
  sendPurchase,
  withAnswersOf,
} from './purchase'
import { withTransferNoted } from './UnansweredTransfer'
import { useDeliveryPlaces } from './useDeliveryPlaces'

export type Ordering = ReturnType<typeof useOrdering>

const thanksFor = ({ length }: Order[]) =>
  `¡Gracias! Se ${wordFor(length, 'ha', 'han')} creado ${countOf(length, 'orden', 'órdenes')}.`

/** Long enough to be read on the way to another page. */
const READING_MS = 10_000

const CORRECTED_LATE =
  'Corregiste un documento después de enviar el pedido. Si sale con el texto anterior, escríbele a la tienda.'

const MOVED_LATE =
  'Cambiaste la entrega después de enviar el pedido, y va como lo enviaste. Escríbele a la tienda.'

const STANDS = 'Ese pedido sí había llegado. Si ya no lo quieres, escríbele a la tienda.'
/** Asked of visitors, who can't look up whether the order arrived. */
const DROPPED = '¿Descartar este pedido? Si llegó a la tienda, lo preparará.'

const calledOffBy = (storeName: string) =>
  `Tu pedido en ${storeName} había llegado, pero la tienda lo canceló. Si aún lo quieres, confírmalo otra vez.`

const notPlacedIn = (storeName: string) =>
  `No se creó tu pedido en ${storeName}. Sigue en tu bolso.`

/**
 * Orders what is in the cart. All checkouts share one operation: an order that got no answer in
 * a store isn't placed again from "Mi Bolso", nor the other way round.
 */
export function useOrdering({
  isShown,
  onPlaced,
  onRefused,
}: {
  /** False while the checkout that shows the outcome is closed. */
  isShown?: boolean
  /** The orders may be of an earlier press, in another checkout. */
  onPlaced: (orders: Order[], purchase: Purchase) => void
  onRefused: (error: unknown) => void
}) {
  const { cart, setCart } = useCart()
  const { deliveryPlaces, forgetPlace } = useDeliveryPlaces()
  const sayLate = useLateFailure('purchase', () => void goTo(paths.marketCart), isShown)
  const operation = useOperation({
    name: 'purchase',
    input: keptPurchase,
    send: (purchase: Purchase, id, wasSent) =>
      withTransferNoted(withAnswersOf(cart, purchase), wasSent, (noted, mayExist) =>
        sendPurchase(noted, id, mayExist),
      ),
    identity: ({ parts }: Purchase) => parts.map(({ storeId, lines }) => [storeId, lines]),
    movesMoney: true,
    refreshes: [CATALOGUES],
    failure: null,
    onSuccess: (orders, purchase) => {
      if (orders.length === 0) return
      // After a lost answer, orders that their store has cancelled since stay in the cart.
      const standing = orders.filter(({ status }) => !isCancelled(status))
      // A back end may have placed only some of the orders. It names their stores.
      const areNamed = orders.every(({ store_id }) =>
        purchase.parts.some(({ storeId }) => sameId(storeId, store_id)),
      )
      const parts = purchase.parts.filter(({ storeId, storeName }) => {
        const order = orderAt(orders, storeId)
        const isMissing = areNamed && !order
        const isCalledOff = isCancelled(order?.status)
        if (isMissing) toast.error(notPlacedIn(storeName), { duration: READING_MS })
        else if (isCalledOff) toast.error(calledOffBy(storeName))
        return !isMissing && !isCalledOff
      })
      if (standing.length === 0) return
      const ordered = parts.flatMap(({ lines }) => lines)
      setCart((lines) => {
        const corrected = withAnswersOf(lines, purchase)
        // The first try may have arrived, with the text from before the correction.
        if (JSON.stringify(corrected) !== JSON.stringify(purchase)) toast(CORRECTED_LATE)
        return withoutOrdered(lines, ordered)
      })
      for (const { storeId } of parts) {
        const place = deliveryPlaces[storeId]
        const isNew = place && (place.since ?? 0) > (purchase.askedAt ?? Infinity)
        if (isNew && deliveryInfoOf(place)?.address !== addressIn(purchase, storeId)) {
          toast(MOVED_LATE)
        }
        endPayment(storeId, orderAt(standing, storeId)?.invoice_number ?? null)
        endTransfer(storeId)
        forgetPlace(storeId)
      }
      toast.success('order' in purchase ? 'Orden creada exitosamente' : thanksFor(standing))
      onPlaced(standing, purchase)
    },
    onFailure: (error, purchase, isOpen) => {
      if ('bulk' in purchase) logFailure('[GlobalCart] Error in checkout:', error)
      // An unknown outcome isn't called a failure: `OpenPurchase` says what is known.
      if (isOutcomeUnknown(error)) {
        const stores = purchase.parts.map(({ storeName }) => storeName)
        return sayLate(isOpen, `llegó tu pedido a ${stores.join(' y ')}`)
      }
      if ('order' in purchase) showFailure(error, 'Error al crear orden')
      else if (!(error instanceof HttpFailure && error.wasSaid)) {
        toast.error('Error al procesar el pago global')
      }
      onRefused(error)
    },
  })
  /** Drops an order without an answer, unless it was placed. Until then nothing else can be ordered. */
  const giveUp = async () => {
    const purchase = operation.open!
    // A back end that keeps failing can't tell whether it was placed: `OpenOutcome` asks the buyer to look.
    if (operation.isFailing) return operation.setAside()
    if (isVisitors(purchase)) return window.confirm(DROPPED) && operation.setAside()
    try {
      const placed = await findPlaced(purchase)
      if (!placed) return operation.setAside()
      const stands = placed.some(({ status }) => !isCancelled(status))
      if ((await operation.settle()) && stands) toast(STANDS, { duration: READING_MS })
    } catch (error) {
      showFailure(error, 'No pudimos comprobar si llegó tu pedido')
    }
  }
  return { ...operation, giveUp }
}
