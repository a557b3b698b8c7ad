import { useRef } from 'react'
import { useNavigate } from 'react-router'
import { callFromHidden } from '@/core/device/callFromHidden'
import { isUnheard } from '@/core/device/inSight'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { onceShown } from '@/core/screens/onceShown'
import { useAuth } from '@/core/session/session'

/**
 * Keeps the player in a room while its screen is open. The back end answers a join with the room's
 * state. Returns a function that leaves an ended room, and says why only once.
 */
export function useArenaRoom(code: string): (reason: string) => void {
  const userId = useAuth().user?.id
  const navigate = useNavigate()
  const isOver = useRef(false)
  const endWith = (reason: string) => {
    if (isOver.current) return
    isOver.current = true
    // Also calls players who have put the phone away, as they wait for the match.
    callFromHidden(userId, `Dizurede Zezad, sala ${code}: ${reason}`, paths.arena)
    const tell = () => {
      window.alert(reason)
      void moneyMoved()
      void navigate(paths.arena, { replace: true })
    }
    // Not in a hidden page: there an alert stops everything, also the call above.
    if (isUnheard()) onceShown(tell)
    else tell()
  }
  useSocketEvent('moba:room-closed', (payload?: { reason?: string }) =>
    endWith(payload?.reason || 'La sala ha sido cerrada'),
  )
  useSocketRoom(
    userId ? ['moba:join-room', { roomCode: code, userId }] : null,
    ['moba:leave-room', { roomCode: code }],
    'answered-on-join',
  )
  return endWith
}
