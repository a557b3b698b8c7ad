/*
 * Shows the invoices set aside on this device in a dialog, one row per draft. The drafts, the two
 * actions on them and the open state all come from the caller; nothing is kept here. Either action
 * runs first and then has the caller close the dialog.
 */
import { formatAmount, formatDateTime } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { subtotalOf, unitsIn } from './cart'
import type { Drafts } from './useDrafts'

/**
 * `of` is taken out, and the rest, with `isOpen` and `onClose`, goes on to the Dialog as it came.
 * The buttons below use it, too.
 */
export function PosDraftsModal({
  of: { drafts, restore, clearAll },
  ...control
}: DialogControl & { of: Drafts }) {
  // An empty list shows neither the table nor the button that clears it. The total is approximate
  // because it adds up the lines at their kept prices, without the customer's discount or the
  // delivery fee: 2 units at 2 with a fee of 3 come to 4. A draft without a cart counts as 0
  // units.
  return (
    <Dialog
      {...control}
      width="wide"
      title="Facturas en proceso"
      note="Estas facturas solo se guardan en este dispositivo. Selecciona una para recuperarla."
    >
      {drafts.length === 0 ? (
        <EmptyState title="No hay facturas en proceso guardadas." />
      ) : (
        <>
          <table className="w-full text-left">
            <thead className="text-note text-soft">
              <tr className="*:px-1.5 *:py-2 *:font-medium">
                <th>Cliente</th>
                <th>Mesa</th>
                <th className="text-right">Items</th>
                <th className="text-right">Total aprox (USD)</th>
                <th className="text-right">Creada</th>
              </tr>
            </thead>
            <tbody>
              {drafts.map((draft) => (
                <tr
                  key={draft.id}
                  data-openable
                  className="cursor-pointer border-t border-line *:px-1.5 *:py-3 hover:bg-raised"
                >
                  <td>
                    <button
                      type="button"
                      data-opener
                      className="text-left font-semibold wrap-anywhere"
                      onClick={() => {
                        // A double tap restores only one invoice: at its second press the dialog is closing.
                        if (!control.isOpen) return
                        restore(draft)
                        // If the dialog stayed open, `isOpen` would remain true and a second tap
                        // would restore again.
                        control.onClose()
                      }}
                    >
                      {draft.customerName || 'Sin nombre'}
                    </button>
                  </td>
                  <td className="whitespace-nowrap">{draft.table_label || '-'}</td>
                  <td className="text-right">{unitsIn(draft.cart ?? [])}</td>
                  <td className="text-right font-semibold">
                    {formatAmount(subtotalOf(draft.cart ?? []))}
                  </td>
                  <td className="text-right text-note text-soft">
                    {formatDateTime(draft.created_at) || '-'}
                  </td>
                </tr>
              ))}
            </tbody>
          </table>
          <DialogActions>
            <Button
              look="danger"
              onClick={() => {
                clearAll()
                control.onClose()
              }}
            >
              Eliminar todas
            </Button>
          </DialogActions>
        </>
      )}
    </Dialog>
  )
}
