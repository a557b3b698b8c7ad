import { PrizeRequestDialog } from './PrizeRequestDialog'
import { type PurchaseOf, usePurchase } from './usePurchase'
import { WalletPurchaseDialog } from './WalletPurchaseDialog'

/** The last step of taking part: pays for the reserved numbers, or gives them back. */
export function RaffleBuyModal(of: PurchaseOf) {
  const purchase = usePurchase(of)
  const Shown = of.raffle.mode === 'prize' ? PrizeRequestDialog : WalletPurchaseDialog
  return <Shown isOpen={of.isOpen} raffle={of.raffle} purchase={purchase} />
}
