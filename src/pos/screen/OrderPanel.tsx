import {
  ChevronDown,
  ChevronUp,
  PanelRightClose,
  PanelRightOpen,
  ShoppingCart,
  Wallet,
} from 'lucide-react'
import { type ComponentProps, type PointerEvent, Suspense, useEffect, useState } from 'react'
import { formatCount } from '@/core/format'
import { lazyPart } from '@/core/screens/lazyPart'
import { Boundary, Broken } from '@/ui/Boundary'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'
import { IconButton } from '@/ui/IconButton'
import { OpenSale } from '../checkout/OpenSale'
import { unitsIn } from '../sale/cart'
import { goodsTotalOf, useSale } from '../sale/sale'
import { GIVES_WAY, LastInvoice, OrderHead, PayBar } from './orderSections'
import type { Till } from './useTill'
import { useWaitingOrders } from './useWaitingOrders'

export const DESKTOP = '(width >= 64rem)'

const OpenedOrder = lazyPart(() => import('./OpenedOrder').then((m) => m.OpenedOrder))
// On a desktop the order is in sight from the start, so its code loads together with the products.
if (globalThis.matchMedia?.(DESKTOP).matches) void OpenedOrder.whenLoaded()

/** If the order's code can't be loaded, the products can still be sold. */
const Opened = (order: ComponentProps<typeof OpenedOrder>) => (
  <Boundary fallback={() => <Broken />}>
    <Suspense fallback={<div className="flex-1" />}>
      <OpenedOrder {...order} />
    </Suspense>
  </Boundary>
)

const WIDTH_PX = { above: 350, below: 900 }
/** The panel's first width, which leaves a tablet three products in a row. */
const FIRST_WIDTH = 'min(450px, 37vw)'
const COLUMN =
  'sticky top-(--bar-top) -my-4 -mr-6 flex h-[calc(100dvh-var(--bar-top))] shrink-0 flex-col rounded-tl-card border-t border-l border-line bg-panel'

/** The order beside the catalogue, on a desktop: as wide as it is dragged, or a narrow strip. */
export function OrderColumn({
  till,
  isExpanded,
  onExpand,
}: {
  till: Till
  isExpanded: boolean
  onExpand: (isExpanded: boolean) => void
}) {
  const [width, setWidth] = useState<number | string>(FIRST_WIDTH)
  const drag = ({ currentTarget, pointerId, clientX }: PointerEvent) => {
    const wanted = window.innerWidth - clientX
    const fits = wanted > WIDTH_PX.above && wanted < WIDTH_PX.below
    if (fits && currentTarget.hasPointerCapture(pointerId)) setWidth(wanted)
  }
  if (!isExpanded) return <OrderStrip till={till} onExpand={() => onExpand(true)} />
  return (
    <section
      aria-label="Orden Actual"
      className={cx(COLUMN, 'max-w-[calc(100%-22rem)]')}
      style={{ width }}
    >
      <div
        aria-hidden
        onPointerMove={drag}
        onPointerDown={(event) => {
          // Keeps the drag from selecting text.
          event.preventDefault()
          event.currentTarget.setPointerCapture(event.pointerId)
        }}
        className="absolute inset-y-4 -left-1.5 w-3 cursor-col-resize touch-none rounded-full hover:bg-accent/30"
      />
      <OrderHead till={till}>
        <IconButton
          isPlain
          label="Colapsar panel"
          icon={<PanelRightClose />}
          onClick={() => onExpand(false)}
        />
      </OrderHead>
      <Opened till={till} />
      <PayBar till={till} isDetailed />
    </section>
  )
}

function OrderStrip({ till, onExpand }: { till: Till; onExpand: () => void }) {
  const sale = useSale(till.counter)
  const { cart } = sale
  const { isOpen } = till.cash
  return (
    <section aria-label="Orden Actual" className={cx(COLUMN, 'w-[70px] items-center gap-3 py-4')}>
      <IconButton isPlain label="Expandir Orden" icon={<PanelRightOpen />} onClick={onExpand} />
      <IconButton
        label="Ver Carrito"
        icon={<ShoppingCart />}
        count={unitsIn(cart)}
        onClick={onExpand}
      />
      <p className="mt-auto text-center text-note text-soft">
        Total <b className="block text-body text-ink">${formatCount(goodsTotalOf(sale, cart))}</b>
      </p>
      <IconButton
        isMain
        label={isOpen ? 'Proceder al Pago' : 'Abrir Caja'}
        icon={<Wallet />}
        onClick={() => {
          if (!isOpen || cart.length === 0) onExpand()
          till.openPayment()
        }}
      />
    </section>
  )
}

/** The order below the catalogue, on a phone: total and "Pagar" stay under the thumb. */
export function OrderSheet({ till }: { till: Till }) {
  useEffect(() => OpenedOrder.preload(), [])
  const waitingId = till.qr.waiting?.orderId
  const { lastSale } = till
  const { newOnes } = useWaitingOrders(till)
  const [sheet, setSheet] = useState({
    isExpanded: false,
    waitingId: undefined as typeof waitingId,
    lastSale,
  })
  const isExpanded =
    // After a sale the sheet closes: the next order begins with the catalogue.
    (sheet.isExpanded && sheet.lastSale === lastSale) ||
    // For a new QR it opens, so that the customer can be shown the code.
    (waitingId !== undefined && waitingId !== sheet.waitingId)
  return (
    <Docked at="sheet">
      <section
        aria-label="Orden Actual"
        className={cx(
          'group/order flex flex-col rounded-t-[24px] border border-b-0 border-line bg-panel',
          // Held sideways, a phone has no room for a scrolling list, so the whole sheet scrolls.
          isExpanded
            ? 'h-[max(60dvh,min(29rem,100dvh-9rem))] sideways:block sideways:overflow-y-auto'
            : // In one row, so that a low page shows more of the products.
              'low:flex-row low:flex-wrap low:items-center low:pt-2 low:pr-4',
        )}
      >
        <OrderHead till={till} isFolded={!isExpanded}>
          <IconButton
            label={isExpanded ? 'Colapsar' : 'Expandir'}
            icon={isExpanded ? <ChevronDown /> : <ChevronUp />}
            // A folded sheet hides "Pedidos activos", so the number of new orders stands here.
            count={isExpanded ? 0 : newOnes}
            className={cx(!isExpanded && 'low:order-last')}
            onClick={() => setSheet({ isExpanded: !isExpanded, waitingId, lastSale })}
          />
        </OrderHead>
        {isExpanded ? (
          <Opened till={till} isSheet />
        ) : (
          <div className="px-4 empty:hidden low:order-first low:basis-full">
            <OpenSale of={till.checkout} />
            <LastInvoice till={till} />
          </div>
        )}
        <div className={cx(!isExpanded && 'grow', GIVES_WAY)}>
          <PayBar till={till} isDetailed={isExpanded} />
        </div>
      </section>
    </Docked>
  )
}
