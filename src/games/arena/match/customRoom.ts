/*
 * Holds the two writes behind custom rooms: one creates a room from a plan, the other joins one by
 * its code. Both pass the request to orFoundInPlace together with a look at the player's own
 * rooms, so a room found there can stand in for an answer. Both refresh OPEN_ROOMS, and on success
 * both go through the same step to the room's page.
 */
import { paths } from '@/core/links/paths'
import { apiPath, http } from '@/core/net/http'
import { useLeadOn } from '@/core/screens/useLeadOn'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { OPEN_ROOMS, readOwnRooms } from '@/games/rooms/openRooms'
import type { ArenaMatch } from '../matchRecords'
import { alertFailure } from '../play/alertFailure'
import { findOwnRoom } from './queries'

export type RoomPlan = Pick<ArenaMatch, 'mode' | 'bet_amount' | 'fill_with_bots' | 'map_name'>

interface CreateAnswer {
  success?: boolean
  room?: Pick<ArenaMatch, 'code'>
}

/** Creates and joins rooms. Their stake isn't taken on entering, but when the match begins. */
export function useCustomRooms() {
  const leadOn = useLeadOn()
  const enter = (code: string) => leadOn(paths.arenaRoom(code))
  const creation = useWrite<RoomPlan, CreateAnswer>({
    send: (plan) => orFoundInPlace(http.post<CreateAnswer>('/api/moba/rooms', plan), findOwnRoom),
    refreshes: [OPEN_ROOMS],
    failure: null,
    onFailure: (failure) => alertFailure(failure, 'Error creando sala'),
    // findOwnRoom gives the same shape as the answer, so a found room is entered like a created
    // one.
    onSuccess: ({ success, room }) => success && room && enter(room.code),
  })
  const joining = useWrite<string>({
    send: (code) =>
      orFoundInPlace(http.post(apiPath`/api/moba/rooms/${code}/join`), async () =>
        (await readOwnRooms()).some((room) => room.code === code),
      ),
    refreshes: [OPEN_ROOMS],
    failure: null,
    onFailure: (failure) => alertFailure(failure, 'Error uniendose'),
    // The answer isn't read here: the code that was sent already names the room.
    onSuccess: (_, code) => enter(code),
  })
  return { creation, joining }
}
