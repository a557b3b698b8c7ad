import { useRef } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'

/**
 * Stays in a room while its screen is open; the back end tells whoever joins how it stands.
 * Gives the way out of a room that is over, which is said only once.
 */
export function useArenaRoom(code: string): (reason: string) => void {
  const userId = useAuth().user?.id
  const navigate = useNavigate()
  const isOver = useRef(false)
  const endWith = (reason: string) => {
    if (isOver.current) return
    isOver.current = true
    window.alert(reason)
    void moneyMoved()
    void navigate(paths.arena, { replace: true })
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
