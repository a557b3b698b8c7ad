import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { readAgain } from '@/core/net/queryClient'
import { useReconnection, useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { readInSight } from '@/games/rooms/readInSight'
import { toast } from '@/ui/overlays/toast'
import { ticTacToeQueries } from './queries'
import type { TicTacToeRoom } from './records'

/** Listens for an event about this room only. */
export function useRoomEvent<Payload>(
  code: string,
  name: string,
  handler: (payload: Payload) => void,
): void {
  useSocketEvent(`room:${name}`, (payload?: Payload & { roomCode?: string }) => {
    if (payload?.roomCode === code) handler(payload)
  })
}

/**
 * Leads to another page after a pause, unless this one was left before. Only the first call counts.
 */
export function useLateNavigation() {
  const navigate = useNavigate()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  return (path: string, ms: number): boolean => {
    if (timer.current !== undefined) return false
    timer.current = setTimeout(() => void navigate(path, { replace: true }), ms)
    return true
  }
}

/** Keeps the room current, and says what happens in it. */
export function useRoomEvents({ code, status, rematch_count: round = 0 }: TicTacToeRoom) {
  const userId = useAuth().user?.id
  const { queryKey } = ticTacToeQueries.room(code)
  const readRoom = () => readAgain([queryKey])
  /** Until when the opponent may come back, in ms; null while nobody is away. */
  const [awayUntil, setAwayUntil] = useState<number | null>(null)
  if (awayUntil !== null && !['ready', 'playing'].includes(status)) setAwayUntil(null)

  useSocketRoom(
    ['tictactoe:join-room', { roomCode: code, userId }],
    ['tictactoe:leave-room', { roomCode: code }],
    [queryKey],
  )
  // If the opponent is still away, the back end sends the event again.
  useReconnection(() => setAwayUntil(null))

  useRoomEvent(code, 'player-joined', () => {
    toast('Un jugador se ha unido')
    readInSight(queryKey)
  })
  useRoomEvent(code, 'game-started', () => {
    toast.success('¡El juego ha comenzado!')
    readRoom()
  })
  useRoomEvent(code, 'player-ready', readRoom)
  useRoomEvent(code, 'player-left', readRoom)
  useRoomEvent(code, 'move-made', readRoom)
  // Not read by a hidden page: without that read, the back end sends a message that the stake was
  // paid back.
  useRoomEvent(code, 'cancelled', () => readInSight(queryKey))
  useRoomEvent(code, 'host-transferred', ({ newHost }: { newHost: string }) => {
    if (sameId(newHost, userId))
      toast.success('¡Ahora eres el host de la sala!', { duration: 5000 })
    else toast('El host ha sido transferido', { duration: 3000 })
    readRoom()
  })
  useRoomEvent(code, 'player-disconnected', (away: { userId: string; timeoutSeconds: number }) => {
    if (sameId(away.userId, userId)) return
    setAwayUntil(Date.now() + away.timeoutSeconds * 1000)
    toast.error(`Oponente desconectado. Tiempo de espera: ${away.timeoutSeconds}s`, {
      id: 'opponent',
      duration: 5000,
    })
  })
  useRoomEvent(code, 'player-reconnected', (back: { userId: string }) => {
    readInSight(queryKey)
    if (sameId(back.userId, userId) || awayUntil === null) return
    setAwayUntil(null)
    toast.success('Oponente reconectado', { id: 'opponent' })
  })

  // Both the event and the record tell of a game's end. The balances are read after the first of
  // them.
  const settledRound = useRef<number>(undefined)
  const settleIn = (ms: number) => {
    if (settledRound.current !== round) setTimeout(() => void moneyMoved(), ms)
    settledRound.current = round
  }
  useRoomEvent(code, 'game-over', () => {
    readRoom()
    settleIn(500)
  })
  const onNewState = useEffectEvent(() => {
    if (status === 'finished') settleIn(1000)
    else if (status === 'playing' && round > 0) void moneyMoved()
  })
  useEffect(() => onNewState(), [status, round])

  return { awayUntil }
}

/**
 * Leads to the lobby when the room is closed. The player who closes it learns that from their own
 * call.
 */
export function useCancellation(
  { code, status, is_participant }: TicTacToeRoom,
  isLeaving: boolean,
): void {
  const goLater = useLateNavigation()
  const endWith = (text: string, duration: number, leavesInMs: number) => {
    if (isLeaving || !goLater(paths.ticTacToe, leavesInMs)) return
    toast.error(text, { duration })
    void moneyMoved()
  }
  useRoomEvent(code, 'abandoned', ({ reason, refunded }: { reason: string; refunded: boolean }) => {
    endWith(`Sala cancelada: ${reason}`, 5000, 3000)
    if (refunded && is_participant) toast.success('Tu apuesta ha sido devuelta', { duration: 5000 })
  })
  useSocketEvent('room:cancelled', (payload?: { roomCode?: string }) => {
    if ((payload?.roomCode || code) !== code) return
    endWith('La sala fue cancelada por el servidor.', 4000, 1500)
  })
  const onCancelled = useEffectEvent(() =>
    endWith('La sala fue cancelada. Regresando al lobby...', 4000, 1200),
  )
  useEffect(() => {
    if (status === 'cancelled') onCancelled()
  }, [status, isLeaving])
}
