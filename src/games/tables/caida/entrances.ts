/*
 * Binds the shared hooks for creating and joining stake rooms to Caída: its name, its room path
 * and the key of its cached rooms.
 */
import { paths } from '@/core/links/paths'
import type { RoomRequest } from '@/games/rooms/StakeDialog'
import { useStakeRoomCreation, useStakeRoomJoin } from '@/games/rooms/stakeRoomEntrances'
import { CAIDA_ROOMS } from './queries'

const ENTRANCE = {
  game: 'caida',
  path: paths.caidaRoom,
  rooms: CAIDA_ROOMS,
} as const

export const useCaidaCreation = () =>
  useStakeRoomCreation<RoomRequest>(ENTRANCE, 'Sala de Caída creada exitosamente')

export const useCaidaJoin = () => useStakeRoomJoin(ENTRANCE)
