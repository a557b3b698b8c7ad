import { type ReactNode, useDeferredValue, useEffect, useState } from 'react'
import { Outlet, useLocation } from 'react-router'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { useBalancePoll } from '@/core/money/balance'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { OverThePage } from '@/core/screens/overThePage'
import { SignInAgain } from '@/core/session/SignInAgain'
import { draftKey } from '@/core/session/storedSession'
import { useRolesPoll } from '@/core/session/useRolesPoll'
import { storedKeys } from '@/core/storage'
import { TutorialOverlay } from '@/tours/TutorialOverlay'
import { cx } from '@/ui/cx'
import { Dock, DockCorner } from '@/ui/Dock'
import { notePage } from '@/ui/overlays/nextPage'
import { BingoReturn } from './frame/BingoReturn'
import { Header } from './frame/Header'
import { HostedDialogs } from './frame/HostedDialogs'
import { Navigation } from './frame/Navigation'
import { PushOffer } from './frame/PushOffer'
import { RideEntry } from './frame/RideEntry'
import { screenKindOf } from './frame/screenKind'
import { Shortcuts } from './frame/Shortcuts'
import { useFrameDialogs } from './frame/useFrameDialogs'
import { useFrameUser } from './frame/useFrameUser'

const WelcomeGiftOverlay = lazyPart(() =>
  import('./frame/WelcomeGiftOverlay').then((m) => m.WelcomeGiftOverlay),
)
const LeftResults = lazyPart(() => import('@/games/arena/LeftResults').then((m) => m.LeftResults))

/** Reports each new page, which may close dialogs. It is mounted before everything that opens one. */
function PageNote() {
  const { key: visit, search } = useLocation()
  useEffect(() => notePage(), [visit, search])
  return null
}

/** The frame of every screen behind the login. It stays while the screens inside change. */
export function ProtectedLayout() {
  const screen = screenKindOf(useLocation().pathname)
  const viewer = useFrameUser()
  const dialogs = useFrameDialogs()
  const { pile } = dialogs
  // A dialog that the address names is drawn first, and the screen below it afterwards.
  const isScreenDue = useDeferredValue(true, !dialogs.isLinked)
  const [wantedRideId, writeAboutRide] = useState<string>()
  const overThePage = {
    isCovered: !pile.isEmpty,
    // `openOver`, because a hidden dialog forgets its form: a ride for tomorrow would be for now.
    buyFires: () => pile.openOver('buy'),
    orderRide: () => dialogs.openRideFromHere(),
    payByQr: () => pile.open('qr_pay'),
    writeAboutRide: screen.hasChat ? writeAboutRide : undefined,
  }
  /** Gives each screen and each dialog the functions of the frame. */
  const withinFrame = (content: ReactNode) => (
    <SignInAgain value={<SignInOnTheSpot />}>
      <OverThePage value={overThePage}>{content}</OverThePage>
    </SignInAgain>
  )
  useBalancePoll(30_000)
  useRolesPoll()
  return (
    <div className="flex min-h-dvh flex-col pb-(--bar-bottom) lg:pl-(--rail)">
      <PageNote />
      <Header {...{ viewer, dialogs }} isOnDashboard={screen.isDashboard} />
      <main
        className={cx(
          // `clip`, because a phone would widen the page for a long typed word, and lose the bars.
          'mx-auto w-full grow overflow-x-clip p-4',
          // A phone held sideways has its camera at one of these edges.
          'pr-[max(1rem,env(safe-area-inset-right))] pl-[max(1rem,env(safe-area-inset-left))] lg:px-6',
          // A game's room is as high as the frame and the dock allow.
          'has-[>[data-game-room]]:flex has-[>[data-game-room]]:flex-col',
          !screen.isFullWidth && 'max-w-7xl',
          // On a desktop the chat's corner is beside the page, not on it.
          screen.hasChat && 'lg:pr-(--corner)',
        )}
      >
        {withinFrame(isScreenDue && <Outlet />)}
      </main>
      <Dock />
      <Navigation isPlatformStaff={viewer.isPlatformStaff} hasHomeStore={viewer.hasHomeStore}>
        {screen.isGameRoom && <BingoReturn isInBar />}
        <RideEntry isOnDashboard={screen.isDashboard} onOpen={() => dialogs.openRideFromHere()} />
        {screen.hasChat && <DockCorner />}
      </Navigation>

      <Shortcuts {...{ screen, wantedRideId }} onWanted={writeAboutRide} />
      <PushOffer pile={pile} />
      {withinFrame(<HostedDialogs dialogs={dialogs} />)}
      {viewer.user && (
        <Extra>
          <WelcomeGiftOverlay />
        </Extra>
      )}
      {/* On every page: a player who never opens the games again must still get their prize. */}
      {viewer.user && storedKeys(draftKey('kept:game-results:')).length > 0 && (
        <Extra key={viewer.user.id}>
          <LeftResults />
        </Extra>
      )}
      <Extra>
        <TutorialOverlay />
      </Extra>
    </div>
  )
}
