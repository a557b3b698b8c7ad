/*
 * Shows the last step before a transfer is sent: recipient, amount, fee and total, with buttons to
 * cancel or confirm. It keeps no state and sends nothing itself, but reports the choice through
 * its two callbacks. If the last press settled an earlier transfer, a notice says so, and the
 * present one still needs its own confirmation.
 */
import { formatFires } from '@/core/format'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Figures } from '@/ui/Figures'
import { DialogActions, DialogPoint } from '@/ui/overlays/Dialog'
import type { TransferCost, TransferForm } from './transfer'

export function TransferConfirmation({
  form,
  cost,
  recipient,
  settledFirst,
  isSending,
  onCancel,
  onConfirm,
}: {
  form: TransferForm
  /**
   * Has to belong to the same `form`, since nothing is recalculated here. For 100 Fires to a
   * person it holds a fee of 5 and a total of 105.
   */
  cost: TransferCost
  /** The owner's name: nobody knows an address by heart, and a wrong digit leads to a stranger. */
  recipient: string | null | undefined
  /** The earlier transfer that the last press has sent in place of this one. */
  settledFirst: TransferForm | undefined
  /**
   * Disables the cancel button and marks the other one as busy while the request is under way.
   */
  isSending: boolean
  /**
   * Its button takes the focus first, so an Enter pressed too early cancels and doesn't send
   * money.
   */
  onCancel: () => void
  onConfirm: () => void
}) {
  // The status element is there even without a notice, because screen readers announce changes
  // inside a live region that already exists. While empty it makes no box, so it adds no gap to
  // the grid.
  return (
    <>
      <div className="grid gap-5 pb-5">
        <div role="status" className="empty:contents">
          {settledFirst && (
            <Notice tone="good" title="Se realizó tu envío anterior">
              {formatFires(settledFirst.amount)} a{' '}
              <span className="wrap-anywhere">{settledFirst.to_wallet_id}</span>. Este aún falta por
              confirmar.
            </Notice>
          )}
        </div>
        <DialogPoint className="grid gap-5">
          <Notice tone="warning" title="Confirma los detalles">
            Esta acción no se puede deshacer. Verifica que la dirección sea correcta.
          </Notice>
          <div>
            <div className="text-note font-medium text-soft">Enviar a:</div>
            {recipient && <div className="text-section wrap-anywhere">{recipient}</div>}
            <div className="wrap-anywhere">{form.to_wallet_id}</div>
          </div>
          <Figures
            figures={[
              { label: 'Monto:', value: formatFires(form.amount) },
              { label: cost.feeLabel, value: formatFires(cost.fee) },
              { label: 'Total:', value: formatFires(cost.total), isTotal: true },
            ]}
          />
        </DialogPoint>
      </div>
      <DialogActions>
        <Button
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the element that had the focus is gone
          autoFocus
          look="quiet"
          disabled={isSending}
          onClick={onCancel}
        >
          Cancelar
        </Button>
        <Button isBusy={isSending} onClick={onConfirm}>
          {isSending ? 'Enviando...' : 'Confirmar Envío'}
        </Button>
      </DialogActions>
    </>
  )
}
