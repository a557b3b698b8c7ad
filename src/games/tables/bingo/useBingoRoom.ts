import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { useNavigate } from 'react-router'
import { callFromHidden } from '@/core/device/callFromHidden'
import { isUnheard } from '@/core/device/inSight'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { useSocket, useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { onceShown } from '@/core/screens/onceShown'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { toast } from '@/ui/overlays/toast'
import { bingoQueries } from './queries'

const HEARTBEAT_MS = 30_000

export interface Acknowledgement {
  success?: boolean
  marked?: boolean
  error?: string
  message?: string
}

/**
 * Listens for an event, unless it names another room. A player who has left a room without its exit
 * keeps the seat for a while, and still gets that room's events.
 */
export function useBingoEvent<Payload>(
  code: string,
  name: string,
  handler: (payload: Payload) => void,
): void {
  type About = { roomCode?: string; code?: string; room?: { code?: string } } | undefined
  useSocketEvent(`bingo:${name}`, (payload: Payload & About) => {
    const about = payload?.roomCode ?? payload?.room?.code ?? payload?.code
    if (sameId(about ?? code, code)) handler(payload)
  })
}

/** Sends what the player wants to do: `send('mark_number', { cardId, position }, onAnswer)`. */
export function useIntents(roomCode: string) {
  const { socket } = useSocket()
  const userId = useAuth().user?.id
  return (intent: string, fields?: object, onAnswer?: (answer?: Acknowledgement) => void) =>
    void socket?.emit(
      `bingo:${intent}`,
      { roomCode, userId, ...fields },
      ...(onAnswer ? [onAnswer] : []),
    )
}

/** The room's own exit, which gives up the seat. Leaving in any other way keeps it for a while. */
export function useExit(code: string) {
  const send = useIntents(code)
  const navigate = useNavigate()
  return () => {
    // The refund is certain only after the answer, but some back ends don't answer.
    send('leave_room', {}, () => void moneyMoved())
    void moneyMoved()
    void navigate(paths.bingo)
  }
}

/**
 * For both pages of a room: reads it, keeps the player present in it, and tells of a new host or a
 * removal.
 */
export function useBingoRoom(code: string, screen: 'waiting' | 'game') {
  const { socket } = useSocket()
  const userId = useAuth().user?.id
  const navigate = useNavigate()
  const queryClient = useQueryClient()
  const query = bingoQueries.room(code, screen)
  const read = useQuery(query)
  const readAfresh = async () => {
    // Cancelled first: a first read that is still under way counts as the new one.
    await queryClient.cancelQueries({ queryKey: query.queryKey })
    await queryClient.invalidateQueries({ queryKey: query.queryKey })
  }

  useSocketRoom(['bingo:join_room', { roomCode: code, userId }], null, [query.queryKey])
  const [hasEnded, setHasEnded] = useState(false)
  useEffect(() => {
    const beat = () =>
      socket?.connected && socket.emit('bingo:heartbeat', { roomCode: code, userId })
    const timer = setInterval(beat, HEARTBEAT_MS)
    return () => clearInterval(timer)
    // The timer starts anew at the end of the game: a beat right after the end looks like the
    // player's answer to it.
  }, [socket, code, userId, hasEnded])

  type NewHost = { roomCode?: string; newHostId?: string; newHostUsername?: string }
  useSocketEvent('bingo:host_transferred', (host?: NewHost) => {
    if (host?.roomCode !== code) return
    if (sameId(host.newHostId, userId))
      toast.success('👑 Ahora eres el host de la sala', { duration: 4500 })
    else
      toast(`👑 Host transferido a ${host.newHostUsername || 'otro jugador'}`, { duration: 3500 })
    void readAfresh()
  })
  const send = useIntents(code)
  /**
   * Tells the back end with a heartbeat that the player has seen the end. Otherwise it sends a
   * message: the player may have left this page, or have the phone in a pocket, where it may drop
   * the page.
   */
  const answerEnd = () => {
    setHasEnded(true)
    const answer = () => send('heartbeat')
    if (isUnheard()) onceShown(answer)
    else answer()
  }
  useBingoEvent(code, 'room_closed', answerEnd)
  useBingoEvent(code, 'kicked', (notice?: { message?: string }) => {
    void moneyMoved()
    // Calls a player whose phone is in a pocket. Those who connect again get this event without a
    // message.
    if (notice?.message) {
      callFromHidden(userId, `Bingo, sala ${code}: ${notice.message}`, paths.bingo)
    }
    toast(notice?.message || 'Has sido expulsado por el Host o por inactividad', {
      duration: 120_000,
      action: { label: 'Aceptar', onClick: () => void navigate(paths.bingo) },
    })
  })

  return { read, queryKey: query.queryKey, readAfresh, answerEnd }
}
