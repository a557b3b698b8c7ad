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

/** Hears an event only when it is about this room. */
export function useRoomEvent<Payload>(
  code: string,
  name: string,
  handler: (payload: Payload) => void,
): void {
  useSocketEvent(`room:${name}`, (payload?: Payload & { roomCode?: string }) => {
    if (payload?.roomCode === code) handler(payload)
  })
}

/** Goes elsewhere after a pause, unless the screen was left before. The first call holds. */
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

/** Keeps the room current and says what happens in it. */
export function useRoomEvents({ code, status, rematch_count: round = 0 }: TicTacToeRoom) {
  const userId = useAuth().user?.id
  const { queryKey } = ticTacToeQueries.room(code)
  const readRoom = () => readAgain([queryKey])
  /** The opponent has until then to come back, in ms; null while nobody is away. */
  const [awayUntil, setAwayUntil] = useState<number | null>(null)
  if (awayUntil !== null && !['ready', 'playing'].includes(status)) setAwayUntil(null)

  useSocketRoom(
    ['tictactoe:join-room', { roomCode: code, userId }],
    ['tictactoe:leave-room', { roomCode: code }],
    [queryKey],
  )
  // The back end says it again if the opponent is still away.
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
  // With the phone in a pocket, they read in the inbox that their stake is back.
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

  // Event and record both tell of a game's end; the first of them has the balances read.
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

/** Leads to the lobby when the room is closed. One who closes it is told by their own call. */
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
