import { PrizeRequestDialog } from './PrizeRequestDialog'
import type { KeptEntries } from './useKeptEntries'
import { type PurchaseOf, usePurchase } from './usePurchase'
import { WalletPurchaseDialog } from './WalletPurchaseDialog'

/** The last step of taking part: pays for the reserved numbers, or gives them back. */
export function RaffleBuyModal({ entries, ...of }: PurchaseOf & { entries: KeptEntries }) {
  const { isOpen, raffle } = of
  const purchase = usePurchase(of)
  return raffle.mode === 'prize' ? (
    <PrizeRequestDialog {...{ isOpen, raffle, purchase, entries }} />
  ) : (
    <WalletPurchaseDialog {...{ isOpen, raffle, purchase }} />
  )
}
