import { useRef, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { appQueryClient } from '@/core/net/queryClient'
import { useSocket } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { useLineSignal } from '@/games/rooms/useLineSignal'
import type { ArenaSeat } from '../matchRecords'
import { arenaQueries } from './queries'

type Choice = Partial<Pick<ArenaSeat, 'character_id' | 'is_ready'>>

/**
 * The player's character and whether they are ready. A press shows at once, and an older read
 * doesn't undo it.
 */
export function useOwnSeat(code: string, players: ArenaSeat[]) {
  const userId = useAuth().user?.id
  const { socket } = useSocket()
  const [pressed, setPressed] = useState<Choice>({})
  const sending = useRef<Promise<unknown>>(Promise.resolve())
  const presses = useRef(0)
  const { queryKey } = arenaQueries.room(code)
  const lineSignal = useLineSignal()

  const send = async (choice: Choice) => {
    const path = apiPath`/api/moba/rooms/${code}/ready`
    await orSentAgain(() => http.post(path, choice, { signal: lineSignal() }))
    const { character_id: characterId, is_ready: isReady } = choice
    if (characterId) socket?.emit('moba:select-character', { roomCode: code, characterId })
    else socket?.emit('moba:player-ready', { roomCode: code, isReady })
  }
  const choose = (choice: Choice) => {
    const own = ++presses.current
    setPressed((held) => ({ ...held, ...choice }))
    // One after the other, so that the last choice arrives last.
    const before = sending.current
    const sendNext = async () => {
      await before
      await send(choice).catch((failure: unknown) => logFailure('Error en la sala:', failure))
      if (own !== presses.current) return
      await appQueryClient.invalidateQueries({ queryKey })
      if (own === presses.current) setPressed({})
    }
    sending.current = sendNext()
  }

  const seat = players.find(({ user_id }) => sameId(user_id, userId))
  const { character_id = 'nova_blade', is_ready = false } = { ...seat, ...pressed }
  return {
    userId,
    character_id,
    is_ready,
    pick: (id: string) => choose({ character_id: id }),
    /**
     * A second press counts only after the answer to the first, so a double tap doesn't undo
     * itself.
     */
    toggleReady: () => 'is_ready' in pressed || choose({ is_ready: !is_ready }),
  }
}
