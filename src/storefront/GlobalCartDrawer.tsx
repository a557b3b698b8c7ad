/*
 * Shows the lines of every store in one side dialog and sends them as a single bulk order with one
 * payment method. GlobalCartDrawer holds what must outlast the dialog's content: the preferred
 * method and the way to leave for another page. Bag turns the cart into baskets, offers the
 * methods that the stores have in common and adds up the figures. Pressing the button checks
 * refusals first, then the sign-in, and only then runs the order, whose outcome comes back through
 * the callbacks given to useOrdering.
 */
import { ShoppingBag } from 'lucide-react'
import { useLayoutEffect, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { countOf, formatUsd } from '@/core/format'
import { paths } from '@/core/links/paths'
import { useBalance } from '@/core/money/balance'
import { InsufficientFiresModal } from '@/core/money/InsufficientFiresModal'
import { PriceDisplay } from '@/core/money/PriceDisplay'
import { WhoseBalance } from '@/core/money/WhoseBalance'
import { getBackendErrorMessage } from '@/core/net/failures'
import { useIsHere } from '@/core/screens/useIsHere'
import { useAuth } from '@/core/session/session'
import { paymentMethodOf } from '@/store/money/paymentMethods'
import { nameAmong } from '@/store/people/staffMemberships'
import type { PaymentMethodId } from '@/store/records'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { SelectField } from '@/ui/fields/SelectField'
import { Figures } from '@/ui/Figures'
import { Dialog, DialogActions, DialogPoint } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { useCart } from './CartProvider'
import { AtTheDoor } from './checkout/AtTheDoor'
import { OpenPurchase } from './checkout/OpenPurchase'
import { partOf } from './checkout/purchase'
import { useOrdering } from './checkout/useOrdering'
import { commonCurrencies, commonMethods, takesMethod, toBulkOrder } from './globalCart/bulkOrder'
import { adoptVisitorLines, SIGN_IN_TO_BUY } from './globalCart/cartStore'
import { StoreGroup } from './globalCart/StoreGroup'
import { useBaskets } from './globalCart/useBaskets'

/**
 * Shown in two places when the method in use is no longer offered: as the placeholder of the
 * select and beside the pay button.
 */
const CHOOSE = 'Elige cómo pagar'

export interface GlobalCartDrawerProps {
  show: boolean
  onClose: () => void
  /** Bolívares and Fires per dollar. */
  rates: { bs: number; fires: number }
}

/** The cart of every store, which can be ordered and paid at once. */
export function GlobalCartDrawer({ show, onClose, rates }: GlobalCartDrawerProps) {
  const { totalItems } = useCart()
  const navigate = useNavigate()
  // Held here because Bag loses its state whenever the drawer closes. It is only a preference: if
  // the stores don't have this method in common, Bag falls back to the first one they share.
  const [chosen, setChosen] = useState<PaymentMethodId>('cash_usdt')
  // Closes the drawer as well as navigating, so that it doesn't stay open over the page it leads
  // to.
  const leaveFor = (path: string) => {
    onClose()
    void navigate(path)
  }
  // Called here and not in Bag, so that it runs even while the drawer is closed.
  useBagFromBeforeSignIn()

  return (
    <Dialog
      side="right"
      isOpen={show}
      title="Mi Bolso"
      note={`${countOf(totalItems, 'producto')} en total`}
      onClose={onClose}
    >
      <div className="flex min-h-full flex-col">
        <Bag {...{ rates, chosen, setChosen, leaveFor }} />
      </div>
      <SignInOnTheSpot />
    </Dialog>
  )
}

/** A visitor who goes to the login from this cart finds the same goods on their return. */
function useBagFromBeforeSignIn() {
  const userId = useAuth().user?.id
  const { pathname, search } = useLocation()
  // Path and query are compared as one string, so an additional parameter makes this false. The
  // login in checkoutGlobalCart is given the same path to return to.
  const isBack = pathname + search === paths.marketCart
  // A layout effect runs before the browser paints, so the lines are adopted before the buyer sees
  // the page. Both values are dependencies because the user may become known only after the
  // address is already right.
  useLayoutEffect(() => {
    if (isBack && userId) adoptVisitorLines(userId)
  }, [isBack, userId])
}

/** Mounted only while the drawer is open, so that the stores are asked for prices and fees only then. */
function Bag({
  rates,
  chosen,
  setChosen,
  leaveFor,
}: Pick<GlobalCartDrawerProps, 'rates'> & {
  chosen: PaymentMethodId
  setChosen: (method: PaymentMethodId) => void
  leaveFor: (path: string) => void
}) {
  const { user } = useAuth()
  const { cart } = useCart()
  const { baskets, isReading, lookAgain } = useBaskets()
  const isHere = useIsHere()
  const balance = useBalance()
  const [isShortOfFires, setIsShortOfFires] = useState(false)
  const ordering = useOrdering({
    // Only a purchase with a bulk part leads to the profile. isHere is asked when the order has
    // been placed, not when the button is pressed, because the buyer may have moved on in between.
    onPlaced: (_, purchase) => 'bulk' in purchase && isHere() && leaveFor(paths.profile),
    onRefused: (error) => {
      // The case is recognised by the wording of the backend's message, in upper or lower case. If
      // that wording changes, a lack of Fires is treated like any other refusal and the modal
      // stays closed.
      if (/fuegos insuficiente/i.test(getBackendErrorMessage(error, ''))) setIsShortOfFires(true)
      // The lines then show what the store has refused.
      else lookAgain()
    },
  })

  const methods = commonMethods(baskets)
  // The method that was shown stays until the buyer chooses another: it must not change from
  // cash to Fires under their finger.
  const [shown, setShown] = useState<PaymentMethodId>()
  // The preferred method wins if all the stores share it, otherwise the first shared one does.
  // With none in common this is undefined.
  const first = methods.find(({ id }) => id === chosen) ?? methods[0]
  // Set while rendering, which React answers by rendering again at once. The check of shown ends
  // the repetition, and waiting for isReading keeps a half-read list from fixing the method.
  if (!shown && !isReading && first) setShown(first.id)
  // Looked up again at each render, because the shared methods change with the baskets. If
  // cash_usdt was shown and only fires is left, method is undefined although shown still holds
  // cash_usdt, and nothing can be paid until the buyer chooses.
  const method = shown ? methods.find(({ id }) => id === shown) : first
  // Tells a method that has dropped out from stores with nothing in common, where a notice
  // replaces the select.
  const isGone = !method && methods.length > 0
  const currencies = commonCurrencies(baskets)
  // Any state but 'none' counts, so a store whose quote has failed is still among the deliveries.
  const delivered = baskets.filter(({ quote }) => quote.state !== 'none')
  // Adds one figure over all baskets: totals of 10 and 5 give 15, and no baskets give 0.
  const sumOf = (figure: 'subtotal' | 'fee' | 'total') =>
    baskets.reduce((sum, basket) => sum + basket[figure], 0)

  const nameOf = ({ group }: (typeof baskets)[number]) =>
    nameAmong(
      baskets.map((one) => one.group),
      group,
    )

  const checkoutGlobalCart = () => {
    // One refused basket stops the whole order. Only the first is named, so with two refused
    // stores the second shows at the next press, once the first is settled.
    const refused = baskets.find(({ refusal }) => refusal)
    if (refused) {
      toast.error(`${nameOf(refused)}: ${refused.refusal}`)
      // A failed quote is requested again, so that a later press can succeed. For other refusals
      // the message is all that happens here.
      if (refused.quote.state === 'failed') refused.quote.askAgain()
      return
    }
    // Comes after the refusals, so a visitor hears of a problem in the cart before being sent to
    // the login.
    if (!user) {
      toast.error(SIGN_IN_TO_BUY)
      return leaveFor(paths.login(paths.marketCart))
    }
    // The parts and the bulk orders are made from the same baskets in the same order, so equal
    // positions belong to the same store. The button is disabled without a method, so one is set
    // by the time this runs.
    void ordering.run({
      parts: baskets.map(partOf),
      askedAt: Date.now(),
      bulk: {
        orders: baskets.map(toBulkOrder),
        payment_method: { source: 'global_cart_checkout', method: method?.id },
      },
    })
  }

  // Stands below all hooks, because React needs them called in the same order whether the cart is
  // empty or not. OpenPurchase is drawn in both cases, so it doesn't depend on lines being left in
  // the cart.
  if (cart.length === 0) {
    return (
      <>
        <OpenPurchase ordering={ordering} />
        <EmptyState
          icon={<ShoppingBag />}
          title={<h3>Tu carrito está vacío</h3>}
          action={<Button onClick={() => leaveFor(paths.market)}>Empezar a comprar</Button>}
        >
          Agrega productos de cualquier tienda del Mercado.
        </EmptyState>
      </>
    )
  }
  // The button waits while baskets are being read or a purchase is open. The missing Fires are the
  // total in dollars times the rate, less the balance: 12 at a rate of 100 with 900 in hand leaves
  // 300 missing, and a larger balance gives 0 instead of a negative number.
  return (
    <>
      <div className="grid grow grid-cols-1 content-start gap-6 pb-5">
        <OpenPurchase ordering={ordering} />
        {baskets.map((basket) => (
          <StoreGroup
            key={basket.storeId}
            name={nameOf(basket)}
            rates={rates}
            // An order without an answer may have taken the last unit itself, so obstacles aren't shown.
            basket={ordering.open ? { ...basket, obstacles: [] } : basket}
            isBeingSettled={ordering.isRunning || ordering.open !== undefined}
            onVisit={() => leaveFor(paths.store(basket.group.store_slug))}
          />
        ))}
        {/* Each address is checked once: mostly all stores deliver to the same one. */}
        <div className="grid gap-2 empty:hidden">
          {[...new Set(delivered.map(({ place }) => place.words))].map((address) => (
            <AtTheDoor key={address} address={address} />
          ))}
        </div>
        <Figures
          figures={[
            { label: 'Suma de productos', value: formatUsd(sumOf('subtotal')) },
            ...(delivered.length > 0
              ? [
                  {
                    label: `Total Delivery (${countOf(delivered.length, 'tienda')})`,
                    value: `+${formatUsd(sumOf('fee'))}`,
                  },
                ]
              : []),
          ]}
        />
        {methods.length > 0 ? (
          <SelectField<PaymentMethodId | ''>
            label="Método de Pago Global"
            placeholder={isGone ? CHOOSE : undefined}
            error={
              isGone ? `Ya no se puede pagar todo con «${paymentMethodOf(shown)?.label}».` : null
            }
            hint={
              baskets.some((basket) => takesMethod(basket, 'bs_transfer'))
                ? '¿Pago móvil, o para otro día? Paga en cada tienda.'
                : '¿Para otro día? Paga en cada tienda.'
            }
            options={methods.map(({ id, label }) => ({ value: id, label }))}
            value={method?.id ?? ''}
            onChange={(id) => {
              // The empty value belongs to the placeholder and is no method, so the former choice
              // stays.
              if (!id) return
              // Both are set: shown decides what this open drawer pays with, while chosen brings
              // the same method back when the drawer is opened again.
              setShown(id)
              setChosen(id)
            }}
          />
        ) : (
          <Notice tone="warning">
            No hay un método de pago común para todas las tiendas en tu carrito. Por favor, realiza
            la compra en cada tienda individualmente.
          </Notice>
        )}
        {method?.id === 'fires' && <WhoseBalance />}
        {delivered.length === 0 && (
          <p className="text-note text-faint">
            * Agrega tu ubicación en el carrito de cualquier tienda para calcular los envíos.
          </p>
        )}
      </div>
      <DialogActions>
        <DialogPoint className="px-0!">
          <div className="text-note text-soft">Total Global</div>
          <PriceDisplay
            amountUsdt={sumOf('total')}
            rates={rates}
            displayCurrencies={currencies}
            className="text-left!"
            primaryClassName="text-section"
          />
          {/* Repeated beside the button, because the choice itself may be out of sight. */}
          {method && <div className="text-note font-semibold">{method.label}</div>}
          {isGone && <div className="text-note font-semibold text-bad">{CHOOSE}</div>}
        </DialogPoint>
        <Button
          disabled={!method || isReading || ordering.open !== undefined}
          isBusy={ordering.isRunning}
          onClick={checkoutGlobalCart}
          className="flex-none! self-center whitespace-nowrap"
        >
          PAGAR TODO GLOBAL
        </Button>
      </DialogActions>
      <InsufficientFiresModal
        isOpen={isShortOfFires}
        onClose={() => setIsShortOfFires(false)}
        missingFires={Math.max(0, sumOf('total') * rates.fires - balance.fires)}
      />
    </>
  )
}
