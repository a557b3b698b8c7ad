/*
 * Offers a purchase to a user who is short of Fires. The parent decides when the dialog shows and
 * how much is missing; the sale itself comes from the `OverThePage` context, so the component must
 * be drawn where that context provides `buyFires`.
 */
import { use } from 'react'
import { formatFires } from '@/core/format'
import { OverThePage } from '@/core/screens/overThePage'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'

/** Says how many Fires are missing, and sells them over the page, which keeps typed text. */
export function InsufficientFiresModal({
  isOpen,
  onClose,
  missingFires,
}: {
  isOpen: boolean
  /**
   * Also runs when the user goes on to buy, so it doesn't mean that the purchase was declined.
   */
  onClose: () => void
  /** 0 when the back end doesn't tell. */
  missingFires: number
}) {
  const { buyFires } = use(OverThePage)
  return (
    <Dialog isOpen={isOpen} title="Fuegos insuficientes" onClose={onClose}>
      <div className="grid gap-2 pt-2 pb-6 text-center">
        {missingFires > 0 && (
          <p>
            <span className="block text-soft">Te faltan</span>
            <span className="block text-figure">{formatFires(missingFires)}</span>
          </p>
        )}
        <p className="text-soft">Compra Fuegos y vuelve a intentarlo.</p>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Ahora no
        </Button>
        <Button
          onClick={() => {
            // The parent is told to close this dialog before the sale is asked for.
            onClose()
            buyFires()
          }}
        >
          Comprar Fuegos
        </Button>
      </DialogActions>
    </Dialog>
  )
}
