/*
 * Holds what a player can do at a poker table: sit down, stand up, start a hand and play a turn. A
 * request can lose its answer after the server has acted, so each write also has a way to read the
 * table and tell from it whether the change took place. All of them refresh the same table query
 * that those reads use.
 */
import { formatShortAmount } from '@/core/format'
import { asNumber, record } from '@/core/kept'
import { http } from '@/core/net/http'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { useLineSignal } from '@/games/rooms/useLineSignal'
import { turnOf } from './betting'
import { pokerQueries, tablePath } from './queries'
import type { PokerAction, PokerSeat, PokerTable } from './records'

const readTable = (code: string) => readNow(pokerQueries.table(code))
const readsOf = (code: string) => [pokerQueries.table(code).queryKey] as const

export function useSitDown(code: string, mySeat: PokerTable['mySeat']) {
  const lineSignal = useLineSignal()
  return useCheckedWrite({
    name: `poker-sit:${code}`,
    input: record<{ seat_number: number; buy_in: number }>({
      seat_number: asNumber,
      buy_in: asNumber,
    }),
    send: (body) => http.post<unknown>(`${tablePath(code)}/sit`, body, { signal: lineSignal() }),
    // Remembers the seat from before the request, which `find` gets as `seatBefore`.
    before: async () => mySeat,
    // A seat proves success only if there was none before. The `|| null` turns false into null, so
    // the result is either true or null.
    find: async (_body, seatBefore) =>
      (seatBefore === null && (await readTable(code)).mySeat !== null) || null,
    movesMoney: true,
    refreshes: readsOf(code),
    success: '¡Te has sentado!',
    failure: 'Error al sentarse',
  })
}

export const useStandUp = (code: string) =>
  useWrite({
    // If a read has to stand in for the answer, the cash-out is the stack of the `seat` passed in,
    // as the caller last knew it.
    send: (seat: PokerSeat) =>
      orFoundInPlace(
        http.post<{ cashOut: unknown }>(`${tablePath(code)}/leave`),
        async () => (await readTable(code)).mySeat === null && { cashOut: seat.stack },
      ),
    movesMoney: true,
    refreshes: readsOf(code),
    success: ({ cashOut }) => `Te has levantado. Cash-out: ${formatShortAmount(cashOut)}`,
    failure: 'Error al levantarse',
  })

export function useStartHand(code: string) {
  const lineSignal = useLineSignal()
  return useWrite({
    send: () =>
      orFoundInPlace(
        http.post<unknown>(`${tablePath(code)}/start-hand`, undefined, { signal: lineSignal() }),
        async () => (await readTable(code)).currentHand,
      ),
    refreshes: readsOf(code),
    success: '¡Mano iniciada!',
    failure: 'Error al iniciar mano',
  })
}

interface Move {
  action: PokerAction
  turn: string
}

/** Plays a turn. The `turn` in it tells a repetition from the same action at a later turn. */
export function useAction(code: string) {
  const lineSignal = useLineSignal()
  // A different turn means that the decision has passed. It does not prove that this very action
  // was the one that decided it.
  const isOver = async ({ turn }: Move) => turnOf(await readTable(code)) !== turn
  const send = async (move: Move): Promise<unknown> => {
    const signal = lineSignal()
    const body: PokerAction = { ...move.action, turn: move.turn }
    try {
      return await http.post<unknown>(`${tablePath(code)}/action`, body, { signal })
    } catch (error) {
      // Only a request cut off by its signal leaves the outcome open. Any other failure goes to
      // the caller as it is.
      if (!signal.aborted) throw error
      // Sends again only while the turn still stands. The new call fetches a fresh signal, because
      // an aborted one stays aborted.
      return (await isOver(move)) || send(move)
    }
  }
  return useCheckedWrite({
    name: `poker-action:${code}`,
    send,
    find: async (move: Move) => (await isOver(move)) || null,
    // Short, as after a reload the player has only the rest of the turn.
    mayTakeMs: 3000,
    refreshes: readsOf(code),
    failure: 'Error al realizar acción',
  })
}
