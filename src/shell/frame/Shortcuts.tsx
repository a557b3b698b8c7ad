import { useQuery } from '@tanstack/react-query'
import type { ComponentProps } from 'react'
import { StoreListener } from '@/chat/StoreListener'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { frameQueries } from '../queries'
import { BingoReturn } from './BingoReturn'
import type { ScreenKind } from './screenKind'

const UnifiedChat = lazyPart(() => import('@/chat/UnifiedChat').then((m) => m.UnifiedChat))
const RideListener = lazyPart(() => import('@/chat/UnifiedChat').then((m) => m.RideListener))

/** The frame's own buttons in the dock: the way back to a bingo room, and the chat. */
export function Shortcuts({
  screen,
  ...wanted
}: { screen: ScreenKind } & Omit<ComponentProps<typeof UnifiedChat>, 'rides'>) {
  const { user } = useAuth()
  const { data: rides } = useQuery(frameQueries.rides(user?.id, screen.isDashboard))
  return (
    <>
      {!screen.isGameRoom && <BingoReturn />}
      {user && <StoreListener key={user.id} userId={user.id} />}
      <Extra>
        {screen.hasChat ? (
          <UnifiedChat {...wanted} rides={rides} />
        ) : (
          // The chat of a ride stays after the arrival: something may have been left in the car.
          rides?.some(({ status }) => ['accepted', 'delivered_pending'].includes(status)) && (
            <RideListener {...wanted} rides={rides} />
          )
        )}
      </Extra>
    </>
  )
}
