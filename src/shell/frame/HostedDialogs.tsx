import { useQuery } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { bcvRateOf, DEFAULT_BS_PER_USD, fiatQuery, firesPerUsdOf } from '@/core/fiat'
import { lazyPart } from '@/core/lazyPart'
import { MountOnOpen } from '@/core/MountOnOpen'
import { useAuth } from '@/core/session'
import type { WalletTab } from '@/wallet/records'
import type { HostedDialog, HostedDialogs as Dialogs } from './useHostedDialogs'

const ExperienceInfoModal = lazyPart(() =>
  import('../ExperienceInfoModal').then((m) => m.ExperienceInfoModal),
)
const BuyExperienceModal = lazyPart(() =>
  import('@/wallet/BuyExperienceModal').then((m) => m.BuyExperienceModal),
)
const WalletHistoryModal = lazyPart(() =>
  import('@/wallet/WalletHistoryModal').then((m) => m.WalletHistoryModal),
)
const WithdrawModal = lazyPart(() => import('@/wallet/WithdrawModal').then((m) => m.WithdrawModal))
const SendFiresModal = lazyPart(() =>
  import('@/wallet/SendFiresModal').then((m) => m.SendFiresModal),
)
const BuyFiresModal = lazyPart(() => import('@/wallet/BuyFiresModal').then((m) => m.BuyFiresModal))
const ReceiveFiresModal = lazyPart(() =>
  import('@/wallet/ReceiveFiresModal').then((m) => m.ReceiveFiresModal),
)
const QrPayModal = lazyPart(() => import('@/wallet/QrPayModal').then((m) => m.QrPayModal))
const RideRequestTracker = lazyPart(() =>
  import('@/transport/RideRequestTracker').then((m) => m.RideRequestTracker),
)
const GlobalCartDrawer = lazyPart(() =>
  import('@/storefront/GlobalCartDrawer').then((m) => m.GlobalCartDrawer),
)
const AccountSwitcherModal = lazyPart(() =>
  import('@/accounts/AccountSwitcherModal').then((m) => m.AccountSwitcherModal),
)

/** The dialogs of other features that any screen can open through the frame. */
export function HostedDialogs({
  dialogs,
  fires,
  historyTab,
  autoLocateToken,
  onHistoryBack,
}: {
  dialogs: Dialogs
  fires: number
  historyTab: WalletTab
  autoLocateToken: number
  onHistoryBack: () => void
}) {
  const { user, refreshUser } = useAuth()
  const { data: fiat } = useQuery(fiatQuery)

  const host = (
    name: HostedDialog,
    render: (props: { isOpen: boolean; onClose: () => void; onBack: () => void }) => ReactNode,
  ) => {
    const isOpen = dialogs.isOpen(name)
    return (
      <MountOnOpen isOpen={isOpen}>
        {render({
          isOpen,
          onClose: () => dialogs.close(name),
          onBack: () => dialogs.replace(name, 'history'),
        })}
      </MountOnOpen>
    )
  }
  const fromHistory = (next: HostedDialog) => () => dialogs.replace('history', next)

  return (
    <>
      {host('experience', ({ isOpen, onClose }) => (
        <ExperienceInfoModal {...{ isOpen, onClose, user }} />
      ))}
      {host('buy_experience', ({ isOpen, onClose }) => (
        <BuyExperienceModal {...{ isOpen, onClose, user }} />
      ))}
      {host('history', ({ isOpen, onClose }) => (
        <WalletHistoryModal
          {...{ isOpen, onClose }}
          initialTab={historyTab}
          onBack={onHistoryBack}
          onOpenSend={fromHistory('send')}
          onOpenBuy={fromHistory('buy')}
          onOpenReceive={fromHistory('receive')}
          onOpenWithdraw={fromHistory('withdraw')}
        />
      ))}
      {host('withdraw', (props) => (
        <WithdrawModal {...props} {...{ user, refreshUser }} fiatContext={fiat} />
      ))}
      {host('send', (props) => (
        <SendFiresModal {...props} currentBalance={fires} />
      ))}
      {host('buy', (props) => (
        <BuyFiresModal {...props} />
      ))}
      {host('receive', (props) => (
        <ReceiveFiresModal {...props} walletAddress={user?.wallet_address ?? null} />
      ))}
      {host('qr_pay', ({ isOpen, onClose }) => (
        <QrPayModal {...{ isOpen, onClose }} />
      ))}
      {host('ride', ({ isOpen, onClose }) => (
        <RideRequestTracker {...{ isOpen, onClose }} autoLocateOnOpenToken={autoLocateToken} />
      ))}
      {host('cart', ({ isOpen, onClose }) => (
        <GlobalCartDrawer
          show={isOpen}
          onClose={onClose}
          rates={{ bs: bcvRateOf(fiat) ?? DEFAULT_BS_PER_USD, fires: firesPerUsdOf(fiat) }}
        />
      ))}
      {host('accounts', ({ isOpen, onClose }) => (
        <AccountSwitcherModal {...{ isOpen, onClose }} />
      ))}
    </>
  )
}
