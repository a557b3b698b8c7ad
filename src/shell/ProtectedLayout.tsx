import { useQuery } from '@tanstack/react-query'
import { Music, ShoppingBag } from 'lucide-react'
import { Suspense, useEffect, useEffectEvent, useState } from 'react'
import { Outlet, useLocation, useNavigate } from 'react-router'
import { bcvRateOf, fiatQuery } from '@/core/fiat'
import { formatAmount } from '@/core/format'
import { lazyPart } from '@/core/lazyPart'
import { MountOnOpen } from '@/core/MountOnOpen'
import { paths, storeSection } from '@/core/paths'
import { usePushNotifications } from '@/core/push'
import { readStored } from '@/core/storage'
import { useCart } from '@/storefront/CartProvider'
import { cx } from '@/ui/cx'
import { Dock, Docked } from '@/ui/Dock'
import { IconButton } from '@/ui/IconButton'
import { Skeleton } from '@/ui/Skeleton'
import type { WalletTab } from '@/wallet/records'
import { BingoReturnButton } from './frame/BingoReturnButton'
import { GreenButton } from './frame/GreenButton'
import {
  GREEN_BUTTON_ACTIONS,
  type GreenButtonAction,
  readGreenButtonAction,
  saveGreenButtonAction,
  useGreenButtonAction,
} from './greenButtonActions'
import { GreenMenu } from './frame/GreenMenu'
import { HostedDialogs } from './frame/HostedDialogs'
import { Navigation } from './frame/Navigation'
import { PUSH_ANSWERED_KEY, PushPrompt } from './frame/PushPrompt'
import { useBingoReturn } from './frame/useBingoReturn'
import { useFrameUser } from './frame/useFrameUser'
import { type HostedDialog, useHostedDialogs } from './frame/useHostedDialogs'
import { InboxButton } from './InboxButton'
import { frameQueries } from './queries'
import type { MusicReport, OpenPanels } from './RateMusicOverlay'

const WelcomeGiftOverlay = lazyPart(() =>
  import('./WelcomeGiftOverlay').then((m) => m.WelcomeGiftOverlay),
)
const RateMusicOverlay = lazyPart(() =>
  import('./RateMusicOverlay').then((m) => m.RateMusicOverlay),
)
const UnifiedChat = lazyPart(() => import('@/chat/UnifiedChat').then((m) => m.UnifiedChat))
const TutorialOverlay = lazyPart(() =>
  import('@/tours/TutorialOverlay').then((m) => m.TutorialOverlay),
)

declare global {
  interface Window {
    /** Present while a store's dashboard is shown: the inbox then doesn't load by itself. */
    __TQ_DISABLE_INBOX_PREFETCH__?: boolean
  }
}

const NO_PANELS: OpenPanels = { calculator: false, music: false }
const BOTH_PANELS: OpenPanels = { calculator: true, music: true }

/** The values of the address parameter `open` and the dialogs they stand for. */
const DIALOG_PARAMS: readonly HostedDialog[] = [
  'send',
  'buy',
  'receive',
  'withdraw',
  'experience',
  'buy_experience',
]

const isChatHidden = (pathname: string) =>
  storeSection(pathname)?.section === 'pos' || /^\/(moba\/play|story\/mission)/.test(pathname)

const ONGOING_RIDE = ['open', 'accepted', 'delivered_pending']

