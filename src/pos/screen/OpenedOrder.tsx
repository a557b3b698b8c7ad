/*
 * Lays out the middle of the current order: a body that scrolls and a foot that stays below it.
 * Both parts draw on the one `till` passed in, which holds the counter, checkout, drafts, tables
 * and dialogs, so nothing here keeps state of its own. Presses go back out through it: the tools
 * open dialogs or call the drafts' functions, and the table strip gets the checkout's `open`. The
 * sale itself is read from `till.counter` where the tools need it.
 */
import { useQuery } from '@tanstack/react-query'
import { Bike, FilePlus2, History, Plus } from 'lucide-react'
import { type ReactNode, Suspense } from 'react'
import { readAhead } from '@/core/net/readAhead'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { cx } from '@/ui/cx'
import { toast } from '@/ui/overlays/toast'
import { OpenSale } from '../checkout/OpenSale'
import { CustomerSection } from '../customers/CustomerSection'
import { FIRES_FOR_DELIVERY } from '../delivery/fare'
import { tillQueries } from '../queries'
import { CartLines } from '../sale/CartLines'
import { isBegun, useSale } from '../sale/sale'
import { TableStrip } from '../tables/TableStrip'
import { DeskTools, GIVES_WAY, LastInvoice, Tool } from './orderSections'
import type { Till } from './useTill'

/**
 * Rendered only for a store of type "estetica", so other stores don't render this part.
 */
const MyAppointments = lazyPart(() =>
  import('../customers/MyAppointments').then((m) => m.MyAppointments),
)
/**
 * Has a Suspense of its own without a fallback: while this code loads, only the panel's place is
 * empty and the cart around it stays on screen.
 */
const WaitingQrPanel = lazyPart(() =>
  import('../checkout/WaitingQrPanel').then((m) => m.WaitingQrPanel),
)

/** The order between its head and its total. A phone folds it away, and loads its code after the products. */
export function OpenedOrder({ till, isSheet = false }: { till: Till; isSheet?: boolean }) {
  // `isSheet` moves the sale tools, it never doubles them: in a sheet they are the body's last
  // children but for the appointments, together with the desk tools, and otherwise they stand in
  // the foot.
  return (
    <>
      {/* On a phone the tools scroll with the order: fixed above it, they leave it two lines. */}
      <OrderBody till={till}>
        {isSheet && (
          <SaleTools till={till}>
            <DeskTools till={till} />
          </SaleTools>
        )}
      </OrderBody>
      <div className={cx(isSheet && GIVES_WAY)}>
        <OrderFoot till={till}>{!isSheet && <SaleTools till={till} />}</OrderFoot>
      </div>
    </>
  )
}

/**
 * `min-h-0` lets this flex child become smaller than its content. Without it a long cart would
 * push the foot out of the column instead of scrolling.
 */
function OrderBody({ till, children }: { till: Till; children?: ReactNode }) {
  const { store } = till
  return (
    <div className="min-h-0 flex-1 overflow-x-hidden overflow-y-auto overscroll-contain px-4 pt-1 sideways:overflow-visible">
      <OpenSale of={till.checkout} />
      <LastInvoice till={till} />
      {till.qr.waiting && (
        <Suspense>
          <WaitingQrPanel of={till.qr} slug={store.slug} />
        </Suspense>
      )}
      <CartLines
        counter={till.counter}
        onLetter={(letter) => till.dialogs.open('letter', letter)}
      />
      <CustomerSection till={till} />
      {children}
      {/* Last, because it loads late: it must push nothing away under the finger. */}
      {store.store_type === 'estetica' && (
        <Extra>
          <MyAppointments storeId={store.id} />
        </Extra>
      )}
    </div>
  )
}

/** What stays in sight below the order. */
function OrderFoot({ till, children }: { till: Till; children?: ReactNode }) {
  const { store, counter, tables, hasTables, drafts, checkout } = till
  // Without tables and in a sheet, both children render nothing, so `empty:hidden` removes the
  // border and padding too. A wrapper element around `children` would defeat that.
  return (
    <div className="grid grid-cols-1 gap-1.5 border-t border-line px-4 pt-3 empty:hidden">
      {hasTables && (
        <TableStrip
          {...{ store, counter, tables }}
          open={checkout.open}
          setAside={drafts.setAside}
          onLeave={() => {
            // Waiters never open a payment, which otherwise reads the stock again. So it is read here.
            void readAhead({ ...tillQueries.catalogue(store.slug), staleTime: 60_000 })
          }}
        />
      )}
      {children}
    </div>
  )
}

function SaleTools({ till, children }: { till: Till; children?: ReactNode }) {
  const { counter, drafts, dialogs } = till
  const sale = useSale(counter)
  const { delivery } = sale
  // Counts as 0 until the wallet has been read, so Delivery starts out refused unless the sale
  // already has one. Exactly `FIRES_FOR_DELIVERY` fires are enough, one fewer is not.
  const storeFires = useQuery(tillQueries.wallet(till.store.id)).data?.fires ?? 0
  // A delivery that is set can always be looked at and removed.
  const canDeliver = storeFires >= FIRES_FOR_DELIVERY || delivery !== null
  // Delivery is never disabled like its neighbours: a refused press must still reach `onClick`,
  // which tells the cashier why.
  return (
    <div className="grid grid-cols-1 gap-1.5">
      <div className="flex flex-wrap gap-2 py-1 *:min-w-fit *:grow *:basis-2/5">
        <Tool
          icon={<Bike />}
          className={cx(!canDeliver && 'text-faint!', delivery && 'border-good!')}
          onClick={() =>
            canDeliver
              ? dialogs.open('delivery', sale)
              : toast.error(
                  `Se requieren ${FIRES_FOR_DELIVERY}+ fuegos en la billetera de la tienda para habilitar delivery.`,
                )
          }
        >
          {delivery
            ? 'Delivery configurado'
            : canDeliver
              ? 'Delivery'
              : `Delivery deshabilitado (<${FIRES_FOR_DELIVERY}🔥)`}
        </Tool>
        <Tool icon={<Plus />} disabled={!isBegun(sale)} onClick={drafts.resetSale}>
          Nueva facturación
        </Tool>
        <Tool icon={<FilePlus2 />} disabled={!isBegun(sale)} onClick={drafts.saveDraftAndReset}>
          Factura adicional
        </Tool>
        <Tool
          icon={<History />}
          disabled={drafts.drafts.length === 0}
          onClick={() => dialogs.open('drafts')}
        >
          Recuperar facturas
        </Tool>
        {children}
      </div>
      {delivery && (
        <div className="text-note text-soft *:truncate">
          <p>Dirección: {delivery.address || 'N/D'}</p>
          {delivery.link && <p>Link: {delivery.link}</p>}
        </div>
      )}
    </div>
  )
}
