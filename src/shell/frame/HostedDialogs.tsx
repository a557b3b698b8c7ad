/*
 * Ties names in the frame's shared pile to the dialogs they open, so a screen needs only the pile
 * and a name. The wallet's dialogs form a chain: the history gives way to an action, and most
 * actions lead back to it by `pile.replace`. A payload travels with some names: the history's is
 * its tab, and `send_to` carries the address that the QR dialog hands over. Exchange rates are
 * read here once, for both the withdrawal and the cart.
 */
import { useQuery } from '@tanstack/react-query'
import type { ComponentProps } from 'react'
import { bcvRateOf, DEFAULT_BS_PER_USD, fiatQuery, firesPerUsdOf } from '@/core/money/fiat'
import { pollEvery } from '@/core/net/polling'
import { PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { useInbox, useInboxChanges } from '../inbox/useInbox'
import { LINKED_DIALOGS } from '../linkedDialogs'
import type { FrameDialogs } from './useFrameDialogs'

/**
 * Each `import()` stands inside a function, so loading the frame doesn't fetch these modules by
 * itself.
 */
const WalletHistoryModal = lazyPart(() =>
  import('@/wallet/WalletHistoryModal').then((m) => m.WalletHistoryModal),
)
const QrPayModal = lazyPart(() => import('@/wallet/QrPayModal').then((m) => m.QrPayModal))
const RideRequestTracker = lazyPart(() =>
  import('@/transport/RideRequestTracker').then((m) => m.RideRequestTracker),
)
const AccountSwitcherModal = lazyPart(() =>
  import('@/accounts/AccountSwitcherModal').then((m) => m.AccountSwitcherModal),
)

/**
 * What the history can give way to. `send_to` isn't among them: it is reached from `qr_pay` and
 * goes back there.
 */
type WalletAction = 'send' | 'buy' | 'receive' | 'withdraw' | 'qr_pay'

/** The dialogs of other rooms that any screen can open through the frame. */
export function HostedDialogs({ dialogs }: { dialogs: FrameDialogs }) {
  // Memoised code is longer, and every first visit would load it.
  'use no memo'
  const { pile, autoLocateToken } = dialogs
  const { user } = useAuth()
  // The rate stays current while one of these is open: a user who waits for a code has to see what
  // the withdrawal will bring.
  const isConverting = pile.isOpen('withdraw') || pile.isOpen('cart')
  // With neither dialog open this query fetches nothing by itself, though a cached rate still
  // arrives. Until there is one, `fiat` is undefined, and the cart counts with
  // `DEFAULT_BS_PER_USD` if no rate can be had from it.
  const { data: fiat } = useQuery({
    ...fiatQuery,
    enabled: isConverting,
    refetchInterval: isConverting && pollEvery(60_000),
  })

  // The history comes back on the tab it was last opened with, since the pile still holds that
  // payload after the replacement. If it was never opened, as when another screen opened `send`
  // directly, it starts on `fires`.
  const backFrom = (name: WalletAction) => () =>
    pile.replace(name, 'history', pile.last.history?.payload ?? 'fires')
  // No payload is passed here: the tab needn't travel along, because `backFrom` finds it in
  // `pile.last`.
  const fromHistory = (next: WalletAction) => () => pile.replace('history', next)

  return (
    <>
      <PiledDialog of={pile} name="experience">
        {(control) => <LINKED_DIALOGS.experience {...control} />}
      </PiledDialog>
      <PiledDialog of={pile} name="buy_experience">
        {(control) => <LINKED_DIALOGS.buy_experience {...control} />}
      </PiledDialog>
      <PiledDialog of={pile} name="history">
        {(control, tab) => (
          <WalletHistoryModal
            {...control}
            initialTab={tab}
            onBack={() => {
              // The way back from the history isn't another name to replace it with but
              // `openPanels`, so it closes itself first.
              control.onClose()
              dialogs.openPanels()
            }}
            onOpenSend={fromHistory('send')}
            onOpenBuy={fromHistory('buy')}
            onOpenReceive={fromHistory('receive')}
            onOpenWithdraw={fromHistory('withdraw')}
            onOpenQrPay={fromHistory('qr_pay')}
          />
        )}
      </PiledDialog>
      <PiledDialog of={pile} name="withdraw">
        {(control) => (
          <LINKED_DIALOGS.withdraw
            {...control}
            onBack={backFrom('withdraw')}
            user={user}
            fiatContext={fiat}
          />
        )}
      </PiledDialog>
      <PiledDialog of={pile} name="send">
        {(control) => <LINKED_DIALOGS.send {...control} onBack={backFrom('send')} />}
      </PiledDialog>
      <PiledDialog of={pile} name="buy">
        {(control) => <BuyFires {...control} onBack={backFrom('buy')} />}
      </PiledDialog>
      <PiledDialog of={pile} name="receive">
        {(control) => (
          <LINKED_DIALOGS.receive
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
          <LINKED_DIALOGS.send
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
          <LINKED_DIALOGS.cart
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

/**
 * "Comprar Fuegos", with the reason if a purchase was rejected: the form alone asks for another
 * payment.
 */
function BuyFires(control: ComponentProps<typeof LINKED_DIALOGS.buy>) {
  // Hooks can't be called in the function that a `PiledDialog` takes as its child, so reading the
  // inbox needs a component of its own.
  const inbox = useInboxChanges()
  const { data: messages } = useInbox().read
  // Until the inbox has been read, `rejections` is undefined and not an empty list.
  const rejections = messages?.flatMap(({ id: messageId, title, content, is_read, metadata }) => {
    // A url ending in `?open=buy&rejected=42` gives "42". Without a url or a query the parameters
    // are empty, `get` returns null, and the message is left out below.
    const id = new URLSearchParams(metadata?.url?.split('?')[1]).get('rejected')
    // Two ids are at hand: the one from the url names the rejection, and only `messageId` names
    // the message to mark as read.
    const onSeen = () => void inbox.markRead(messageId)
    return id ? [{ id, title, content, is_read, onSeen }] : []
  })
  return <LINKED_DIALOGS.buy {...control} rejections={rejections} />
}
