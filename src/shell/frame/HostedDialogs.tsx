import { useQuery } from '@tanstack/react-query'
import { bcvRateOf, DEFAULT_BS_PER_USD, fiatQuery, firesPerUsdOf } from '@/core/money/fiat'
import { PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import type { FrameDialogs } from './useFrameDialogs'

const ExperienceInfoModal = lazyPart(() =>
  import('./ExperienceInfoModal').then((m) => m.ExperienceInfoModal),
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

type WalletAction = 'send' | 'buy' | 'receive' | 'withdraw'

/** The dialogs of other features that any screen can open through the frame. */
export function HostedDialogs({ dialogs }: { dialogs: FrameDialogs }) {
  const { pile, autoLocateToken } = dialogs
  const { user } = useAuth()
  // Old rates are read again with each opening, since the frame outlasts every screen.
  const isConverting = pile.isOpen('withdraw') || pile.isOpen('cart')
  const { data: fiat } = useQuery({ ...fiatQuery, enabled: isConverting })

  const backFrom = (name: WalletAction) => () =>
    pile.replace(name, 'history', pile.last.history?.payload ?? 'fires')
  const fromHistory = (next: WalletAction) => () => pile.replace('history', next)

  return (
    <>
      <PiledDialog of={pile} name="experience">
        {(control) => <ExperienceInfoModal {...control} />}
      </PiledDialog>
      <PiledDialog of={pile} name="buy_experience">
        {(control) => <BuyExperienceModal {...control} />}
      </PiledDialog>
      <PiledDialog of={pile} name="history">
        {(control, tab) => (
          <WalletHistoryModal
            {...control}
            initialTab={tab}
            onBack={() => {
              control.onClose()
              dialogs.openPanels()
            }}
            onOpenSend={fromHistory('send')}
            onOpenBuy={fromHistory('buy')}
            onOpenReceive={fromHistory('receive')}
            onOpenWithdraw={fromHistory('withdraw')}
          />
        )}
      </PiledDialog>
      <PiledDialog of={pile} name="withdraw">
        {(control) => (
          <WithdrawModal
            {...control}
            onBack={backFrom('withdraw')}
            user={user}
            fiatContext={fiat}
          />
        )}
      </PiledDialog>
      <PiledDialog of={pile} name="send">
        {(control) => <SendFiresModal {...control} onBack={backFrom('send')} />}
      </PiledDialog>
      <PiledDialog of={pile} name="buy">
        {(control) => <BuyFiresModal {...control} onBack={backFrom('buy')} />}
      </PiledDialog>
      <PiledDialog of={pile} name="receive">
        {(control) => (
          <ReceiveFiresModal
            {...control}
            onBack={backFrom('receive')}
            walletAddress={user?.wallet_address ?? null}
          />
        )}
      </PiledDialog>
      <PiledDialog of={pile} name="qr_pay">
        {(control) => (
          <QrPayModal
            {...control}
            onSendTo={(address) => pile.replace('qr_pay', 'send_to', address)}
          />
        )}
      </PiledDialog>
      <PiledDialog of={pile} name="send_to">
        {(control, address) => (
          <SendFiresModal
            {...control}
            onBack={() => pile.replace('send_to', 'qr_pay')}
            recipient={address}
          />
        )}
      </PiledDialog>
      <PiledDialog of={pile} name="ride">
        {(control) => <RideRequestTracker {...control} autoLocateOnOpenToken={autoLocateToken} />}
      </PiledDialog>
      <PiledDialog of={pile} name="cart">
        {({ isOpen, onClose }) => (
          <GlobalCartDrawer
            show={isOpen}
            onClose={onClose}
            rates={{ bs: bcvRateOf(fiat) ?? DEFAULT_BS_PER_USD, fires: firesPerUsdOf(fiat) }}
          />
        )}
      </PiledDialog>
      <PiledDialog of={pile} name="accounts">
        {(control) => <AccountSwitcherModal {...control} />}
      </PiledDialog>
    </>
  )
}
