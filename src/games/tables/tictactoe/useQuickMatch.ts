import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { callFromHidden } from '@/core/device/callFromHidden'
import { baseOrigin } from '@/core/environment'
import { goTo } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { isOutcomeUnknown, showFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { useSocketEvent } from '@/core/net/socket'
import { useIsHere } from '@/core/screens/useIsHere'
import { useAuth } from '@/core/session/session'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { inTurn, turnsTaken } from '@/games/rooms/inTurn'
import { leaveWithThePage } from '@/games/rooms/leaveWithThePage'
import { toast } from '@/ui/overlays/toast'
import type { TicTacToeQueueJoinResult, TicTacToeQueueStatus } from './records'

const QUEUE = '/api/tictactoe/matchmaking'
const POLL_MS = 2500

const readStatus = () => http.get<TicTacToeQueueStatus>(`${QUEUE}/status`)

const joinQueue = () =>
  inTurn(() =>
    orFoundInPlace<TicTacToeQueueJoinResult>(http.post(`${QUEUE}/join`), async () => {
      const { inQueue, roomCode } = await readStatus()
      return (inQueue || Boolean(roomCode)) && { success: true }
    }),
  )
const leaveQueue = () => void inTurn(() => http.post(`${QUEUE}/leave`)).catch(() => null)

/** The search for a rival. The first event or answer that names the room opens it. */
export function useQuickMatch(activeCode: string | undefined) {
  const userId = useAuth().user?.id
  const isHere = useIsHere()
  /** When the search began; null without a search. */
  const [since, setSince] = useState<number | null>(null)
  const isMatched = useRef(false)
  /**
   * The status is read after the join was answered: before that, the player isn't in the queue,
   * which looks like the end of the search.
   */
  const joining = useRef<Promise<unknown>>(Promise.resolve())
  const isSearching = since !== null

  const openRoom = (code: string) => {
    if (isMatched.current || !isHere()) return
    isMatched.current = true
    void moneyMoved()
    const path = paths.ticTacToeRoom(code)
    callFromHidden(userId, `Empezó tu partida de La Vieja en la sala ${code}`, path)
    // Also closes a chat over the page: the player's time is running.
    goTo(path)
  }

  const start = () => {
    isMatched.current = false
    setSince(Date.now())
    joining.current = joinQueue().then(
      ({ success, message, roomCode }) => {
        if (success) return
        toast.error(message || 'No se pudo buscar partida')
        setSince(null)
        if (roomCode) openRoom(roomCode)
      },
      (error: unknown) => {
        showFailure(error, 'Error buscando partida')
        // After a lost answer the search goes on: the player may be in the queue, and pay for a
        // game. The next status tells.
        if (!isOutcomeUnknown(error)) setSince(null)
      },
    )
  }
  const cancel = () => {
    leaveQueue()
    setSince(null)
  }

  useSocketEvent('tictactoe:mm:matched', ({ roomCode }: { roomCode: string }) => openRoom(roomCode))
  useSocketEvent('tictactoe:mm:fallback-ai', ({ roomCode }: { roomCode: string }) => {
    toast('No apareció rival. Juegas contra Bexo (Difícil)')
    openRoom(roomCode)
  })
  const onFound = useEffectEvent(openRoom)
  useEffect(() => {
    if (isSearching && activeCode) onFound(activeCode)
  }, [isSearching, activeCode])

  const onStatus = useEffectEvent(({ inQueue, elapsedSeconds, roomCode }: TicTacToeQueueStatus) => {
    if (roomCode) openRoom(roomCode)
    else if (!inQueue) setSince(null)
    else if (!isSearching) setSince(Date.now() - (elapsedSeconds ?? 0) * 1000)
  })
  // Reads the status on opening, during a search, and after it: on a slow connection, the
  // cancelling may have come before the join. An answer from before a press doesn't count.
  useEffect(() => {
    let isCurrent = true
    const look = () =>
      void joining.current
        .then(turnsTaken)
        .then(readStatus)
        .then((status) => isCurrent && onStatus(status))
        .catch(() => null)
    if (!isSearching) look()
    const timer = isSearching ? setInterval(look, POLL_MS) : undefined
    const forgetPage = isSearching ? leaveWithThePage(`${baseOrigin}${QUEUE}`) : undefined
    return () => {
      isCurrent = false
      clearInterval(timer)
      forgetPage?.()
    }
  }, [isSearching])

  const onClosing = useEffectEvent(() => {
    if (isSearching && !isMatched.current) leaveQueue()
  })
  useEffect(() => () => onClosing(), [])

  return { since, start, cancel }
}
