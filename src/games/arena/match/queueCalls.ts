import { apiPath, http } from '@/core/net/http'
import { pause } from '@/core/pause'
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

/** A call on a dead line ends after minutes, if ever. */
const LONGEST_TURN_MS = 5000
let last: Promise<unknown> = Promise.resolve()

/** A leave that overtook a join, or came late, would say the opposite of the player's last word. */
function inTurn<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const answer = last.then(send)
  const patience = last.then(() => pause(LONGEST_TURN_MS))
  last = Promise.race([answer.catch(() => null), patience])
  return answer
}

export const joinQueue = (mode: TeamSizeName) =>
  inTurn(() =>
    orFoundInPlace(
      http.post<JoinAnswer>(`${QUEUE}/join`, { mode }),
      async () => (await readStatus()).inQueue && { success: true },
    ),
  )
/** Over once the back end has answered, or takes too long. */
function leave(path: string): Promise<unknown> {
  inTurn(() => http.post(path)).catch(() => null)
  return last
}
export const leaveQueue = () => leave(`${QUEUE}/leave`)
export const leaveRoom = (code: string) => leave(apiPath`/api/moba/rooms/${code}/leave`)

/** As it is after all of these. */
export const readQueue = () => last.then(readStatus)

export const leaveQueueWithThePage = () => leaveWithThePage(`${API_BASE_URL}${QUEUE}`)
