import { formatAmount } from '@/core/format'
import { PriceDisplay } from '@/core/money/PriceDisplay'
import type { OfferPricing } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { type ChosenLine, priceOfLines } from '@/store/products/modifierSelection'
import { tripOf } from '@/store/products/trips'
import type { Product } from '@/store/records'
import { Button } from '@/ui/Button'
import { Stepper } from '@/ui/fields/Stepper'
import { DialogFooter } from '@/ui/overlays/Dialog'
import { OnePdf } from './OnePdf'

/** How many, for how much, and the way into the cart: always in sight. */
export function AddToCartBar({
  product,
  lines,
  isCounted,
  quantity,
  most,
  offer,
  hasDocument,
  onQuantity,
  soldOut,
  label = 'Agregar al carrito',
  isBusy,
  onAdd,
  ...price
}: {
  product: Product
  /** What a press adds. */
  lines: readonly ChosenLine[]
  /** The variants have counters of their own. */
  isCounted: boolean
  quantity: number
  /** The highest quantity. */
  most?: number
  offer: OfferPricing | null
  /** A form's document or a CV belongs to it. */
  hasDocument: boolean
  onQuantity: (quantity: number) => void
  /** Stands in place of the label while there is nothing to sell. */
  soldOut: string | null
  label?: string
  isBusy?: boolean
  onAdd: () => void
  rates: CurrencySnapshot
  displayCurrencies?: string[]
}) {
  const { units, unitUsd, totalUsd } = priceOfLines(product, lines, offer)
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
            <output aria-label="Total unidades" className="text-section">
              {units}
            </output>
          </div>
        ) : (
          <Stepper
            label="Cantidad"
            count={quantity}
            min={1}
            max={most}
            isActedOn={tripOf(product) !== null}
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
      <Button isWide isBusy={isBusy} disabled={soldOut !== null} onClick={onAdd}>
        {soldOut ?? label}
      </Button>
    </DialogFooter>
  )
}
