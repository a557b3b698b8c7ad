/*
 * Draws the cart as a side dialog: the lines grouped by store, the totals of the visited store and
 * the button that pays it. CartDrawer keeps no state; the basket, the notice and the callbacks
 * come from its caller. The visited store's lines are taken from the basket and those of other
 * stores straight from the cart, so what is listed for this store is what its totals are made
 * from. StoreLines frames each group and dims the ones that can't be paid here.
 */
import { ShoppingCart, Store as StoreIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { countOf, formatUsd } from '@/core/format'
import { PriceDisplay } from '@/core/money/PriceDisplay'
import { sameId } from '@/core/wire'
import type { CartLine, CartStoreGroup, DocFormEntry } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { nameAmong } from '@/store/people/staffMemberships'
import type { Store } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { Dialog, DialogFooter } from '@/ui/overlays/Dialog'
import { groupByStore } from '../globalCart/cartLines'
import type { Basket } from './basket'
import { DeliveryLine, ProductLine } from './CartLines'
import { DeliveryRow } from './DeliveryRow'

/**
 * The component names every prop except rates and displayCurrencies. Those two stay together in
 * its rest object, prices, which is spread into whatever shows an amount. A prop added here and
 * not named there would be passed along with them.
 */
interface CartDrawerProps {
  isOpen: boolean
  onClose: () => void
  /** The lines of every store. */
  cart: CartLine[]
  /**
   * The store being visited. It decides which group comes first and whether delivery can be
   * offered.
   */
  store: Store
  /**
   * What is about to be paid at the visited store. It holds nothing of the other stores, so
   * subtotal and total leave them out.
   */
  basket: Basket
  rates: CurrencySnapshot
  displayCurrencies: string[]
  /**
   * True while an order is being sent. The pay button is then disabled, so that a second press
   * can't start another.
   */
  isPlacing: boolean
  /** What the store won't accept, to be corrected here, or an order whose outcome isn't known. */
  notice: ReactNode
  onChooseLocation: () => void
  /**
   * Serves both the delivery line of the visited store and the delivery row under the subtotal.
   */
  onRemoveDelivery: () => void
  onPay: () => void
  onReopenDocument: (line: CartLine, entry: DocFormEntry) => void
  /** The dialogs that open above the cart. */
  children: ReactNode
}

/** The whole cart, with the visited store first. Only that store is paid here. */
export function CartDrawer({
  isOpen,
  onClose,
  cart,
  store,
  basket,
  isPlacing,
  notice,
  onChooseLocation,
  onRemoveDelivery,
  onPay,
  onReopenDocument,
  children,
  ...prices
}: CartDrawerProps) {
  const isHere = ({ store_id }: CartStoreGroup) => sameId(store_id, store.id)
  // Names are looked up among all groups, so the full list is kept beside the others. With lines
  // of stores A and B and a visit to B, the order becomes B, A. If the cart holds nothing of the
  // visited store, it gets no group, and the empty basket keeps the pay button disabled.
  const groups = groupByStore(cart)
  const others = groups.filter((group) => !isHere(group))

  // The note counts the lines of all stores, not their units: one line of 3 units and one of 1
  // count as 2. A delivery line of another store gets no onRemove, because the callback here
  // concerns the visited store alone; DeliveryLine then removes it by itself.
  return (
    <Dialog
      side="right"
      isOpen={isOpen}
      title="Tu Carrito"
      note={`${countOf(cart.length, 'producto')} en total`}
      closeLabel="Cerrar carrito"
      onClose={onClose}
    >
      {cart.length === 0 ? (
        <>
          {notice}
          <EmptyState
            icon={<ShoppingCart />}
            title="Tu carrito está vacío"
            action={<Button onClick={onClose}>COMENZAR A COMPRAR</Button>}
          >
            Explora nuestras tiendas y agrega productos para verlos aquí.
          </EmptyState>
        </>
      ) : (
        <div className="flex min-h-full flex-col">
          <div className="grid grow content-start gap-6 pb-4 *:min-w-0">
            {notice}
            {[...groups.filter(isHere), ...others].map((group) => (
              <StoreLines
                key={group.store_id}
                name={nameAmong(groups, group)}
                isHere={isHere(group)}
              >
                {(isHere(group) ? basket.lines : group.items).map((line) =>
                  line.is_delivery ? (
                    <DeliveryLine
                      key={line.signature}
                      {...{ line, ...prices }}
                      onRemove={isHere(group) ? onRemoveDelivery : undefined}
                    />
                  ) : (
                    <ProductLine
                      key={line.signature}
                      {...{ line, onReopenDocument, ...prices }}
                      isHere={isHere(group)}
                    />
                  ),
                )}
              </StoreLines>
            ))}
            <div className="grid gap-1 border-t border-line pt-4">
              <div className="flex justify-between gap-3 text-soft">
                <span>Subtotal tienda actual</span>
                <span>{formatUsd(basket.subtotal)}</span>
              </div>
              <DeliveryRow
                {...{ basket, onChooseLocation }}
                onRemove={onRemoveDelivery}
                canDeliver={store.can_do_delivery === true}
              />
            </div>
            {others.length > 0 && (
              <p className="text-note text-faint">
                * Tienes productos de otras tiendas en tu carrito global.
                <br />
                Se mantendrán guardados hasta que visites sus respectivas tiendas.
              </p>
            )}
          </div>
          <DialogFooter className="flex items-center justify-between gap-3">
            <div>
              <div className="text-note text-soft">Total a pagar</div>
              <PriceDisplay
                {...prices}
                amountUsdt={basket.total}
                className="text-left!"
                primaryClassName="text-section"
              />
            </div>
            <Button disabled={basket.items.length === 0 || isPlacing} onClick={onPay}>
              {isPlacing ? 'PROCESANDO...' : 'PAGAR AHORA'}
            </Button>
          </DialogFooter>
        </div>
      )}
      {children}
      <SignInOnTheSpot />
    </Dialog>
  )
}

/**
 * One store's part of the list. A group of another store is grey until it is hovered or holds the
 * focus, so its controls remain usable by mouse and keyboard.
 */
function StoreLines({
  name,
  isHere,
  children,
}: {
  /**
   * May be empty: another store then gets a general title, while the visited one shows its prefix
   * alone.
   */
  name: string
  isHere: boolean
  children: ReactNode
}) {
  return (
    <section
      className={cx(
        'grid gap-3 *:min-w-0',
        !isHere && 'grayscale focus-within:grayscale-0 hover:grayscale-0 [&_img]:opacity-60',
      )}
    >
      <h3 className={cx('flex items-center gap-2 font-bold', isHere ? 'text-accent' : 'text-soft')}>
        <StoreIcon className="size-4 shrink-0" />
        <span className="min-w-0 flex-1 wrap-anywhere">
          {isHere ? `Tienda Actual: ${name}` : name || 'Tienda desconocida'}
        </span>
        {!isHere && <Badge>Guardado</Badge>}
      </h3>
      <ul className="divide-y divide-line">{children}</ul>
    </section>
  )
}
