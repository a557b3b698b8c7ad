import type { OpenBingoRoom } from '@/shell/lobbyRecords'
import type { ActiveRoom, BingoGrace } from '@/shell/records'
import { PEOPLE } from '../../people.ts'
import { refuse } from '../../refusal.ts'
import type { Game } from '../game.ts'
import { awayUntil } from '../presence.ts'
import { newRoom } from '../room.ts'
import { Tables } from '../tables.ts'

const { valeria, maria, miguel } = PEOPLE

export const bingo: Game = {
  type: 'bingo',
  title: 'Bingo',
  movements: { stake: 'bingo_card_purchase', refund: 'bingo_card_refund', prize: 'game_win' },
  seed: () => [
    newRoom({
      id: 'room-bingo',
      game_type: 'bingo',
      code: '482913',
      name: 'Bingo de la tarde',
      host_id: valeria.id,
      player_ids: [valeria.id, maria.id, miguel.id],
      max_players: 20,
      mode: 'fires',
      stakes: { [valeria.id]: 60, [maria.id]: 20, [miguel.id]: 40 },
      status: 'playing',
      bingo: {
        mode: '75',
        winning_pattern: 'line',
        card_price: 10,
        cards: { [valeria.id]: 6, [maria.id]: 2, [miguel.id]: 4 },
        created_at: new Date(Date.now() - 20 * 60_000).toISOString(),
      },
    }),
  ],
  path: ({ code, status }) => `/bingo/v2/${status === 'waiting' ? 'room' : 'play'}/${code}`,
  listed(table): OpenBingoRoom {
    const { id, name, code, host_id, player_ids, max_players, pot } = table.room
    return {
      id,
      name,
      code,
      host_username: table.nameOf(host_id),
      current_players: player_ids.length,
      max_players,
      total_pot: pot,
    }
  },
  onGone(table, userId) {
    if (table.room.status === 'waiting') table.refund(userId)
    table.unseat(userId)
  },
  onDeserted: (table) => table.close(),

  routes(router, backend) {
    const tables = new Tables(backend, bingo)
    const tablesOf = (userId: string) => tables.open().filter((table) => table.isSeated(userId))

    router.get('/bingo/v2/active-rooms', (req, res) => {
      const own = tablesOf(backend.userOf(req).id)
      const rooms = own.map(({ room: { code, status } }): ActiveRoom => ({ code, status }))
      res.json({ rooms })
    })
    router.get('/bingo/v2/rooms/:code/grace', (req, res) => {
      const user = backend.userOf(req)
      const table = tablesOf(user.id).find(({ room }) => room.code === req.params.code)
      if (!table) return refuse(404, 'Sala no encontrada')
      const endsAt = awayUntil(table.room, user.id) ?? 0
      const isActive = endsAt > table.now()
      res.json({
        active: isActive,
        expiresAt: isActive ? new Date(endsAt).toISOString() : null,
        serverNow: new Date(table.now()).toISOString(),
        status: table.room.status,
      } satisfies BingoGrace)
    })
  },
}
