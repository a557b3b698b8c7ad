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

/** A spin that this player asked for. */
interface OwnSpin {
  /** The wheel turns: a lost answer changes nothing. */
  isUnderWay?: boolean
  isTold?: boolean
  isOverdue?: boolean
}

/** The spins of the whole table, whoever asked for them. */
export function useSpins(code: string) {
  const seat = { code, userId: useAuth().user?.id }
  const [isSpinning, setIsSpinning] = useState(false)
  const [last, setLast] = useState<{ result?: RouletteSpinResult; angle: number }>({ angle: 0 })
  const [isResultShown, setIsResultShown] = useState(false)
  // Who asks for a spin hears of it twice, and either report may come when the next has begun.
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
    // The others spin on while the phone is in a pocket, and what became of one's own chips is still unread.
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
  // A spin may have been paid out meanwhile.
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
    // Only its sending has a place in the line: new chips don't wait for a slow answer.
    void inTurn(async (wereChipsDropped) => {
      // Held up for that long, it would turn the wheel when nobody expects it.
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
