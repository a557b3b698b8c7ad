/*
 * Tells the cashier by how much the invoice differs from what was collected. The invoice's number
 * and the two totals make up the text, and the other props go on to `Dialog`.
 */
import { formatInvoiceNumber, formatUsd } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'

export interface OtherTotal {
  /**
   * Null hides the button that opens the invoice.
   */
  number: number | null
  collected: number
  invoiced: number
}

/** Shown when prices changed at the very moment of the sale, while its customer is still there. */
export function OtherTotalDialog({
  number,
  collected,
  invoiced,
  onInvoice,
  ...control
}: DialogControl & OtherTotal & { onInvoice: (number: number) => void }) {
  // Positive when money is missing: 12 invoiced and 10 collected gives 2 to collect, while 9
  // invoiced gives -1, shown as 1 too much.
  const missing = invoiced - collected
  return (
    <Dialog {...control} title="Revisa el cobro">
      <p className="text-soft">
        En la caja el total era <b className="text-ink">{formatUsd(collected)}</b>, pero la factura
        #{formatInvoiceNumber(number)} quedó en <b className="text-ink">{formatUsd(invoiced)}</b>.
      </p>
      <p className="mt-3 text-section font-bold text-bad">
        {missing > 0 ? 'Faltan por cobrar' : 'Se cobraron de más'} {formatUsd(Math.abs(missing))}
      </p>
      <DialogActions>
        {number !== null && (
          <Button look="quiet" onClick={() => onInvoice(number)}>
            Ver factura
          </Button>
        )}
        <Button onClick={control.onClose}>Entendido</Button>
      </DialogActions>
    </Dialog>
  )
}
