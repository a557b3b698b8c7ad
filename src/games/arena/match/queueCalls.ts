/*
 * Sends the joins and leaves of the queue and of rooms through one shared order of turns, so that
 * a quick leave and join can't overtake each other. Reads of the status for the page wait for
 * those turns too.
 */
import { apiPath, http } from '@/core/net/http'
import { API_BASE_URL } from '@/core/settings'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { inTurn, turnsTaken } from '@/games/rooms/inTurn'
import { leaveWithThePage } from '@/games/rooms/leaveWithThePage'
import type { ArenaQueueStatus, TeamSizeName } from '../matchRecords'

const QUEUE = '/api/moba/matchmaking'

interface JoinAnswer {
  success?: boolean
  message?: string
  /** The room that the player is in already. */
  roomCode?: string
}

const readStatus = () => http.get<ArenaQueueStatus>(`${QUEUE}/status`)

/**
 * The check after a lost answer uses readStatus, as readQueue would wait for the turn that this
 * join still holds.
 */
export const joinQueue = (mode: TeamSizeName) =>
  inTurn(() =>
    orFoundInPlace(
      http.post<JoinAnswer>(`${QUEUE}/join`, { mode }),
      async () => (await readStatus()).inQueue && { success: true },
    ),
  )
function leave(path: string): Promise<unknown> {
  // A failed leave is dropped, so callers learn only that the turns are over.
  inTurn(() => http.post(path)).catch(() => null)
  return turnsTaken()
}
export const leaveQueue = () => leave(`${QUEUE}/leave`)
export const leaveRoom = (code: string) => leave(apiPath`/api/moba/rooms/${code}/leave`)

/** The queue's status after all joins and leaves that are under way. */
export const readQueue = () => turnsTaken().then(readStatus)

export const leaveQueueWithThePage = () => leaveWithThePage(`${API_BASE_URL}${QUEUE}`)
