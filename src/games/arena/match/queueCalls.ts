import { apiPath, http } from '@/core/net/http'
import { API_BASE_URL } from '@/core/settings'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { leaveWithThePage } from '@/games/rooms/leaveWithThePage'
import type { ArenaQueueStatus, TeamSizeName } from '../matchRecords'

const QUEUE = '/api/moba/matchmaking'

interface JoinAnswer {
  success?: boolean
  message?: string
  /** A room that the player holds already. */
  roomCode?: string
}

const readStatus = () => http.get<ArenaQueueStatus>(`${QUEUE}/status`)

let last: Promise<unknown> = Promise.resolve()

/** A leave that overtook a join, or came late, would say the opposite of the player's last word. */
function inTurn<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const answer = last.then(send)
  last = answer.catch(() => null)
  return answer
}

export const joinQueue = (mode: TeamSizeName) =>
  inTurn(() =>
    orFoundInPlace(
      http.post<JoinAnswer>(`${QUEUE}/join`, { mode }),
      async () => (await readStatus()).inQueue && { success: true },
    ),
  )
export const leaveQueue = () => inTurn(() => http.post(`${QUEUE}/leave`)).catch(() => null)
export const leaveRoom = (code: string) =>
  inTurn(() => http.post(apiPath`/api/moba/rooms/${code}/leave`)).catch(() => null)

/** As it is after all of these. */
export const readQueue = () => last.then(readStatus)

export const leaveQueueWithThePage = () => leaveWithThePage(`${API_BASE_URL}${QUEUE}`)
