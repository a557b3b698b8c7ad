/*
 * Lets a player choose how many chips to buy before sitting down at a poker table. The amount
 * belongs to the caller, which gets each move of the slider through onChange and the final value
 * through onSit. If the lack of fires stops the purchase, a second dialog takes the place of this
 * one.
 */
import { formatShortAmount } from '@/core/format'
import { WhoseBalance } from '@/core/money/WhoseBalance'
import { toNumber } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { LackOfFires, useLackOfFires } from '@/games/rooms/LackOfFires'
import { formatStake } from '@/games/rooms/wager'
import { Button } from '@/ui/Button'
import { Slider } from '@/ui/fields/Slider'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { PokerTableSettings } from './records'

export function BuyInDialog({
  table,
  chosen,
  onChange,
  onSit,
  disabled,
  ...control
}: DialogControl & {
  table: PokerTableSettings
  /**
   * Undefined until the player has moved the slider, which then stands at the table's minimum.
   */
  chosen?: number
  onChange: (amount: number) => void
  onSit: (amount: number) => void
  disabled: boolean
}) {
  // The limits may come as text, and the slider needs numbers.
  const [min, max] = [toNumber(table.min_buy_in), toNumber(table.max_buy_in)]
  const value = chosen ?? min
  const lack = useLackOfFires()
  // The check comes first, so a stopped purchase neither reports an amount nor closes the dialog.
  // Otherwise the seat is requested and the dialog closes at once, without waiting for a result.
  const sit = () => {
    if (lack.stops(table.currency_type, value)) return
    onSit(value)
    control.onClose()
  }
  // The buy-in dialog is hidden while the other is open, though its own control stays open. It
  // therefore returns, with the chosen amount, when the other one closes.
  return (
    <>
      <Dialog {...control} isOpen={control.isOpen && !lack.isOpen} title="Comprar fichas">
        <div className="grid gap-1">
          <span className="text-note font-medium text-soft">Cantidad</span>
          <Slider label="Cantidad" {...{ min, max, value, onChange }} />
          <div className="flex items-baseline justify-between gap-3 text-soft">
            {formatShortAmount(min)}
            <span className="text-figure text-ink">{formatStake(value, table.currency_type)}</span>
            {formatShortAmount(max)}
          </div>
          <WhoseBalance />
        </div>
        <DialogActions>
          <Button look="quiet" onClick={control.onClose}>
            Cancelar
          </Button>
          <Button disabled={disabled} onClick={sit}>
            Sentarse
          </Button>
        </DialogActions>
      </Dialog>
      <LackOfFires of={lack} />
    </>
  )
}
