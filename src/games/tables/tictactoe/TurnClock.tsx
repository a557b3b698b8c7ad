import { useEffect, useEffectEvent, useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { readAgain } from '@/core/net/queryClient'
import { useReconnection, useSocket } from '@/core/net/socket'
import { cx } from '@/ui/cx'
import { toast } from '@/ui/overlays/toast'
import { TURN_SECONDS } from './grid'
import { ticTacToeQueries } from './queries'
import type { TicTacToeRoom } from './records'
import type { Turn } from './useTurn'

/**
 * Counts the viewer's own turn down, and tells the back end when it is over. Its `key` must be the
 * turn's id.
 */
export function TurnClock({ room, turn }: { room: TicTacToeRoom; turn: Turn }) {
  const { isLost } = useSocket()
  const told = turn.isMine ? room.turn_seconds_left : undefined
  const [seconds, setSeconds] = useState(told ?? TURN_SECONDS)
  const [lastTold, setLastTold] = useState(told)
  if (told !== lastTold) {
    setLastTold(told)
    // A difference of one second is the time that the answer took.
    if (told !== undefined && Math.abs(told - seconds) > 1) setSeconds(told)
  }
  // The back end stops the time of a player without a connection, so this clock goes back to the
  // last time that was read.
  useReconnection(() => setSeconds(told ?? TURN_SECONDS))

  const reportTimeout = async () => {
    await http
      .post(apiPath`/api/tictactoe/room/${room.code}/timeout`)
      // Refused while the back end still gives time. The next read then sets the clock, which
      // reports the end each second otherwise.
      .catch(() => setLastTold(undefined))
    readAgain([ticTacToeQueries.room(room.code).queryKey])
  }
  const tick = useEffectEvent(() => {
    setSeconds((left) => Math.max(0, left - 1))
    if (seconds > 1 || turn.pressed) return
    toast.error('¡Se acabó el tiempo!')
    setTimeout(() => void reportTimeout(), 100)
  })
  // The back end stops the time of a player without a connection.
  const isRunning = turn.isMine && !isLost
  useEffect(() => {
    if (!isRunning) return
    const timer = setInterval(() => tick(), 1000)
    return () => clearInterval(timer)
  }, [isRunning])

  const isShort = seconds <= 5
  return (
    <div
      role="timer"
      className={cx(
        'relative grid size-18 shrink-0 place-items-center text-title',
        isShort && 'animate-pulse text-bad',
      )}
    >
      <svg aria-hidden viewBox="0 0 72 72" fill="none" className="absolute inset-0 -rotate-90">
        <circle cx="36" cy="36" r="33" strokeWidth="6" className="stroke-white/15" />
        <circle
          cx="36"
          cy="36"
          r="33"
          strokeWidth="6"
          strokeLinecap="round"
          pathLength={TURN_SECONDS}
          strokeDasharray={`${seconds} ${TURN_SECONDS}`}
          className={isShort ? 'stroke-bad' : turn.isMine ? 'stroke-good' : 'stroke-faint'}
        />
      </svg>
      {seconds}s
    </div>
  )
}
