import { formatShortAmount } from '@/core/format'
import { http } from '@/core/net/http'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow, useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { turnOf } from './betting'
import { pokerQueries, tablePath } from './queries'
import type { PokerAction, PokerSeat, PokerTable } from './records'

const readTable = (code: string) => readNow(pokerQueries.table(code))
const readsOf = (code: string) => [pokerQueries.table(code).queryKey] as const

export const useSitDown = (code: string, mySeat: PokerTable['mySeat']) =>
  useCheckedWrite({
    name: `poker-sit:${code}`,
    send: (body: { seat_number: number; buy_in: number }) =>
      http.post<unknown>(`${tablePath(code)}/sit`, body),
    before: async () => mySeat,
    find: async (_body, seatBefore) =>
      (seatBefore === null && (await readTable(code)).mySeat !== null) || null,
    movesMoney: true,
    refreshes: readsOf(code),
    success: '¡Te has sentado!',
    failure: 'Error al sentarse',
  })

export const useStandUp = (code: string) =>
  useWrite({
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

export const useStartHand = (code: string) =>
  useWrite({
    send: () =>
      orFoundInPlace(
        http.post<unknown>(`${tablePath(code)}/start-hand`),
        async () => (await readTable(code)).currentHand,
      ),
    refreshes: readsOf(code),
    success: '¡Mano iniciada!',
    failure: 'Error al iniciar mano',
  })

/** With its `turn`, the same action at a later turn isn't taken for a repetition. */
export const useAction = (code: string) =>
  useCheckedWrite({
    name: `poker-action:${code}`,
    send: ({ action }: { action: PokerAction; turn: string }) =>
      http.post<unknown>(`${tablePath(code)}/action`, action),
    before: async () => null,
    find: async ({ turn }) => turnOf(await readTable(code)) !== turn || null,
    refreshes: readsOf(code),
    failure: 'Error al realizar acción',
  })
