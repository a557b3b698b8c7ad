/*
 * Holds the writes that bring a player into a room or out of it. Creating and joining share one
 * description of the game and differ in the mark that they announce on the socket. Leaving and
 * closing give `orFoundInPlace` a second way to learn the outcome: a fresh read of the room, which
 * yields a result if the exit shows there and false if it doesn't. Both count as moving money and
 * refresh the open rooms.
 */
import { paths } from '@/core/links/paths'
import { apiPath, http } from '@/core/net/http'
import { useSocket } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import { useStakeRoomCreation, useStakeRoomJoin } from '@/games/rooms/stakeRoomEntrances'
import { formatStake } from '@/games/rooms/wager'
import { TICTACTOE_ROOMS, ticTacToeQueries } from './queries'
import type { Mark, TicTacToeActiveRoom, TicTacToeCreateRequest } from './records'

function useEntranceAs(role: Mark) {
  const { user } = useAuth()
  const { socket } = useSocket()
  return {
    game: 'tictactoe',
    path: paths.ticTacToeRoom,
    rooms: TICTACTOE_ROOMS,
    // Without a live socket nothing is announced, and the entrance goes on without an error.
    onEntered(roomCode: string) {
      if (socket?.connected)
        socket.emit('tictactoe:join-room', { roomCode, userId: user?.id, role })
    },
  } as const
}

export const useCreateRoom = () =>
  useStakeRoomCreation<TicTacToeCreateRequest>(useEntranceAs('X'), 'Sala creada exitosamente')

export const useJoinRoom = () => useStakeRoomJoin(useEntranceAs('O'))

/**
 * The question before leaving. It names the stake only in a running game, where it is lost even to
 * an absent rival; before the start it is paid back.
 */
export const leavingQuestion = (
  question: string,
  { status, mode, bet_amount }: Omit<TicTacToeActiveRoom, 'code'>,
): string =>
  status === 'playing' && bet_amount > 0
    ? `${question} La partida ya empezó: pierdes tu apuesta de ${formatStake(bet_amount, mode)}.`
    : question

interface Exit {
  /** The text of the toast, without its full stop. */
  done: string
  failure: string
  onDone?: () => void
}

export const useLeaveRoom = ({ done, failure, onDone }: Exit) =>
  useWrite({
    send: (code: string) =>
      orFoundInPlace<{ cancelled?: boolean }>(
        http.post(apiPath`/api/tictactoe/room/${code}/leave`),
        async () => {
          // Leaving can show in two ways: the room is cancelled, or it goes on without the viewer.
          // A `playing` room with `is_participant` false gives `{ cancelled: false }`, an object
          // and so truthy, which counts as found. If the viewer still has a seat in a room that
          // isn't cancelled, the result is false.
          const { status, is_participant } = await readNow(ticTacToeQueries.room(code))
          const cancelled = status === 'cancelled'
          return (cancelled || !is_participant) && { cancelled }
        },
      ),
    movesMoney: true,
    refreshes: [OPEN_ROOMS],
    success: ({ cancelled }) => (cancelled ? `${done} y se ha cerrado.` : `${done}.`),
    failure,
    onSuccess: onDone,
  })

/** `done` is the text when the back end sends none. */
export const useCloseRoom = (done: string, onDone?: () => void) =>
  useWrite({
    // Here only the status `cancelled` proves the outcome. The empty object then stands for an
    // answer without a message, so the toast falls back to `done`.
    send: (code: string) =>
      orFoundInPlace<{ message?: string }>(
        http.delete(apiPath`/api/tictactoe/rooms/${code}`),
        async () => (await readNow(ticTacToeQueries.room(code))).status === 'cancelled' && {},
      ),
    movesMoney: true,
    refreshes: [OPEN_ROOMS],
    success: ({ message }) => message || done,
    failure: 'Error al cerrar sala',
    onSuccess: onDone,
  })
