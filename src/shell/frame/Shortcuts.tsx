import { useQuery } from '@tanstack/react-query'
import { StoreListener } from '@/chat/StoreListener'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { activeRideOf } from '@/transport/activeRide'
import { Docked } from '@/ui/Dock'
import { IconButton } from '@/ui/IconButton'
import { frameQueries } from '../queries'
import { BingoReturnButton } from './BingoReturnButton'
import type { ScreenKind } from './screenKind'
import { useBingoReturn } from './useBingoReturn'
import type { FrameDialogs } from './useFrameDialogs'

const UnifiedChat = lazyPart(() => import('@/chat/UnifiedChat').then((m) => m.UnifiedChat))

/** What the frame itself puts into the dock: the ride under way, the bingo room left, the chat. */
export function Shortcuts({ pile, screen }: Pick<FrameDialogs, 'pile'> & { screen: ScreenKind }) {
  const { user } = useAuth()
  const bingoReturn = useBingoReturn(user?.id)
  const { data: rides } = useQuery(frameQueries.rides(user?.id, screen.isDashboard))
  const activeRide = activeRideOf(rides, user?.id)
  return (
    <>
      {activeRide && !pile.isOpen('ride') && (
        <Docked at="start">
          <IconButton
            label="Solicitud de transporte activa"
            icon="🚗"
            className="size-14 text-title"
            onClick={() => pile.open('ride')}
          />
        </Docked>
      )}
      {bingoReturn && <BingoReturnButton key={bingoReturn.code} room={bingoReturn} />}
      {user && <StoreListener key={user.id} userId={user.id} />}
      <Extra>{screen.hasChat && <UnifiedChat rides={rides} />}</Extra>
    </>
  )
}
