/*
 * Times the frames of an arena match that is already under way. The prepared room has the
 * administrator as host and only player, seated and ready, and asks for bots; `begin` then starts
 * it and waits for the fight.
 */
import { type ArenaRoom, battleFor, FIRST_SEAT } from '../../../backend/games/arena/match/room.ts'
import { newRoom } from '../../../backend/games/room.ts'
import { PEOPLE } from '../../../backend/server/people.ts'
import { gameFrames } from '../gameFrames.ts'

const { admin } = PEOPLE
/**
 * Both the prepared room and the visited path use this code, so they have to change together.
 */
const CODE = '900000'

export const measures = [
  gameFrames({
    name: 'Arena: a 5v5 match',
    as: 'admin',
    prepare: ({ rooms }) =>
      void rooms.push(
        newRoom<ArenaRoom>({
          ...battleFor({
            fill_with_bots: true,
            seats: { [admin.id]: { ...FIRST_SEAT, is_ready: true } },
          }),
          game_type: 'moba_arena',
          code: CODE,
          host_id: admin.id,
          player_ids: [admin.id],
        }),
      ),
    path: `/moba/room/${CODE}`,
    content: 'h1',
    isWide: true,
    async begin({ page }) {
      await page.getByRole('button', { name: 'Iniciar' }).tap()
      await page.locator('canvas').waitFor()
      // Until the two teams have met.
      await page.waitForTimeout(6000)
    },
  }),
]
