/*
 * Shows the wallet's balance, the commission still owed and the number of recent movements. One
 * query feeds all three, and the same content goes into either a button or a plain card, depending
 * on whether onOpen was passed.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount } from '@/core/format'
import type { WireId } from '@/core/wire'
import { storeWalletQueries } from '@/store/money/storeWallet'
import { Card, CardButton } from '@/ui/Card'
import { hasFailed } from '@/ui/lists/Loaded'

const LOOK = 'grid content-between gap-2 bg-linear-to-br from-accent/20 to-transparent to-70%'

/** The store's Fires. The card opens the wallet for staff who may see it. */
export function WalletCard({ storeId, onOpen }: { storeId: WireId; onOpen?: () => void }) {
  const wallet = useQuery(storeWalletQueries.wallet(storeId))
  const { store, transactions } = wallet.data ?? {}
  // Null stands for an unknown commission and hides its line. A commission of 0 is a real figure
  // and is still shown.
  const owed = store?.fires_commission_payable ?? null
  // A failed reread can leave the earlier data in place. The balance then stays, and isError below
  // still brings up the message that loading failed.
  const isUnread = hasFailed(wallet)
  // Built from spans alone, because it may end up inside a button, where HTML allows no block
  // elements.
  const content = (
    <>
      <span className="flex flex-wrap justify-between gap-x-3 text-note text-soft">
        <span className="font-medium">Billetera Fuegos (tienda)</span>
        {onOpen && wallet.isSuccess && <span>Tocar para ver detalle</span>}
      </span>
      <span className="text-figure wrap-anywhere">
        🔥 {wallet.data ? formatAmount(store?.fires_wallet_balance) : isUnread ? '–' : '...'}
      </span>
      <span className="flex min-h-lh flex-wrap gap-x-5 text-note text-soft">
        {owed !== null && <span>Comisión pendiente (🔥): {formatAmount(owed)}</span>}
        {wallet.data && <span>Movimientos recientes: {transactions?.length ?? 0}</span>}
        {(isUnread || wallet.isError) && (
          <span className="text-bad">No se pudo cargar la billetera.</span>
        )}
      </span>
    </>
  )
  // Without onOpen there is no button at all, so the card takes no focus and promises no detail.
  return onOpen ? (
    <CardButton className={LOOK} onClick={onOpen}>
      {content}
    </CardButton>
  ) : (
    <Card className={LOOK}>{content}</Card>
  )
}
