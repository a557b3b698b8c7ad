/*
 * Draws the foot of a product's dialog from a step that was worked out elsewhere. It prices the
 * lines of that step, and passes each change of quantity and each press on the button up through
 * its callbacks. It keeps no state, so what it shows changes only with its props. Of the steps
 * that may still be open, just an empty stock disables the button: in the others, `onAdd` is
 * called although something is left to do.
 */
import { formatAmount } from '@/core/format'
import { PriceDisplay } from '@/core/money/PriceDisplay'
import type { OfferPricing } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { modifierGroups, priceOfLines } from '@/store/products/modifierSelection'
import type { Product } from '@/store/records'
import { Button } from '@/ui/Button'
import { Stepper } from '@/ui/fields/Stepper'
import { DialogFooter } from '@/ui/overlays/Dialog'
import type { nextStepOf } from './nextStep'
import { OnePdf } from './OnePdf'

/** The quantity, the price and the button that adds to the cart. Always in sight. */
export function AddToCartBar({
  product,
  offer,
  nextStep: { step, label, most, quantity, lines, inProgress },
  onQuantity,
  isBusy,
  onAdd,
  ...price
}: {
  product: Product
  offer: OfferPricing | null
  nextStep: ReturnType<typeof nextStepOf>
  /**
   * Gets the new quantity, not the difference: at 2, a step of 1 passes 3.
   */
  onQuantity: (quantity: number) => void
  isBusy: boolean
  onAdd: () => void
  rates: CurrencySnapshot
  displayCurrencies?: string[]
}) {
  // `units` is counted from the lines and not taken from `quantity`, since counted variants bring
  // amounts of their own.
  const { units, unitUsd, totalUsd } = priceOfLines(product, lines, offer)
  // One counted group is enough to replace the stepper with a plain total, as the amounts are then
  // set in the rows of the variants.
  const isCounted = modifierGroups(product).some((group) => group.isCounted)
  // Also true before anything is filled in, if answers or a CV come next. `OnePdf` draws nothing
  // for a single unit, so its wrapper hides when empty.
  const hasDocument = inProgress.length > 0 || step?.first === 'answers' || step?.first === 'cv'
  return (
    <DialogFooter className="grid items-center gap-3 border-t border-line pt-3 md:grid-cols-2 md:gap-8">
      {hasDocument && lines.length === 1 && (
        <div className="col-span-full empty:hidden">
          <OnePdf units={units} />
        </div>
      )}
      <div className="flex items-center justify-between gap-3">
        {isCounted ? (
          <div>
            <div className="text-note whitespace-nowrap text-soft">Total unidades</div>
            <output aria-live="off" aria-label="Total unidades" className="text-section">
              {units}
            </output>
          </div>
        ) : (
          <Stepper
            label="Cantidad"
            count={quantity}
            min={1}
            max={most}
            onStep={(by) => onQuantity(quantity + by)}
          />
        )}
        <div className="min-w-0">
          <PriceDisplay
            {...price}
            amountUsdt={totalUsd}
            className="flex flex-wrap justify-end gap-x-2"
            primaryClassName="basis-full text-title"
          />
          {units > 0 && (
            <div className="text-right text-note text-faint">({formatAmount(unitUsd)} USD c/u)</div>
          )}
        </div>
      </div>
      <Button isWide isBusy={isBusy} disabled={step?.first === 'stock'} onClick={onAdd}>
        {label}
      </Button>
    </DialogFooter>
  )
}
