import { asNumber, asText, record } from '@/core/kept'
import { http } from '@/core/net/http'
import { randomId } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import type { BingoPurchase } from '../bingoRecords'
import { BINGO_ROOM, cardsHeld, readRoom, roomPath, succeeded } from './queries'

interface CardOrder {
  code: string
  /** The total after the purchase. */
  cards_count: number
  auto_ready?: boolean
}

/** Buys the first cards, or changes their number. After a lost answer, the room tells how it went. */
export function useCardPurchase(
  call: 'join' | 'update-cards',
  { failure, onBought }: { failure: string; onBought: (order: CardOrder) => void },
) {
  const { user } = useAuth()
  return useCheckedWrite<CardOrder, BingoPurchase>({
    name: `bingo-${call}`,
    input: record<CardOrder>({ code: asText, cards_count: asNumber }),
    send: async ({ code, ...order }) => {
      const body = { ...order, request_id: randomId() }
      const options = { isDirect: call === 'update-cards' }
      return succeeded(await http.post<BingoPurchase>(`${roomPath(code)}/${call}`, body, options))
    },
    find: async ({ code, cards_count }) =>
      cardsHeld(await readRoom(code), user?.id) === cards_count ? { success: true } : null,
    // The toast claims no more than that: the cards may have been played since.
    onMissing: ({ code }) => `No tienes esos cartones en la sala ${code}.`,
    movesMoney: true,
    refreshes: [BINGO_ROOM, OPEN_ROOMS],
    failure,
    onSuccess: (_, order) => onBought(order),
  })
}

/** Closes a room, and refunds all its cards. */
export function useCloseRoom(onClosed?: () => void) {
  return useWrite({
    send: (code: string) =>
      orFoundInPlace<{ message?: string }>(
        http.delete(roomPath(code)),
        async () => (await readRoom(code)).status === 'cancelled' && {},
      ),
    rowOf: (code) => code,
    movesMoney: true,
    refreshes: [OPEN_ROOMS],
    success: (answer) => answer?.message || 'Sala cerrada exitosamente',
    failure: { refused: 'No se pudo cerrar la sala', otherwise: 'Error al cerrar la sala' },
    onSuccess: onClosed,
  })
}