/** The frame of every screen behind the login. It stays while the screens inside it change. */
export function ProtectedLayout() {
  const { pathname, search, key: visit } = useLocation()
  const navigate = useNavigate()
  const { user, homeSlug, access, isPlatformStaff, hasHomeStore, fires, coins } = useFrameUser()
  const { totalItems } = useCart()
  const { data: fiat, isPending: isRatePending } = useQuery(fiatQuery)
  const push = usePushNotifications()
  const dialogs = useHostedDialogs()
  const [panels, setPanels] = useState(NO_PANELS)
  const [music, setMusic] = useState<MusicReport>()
  const [historyTab, setHistoryTab] = useState<WalletTab>('fires')
  const [autoLocateToken, setAutoLocateToken] = useState(0)

  const rate = bcvRateOf(fiat)
  const isOnDashboard = storeSection(pathname)?.section === 'dashboard'
  const { data: rides } = useQuery(frameQueries.rides(user?.id, isOnDashboard))
  const activeRide =
    rides?.find(
      ({ kind, requester_user_id, status }) =>
        kind === 'ride' && requester_user_id === user?.id && ONGOING_RIDE.includes(status),
    ) ?? null
  const bingoReturn = useBingoReturn(user?.id)

  const openHistory = (tab: WalletTab) => {
    setHistoryTab(tab)
    dialogs.open('history')
  }

  const offerPush = useEffectEvent(() => {
    const isUnanswered = push.permissionStatus === 'default' && !readStored(PUSH_ANSWERED_KEY)
    if (user && isUnanswered) dialogs.open('push')
    else dialogs.close('push')
  })
  useEffect(() => offerPush(), [push.permissionStatus, user])

  // Every visit counts, so that a link to the address already shown opens its dialog again.
  const openFromAddress = useEffectEvent(() => {
    const params = new URLSearchParams(search)
    const tab = params.get('tab')
    const name = params.get('open')
    if (tab === 'fires' || tab === 'coins') openHistory(tab)
    const dialog = DIALOG_PARAMS.find((known) => known === name)
    if (dialog) dialogs.open(dialog)
    if (name === 'bcv_calculator') setPanels({ calculator: true, music: false })
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the address is outside React's state
  useEffect(() => openFromAddress(), [visit, search])

  useEffect(() => {
    if (!isOnDashboard) return
    window.__TQ_DISABLE_INBOX_PREFETCH__ = true
    return () => {
      delete window.__TQ_DISABLE_INBOX_PREFETCH__
    }
  }, [isOnDashboard])

  const greenAction = useGreenButtonAction(user?.id, access)
  const runGreenButtonAction = (action: GreenButtonAction) => {
    if (user && action === 'pay') dialogs.open('qr_pay')
    else if (user && action === 'pos') void navigate(paths.pos(homeSlug))
    else if (user && action === 'store_dashboard') void navigate(paths.dashboard(homeSlug))
    else if (user && action === 'transport') {
      setAutoLocateToken(Date.now())
      dialogs.open('ride')
    } else void navigate(paths.profile)
  }

  return (
    <div className="flex min-h-dvh flex-col pb-(--bar-bottom) lg:pl-(--rail)">
      <header className="sticky top-0 z-20 flex h-(--bar-top) items-center gap-2 bg-base/90 px-4 backdrop-blur lg:-ml-(--rail) lg:px-6 print:hidden">
        <GreenButton
          sign={GREEN_BUTTON_ACTIONS.find(({ value }) => value === greenAction)!.sign}
          onPress={() => runGreenButtonAction(readGreenButtonAction(user?.id, access))}
          onHold={user ? () => dialogs.open('green_menu') : undefined}
        />
        <button
          type="button"
          title="Tasa BCV / Reproductor"
          onClick={() => setPanels(BOTH_PANELS)}
          className="ml-auto flex h-11 items-center gap-2 rounded-full border border-line bg-raised px-3.5 text-soft"
        >
          {isRatePending && <Skeleton className="h-4 w-23.5" />}
          {rate !== null && (
            <>
              <span className="text-note max-[23rem]:hidden">BCV</span>
              <span className="font-bold text-ink">{formatAmount(rate)}</span>
              <span aria-hidden className="h-4 w-px bg-line" />
            </>
          )}
          <Music
            aria-hidden
            className={cx('size-4', music?.hasTrack && music.volume > 0 && 'text-accent')}
          />
        </button>
        <InboxButton disablePrefetch={isOnDashboard} />
        <IconButton
          label="Mi Bolso"
          icon={<ShoppingBag />}
          count={totalItems}
          onClick={() => dialogs.open('cart')}
        />
      </header>

      <main className="mx-auto w-full max-w-6xl grow px-4 py-4 lg:px-6">
        <Outlet />
      </main>
      <Dock />

      <Suspense>
        <WelcomeGiftOverlay />
      </Suspense>
      {activeRide && !dialogs.isOpen('ride') && (
        <Docked at="start">
          <IconButton
            label="Solicitud de transporte activa"
            icon="🚗"
            className="size-14 text-title"
            onClick={() => dialogs.open('ride')}
          />
        </Docked>
      )}
      {bingoReturn && <BingoReturnButton key={bingoReturn.code} room={bingoReturn} />}

      <MountOnOpen isOpen={panels.calculator || panels.music}>
        <RateMusicOverlay
          {...{ panels, rate, fires, coins }}
          onClose={() => setPanels(NO_PANELS)}
          onBuy={() => {
            setPanels(NO_PANELS)
            dialogs.open('buy')
          }}
          onHistory={(tab) => {
            setPanels(NO_PANELS)
            openHistory(tab)
          }}
          onMusicReport={setMusic}
        />
      </MountOnOpen>
      <Navigation {...{ isPlatformStaff, hasHomeStore }} />

      <HostedDialogs
        {...{ dialogs, fires, historyTab, autoLocateToken }}
        onHistoryBack={() => {
          dialogs.close('history')
          setPanels(BOTH_PANELS)
        }}
      />
      <GreenMenu
        isOpen={dialogs.isOpen('green_menu')}
        onClose={() => dialogs.close('green_menu')}
        access={access}
        current={greenAction}
        onChoose={(action) => {
          if (user) saveGreenButtonAction(user.id, action)
          dialogs.close('green_menu')
          runGreenButtonAction(action)
        }}
        onSwitchAccount={() => dialogs.replace('green_menu', 'accounts')}
      />
      <Suspense>
        {!isChatHidden(pathname) && <UnifiedChat activeTransportRequest={activeRide} />}
      </Suspense>
      <PushPrompt
        isOpen={dialogs.isOpen('push')}
        onClose={() => dialogs.close('push')}
        register={push.requestPermissionAndRegister}
      />
      <Suspense>
        <TutorialOverlay />
      </Suspense>
    </div>
  )
}
