import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { goTo } from '@/core/device/arrivals'
import { callFromHidden } from '@/core/device/callFromHidden'
import { baseOrigin } from '@/core/environment'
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

/** The search for a rival. Whichever signal names the room first opens it. */
export function useQuickMatch(activeCode: string | undefined) {
  const userId = useAuth().user?.id
  const isHere = useIsHere()
  /** When the search began; null without one. */
  const [since, setSince] = useState<number | null>(null)
  const isMatched = useRef(false)
  /** A look that overtook the join, however slow, would find nobody in the queue and end the search. */
  const joining = useRef<Promise<unknown>>(Promise.resolve())
  const isSearching = since !== null

  const openRoom = (code: string) => {
    if (isMatched.current || !isHere()) return
    isMatched.current = true
    void moneyMoved()
    const path = paths.ticTacToeRoom(code)
    callFromHidden(userId, `Empezó tu partida de La Vieja en la sala ${code}`, path)
    // Their time would run out below the chat, and the stake be gone.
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
        // They may be in the queue all the same, and pay for a game: the next look tells.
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
  // On opening, all through a search, and after it: on a slow line, the cancelling may have come first.
  // An answer from before a press counts for nothing.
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
