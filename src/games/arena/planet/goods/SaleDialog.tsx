/*
 * Puts a held item on the market at a price per unit. The quantity lives in this dialog, while the
 * text of the price belongs to the caller and comes back through `onPrice`. Publishing turns that
 * text into a number and sends it with the item and the quantity.
 */
import { useState } from 'react'
import { toNumber } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { NumberField } from '@/ui/fields/NumberField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { listPlanetItem, tradeCurrencyOf } from '../calls'
import { type HeldItem, haveLeft } from '../forge/forgeability'
import { usePlanetWrite } from '../usePlanetWrite'
import { capitalsOf, iconOf } from '../vocabulary'

interface Sale {
  item_key: string
  quantity: number
  /**
   * For one unit, not for the whole quantity: 3 units at 10 are sent as quantity 3 and price 10.
   */
  price: number
}

/** Offers an item to all players. The price is for one unit. */
export function SaleDialog({
  item,
  price,
  onPrice,
  ...control
}: DialogControl & { item: HeldItem; price: string; onPrice: (price: string) => void }) {
  const { item_key, quantity: held } = item
  // The currency follows from the item, so the player can't choose it. Here it only picks the
  // labels, and the order doesn't carry it.
  const isPremium = tradeCurrencyOf(item_key) === 'fuegos'
  const [quantity, setQuantity] = useState(1)
  const offer = usePlanetWrite<Sale>({
    name: 'sale',
    // The arguments go by position, and quantity and price are both numbers, so the compiler
    // wouldn't notice if they were swapped.
    send: (sale) => listPlanetItem(sale.item_key, sale.quantity, sale.price),
    hasHappened: haveLeft,
    failure: 'Error al publicar',
    onSuccess: control.onClose,
  })
  return (
    <Dialog {...control} title="Vender Activo" note={`${iconOf(item_key)} ${capitalsOf(item_key)}`}>
      <div className="grid gap-4">
        <p className="text-soft">
          {isPremium ? 'Publicar por Fuegos (Moneda Premium)' : 'Publicar por Monedas DC'}
        </p>
        <MoneyField
          label={`Precio (${isPremium ? '🔥 Fuegos' : '💰 Monedas'})`}
          value={price}
          onChange={onPrice}
        />
        <NumberField
          label={`Cantidad (Máx: ${held})`}
          value={quantity}
          min={1}
          max={held}
          onChange={setQuantity}
        />
      </div>
      <DialogActions>
        <Button look="quiet" onClick={control.onClose}>
          CANCELAR
        </Button>
        <Button
          isBusy={offer.isRunning}
          onClick={() => void offer.run({ item_key, quantity, price: toNumber(price) })}
        >
          PUBLICAR
        </Button>
      </DialogActions>
    </Dialog>
  )
}
