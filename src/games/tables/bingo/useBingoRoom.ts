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
 * Hears an event unless it names another room. Who has left that one by another route keeps their seat for
 * a while, and would read its numbers and its winner here.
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

/** Sends one of the player's intents: `send('mark_number', { cardId, position }, onAnswer)`. */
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

/** The explicit exit, which gives up the seat. Any other way out keeps it for a while. */
export function useExit(code: string) {
  const send = useIntents(code)
  const navigate = useNavigate()
  return () => {
    // Only the answer makes sure that the refund is in the wallet; not every back end gives one.
    send('leave_room', {}, () => void moneyMoved())
    void moneyMoved()
    void navigate(paths.bingo)
  }
}

/** What both room screens do: read the room, be present in it, and hear of its host and of a removal. */
export function useBingoRoom(code: string, screen: 'waiting' | 'game') {
  const { socket } = useSocket()
  const userId = useAuth().user?.id
  const navigate = useNavigate()
  const queryClient = useQueryClient()
  const query = bingoQueries.room(code, screen)
  const read = useQuery(query)
  const readAfresh = async () => {
    // A first read that is still under way would be taken for the new one.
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
    // Anew with the end: a beat that was due right after it would pass for the answer.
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
   * Whoever has left this page by another route still seems to be here, and reads of the end in the inbox. So
   * does who has the phone in a pocket: it may drop the page there.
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
    // In a pocket they would wait for a game without them. Whoever connects again is told without a message.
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
