/*
 * Confirms the purchase of a number of units from one listing. The unit price, the chosen quantity
 * and the balance of the listing's currency give the total, and a balance below it blocks the
 * button. Confirming sends an order through `usePlanetWrite`, which also gets a way to recognise
 * from the planet's state that the units arrived. Success is announced first, and then the dialog
 * closes.
 */
import { useState } from 'react'
import { formatShortAmount } from '@/core/format'
import { getBackendErrorMessage, HttpFailure, isOutcomeUnknown } from '@/core/net/failures'
import { toCents, toNumber } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { type ItemListing, unitPriceOf } from '@/games/arena/itemRecords'
import type { PlanetState } from '@/games/arena/planetRecords'
import { Button } from '@/ui/Button'
import { NumberField } from '@/ui/fields/NumberField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { AssetPicture } from '../AssetPicture'
import { buyPlanetListing } from '../calls'
import { countHeld } from '../forge/forgeability'
import { usePlanetWrite } from '../usePlanetWrite'
import { wordsOf } from '../vocabulary'

/**
 * The request needs only `id` and `quantity`. The `item_key` travels along for the check of the
 * inventory and for the message of success.
 */
interface Purchase extends Pick<ItemListing, 'id' | 'item_key'> {
  quantity: number
}

const FAILURE = 'Error al comprar'

async function buy({ id, quantity }: Purchase): Promise<unknown> {
  try {
    return await buyPlanetListing(id, quantity)
  } catch (failure) {
    // Two kinds of failure must pass unchanged: one with an unknown outcome, as wrapping it would
    // hide that the purchase may have gone through, and one already marked as said. Any other
    // becomes an Error with a readable text, and keeps the original as its `cause`.
    const wasSaid = failure instanceof HttpFailure && failure.wasSaid
    if (isOutcomeUnknown(failure) || wasSaid) throw failure
    throw new Error(`${FAILURE}: ${getBackendErrorMessage(failure, 'inténtalo de nuevo')}`, {
      cause: failure,
    })
  }
}

/** Asks for the number of units, and shows their price before anything is paid. */
export function PurchaseDialog({
  listing,
  state,
  ...control
}: DialogControl & { listing: ItemListing; state: PlanetState }) {
  const { id, item_key, quantity: offered, seller_name, currency } = listing
  const [quantity, setQuantity] = useState(1)
  const price = toNumber(unitPriceOf(listing))
  const isPremium = currency === 'fuegos'
  const money = (amount: number) => `${isPremium ? '🔥' : '💰'} ${formatShortAmount(amount)}`
  // Multiplying whole cents avoids the rounding errors of fractions: 3 units at 0.1 give 10 * 3 /
  // 100 = 0.3, while 0.1 * 3 gives 0.30000000000000004.
  const total = (toCents(price) * quantity) / 100
  const balance = toNumber(isPremium ? state.firesBalance : state.walletBalance)
  // A balance equal to the total is enough. When it is short, the field tells how many units are
  // affordable, rounded down: 25 at a price of 10 gives 2.
  const isShort = balance < total
  const purchase = usePlanetWrite<Purchase>({
    name: 'purchase',
    send: buy,
    // Compares the gain with the order, not just the presence of the item, as the player may have
    // held some before. Going from 2 to 5 confirms an order of 3, going from 2 to 4 doesn't.
    hasHappened: (before, now, order) =>
      countHeld(now, order.item_key) - countHeld(before, order.item_key) >= order.quantity,
    failure: FAILURE,
    // The order that was sent is used here, not the field, whose value could have changed since.
    onSuccess: (_, order) => {
      window.alert(`¡Compra exitosa! Has adquirido ${order.quantity}x ${wordsOf(order.item_key)}`)
      control.onClose()
    },
  })
  return (
    <Dialog {...control} title="Confirmar Compra">
      <div className="grid gap-4">
        <div className="flex items-center gap-4">
          <AssetPicture itemKey={item_key} className="size-16 shrink-0" />
          <p>
            Estás comprando <b>{wordsOf(item_key)}</b> de <b>@{seller_name || 'Vendedor'}</b>.
          </p>
        </div>
        <NumberField
          label="CANTIDAD"
          value={quantity}
          min={1}
          max={offered}
          error={
            isShort ? `Te alcanza para ${Math.floor(toCents(balance) / toCents(price))}` : null
          }
          onChange={setQuantity}
        />
        <dl className="grid grid-cols-[1fr_auto] gap-1 rounded-field bg-raised p-3">
          <dt className="text-soft">Precio Unitario</dt>
          <dd className="text-right">{money(price)}</dd>
          <dt>Total</dt>
          <dd className="text-right text-section">{money(total)}</dd>
        </dl>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={control.onClose}>
          Cancelar
        </Button>
        <Button
          isBusy={purchase.isRunning}
          disabled={isShort}
          onClick={() => purchase.run({ id, item_key, quantity })}
        >
          Confirmar
        </Button>
      </DialogActions>
    </Dialog>
  )
}
