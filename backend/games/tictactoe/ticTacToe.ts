import type { OpenTicTacToeRoom } from '@/shell/lobbyRecords'
import { PEOPLE } from '../../people.ts'
import type { Game } from '../game.ts'
import { newRoom } from '../room.ts'

export const ticTacToe: Game = {
  type: 'tictactoe',
  title: 'La Vieja',
  movements: { stake: 'tictactoe_bet', refund: 'tictactoe_refund', prize: 'tictactoe_win' },
  seed: () => [
    newRoom({
      id: 'room-tictactoe',
      game_type: 'tictactoe',
      code: '115204',
      name: 'La Vieja',
      host_id: PEOPLE.miguel.id,
      player_ids: [PEOPLE.miguel.id],
      max_players: 2,
      mode: 'coins',
      stakes: { [PEOPLE.miguel.id]: 50 },
    }),
  ],
  path: ({ code }) => `/tictactoe/room/${code}`,
  listed(table): OpenTicTacToeRoom {
    const { id, code, host_id, player_ids, mode, pot } = table.room
    return {
      id,
      code,
      host_username: table.nameOf(host_id),
      mode,
      player_o_username: table.nameOf(player_ids[1]) || null,
      [`pot_${mode}`]: pot,
    }
  },
  onGone: (table) => table.close(),
  onDeserted: (table) => table.close(),
}
