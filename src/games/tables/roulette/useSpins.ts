import { useRef, useState } from 'react'
import { moneyMoved } from '@/core/money/balance'
import { isOutcomeUnknown, showFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { useReconnection, useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { readInSight } from '@/games/rooms/readInSight'
import { toast } from '@/ui/overlays/toast'
import { useTimeout } from '@/ui/useTimeout'
import type { RouletteSpinResult } from '../rouletteRecords'
import { noteBets, rouletteQueries, tablePath } from './queries'
import type { InTurn } from './useBets'
import { angleAfterTurn } from './wheelAngle'

const LONGEST_SPIN_MS = 15_000

/** A spin that this player has started. */
interface OwnSpin {
  /** The wheel has begun to turn, so a lost answer doesn't matter. */
  isUnderWay?: boolean
  isTold?: boolean
  isOverdue?: boolean
}

/** The spins of the table, started by any of its players. */
export function useSpins(code: string) {
  const seat = { code, userId: useAuth().user?.id }
  const [isSpinning, setIsSpinning] = useState(false)
  const [last, setLast] = useState<{ result?: RouletteSpinResult; angle: number }>({ angle: 0 })
  const [isResultShown, setIsResultShown] = useState(false)
  // The player who starts a spin gets its result twice, by answer and by event. Either may come
  // when the next spin has begun.
  const ownSpin = useRef<OwnSpin>(null)
  const numberWithoutEvent = useRef<number>(null)

  const { queryKey } = rouletteQueries.table(code)
  const catchUp = () => {
    readInSight(queryKey)
    void moneyMoved()
  }

  const show = (result: RouletteSpinResult) => {
    if (ownSpin.current) ownSpin.current.isTold = true
    ownSpin.current = null
    setIsSpinning(false)
    // Others go on spinning while the phone is in a pocket. The result of the player's own chips
    // stays until it was seen.
    const isUnread = document.hidden && isResultShown && result.bets.length === 0
    setLast(({ angle, result: before }) => ({
      result: isUnread && before?.bets.length ? before : result,
      angle: angleAfterTurn(angle, result.spin.number),
    }))
    setIsResultShown(true)
    noteBets(code, () => [])
    catchUp()
  }
  const stopWaiting = () => {
    if (ownSpin.current) ownSpin.current.isOverdue = true
    setIsSpinning(false)
    catchUp()
  }

  useSocketRoom(['roulette:join', seat], ['roulette:leave', seat], () => readInSight(queryKey))
  // A spin may have paid while the connection was lost.
  useReconnection(() => void moneyMoved())
  useSocketEvent('roulette:spinning', () => {
    if (ownSpin.current) ownSpin.current.isUnderWay = true
    setIsSpinning(true)
  })
  useSocketEvent<RouletteSpinResult>('roulette:spin_result', (result) => {
    const isKnown = numberWithoutEvent.current === result.spin.number
    numberWithoutEvent.current = null
    if (!isKnown) show(result)
    else if (!ownSpin.current) setIsSpinning(false)
  })

  useTimeout(isSpinning ? LONGEST_SPIN_MS : null, stopWaiting)

  const start = (hasBets: boolean, inTurn: InTurn) => {
    if (isSpinning) return
    if (!hasBets) return void toast.error('Coloca al menos una apuesta')
    setIsSpinning(true)
    const spin: OwnSpin = {}
    ownSpin.current = spin
    // Chips wait only until the spin is sent, not for its answer.
    void inTurn(async (wereChipsDropped) => {
      // A spin that was delayed for this long isn't sent: nobody expects the wheel to turn any
      // more.
      if (spin.isTold || spin.isOverdue) return
      if (wereChipsDropped) return stopWaiting()
      http.post<RouletteSpinResult>(`${tablePath(code)}/spin`).then(
        (result) => {
          if (spin.isTold) return
          numberWithoutEvent.current = result.spin.number
          show(result)
        },
        (failure: unknown) => {
          if ((spin.isTold || spin.isUnderWay) && isOutcomeUnknown(failure)) return
          showFailure(failure, 'Error al girar')
          if (ownSpin.current !== spin) return
          ownSpin.current = null
          stopWaiting()
        },
      )
    })
  }

  return { ...last, isSpinning, isResultShown, start, hideResult: () => setIsResultShown(false) }
}
