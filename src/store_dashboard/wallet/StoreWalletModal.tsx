/*
 * Shows a store's wallet in a dialog: its balance, commissions, subscription, transfers and
 * movements. The wallet is read only while the dialog is open, and its data goes to the parts as
 * props. The three transfer forms get their state from hooks called here, above the loading
 * boundary, and receive it by spreading.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount } from '@/core/format'
import { CopyButton } from '@/core/links/CopyButton'
import type { DashboardDialogProps } from '@/store/dashboard'
import { storeWalletQueries } from '@/store/money/storeWallet'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { LoadingNote } from '../frame/LoadingNote'
import { Commissions } from './Commissions'
import { Movements } from './Movements'
import { Subscription } from './Subscription'
import { Deposit, ExternalWithdrawal, OwnerWithdrawal } from './TransferForms'
import { useDeposit, useExternalWithdrawal, useOwnerWithdrawal } from './useWalletActions'

/**
 * `min-w-0` lets a column shrink below the width of its content, such as a long address.
 * `content-start` keeps its parts at the top when the grid stretches it.
 */
const COLUMN = 'grid min-w-0 grid-cols-1 content-start gap-6'

/**
 * On wide screens the forms fill the right column over both rows, with the movements under the
 * balance on the left. On narrow ones the order of the markup holds: balance, forms, movements.
 */
export function StoreWalletModal({
  dashboard: { store },
  isOpen,
  onClose,
}: DashboardDialogProps<'storeWallet'>) {
  // A stale time of 0 makes each opening read the wallet again, even when a cached one can be
  // shown meanwhile.
  const read = useQuery({ ...storeWalletQueries.wallet(store.id), enabled: isOpen, staleTime: 0 })
  // Hooks must run at every render, so the withdrawals below need a wallet before one has been
  // read. The empty object stands in until then.
  const wallet = read.data ?? {}
  // Kept here, so that the fields outlast a closing of the dialog.
  const deposit = useDeposit(store)
  // Both withdrawals depend on the wallet, while the deposit is built from the store alone.
  const toOwner = useOwnerWithdrawal(store, wallet)
  const toOutside = useExternalWithdrawal(store, wallet)

  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={wallet.store?.name || store.name || 'Tienda'}
      note="Billetera de tienda"
      width="columns"
      ignoresBackdrop
    >
      <Loaded
        read={read}
        skeleton={<LoadingNote>Cargando billetera…</LoadingNote>}
        failure="No se pudo cargar la billetera."
      >
        {({ store: held, transactions }) =>
          held ? (
            <div className="grid gap-6 md:grid-cols-2 md:grid-rows-[auto_1fr] md:gap-x-8">
              <div className={COLUMN}>
                <Balance fires={held.fires_wallet_balance} />
                <Commissions storeId={store.id} wallet={wallet} />
                <Subscription store={store} />
              </div>
              <div className={`${COLUMN} md:row-span-2`}>
                {held.store_wallet_address && <Address address={held.store_wallet_address} />}
                <Deposit {...deposit} />
                <OwnerWithdrawal storeId={store.id} {...toOwner} />
                <ExternalWithdrawal storeId={store.id} {...toOutside} />
              </div>
              <div className={COLUMN}>
                <Movements storeId={store.id} last={transactions ?? []} />
              </div>
            </div>
          ) : (
            <EmptyState title="Sin datos de billetera." />
          )
        }
      </Loaded>
    </Dialog>
  )
}

/**
 * The value is passed on as it came in the wallet, hence `unknown`; `formatAmount` turns it into
 * text.
 */
const Balance = ({ fires }: { fires: unknown }) => (
  <Card className="bg-linear-to-br from-accent/25 to-transparent">
    <p className="text-note font-medium text-soft">Saldo actual en Fuegos</p>
    <p className="mt-1 text-figure wrap-anywhere">🔥 {formatAmount(fires)}</p>
  </Card>
)

/**
 * An address has no spaces to wrap at, so `break-all` lets it break anywhere and leaves room for
 * the copy button. The caller leaves this part out when the wallet has no address.
 */
const Address = ({ address }: { address: string }) => (
  <div className="grid gap-2">
    <p className="text-note font-medium text-soft">
      Dirección de recepción (tienda) – sin comisión
    </p>
    <div className="flex items-center gap-3 rounded-field border border-line bg-raised p-2 pl-4">
      <code className="min-w-0 flex-1 text-note break-all">{address}</code>
      <CopyButton size="small" text={address} success="Dirección copiada">
        Copiar
      </CopyButton>
    </div>
  </div>
)
