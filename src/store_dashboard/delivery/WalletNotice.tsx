/*
 * Shows how many Fires the store's wallet holds and warns when the store has delivery switched
 * off. The balance comes from the wallet query, not from the store in the props, and Loaded covers
 * the time before it arrives and a failed read. The top-up button opens the shared 'storeWallet'
 * dialog for those whose access allows it.
 */
import { useQuery } from '@tanstack/react-query'
import { formatShortAmount } from '@/core/format'
import type { Dashboard } from '@/store/dashboard'
import { storeWalletQueries } from '@/store/money/storeWallet'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Loaded } from '@/ui/lists/Loaded'
import { Skeleton } from '@/ui/Skeleton'

/** The wallet that pays drivers in Fires. A store that sells for bolívares has to top it up. */
export function WalletNotice({ store, access, dialogs }: Dashboard) {
  const wallet = useQuery(storeWalletQueries.wallet(store.id))
  // Just an explicit false counts as switched off. A store whose record lacks the field keeps the
  // neutral tone and gets no warning.
  const isOffered = store.can_do_delivery !== false
  return (
    <Loaded
      read={wallet}
      failure="No se pudo cargar la billetera."
      skeleton={<Skeleton className="h-16" />}
    >
      {({ store: held }) => (
        <Notice tone={isOffered ? 'neutral' : 'warning'}>
          <div className="flex flex-wrap items-center gap-x-6 gap-y-3">
            <p>
              Cada entrega se paga de la billetera de la tienda: tiene{' '}
              {formatShortAmount(held?.fires_wallet_balance)} 🔥.
              {!isOffered && <strong> Tus clientes no pueden pedir delivery.</strong>}
            </p>
            {access.canOpenStoreWallet && (
              <Button look="quiet" size="small" onClick={() => dialogs.open('storeWallet')}>
                Recargar
              </Button>
            )}
          </div>
        </Notice>
      )}
    </Loaded>
  )
}
