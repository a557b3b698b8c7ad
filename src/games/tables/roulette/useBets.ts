import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { moneyMoved } from '@/core/money/balance'
import { isOutcomeUnknown, showFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { sayWhileSlow, useWrite } from '@/core/writes/useWrite'
import { readInSight } from '@/games/rooms/readInSight'
import { useLineSignal } from '@/games/rooms/useLineSignal'
import { amountOn, type RouletteBet } from '../rouletteRecords'
import { betsOn, noteBets, rouletteQueries, tablePath } from './queries'

/** Runs a call after the answers to those before it: a spin must not overtake a chip. */
export type InTurn = <Answer>(
  send: (wereChipsDropped: boolean) => Promise<Answer>,
) => Promise<Answer>

/** After this long without a chip, the player has stopped tapping. */
const PAUSE_MS = 600

/**
 * The table and the player's chips on it. A tapped chip shows at once, and chips are sent one after
 * the other. So every tap counts, and a lost answer leaves only one chip in doubt.
 */
export function useBets(code: string, isSpinning: boolean) {
  const query = rouletteQueries.table(code)
  const queryClient = useQueryClient()
  const line = useRef({ end: Promise.resolve<unknown>(null), breaks: 0, chips: 0 })
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined)
  const [waiting, setWaiting] = useState<RouletteBet[]>([])
  /** The time of the last read before a chip whose outcome is unknown. */
  const [unsureAt, setUnsureAt] = useState<number>()
  const read = useQuery({
    ...query,
    // No read while a chip is being sent: the chip may be in the answer already, and would show
    // twice.
    enabled: waiting.length === 0,
    staleTime: PAUSE_MS,
    refetchInterval: isSpinning ? 1000 : 5000,
  })

  const lineSignal = useLineSignal()
  const inTurn: InTurn = (send) => {
    const { breaks } = line.current
    const answer = line.current.end.then(() => send(line.current.breaks !== breaks))
    line.current.end = answer.catch(() => undefined)
    return answer
  }

  /**
   * Drops the chips that wait behind a lost one: they would be placed when the connection is back,
   * perhaps for another spin.
   */
  const dropLater = () => void (line.current.breaks += 1)
  const giveUp = () => {
    dropLater()
    setUnsureAt(queryClient.getQueryState(query.queryKey)?.dataUpdatedAt)
    return false
  }

  const send = async (bet: RouletteBet) => {
    await queryClient.cancelQueries(query)
    const before = amountOn(bet, betsOn(queryClient.getQueryData(query.queryKey)))
    const hasArrived = () =>
      readNow(query).then((table) => amountOn(bet, betsOn(table)) > before, giveUp)
    const signal = lineSignal()
    await http.post(`${tablePath(code)}/bet`, bet, { signal }).then(
      () => noteBets(code, (bets) => [...bets, bet]),
      async (failure: unknown) => {
        if (isOutcomeUnknown(failure) && (await hasArrived())) return
        if (signal.aborted) dropLater()
        showFailure(failure, 'Error al apostar')
      },
    )
  }

  // After a pause, not after each chip: new balances redraw the whole frame and delay the next tap.
  const readAfterPause = () => {
    pause.current = setTimeout(() => {
      readInSight(query.queryKey)
      void moneyMoved()
    }, PAUSE_MS)
  }

  const place = (bet: RouletteBet) => {
    clearTimeout(pause.current)
    setWaiting((bets) => [...bets, bet])
    line.current.chips += 1
    void inTurn(async (wereChipsDropped) => {
      if (!wereChipsDropped) await send(bet).finally(sayWhileSlow())
      setWaiting((bets) => bets.filter((one) => one !== bet))
      line.current.chips -= 1
      if (line.current.chips === 0) readAfterPause()
    })
  }

  const clearing = useWrite({
    send: () =>
      inTurn(async () => {
        await orFoundInPlace<unknown>(
          http.delete(`${tablePath(code)}/bets`, { signal: lineSignal() }),
          async () => betsOn(await readNow(query)).length === 0,
        )
        noteBets(code, () => [])
      }),
    movesMoney: true,
    refreshes: [query.queryKey],
    success: 'Apuestas limpiadas',
    failure: 'Error al limpiar apuestas',
  })

  return {
    read,
    bets: [...betsOn(read.data), ...waiting],
    /** After a chip with an unknown outcome no other is taken until the next read. */
    isUnsure: unsureAt === read.dataUpdatedAt,
    place,
    clear: () => void clearing.run(),
    inTurn,
  }
}
