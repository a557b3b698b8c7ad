/*
 * Lists the rooms that have a bingo game, with figures worked out per request, and closes an open
 * one with a refund. Both routes ask adminOf first. Closing pays back each buyer from the card
 * counts, then marks the room as cancelled and empties its pot.
 */
import type { BingoAdminRoom } from '@/profile/records'
import type { Family } from './backend.ts'
import { isOpen } from './games/room.ts'
import { cents, move } from './money.ts'
import { refuse } from './refusal.ts'

/** What administrators see of the bingo rooms, and how they close one. */
export const bingoAdmin: Family = {
  routes(router, backend) {
    const { world } = backend
    const userIn = (userId: string) => world.users.find(({ id }) => id === userId)

    router.get('/bingo/v2/my-rooms', (req, res) => {
      backend.adminOf(req)
      const rooms = world.rooms.flatMap(({ bingo, ...room }): BingoAdminRoom[] => {
        if (!bingo) return []
        const { cards, ...rules } = bingo
        // A player whose count is 0 isn't a buyer. With counts of 2, 0 and 3 at a card price of
        // 0.5, players_with_cards is 2 and total_collected is 2.5.
        const counts = Object.values(cards).filter((count) => count > 0)
        return [
          {
            ...rules,
            id: room.id,
            code: room.code,
            status: room.status === 'playing' ? 'in_progress' : room.status,
            host_name: userIn(room.host_id)?.username ?? '',
            currency_type: room.mode,
            player_count: room.player_ids.length,
            players_with_cards: counts.length,
            prize_pool: room.pot,
            total_collected: cents(
              counts.reduce((sum, count) => sum + count, 0) * rules.card_price,
            ),
          },
        ]
      })
      res.json({ rooms })
    })

    router.delete('/bingo/v2/rooms/:code', (req, res) => {
      backend.adminOf(req)
      const room = world.rooms.find(({ code }) => code === req.params.code)
      if (!room?.bingo) return refuse(404, 'Sala no encontrada')
      if (!isOpen(room)) return refuse(409, 'Esta sala ya terminó')
      const { cards, card_price } = room.bingo
      const why = `Reembolso, sala ${room.code}`
      for (const [userId, count] of Object.entries(cards)) {
        const player = userIn(userId)
        // A buyer who is no longer among the users is passed over, so that the others still get
        // their refund.
        if (player)
          move(world, player, room.mode, cents(count * card_price), 'bingo_card_refund', why)
      }
      // The card counts stay in the room after the refund, so the isOpen check above is what
      // stands between a second call and a second payment.
      Object.assign(room, { status: 'cancelled', pot: 0 })
      room.bingo.finished_at = new Date().toISOString()
      res.json({ message: 'Sala cerrada y cartones reembolsados' })
    })
  },
}
