import { ShoppingBag } from 'lucide-react'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { formatUsd } from '@/core/format'
import { paths } from '@/core/paths'
import { PriceDisplay } from '@/core/PriceDisplay'
import type { PaymentMethodId } from '@/store/records'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/Dialog'
import { EmptyState } from '@/ui/EmptyState'
import { Figures } from '@/ui/Figures'
import { SelectField } from '@/ui/SelectField'
import { hasDeliveryLine } from './cartLines'
import { useCart } from './CartProvider'
import { commonCurrencies, commonMethods } from './globalCart/bulkOrder'
import { StoreGroup } from './globalCart/StoreGroup'
import { useBulkCheckout } from './globalCart/useBulkCheckout'
import { sumOfLines } from '@/store/prices'

export interface GlobalCartDrawerProps {
  show: boolean
  onClose: () => void
  /** Bs and Fires per dollar. */
  rates: { bs: number; fires: number }
}

/** The cart of every store, which can be ordered and paid at once. */
export function GlobalCartDrawer({ show, onClose, rates }: GlobalCartDrawerProps) {
  const { cart, itemsByStore, totalItems, globalTotal, deliveryLocation } = useCart()
  const navigate = useNavigate()
  const [chosen, setChosen] = useState<PaymentMethodId>('cash_usdt')
  const { checkoutGlobalCart, isOrdering } = useBulkCheckout(onClose)

  const methods = commonMethods(cart)
  const method = methods.find(({ id }) => id === chosen) ?? methods[0]
  const currencies = commonCurrencies(cart)
  const productsTotal = sumOfLines(cart)
  const quoted = itemsByStore.filter((group) => !hasDeliveryLine(group))

  const leaveFor = (path: string) => {
    onClose()
    void navigate(path)
  }

  return (
    <Dialog
      isDrawer
      isOpen={show}
      title="Mi Bolso"
      note={`${totalItems} productos en total`}
      onClose={onClose}
    >
      <div className="flex min-h-full flex-col">
        {cart.length === 0 ? (
          <EmptyState
            icon={<ShoppingBag />}
            title={<h3>Tu carrito está vacío</h3>}
            action={<Button onClick={() => leaveFor(paths.market)}>Empezar a comprar</Button>}
          >
            Agrega productos de cualquier tienda del Mercado.
          </EmptyState>
        ) : (
          <>
            <div className="grid grow content-start gap-6 pb-5">
              {itemsByStore.map((group) => (
                <StoreGroup
                  key={group.store_id}
                  {...{ group, rates }}
                  onVisit={() => leaveFor(paths.store(group.store_slug))}
                />
              ))}
              <Figures
                figures={[
                  { label: 'Suma de productos', value: formatUsd(productsTotal) },
                  ...(deliveryLocation && quoted.length > 0
                    ? [
                        {
                          label: `Total Delivery (${quoted.length} tiendas)`,
                          value: `+${formatUsd(globalTotal - productsTotal)}`,
                        },
                      ]
                    : []),
                ]}
              />
              {method ? (
                <SelectField
                  label="Método de Pago Global"
                  options={methods.map(({ id, label }) => ({ value: id, label }))}
                  value={method.id}
                  onChange={setChosen}
                />
              ) : (
                <Notice tone="warning">
                  No hay un método de pago común para todas las tiendas en tu carrito. Por favor,
                  realiza la compra en cada tienda individualmente.
                </Notice>
              )}
              {!deliveryLocation && (
                <p className="text-note text-faint">
                  * Agrega tu ubicación en el carrito de cualquier tienda para calcular los envíos.
                </p>
              )}
            </div>
            <DialogActions>
              <div className="px-0!">
                <div className="text-note text-soft">Total Global</div>
                <PriceDisplay
                  amountUsdt={globalTotal}
                  rates={rates}
                  displayCurrencies={currencies}
                  className="text-left!"
                  primaryClassName="text-section"
                />
              </div>
              <Button
                disabled={!method}
                isBusy={isOrdering}
                onClick={() => method && checkoutGlobalCart(method.id)}
                className="flex-none! self-center whitespace-nowrap"
              >
                PAGAR TODO GLOBAL
              </Button>
            </DialogActions>
          </>
        )}
      </div>
      <SignInOnTheSpot />
    </Dialog>
  )
}
