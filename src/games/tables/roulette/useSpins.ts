import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { isOutcomeUnknown, showFailure } from '@/core/failures'
import { http } from '@/core/http'
import { useAuth } from '@/core/session'
import { useSocketEvent, useSocketRoom } from '@/core/socket'
import { toast } from '@/ui/toast'
import type { RouletteSpinResult } from '../rouletteRecords'
import { useStakesMoved } from '../shared/stakes'
import { noteBets, rouletteQueries, tablePath } from './queries'
import type { InTurn } from './useBets'
import { angleAfterTurn } from './wheelAngle'

const LONGEST_SPIN_MS = 15_000

type Way = 'answer' | 'event'

/** The spins of the whole table, whoever asked for them. */
export function useSpins(code: string) {
  const seat = { code, userId: useAuth().user?.id }
  const queryClient = useQueryClient()
  const stakesMoved = useStakesMoved()
  const [isSpinning, setIsSpinning] = useState(false)
  const [last, setLast] = useState<{ result?: RouletteSpinResult; angle: number }>({ angle: 0 })
  const [isResultShown, setIsResultShown] = useState(false)
  /** Who asks for a spin hears of it twice. This is the report whose twin may still come. */
  const heard = useRef<{ way: Way; number: number }>(null)

  const catchUp = () => {
    void queryClient.invalidateQueries({ queryKey: rouletteQueries.table(code).queryKey })
    void stakesMoved()
  }

  const take = (way: Way, result: RouletteSpinResult) => {
    const { number } = result.spin
    const isTwin = heard.current?.way !== way && heard.current?.number === number
    heard.current = isTwin ? null : { way, number }
    setIsSpinning(false)
    if (isTwin) return
    setLast(({ angle }) => ({ result, angle: angleAfterTurn(angle, number) }))
    setIsResultShown(true)
    noteBets(code, () => [])
    catchUp()
  }

  useSocketRoom(['roulette:join', seat], ['roulette:leave', seat], catchUp)
  useSocketEvent('roulette:spinning', () => setIsSpinning(true))
  useSocketEvent<RouletteSpinResult>('roulette:spin_result', (result) => take('event', result))

  const stopWaiting = useEffectEvent(() => {
    setIsSpinning(false)
    catchUp()
  })
  useEffect(() => {
    if (!isSpinning) return
    const timer = setTimeout(() => stopWaiting(), LONGEST_SPIN_MS)
    return () => clearTimeout(timer)
  }, [isSpinning])

  const start = (hasBets: boolean, inTurn: InTurn) => {
    if (isSpinning) return
    if (!hasBets) return void toast.error('Coloca al menos una apuesta')
    setIsSpinning(true)
    heard.current = null
    // Only its sending has a place in the line: new chips don't wait for a slow answer.
    void inTurn(async () => {
      http.post<RouletteSpinResult>(`${tablePath(code)}/spin`).then(
        (result) => take('answer', result),
        (failure: unknown) => {
          if (heard.current && isOutcomeUnknown(failure)) return
          setIsSpinning(false)
          showFailure(failure, 'Error al girar')
          catchUp()
        },
      )
    })
  }

  return { ...last, isSpinning, isResultShown, start, hideResult: () => setIsResultShown(false) }
}
