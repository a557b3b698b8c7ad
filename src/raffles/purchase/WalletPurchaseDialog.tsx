/*
 * Asks the buyer to confirm a purchase from their balance, for raffles whose mode isn't "prize".
 * It keeps no state of its own: the purchase supplies the open numbers, the missing amount and
 * whether it is running, and takes the two actions, run and giveUp. Prices and balance both depend
 * on the raffle, so they are shown in the same currency.
 */
import { formatAmount } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { useBalanceName } from '@/core/money/WhoseBalance'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Figures } from '@/ui/Figures'
import { Dialog, DialogActions, DialogPoint } from '@/ui/overlays/Dialog'
import type { Raffle } from '../records'
import { chosenNumbers, HalfWay, HeldUntil, Shortage } from './billParts'
import { balanceFor, raffleSign, walletPrice } from './prices'
import type { Purchase } from './usePurchase'

/** The price beside the buyer's Fires or Coins. */
export function WalletPurchaseDialog({
  isOpen,
  raffle,
  purchase,
}: {
  isOpen: boolean
  raffle: Raffle
  purchase: Purchase
}) {
  const balance = useBalance()
  const balanceName = useBalanceName('Tu saldo actual')
  // The total uses the numbers still open, not those first chosen: if two of five are lost, the
  // buyer confirms and sees the price of three.
  const { open, missing, isTooLate, isRunning, giveUp } = purchase
  // One flag keeps the dialog consistent: with 40 missing, the balance turns red, the shortage is
  // shown and the confirm button is disabled. With 0 missing, none of this happens.
  const isShort = missing > 0
  // How long the numbers are held is shown only when the balance is short, since the buyer then
  // has to top up first. No draw time is passed on, so the warning about a near draw stays out.
  // While the purchase runs, cancelling is disabled as well.
  return (
    <Dialog
      isOpen={isOpen}
      title="Comprar Números"
      note="Confirma tu compra"
      isBusy={isRunning}
      onClose={giveUp}
    >
      <div className="grid grid-cols-1 gap-3">
        <h3 className="text-section">Confirmar Compra</h3>
        <HalfWay {...{ raffle, purchase }} />
        <DialogPoint>
          <Figures
            figures={[
              chosenNumbers(open),
              { label: 'Cantidad:', value: `${open.length} números` },
              { label: 'Precio por número:', value: walletPrice(raffle, 1) },
              { label: 'Total a pagar:', value: walletPrice(raffle, open.length), isTotal: true },
            ]}
          />
        </DialogPoint>
        <p
          className={cx(
            'tint flex justify-between rounded-field px-4 py-3',
            isShort ? 'text-bad' : 'text-good',
          )}
        >
          <span className="text-ink">{balanceName}:</span>
          <b>
            {formatAmount(balanceFor(raffle, balance))} {raffleSign(raffle)}
          </b>
        </p>
        {isShort && <Shortage raffle={raffle} missing={missing} />}
        {isShort && <HeldUntil purchase={purchase} />}
      </div>
      <DialogActions>
        <Button look="quiet" disabled={isRunning} onClick={giveUp}>
          Cancelar
        </Button>
        <Button
          disabled={isShort || isTooLate || open.length === 0}
          isBusy={isRunning}
          // The back end calls Coins "fires" here too.
          onClick={() => void purchase.run({ paymentMethod: 'fires' })}
        >
          {isRunning ? 'Procesando...' : 'Confirmar Compra'}
        </Button>
      </DialogActions>
    </Dialog>
  )
}
